using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// One player fights on the battle map and for the world's cities at the same time. He founds and quits brotherhoods, borrows soldiers from them, and
/// changes his name and nation. His game is killed, he goes on from other devices, and the server restarts. In the end, each soldier must be at home,
/// or be counted among the fallen in a letter.
/// </summary>
public sealed class BothWarsPlayedTests : PlayedGame
{
    private const string Type = "lightInfantry";
    private const int Recruits = 20;
    private const long Minute = 60_000, Hour = 60 * Minute;

    private readonly Random random = new(11);
    private string arena;
    private int device;
    private bool isNamed;

    private int AtHome => db.Int("units", Type, "own");

    [Fact, Trait(ClientTrees.Long, "")]
    public void No_soldier_goes_missing_between_two_wars_a_brotherhood_and_four_devices()
    {
        BuildAll();
        Found();
        Grow(8, 10, 300);
        server.World.Do(() =>
        {
            server.World.Store.Keep("raid", game.d.uuid, Row.Of(("next", long.MaxValue)));
            server.World.Players.Find(game.d.uuid)["battles"].SetField("protectUntil", long.MaxValue);
        });
        KillAndStart();
        client.Until(() => game.cityXSON.Count > 0 && !game.citiesDataHandling, 60);
        var all = AtHome;
        Action[] deeds = [March, March, Land, Land, Advance, Advance, Recall, MeetOthers, Borrow, Move, () => KillAndStart(Some(Minute), device), server.Restart, () => server.Now += Some(10) == 0 ? 3 * Hour : Some(10 * Minute)];
        for (var step = 0; step < 70; step++)
        {
            if (step == 30) TakeName();
            else deeds[Some(deeds.Length)]();
            client.Advance(Some(60) * Clock.FrameLength);
            if (step % 10 == 9) CountLent();
        }
        server.Now += 6 * Hour;
        for (var times = 0; times < 4; times++) Upload();
        var letters = game.getAllMessages().list;
        var fallen = letters.Sum(static letter => letter.Text("msgType") switch { "CityRankRewards" => letter.Long("soldiersFallen"), "MapNews" => letter.Long("fallen"), _ => 0 });
        Assert.InRange(fallen, 1, all - 1);
        Assert.Equal((all, 0), (AtHome + fallen, player["orders"].Count));
    }

    private int Some(long below) => random.Next((int)below);

    private void March()
    {
        player["timeSand"].SetField("curPoints", 90_000);
        var open = CityPlace.All.Values.Where(place => !place.IsGreat && place.IsOpen(server.Now!.Value)).Skip(Some(5)).First();
        game.March(open.Id, type => type == Type ? Some(AtHome + 1) : 0);
    }

    /// <summary>
    /// Sends soldiers to the player's battle map. If he hasn't joined a map yet, or its war is over, he first joins a new one, where no computer player
    /// ever moves.
    /// </summary>
    private void Land()
    {
        if (!server.World.Do(() => arena is not null && server.World.Store.Find("rounds", arena) is { } round && round["until"].n > server.Now))
        {
            game.r.initRTSData();
            client.Until(() => game.r.cmds.Count == 0, 30);
            client.Advance(0.5);
            game.activeUAID = null;
            game.joinArena(client.UI.ctlRTSEntranceUI.arenaList.list.Last(static open => open.Text("arenaType") == "Match").Text("uaid"), "Match");
            client.Until(() => game.activeUAID is not null && !client.UI.waiting, 30);
            arena = game.activeUAID;
            // The record is replaced by a copy, because the server reads a map again only if its record is a new object.
            server.World.Do(() => server.World.Store.Keep("rounds", arena, server.World.Store.Find("rounds", arena).Copy().Set(("nextMove", long.MaxValue))));
        }
        Send("camp", "rallywest", db["units"], Type);
    }

    private void Advance()
    {
        if (Look() is not { } map || map["player"]["cities"].keys.FirstOrDefault(id => map.At("player", "cities", id, "deployData", "units") is { Count: > 0 }) is not { } source) return;
        var (soldiers, free) = (map["player"]["cities"][source]["deployData"]["units"], map["cities"].keys.First(id => !UIEngine.isRallyPoint(id) && map["cities"][id]["ownerInfo"].Count == 0));
        Send(source, free, soldiers.deepClone(), soldiers.keys[0]);
    }

    private void Recall()
    {
        if (Look()?["player"]["cities"].list.SelectMany(static place => place["marchData"].keys).FirstOrDefault() is not { } march) return;
        game.activeUAID = arena;
        game.recallMarch(march);
    }

    private void Send(string source, string target, XSONObject soldiers, string kind)
    {
        game.activeUAID = arena;
        game.deployTroops(source, target, "normal", soldiers, XSONObject.obj.With((kind, 1 + Some(20))));
    }

    /// <summary>Returns the current state of the map, or null if the player hasn't joined one yet.</summary>
    private XSONObject Look()
    {
        if (arena is null) return null;
        game.askForArena(arena);
        client.Until(() => game.rtsPollFinished, 30);
        return game.rtsArenaData[arena];
    }

    private void MeetOthers()
    {
        if (!game.isPlayerInBrotherhood()) Found();
        else game.r.quitBrotherhood(Row.Of(("memberID", game.d.uuid)));
        client.Until(() => game.r.cmds.Count == 0 && !client.UI.waiting, 60);
    }

    private void Found()
    {
        player["material"].SetField("curPoints", 1_000_000);
        game.createBrotherhood("Oak" + server.Now, "bro1", game.getPlayerNation(), "");
        client.Until(() => game.isPlayerInBrotherhood(), 60);
    }

    private void Borrow()
    {
        if (game.isPlayerInBrotherhood() && db.Int("units", "broArmy", "own") == 0) game.borrowBroUnits(Type, 3, 3);
    }

    private void CountLent()
    {
        for (var times = 0; times < 2; times++) Upload();
        var lent = server.World.Do(() => server.World.Store.Find("brotherhoods", server.World.Players.Find(game.d.uuid)["interact"]["ubid"].str)?["units"][Type]["own"].n);
        if (lent is not null) Assert.Equal(Recruits, lent + db.Int("units", "broArmy", "own"));
    }

    /// <summary>Gives the player a name and a new password. His first two devices don't know the password, so from now on he uses two others.</summary>
    private void TakeName()
    {
        game.activeUAID = null;
        game.bindAccount("Anna", "secret7", "", "DE", 1340, 5252);
        client.Until(() => player.Text("username") == "Anna", 60);
        client.Advance(2);
        isNamed = true;
        Move();
    }

    private void Move() => KillAndStart(Some(Minute), device = (isNamed ? 2 : 0) + (device + 1) % 2);
}
