using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// Plays the war over the world's cities with interruptions: requests and replies get lost, the game is killed, the server restarts, and the
/// player continues on another device. After all that, each soldier must be either at home or on his way, and each prize must be there exactly once.
/// </summary>
public sealed class WorldWarPlayedTests : InterruptedGame
{
    private const string Type = "lightInfantry";
    private const int Sent = 3;
    private const long Minute = 60_000;

    public WorldWarPlayedTests()
    {
        Found("Oak");
        // Keeps computer players from raiding the player during the test.
        server.World.Do(() => server.World.Store.Keep("raid", game.d.uuid, Row.Of(("next", long.MaxValue))));
    }

    private int AtHome => db.Int("units", Type, "own");

    [Theory, Trait(ClientTrees.Long, ""), InlineData(false), InlineData(true)]
    public void No_soldier_is_lost_or_duplicated(bool moves)
    {
        var town = CityPlace.All.Values.First(place => !place.IsGreat && place.Nation == "FR");
        Open(town);
        var all = AtHome;
        March(town, all);
        RestartServer();
        Come(town);
        var soldiers = AtHome;
        Assert.InRange(soldiers, all / 2, all);
        Assert.Equal((1, 0), (game.getCityDeployRank(game.cityData[town.Id], game.cityXSON[town.Id]), game.cityXSON[town.Id]["garrison"].Count));

        // Nobody is left to fight in the town, so all soldiers come home, and the gems for their illusions are returned. The game is killed
        // after the given number of frames; until then only the given number of replies arrives.
        var device = 0;
        foreach (var (frames, answered) in new[] { (0, 9), (1, 9), (12, 9), (60, 0), (60, 1), (60, 2), (60, 3), (60, 9) })
        {
            LoseReplies(answered);
            var gems = player.Long("gem");
            March(town, static type => type == Type ? Sent : 0, illusions: true);
            Assert.Equal((soldiers - Sent, true), (AtHome, player.Long("gem") < gems));
            for (var frame = 0; frame < frames; frame++) client.Advance(Clock.FrameLength);
            if (moves) device = 1 - device;
            Mend();
            KillAndStart(device: device);
            Come(town);
            Assert.Equal(($"killed after {frames} frames, {answered} replies", soldiers, gems), ($"killed after {frames} frames, {answered} replies", AtHome, player.Long("gem")));
        }

        RestartServer();
        KillAndStart(town.Window, device);
        Receive();
        Assert.Equal((town.Id, true), (Assert.Single(db["citiesCache"]["occupied"].list).str, game.isCityLootReady()));
        var loot = game.getOccupiedCityLootLeft(town.Id);
        game.occupiedCityLoot(town.Id);
        Upload();
        KillAndStart(device: 1 - device);
        Receive();
        Assert.Equal((loot - 1, soldiers), (game.getOccupiedCityLootLeft(town.Id), AtHome));
        Assert.Equal(soldiers, server.World.Do(() => server.World.Players.Find(game.d.uuid)["units"][Type]["own"].n));
        Assert.Single(game.getAllMessages().list, message => message.Text("msgType") == "CityRankRewards");
    }

    [Fact]
    public void Two_players_fight_for_a_capital_and_both_see_that_their_nations_are_at_war()
    {
        var capital = CityPlace.All.Values.First(place => place is { IsCapital: true, Stars: 2 } && place.Nation != game.getPlayerNation());
        var (name, password, id, nation) = (game.d.username, game.d.password, game.d.uuid, game.getPlayerNation());
        var native = server.Guest();
        server.World.Do(() => server.World.Players.Find(native.Uuid).Nation = capital.Nation);
        Open(capital);
        March(capital, type => db.Int("units", type, "own"));
        Come(capital);

        PlayAs(native.Name, native.Password, 1);
        Found("Elm");
        Receive();
        Assert.True(game.cityXSON[capital.Id]["battleScore"].HasField(id));
        March(capital, Sent);
        Come(capital);
        server.Now += capital.Window;
        Refresh();
        Assert.Equal((id, true), (game.cityXSON[capital.Id]["ownerList3"][0].str, game.nationWarStatus.HasField(nation)));

        PlayAs(name, password, 0);
        Receive();
        Assert.True(game.isCityOwner(capital.Id) && game.nationWarStatus.HasField(capital.Nation));
        // A war raises the stakes in each battle between the two nations, so the server has to know of it, too.
        Assert.True(server.World.Do(() => server.World.CityIndex.AreAtWar(nation, capital.Nation)));
    }

    /// <summary>
    /// The soldiers attack the city, or guard it if the player already holds it. After they have set out, the test doesn't ask the server for
    /// the cities, because the game has to do that itself as soon as the army has arrived.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_player_who_has_sent_all_his_soldiers_to_a_city_still_sees_them_and_can_open_the_battle_screen(bool guards)
    {
        var town = CityPlace.All.Values.First(place => !place.IsGreat && place.Nation == "FR");
        Open(town);
        if (guards) Hold(town);
        Refresh();
        var all = Names.Units.Sum(type => db.Long("units", type, "own"));
        March(town, type => db.Int("units", type, "own"));
        Assert.True(game.hasArmyAtCities);
        client.Until(() => game.ownArmies.HasField(town.Id), 15);
        Assert.Equal((false, all, guards), (game.hasArmy(), game.countSoldiersAtCities(), game.isCityOwner(town.Id)));
        client.Click("mainUI/battleButtonInner");
        Assert.True(client.Shows("battleEntranceUI"));
    }

    [Fact]
    public void The_barracks_soon_show_that_guards_have_fallen()
    {
        var town = CityPlace.All.Values.First(place => !place.IsGreat && place.Nation == "FR");
        Open(town);
        Hold(town);
        Refresh();
        March(town, Sent);
        client.Until(() => game.ownArmies.HasField(town.Id), 15);
        client.UI.setPopupUI(client.Find("barrackTrainUI"), "");
        client.Advance(0.5);
        client.Click("barrackTrainUI/infoTab");
        client.Advance(0.5);
        Assert.True(client.Shows("barrackTrainUI/distantArmies"));
        server.World.Do(() => server.World.Store.Keep("siege", town.Id, server.World.Store.Find("siege", town.Id).Copy().Set(("helpers", BSONObject.arr))));
        client.Until(() => !client.Shows("barrackTrainUI/distantArmies"), 15);
    }

    [Fact]
    public void Two_armies_that_arrive_as_the_city_closes_are_both_reported_and_no_soldier_goes_missing()
    {
        var town = CityPlace.All.Values.First(place => !place.IsGreat && place.Nation == "FR");
        KillAndStart(town.LastOpening(server.Now!.Value) + Spans.Day + town.Window - 30_000 - server.Now.Value);
        Receive();
        var all = AtHome;
        for (var army = 0; army < 2; army++) March(town, Sent);
        client.Until(() => player["orders"].Count == 0 && game.ownArmies.HasField(town.Id), 15);
        server.Now += Minute;
        Refresh();
        Assert.Contains(client.UI.toastMsg.toastQueue, toast => toast["msg"].str.StartsWith("2 × "));
        for (var times = 0; times < 2; times++) Upload();
        Assert.Equal(all, AtHome + game.getAllMessages().list.Single(static letter => letter.Text("msgType") == "CityRankRewards").Long("soldiersFallen"));
    }

    [Fact]
    public void Soldiers_who_have_left_a_city_are_home_within_seconds()
    {
        var town = CityPlace.All.Values.First(place => !place.IsGreat && place.Nation == "FR");
        Open(town);
        March(town, AtHome);
        client.Until(() => game.ownArmies.HasField(town.Id), 15);
        Upload();
        game.d.timer = 0;
        server.Now += Minute;
        Refresh();
        Assert.Equal(0, game.ownArmies.Count);
        client.Until(() => AtHome > 0, 4);
    }

    private void Hold(CityPlace town) => server.World.Do(() => server.World.Store.Keep("city", town.Id,
        new BSONObject("""{"lv":1,"occupyTime3":0,"ownerInfo3":{},"battleScore":{},"battling":[],"battleHistory":[]}""").With(("ownerList3", Row.List(game.d.uuid)))));

    /// <summary>Gives the player a brotherhood, and soldiers who are far better than those of towns.</summary>
    private void Found(string brotherhood)
    {
        player["material"].SetField("curPoints", 1_000_000);
        game.createBrotherhood(brotherhood, "bro1", game.getPlayerNation(), "");
        client.Until(() => game.isPlayerInBrotherhood(), 60);
        Grow(10, 20, 3000);
        // Keeps all others from raiding the player's own city during the test.
        server.World.Do(() => server.World.Players.Find(game.d.uuid)["battles"].SetField("protectUntil", server.Now.Value + 30 * 24 * 60 * Minute));
    }

    /// <summary>Moves the time to one minute after the city's next opening, so that all armies can fight before it closes again.</summary>
    private void Open(CityPlace place)
    {
        KillAndStart(place.LastOpening(server.Now!.Value) + Spans.Day + Minute - server.Now.Value);
        Receive();
    }

    private void March(CityPlace place, int soldiers) => March(place, type => type == Type ? soldiers : 0);

    /// <summary>
    /// Sends an army, even to a city whose defenders have all fallen. The game would refuse to do that, so "beaten" is first removed from the
    /// game's record of the city.
    /// </summary>
    private void March(CityPlace place, Func<string, long> soldiers, bool illusions = false)
    {
        player["timeSand"].SetField("curPoints", 1_000_000);
        game.cityXSON[place.Id].RemoveField("beaten");
        Assert.True(game.March(place.Id, soldiers, illusions));
    }

    /// <summary>Waits until the order has arrived, the army has fought, and the survivors are home.</summary>
    private void Come(CityPlace place)
    {
        Receive();
        Upload();
        Upload();
        server.Now += Minute;
        Refresh();
        Upload();
        Upload();
        Refresh();
        Assert.Equal((0, 0), (player["orders"].Count, game.cityXSON[place.Id]["battling"].Count));
    }

    private void Receive() => client.Until(() => game.cityXSON.Count > 0 && db["citiesCache"]["major"].Count > 0 && game.r.cmds.Count == 0 && !game.citiesDataHandling, 60);

    private void Refresh()
    {
        var asked = game.Run(game.checkUnvalidCitiesData(Row.Of(("updateRank", true))));
        client.Until(() => asked.Finished && game.r.isIdle && !game.citiesDataHandling, 60);
        client.Advance(0.5);
    }
}
