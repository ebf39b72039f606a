/*
 * Breaks the link between a running client and its server while the player waits for something,
 * then checks what he has paid, what his screen shows and what the server has carried out. The
 * tests stop the server, lose its replies or hold one back, and later restore the link to see how
 * the order is settled. They work on state inherited from InterruptedGame, such as the game, the
 * client and the wire. Steps run in a fixed order: the order must be under way before the link
 * fails, and the outcome is read only once the queue is idle.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The player asks for something for which he has to wait, but the server is down.</summary>
public sealed class VainWaitTests : InterruptedGame
{
    [Theory]
    [InlineData("an opponent")]
    [InlineData("the expedition")]
    [InlineData("a war on a battle map")]
    [InlineData("a new brotherhood")]
    public void He_can_soon_go_on_and_has_paid_nothing_and_when_the_server_is_back_he_can_ask_again(string what)
    {
        Grow(palace: 5, barrack: 2, soldiers: 100);
        // Sets each store to the same known amount, 100,000 of 100,000, so a price that was taken
        // and not given back would show in Stores().
        foreach (var store in Names.Resources) player[store].Set(("curPoints", 100_000), ("maxPoints", 100_000));
        OpenList();
        // Read while the server still runs, because Ask needs the ID when the server is down.
        var war = client.UI.ctlRTSEntranceUI.arenaList.list.First(static arena => arena.Text("arenaType") == "Match").Text("uaid");
        client.UI.setPopupUI(client.UI.battleEntranceUI, "");
        client.Until(() => game.r.isIdle, 30);
        // The city goes on earning.
        game.enableFrameUpdate = false;
        var before = Stores();

        RestartServer(() =>
        {
            Ask();
            // The wait screen must be up within a tenth of a second, and gone within ten seconds
            // although the server is still down.
            client.Advance(0.1);
            Assert.True(client.Shows("waitUI"));
            client.Until(() => !client.Shows("waitUI"), 10);
            client.Advance(0.1);
            Assert.Equal(before, Stores());
        });
        client.Until(() => game.r.isIdle, 30);
        // Leaves two seconds in which an order kept from the failed attempt could still take
        // effect. The stores, the open screen and the empty brotherhood ID must be as before.
        client.Advance(2);
        Assert.Equal((before, client.UI.battleEntranceUI, ""), (Stores(), client.UI.activePopupUI, game.getUBID()));

        Ask();
        client.Until(() => what switch
        {
            "an opponent" => client.Shows("battleUI"),
            "the expedition" => client.Shows("expeditionUI"),
            "a war on a battle map" => client.UI.RTSUI.Active,
            _ => game.getUBID() != "",
        }, 30);

        string Stores() => string.Join(' ', Names.Resources.Select(Stock));

        void Ask()
        {
            switch (what)
            {
                case "an opponent":
                    client.Click("battleEntranceUI/matchTile");
                    break;
                case "the expedition":
                    client.Click("battleEntranceUI/expeditionTile");
                    break;
                case "a war on a battle map":
                    game.joinArena(war, "Match");
                    break;
                default:
                    // This order is given directly and not through a screen, so the test raises
                    // the waiting flag itself.
                    client.UI.waiting = true;
                    game.createBrotherhood("Oak", "bro1", "FR", "");
                    break;
            }
        }
    }

    [Fact]
    public void A_late_answer_about_a_war_doesnt_take_him_to_its_battle_map_while_he_does_something_else()
    {
        Grow(palace: 5, barrack: 2, soldiers: 100);
        OpenList();
        var war = client.UI.ctlRTSEntranceUI.arenaList.list.First(static arena => arena.Text("arenaType") == "Match").Text("uaid");
        // An old toaster has to be gone first, since the test later asserts that none is shown.
        client.Until(() => game.r.isIdle && !client.Shows("toaster"), 30);

        // The server hears of the order and carries it out, but its answer is lost.
        LoseReplies(1);
        game.joinArena(war, "Match");
        client.Until(() => client.Shows("cutOffUI"), 30);
        client.Until(() => !client.Shows("waitUI"), 10);
        client.Advance(0.2);
        Assert.False(client.Shows("toaster"));
        CloseScreen();
        client.Advance(0.5);
        // He opens the shop before Mend, so the late answer finds him busy there.
        client.Click("mainUI/shopButton");
        Mend();
        client.Until(() => game.r.isIdle && player["orders"].Count == 0, 30);
        client.Advance(1);
        Assert.Equal((false, true), (client.UI.RTSUI.Active, client.Shows("shopBuildingUI")));

        // The war was joined all the same: it appears in his list, although the battle map didn't
        // open.
        client.Until(() => client.UI.ctlRTSEntranceUI.playerArenas.Count == 1, 30);
    }

    /// <summary>Both connections fail for a moment. The server then repeats its answer, but no longer knows that he is looking at the map.</summary>
    [Fact]
    public void A_war_that_he_enters_while_his_connections_fail_doesnt_stand_still()
    {
        Grow(palace: 5, barrack: 2, soldiers: 100);
        OpenList();
        var war = client.UI.ctlRTSEntranceUI.arenaList.list.First(static arena => arena.Text("arenaType") == "Match").Text("uaid");
        client.Until(() => game.r.isIdle, 30);
        LoseReplies(1);
        game.joinArena(war, "Match");
        // Looks into the server's own store, so the second connection is broken only after the
        // server has carried out the order.
        client.Until(() => server.World.Do(() => server.World.Store.Find("rounds", war)) is not null, 5);
        game.rtsX.commandFailed();
        client.Until(() => game.rtsX.isConnected, 10);
        client.Advance(0.1);
        Mend();
        client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, 30);
        // A map that gets no more news would keep this version, so only a higher one proves that
        // the war goes on.
        var version = game.activeArena["ctl"].Long("version");
        client.Until(() => game.activeArena["ctl"].Long("version") > version, 60);
    }

    /// <summary>The device is still storing the server's reply when the connection fails.</summary>
    [Fact]
    public void What_was_refused_to_him_isnt_carried_out_even_if_the_server_has_just_heard_of_it()
    {
        Grow(palace: 5, barrack: 2, soldiers: 100);
        player["material"].Set(("curPoints", 100_000), ("maxPoints", 100_000));
        Upload();
        var reply = new TaskCompletionSource();
        (wire.Delay, var requests) = (reply.Task, wire.Requests);
        client.UI.waiting = true;
        game.createBrotherhood("Oak", "bro1", "FR", "");
        Go(() => wire.Requests > requests);
        // While the test holds the gate, a job that needs it can't finish storing the reply.
        lock (Database.gate)
        {
            (wire.Delay, wire.Reply) = (Task.CompletedTask, static _ => []);
            reply.SetResult();
            Go(() => game.nonBlockingRunning);
            game.r.initRTSData();
            Go(() => !client.UI.waiting);
        }
        Mend();
        client.Until(() => game.r.isIdle && player["orders"].Count == 0, 30);
        client.Beat();
        Assert.Equal((100_000, ""), (Stock("material"), game.getUBID()));
    }

    [Fact]
    public void He_cant_play_on_in_a_session_that_is_ending_even_if_a_slow_disk_delays_the_end()
    {
        using var disk = new ManualResetEventSlim();
        RestartServer(() =>
        {
            game.tellSoon();
            client.Until(() => client.Shows("cutOffUI"), 30);
            Nucleus.addGear(new Gear("method", disk.Wait));
            game.Run(game.logoutGame());
            var until = client.Stage.Clock.Seconds + 6;
            Go(() => client.Stage.Clock.Seconds > until);
            // Kept in a variable and asserted only after Set, so that a failure can't leave the
            // gear waiting for the disk.
            var waits = client.Shows("waitUI");
            disk.Set();
            Assert.True(waits);
        });
    }

    /// <summary>Lets time pass, but doesn't wait for the game's jobs.</summary>
    private void Go(Func<bool> isDone)
    {
        // Each round advances one frame and sleeps 2 ms, which gives other threads time to work.
        // The limit of 1500 frames thus means at least three real seconds. A condition that
        // already holds costs no frame.
        for (var frames = 0; !isDone(); frames++)
        {
            Assert.True(frames < 1500);
            client.Stage.Advance(Clock.FrameLength);
            Thread.Sleep(2);
        }
    }
}
