/*
 * Checks what Sync uploads, when it does so, and how it applies replies. Each test changes the
 * tree of a SyncedGame, which also plays the server: Heartbeat() queues a command, removes it as
 * answered and returns the "playerData" that was sent, while Reply() feeds an answer back. Tests
 * that call sync.heartbeatThread() directly leave the command in the queue until Link.Answer().
 * Timing is driven by hand through periodUpdate, frameUpdate and OnFixedStep, so no test waits for
 * real time.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// Nucleus and the memory key in XSONObject are static, so tests of this kind must not run side by
/// side. xUnit runs the classes of one collection one after another.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class SyncTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so each one starts with a
    /// fresh database and an empty list of sent commands.
    /// </summary>
    private readonly SyncedGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_heartbeat_uploads_the_current_content_of_marked_parts_and_the_next_one_doesnt_repeat_it()
    {
        game.sync.setBuilding();
        game.sync.setScroll("scroll1");
        game.At("buildings").SetField("palaceLv", 2);
        game.At("playerInfo.money.curPoints").SetNumber(77);

        var told = game.Heartbeat();
        Assert.True(told["withBuilding"].b);
        Assert.Equal(2, told["buildings"]["palaceLv"].n);
        Assert.Equal(77, told["money"]["curPoints"].n);
        Assert.Equal(1, told["scrolls"]["scroll1"]["lv1Count"].n);
        Assert.Equal(("EN", 1), (game.preferLng, told["ENVersion"].n));
        Assert.False(told.HasField("units"));

        // The marks were used up by the first heartbeat, so buildings and scrolls are gone. Money
        // needs no mark and is sent both times.
        told = game.Heartbeat();
        Assert.False(told["withBuilding"].b);
        Assert.False(told.HasField("buildings") || told.HasField("scrolls"));
        Assert.Equal(77, told["money"]["curPoints"].n);
    }

    [Fact]
    public void Changes_are_saved_in_the_same_step_and_uploaded_soon_even_if_no_code_asks_for_it()
    {
        // No set method is called in this test, so an upload can only come from changes that were
        // noticed in the tree itself.
        game.allowManualSync = false;
        game.Heartbeat();
        game.OnFixedStep();
        Assert.Equal(0, game.Saves);

        game.At("units.navy.own").SetNumber(3);
        game.At("interact.kingCoin").SetNumber(8);
        game.At("playerInfo.king.chests").SetNumber(2);
        game.At("playerInfo").Set(("goldenEra", 7), ("onlyHere", 1));
        game.OnFixedStep();
        // The four changes above share one save, and the second step finds nothing new to save.
        game.OnFixedStep();
        Assert.Equal(1, game.Saves);
        Nucleus.init();
        var steps = 0;
        while (game.sync.allowHeartbeat && steps < 100)
        {
            game.sync.periodUpdate();
            steps++;
        }
        // At 50 steps a second, 25 steps are half a second. The margin of one step allows for
        // rounding in the timer.
        Assert.InRange(steps, 24, 26);
        Nucleus.init();
        var told = game.Heartbeat();
        // Uploading units also sends "resetMilitaryReduce" and sets the local militaryReduce,
        // which starts at 30, to 0. The two belong together: without units, the field is absent,
        // as checked further down.
        Assert.Equal((3, 0, 8, 2, 7), (told["units"]["navy"]["own"].n, told["resetMilitaryReduce"].n, told["interact"]["kingCoin"].n, told["king"]["chests"].n, told["goldenEra"].n));
        Assert.Equal(0, game.Number("playerInfo.militaryReduce"));
        // Only known fields of "playerInfo" are uploaded, so "onlyHere" is saved but not sent. A
        // changed kingCoin doesn't bring the messages along.
        Assert.False(told.HasField("buildings") || told["interact"].HasField("messages") || told.HasField("onlyHere"));

        // Changes that come from the server are saved at once, and not sent back.
        game.Reply();
        game.OnFixedStep();
        Assert.Equal(2, game.Saves);
        told = game.Heartbeat();
        Assert.False(told.HasField("units") || told.HasField("king") || told.HasField("goldenEra") || told.HasField("resetMilitaryReduce"));

        // Changes to resources and to stored times wait for the next save. Any other change in "playerInfo" is saved at once.
        game.At("playerInfo.money.curPoints").SetNumber(1);
        game.At("playerInfo").SetField("lastServerTime", 1);
        game.OnFixedStep();
        Assert.Equal(2, game.Saves);
        game.At("playerInfo.gem").SetNumber(1);
        game.OnFixedStep();
        Assert.Equal(3, game.Saves);
    }

    /// <summary>Servers store the player's items only if the flag "withPlayerItems" comes with them.</summary>
    [Fact]
    public void The_players_items_are_uploaded_with_their_flag_after_they_were_marked_or_changed()
    {
        game.Heartbeat();
        game.sync.setPlayerItems();
        // The flag has to be the last key at this point, so the position is checked and not just
        // its presence.
        Assert.Equal("withPlayerItems", game.sync.playerData.keys[^1]);
        Told(0, game.Heartbeat());
        game.At("playerInfo.items.box1").SetNumber(2);
        Told(2, game.Heartbeat());
        Assert.False(game.Heartbeat().HasField("withPlayerItems"));

        // The "?." turns a missing flag into null, so the comparison fails with both values shown
        // instead of a null reference.
        static void Told(int boxes, BSONObject told) => Assert.Equal((true, boxes), (told["withPlayerItems"]?.b, told["playerItems"]["box1"].n));
    }

    [Fact]
    public void An_upload_ends_with_the_list_of_disabled_hints_if_there_is_one()
    {
        Assert.False(game.Heartbeat().HasField("helpDisable"));
        game.At("playerInfo").SetField("helpDisable", new XSONObject("{\"HelpArenaRule1\":true}"));
        game.sync.initPlayerData();
        Assert.Equal("helpDisable", game.sync.playerData.keys[^1]);
        Assert.True(game.Heartbeat()["helpDisable"]["HelpArenaRule1"].b);
    }

    [Fact]
    public void A_heartbeat_that_cant_be_queued_leaves_its_changes_to_the_next_one()
    {
        game.sync.setBuilding();
        game.sync.heartbeatThread();
        game.sync.setUnits();
        game.sync.setItem("item1");
        // The first command is still unanswered in the queue, so this second attempt sends
        // nothing. The marks for units and item1 must survive it.
        game.sync.heartbeatThread();
        Assert.Single(game.Link.Sent);
        game.Link.Answer();

        (game.Link.Failure, game.sync.allowHeartbeat, game.d.timer) = (new IOException(), false, 33);
        Assert.Throws<IOException>(game.sync.heartbeatThread);
        // A failed attempt has to open the way again, or periodUpdate would never start another
        // heartbeat. The timer returns to 0, so the next regular one is a full interval away.
        Assert.True(game.sync.allowHeartbeat);
        Assert.Equal(0, game.d.timer);

        game.Link.Failure = null;
        var told = game.Heartbeat();
        Assert.Equal((10, 1, 0), (told["units"]["lightInfantry"]["own"].n, told["items"]["item1"]["count"].n, told["resetMilitaryReduce"].n));
        Assert.Equal(0, game.Number("playerInfo.militaryReduce"));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_change_made_while_a_heartbeat_is_being_built_isnt_lost(bool isMarked)
    {
        game.allowManualSync = isMarked;
        // Each change is sent only once: if neither the heartbeat that is being built nor the next one contains it, it is lost.
        const int Entries = 30;
        // The filler makes the units part slow to build, which gives the changes below a better
        // chance of falling into the middle of it.
        for (var id = 0; id < 1000; id++) game.At("units").SetField("filler" + id, id);
        for (var id = 0; id < Entries; id++) game.At("scrolls").SetField("s" + id, 0);
        // These play the server's memory: the last units part received, and the last value
        // received for each scroll.
        var (units, entries) = ("", new long[Entries]);
        for (var round = 1; round <= 200; round++)
        {
            game.sync.setUnits();
            var beside = new Thread(() => Store(game.Heartbeat()));
            beside.Start();
            for (var id = 0; id < Entries; id++)
                lock (Database.gate)
                {
                    game.At("scrolls").SetField("s" + id, round);
                    game.sync.setScroll("s" + id);
                    // The units change once a round, after a different scroll each time: in round
                    // 31, 31 % 30 = 1, so after s1. This moves the change across the building of
                    // the heartbeat.
                    if (id != round % Entries) continue;
                    game.At("units.navy.own").SetNumber(round);
                    game.sync.setUnits();
                }
            // The first heartbeat must be stored before the second begins, or older values could
            // overwrite newer ones.
            beside.Join();
            Store(game.Heartbeat());
            Assert.Equal(round, new BSONObject(units)["navy"]["own"].n);
            Assert.All(entries, entry => Assert.Equal(round, entry));
        }

        void Store(BSONObject told)
        {
            if (told["units"] is { } part) units = part.ToString();
            // A scroll that isn't in this heartbeat keeps its earlier value, so a lost change
            // shows up as an old round number.
            for (var id = 0; id < Entries; id++) entries[id] = told["scrolls"]?["s" + id]?.n ?? entries[id];
        }
    }

    [Fact]
    public void Everything_is_uploaded_after_a_refusal_and_at_each_start()
    {
        game.sync.heartbeatInit();
        Complete(game.Told);
        game.Link.Answer();
        Assert.False(game.Heartbeat().HasField("units"));

        // This puts the game in the state of waiting for a reply. The refusal has to end that
        // state, and its "newGameSettings" must be ignored: the version stays 1, not 9.
        game.sync.allowHeartbeat = false;
        game.sync.heartbeatCallbackThread(new BSONObject("{\"request\":\"failed\",\"failReason\":\"serviceUnavailable\",\"newGameSettings\":{\"version\":9}}"));
        Assert.Equal(["serviceUnavailable"], game.Shown);
        Assert.True(game.sync.allowHeartbeat);
        Assert.Equal(1, game.Number("gameSettings.version"));
        Complete(game.Heartbeat());

        static void Complete(BSONObject told) => Assert.All(
            ["buildings", "scrolls", "compoundScrolls", "items", "units", "intel", "strategies", "buff", "missions", "bet", "civilizations", "tasks", "king", "playerItems", "interact"],
            part => Assert.True(told.HasField(part), part));
    }

    /// <summary>The game's own server is on the same disk, so each deed of the player would be followed by a refusal.</summary>
    [Fact]
    public void Whoever_knows_that_his_city_cant_be_saved_isnt_told_again_by_each_heartbeat()
    {
        game.d.isUnsaved = true;
        foreach (var reason in new[] { "serviceUnavailable", "multiLogin" }) game.sync.heartbeatCallbackThread(Row.Of(("request", "failed"), ("failReason", reason)));
        Assert.Equal(["multiLogin"], game.Shown);
    }

    [Fact]
    public void While_the_game_switches_accounts_nothing_is_uploaded_and_a_late_reply_changes_nothing()
    {
        game.d.beginNewKeys();
        // The key that masks numbers changes while the old tree is still loaded. The tree below is
        // built after that, so its numbers fit the new key.
        XSONObject.memkey++;
        game.sync.heartbeatThread();
        Assert.Empty(game.Link.Sent);

        game.d.db = new BSONObject("{\"battles\":{\"gloryMedals\":1}}").ToXSONObject();
        game.Reply();
        // The reply carries 7 medals, so the 1 shows that it wasn't applied.
        Assert.Equal("{\"gloryMedals\":1}", game.At("battles").ToBSONObject().ToString());
    }

    [Theory]
    [InlineData("", "{}", "{}")]
    [InlineData("b1", "{}", "get")]
    [InlineData("b1", "{\"members\":{\"me\":{\"president\":0}}}", "get")]
    [InlineData("b1", "{\"members\":{\"me\":{\"president\":1}}}", "upload")]
    public void Members_fetch_their_brotherhoods_data_and_its_president_uploads_it(string ubid, string brotherhood, string mode)
    {
        // This second game finds the memory key already set, so disposing of it leaves the key in
        // place for the first.
        using var member = new SyncedGame(ubid, brotherhood);
        member.Heartbeat();
        var told = member.Link.Sent[0]["brotherhoodData"];
        Assert.Equal(mode, told["mode"]?.str ?? told.ToString());
        Assert.Equal(mode == "upload", told.HasField("barrackUpgrading"));
    }

    [Fact]
    public void Changes_to_the_brotherhoods_scrolls_and_items_are_added_up_and_the_total_is_never_negative()
    {
        using var president = new SyncedGame("b1", "{\"members\":{\"me\":{\"president\":1}}}");
        president.sync.setBrotherhoodScroll(3, 2, 5);
        president.sync.setBrotherhoodScroll(3, 2, -2);
        president.sync.setBrotherhoodItem(7, 1);
        president.sync.setBrotherhoodItem(7, -9);
        president.Heartbeat();
        var told = president.Link.Sent[0]["brotherhoodData"];
        // Scrolls: 5 - 2 = 3. Items: 1 - 9 = -8, which is raised to 0.
        Assert.Equal("{\"scroll3\":{\"lv2Count\":3}} {\"item7\":{\"count\":0}}", told["scrolls"] + " " + told["items"]);
    }

    [Fact]
    public void A_single_heartbeat_starts_when_the_interval_has_passed_since_the_last_reply()
    {
        Nucleus.init();
        var steps = 0;
        while (game.sync.allowHeartbeat) Step();
        Assert.InRange(steps, 33 * 50 - 1, 33 * 50 + 1);
        Assert.Single(Nucleus.waitingQueue);

        // Without a reply, 80 seconds pass. No second heartbeat is queued, but a timeout is
        // reported every 39 seconds, at 39 and 78.
        for (steps = 0; steps < 80 * 50;) Step();
        Assert.Single(Nucleus.waitingQueue);
        Assert.Equal([39L, 78L], game.Events.Where(e => e.Category == "HeartbeatTimeout").Select(e => e.Value));

        game.Reply();
        Assert.Equal((true, 0f), (game.sync.allowHeartbeat, game.d.timer));
        Nucleus.init();

        void Step()
        {
            game.sync.periodUpdate();
            steps++;
        }
    }

    [Fact]
    public void The_players_deeds_are_uploaded_together_half_a_second_later()
    {
        Nucleus.init();
        game.syncLocalDB();
        Assert.Equal(10, Steps(10));
        game.syncLocalDB();
        // With the 10 steps before, this makes about 25, so the second deed joins the wait and
        // doesn't restart it.
        Assert.InRange(Steps(100), 14, 16);
        game.Heartbeat();

        // If the player does something while the reply is on its way, another heartbeat follows the reply at once.
        game.syncLocalDB();
        // Thirty steps outlast the half second, so the heartbeat is already due when the reply
        // arrives.
        for (var step = 0; step < 30; step++) game.sync.periodUpdate();
        game.Reply();
        Assert.Equal(1, Steps(100));
        game.Heartbeat();

        // Changes from the server aren't sent back, and what can't be sent isn't tried again in every step.
        game.Reply();
        // A result equal to the limit means that no heartbeat began earlier. The limit of 1600
        // stays below the regular interval of 33 * 50 = 1650 steps.
        Assert.Equal(1600, Steps(1600));
        game.syncLocalDB();
        game.Link.Failure = new IOException();
        Assert.Throws<IOException>(game.sync.heartbeatThread);
        Assert.Equal(1600, Steps(1600));
        Nucleus.init();

        // Counts the steps until a heartbeat begins, up to the given number.
        int Steps(int most)
        {
            var steps = 0;
            do game.sync.periodUpdate();
            while (++steps < most && game.sync.allowHeartbeat);
            return steps;
        }
    }

    [Fact]
    public void The_servers_clock_keeps_fractions_of_milliseconds_and_everything_is_uploaded_again_from_time_to_time()
    {
        for (var frame = 0; frame < 300; frame++) game.sync.frameUpdate();
        // 300 frames of a thirtieth of a second are 10,000 ms. Dropping the fraction of each frame
        // would give 300 * 33 = 9,900.
        Assert.Equal(SyncedGame.Start + 10_000, game.d.serverTime);
        Assert.Equal(game.d.serverTime, game.Number("playerInfo.serverTime"));
        Assert.Equal(2, game.Number("playerInfo.prestigeLv"));

        // The full upload was scheduled in frame 102, at 102 * 100 / 3 = 3,400 ms, and the next is
        // due 8,640,000 ms (2.4 hours) later. The heartbeat below therefore contains tasks that
        // nobody marked.
        Assert.Equal(SyncedGame.Start + 102 * 100 / 3 + 8_640_000, game.Number("playerInfo.nextFullHearbeat"));
        Assert.True(game.Heartbeat().HasField("tasks"));
    }
}
