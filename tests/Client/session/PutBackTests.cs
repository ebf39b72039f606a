/*
 * Plays a city on past the moment of a server copy, puts the copy back and checks that client and
 * server agree on the older state. The constructor fixes the starting values, sends them to the
 * server and waits for a copy. A test then changes the city, swaps the world file while the server
 * restarts, and compares Owned before and after. BorrowSoldiers, SendArmy and OrderShield make the
 * changes, while the client, server and wire come from the base class InterruptedGame.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// The server's world is restored from an older copy, while the player's device has a later state of his city. Both
/// must return to the same moment. Otherwise soldiers and money would be lost or exist twice.
/// </summary>
public sealed class PutBackTests : InterruptedGame
{
    private const string Type = "lightInfantry";
    private const long Minute = 60_000, Sand = 20_000;

    private string World => Path.Combine(server.Folder, "world.db");
    private string Copy => Path.Combine(server.Folder, "copies", "world.db");

    public PutBackTests()
    {
        lock (Database.gate)
        {
            player["timeSand"].Set(("maxPoints", Sand), ("curPoints", Sand));
            player["material"].SetField("curPoints", 20_000);
            db.Arm(4, 150);
        }
        // This heartbeat has to come before the restart, because the copy must contain the values
        // set above.
        client.Beat();
        server.MakesCopies = true;
        RestartServer();
        client.Beat();
        Device.Until(() => File.Exists(Copy));
    }

    public enum Game { OpenSinceBeforeCopy, OpenSinceAfterCopy, Closed }

    [Theory]
    [InlineData(Game.OpenSinceBeforeCopy, false), InlineData(Game.OpenSinceAfterCopy, false), InlineData(Game.Closed, false)]
    [InlineData(Game.OpenSinceBeforeCopy, true), InlineData(Game.OpenSinceAfterCopy, true), InlineData(Game.Closed, true)]
    public void The_city_returns_to_the_state_of_the_copy_and_nothing_is_lost_or_doubled(Game state, bool isDamaged)
    {
        var (before, copied) = (Owned(), game.d.serverTime);
        if (state != Game.OpenSinceBeforeCopy)
        {
            Kill(moves: false);
            Open();
        }
        // Three minutes are 180,000 ms, which sets the later changes clearly apart from the copy.
        // The letter below must name a time from 60,000 ms before to 5,000 ms after the copied
        // moment, so the present time would not pass.
        server.Now += 3 * Minute;
        client.Beat();
        BorrowSoldiers();
        SendArmy();
        OrderShield();
        Assert.NotEqual(before, Owned());

        if (state == Game.Closed) Kill(moves: false);
        RestartServer(() =>
        {
            // With a damaged world file, the server has to find and use the copy itself. In the
            // other case, the older world is already in place when it starts.
            if (isDamaged) File.WriteAllText(World, "noise");
            else File.Copy(Copy, World, overwrite: true);
        });
        // This ends the refusal set up by OrderShield, so a shield order that wrongly survived
        // could now be carried out and would show up in Check.
        wire.Instead = static _ => null;
        // An open client still shows the old city at first. Without waiting for that city to
        // close, the next wait would be satisfied too early.
        if (state == Game.Closed) Open();
        else client.Until(() => !client.UI.initFinished, 60);
        client.Until(() => client.UI.initFinished && client.UI.sceneLoaded, 60);

        // The heartbeats between the checks give old orders a chance to come back, so the restored
        // state has to hold more than once.
        for (var times = 0; times < 3; times++)
        {
            Check();
            client.Beat();
        }
        var letter = Assert.Single(game.getAllMessages().list, static message => message.Text("msgType") == "PutBack");
        Assert.InRange(letter.Long("to"), copied - Minute, copied + 5000);
        Assert.Equal(db.Long("units", Type, "own"), server.World.Do(() => server.World.Players.Find(game.d.uuid)["units"][Type]["own"].n));
        // After that, the game works as before, and so does the player's next device.
        SendArmy();
        var after = Owned();
        Kill(moves: true);
        Open();
        Assert.Equal(after, Owned());

        void Check() => Assert.Equal((before, Sand, true), (Owned(), player["timeSand"].Long("curPoints"), game.r.globalStatus));
    }

    [Fact]
    public void A_player_who_logs_out_before_he_learns_that_the_world_was_restored_gets_the_restored_city_too()
    {
        var before = Owned();
        SendArmy();
        RestartServer(() => File.Copy(Copy, World, overwrite: true));
        // The test sends no heartbeat between the restart and this log-out, so the old session is
        // not prompted to find out about the restore.
        game.needRestart = true;
        client.Until(() => client.Stage.Screens.Find("startUI/accountRow0") is { ActiveInScene: true }, 60);
        client.Click("startUI/accountRow0");
        client.Until(() => client.UI.initFinished && client.UI.sceneLoaded, 60);
        Assert.Equal(before, Owned());
    }

    /// <summary>
    /// The copy contains neither the guest's new name nor his password. Any open window closes, so that he can choose another account.
    /// </summary>
    [Fact]
    public void A_guest_who_took_a_name_after_the_copy_was_made_is_told_that_the_server_refuses_him()
    {
        game.bindAccount("anna", "secret", "", "DE", 1, 2);
        client.Until(() => game.d.username == "anna" && !client.UI.waiting, 60);
        client.UI.setPopupUI(client.Find("shopEntranceUI"), "");
        RestartServer(() => File.Copy(Copy, World, overwrite: true));
        client.Until(() => client.Stage.Screens.Find("lockedUI") is { ActiveInScene: true }, 60);
        client.Advance(1);
        Assert.Equal((game.lng.getText("AccountRefused"), "anna", false), (client.Text("lockedUI/whatHelps"), client.Text("lockedUI/accountName"), client.Shows("mainUI")));
        client.Click("startUI/trialChoice");
        client.Until(() => client.UI.initFinished && client.UI.sceneLoaded, 60);
        Assert.True(client.Shows("mainUI"));
    }

    /// <summary>
    /// Puts what the player owns into one text, so that a failed comparison shows what differs.
    /// Time sand is not part of it, which is why Check compares it separately.
    /// </summary>
    private string Owned() => $"{string.Join(' ', Names.Units.Select(type => db.Long("units", type, "own")))}, {db.Long("units", "broArmy", "own")} borrowed, "
        + $"{player["orders"].Count} orders, shield until {db.Long("battles", "protectUntil")}, brotherhood \"{game.getUBID()}\"";

    /// <summary>Founds a brotherhood, and borrows soldiers from it.</summary>
    private void BorrowSoldiers()
    {
        game.createBrotherhood("Oak", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "", 60);
        server.Change("brotherhoods", game.getUBID(), static brotherhood => brotherhood["units"][Type].SetField("own", 100));
        client.Beat();
        player.SetField("maxPopulation", 1000);
        game.borrowBroUnits(Type, 2, 2);
        client.Until(() => db.Long("units", "broArmy", "own") == 2, 60);
    }

    /// <summary>Sends an army into a quick war.</summary>
    private void SendArmy()
    {
        game.r.initRTSData();
        // Each wait guards the next step: the arena list must have arrived before one is picked,
        // and the arena must be active before troops are deployed.
        client.Until(() => game.initRTSDataReceieved, 30);
        var arena = client.UI.ctlRTSEntranceUI.arenaList.list.First(static open => open.Text("arenaType") == "Match").Text("uaid");
        game.joinArena(arena, "Match");
        client.Until(() => game.activeUAID == arena && !client.UI.waiting, 30);
        Assert.True(game.deployTroops("camp", "rallywest", "normal", db["units"], XSONObject.obj.With((Type, 40))));
        client.Beat();
        client.Beat();
        Assert.Equal(0, player["orders"].Count);
    }

    /// <summary>
    /// Orders a shield. A heartbeat tells the server about the order, but the command that carries it out fails until the server has restarted.
    /// </summary>
    private void OrderShield()
    {
        var key = game.r.tempkeyArray;
        // The function skips the length prefix, splits off the readable part and opens the sealed
        // part only for "bluebird" messages. A ServiceProtect command gets a made-up failure,
        // sealed with the same key so that the client can read it. For other requests, null lets
        // them pass.
        wire.Instead = request =>
        {
            var (naked, secret) = Frame.Split(request.AsSpan(Frame.LengthSize));
            return naked["c"]?.str == "bluebird" && Frame.Open(secret, key)["serviceClass"]?.str == "ServiceProtect"
                ? Frame.Join(Row.Of(("c", "bluebird"), ("xioServerURI", game.r.xioServerURI)), Frame.Seal(Row.Of(("request", "failed"), ("failReason", "serviceUnavailable")), key)) : null;
        };
        game.addShieldTime(XSONObject.Encode(2L));
        client.Beat();
    }
}
