/*
 * Counts how often the game's periodic work runs when a stage is advanced frame by frame. The
 * nested Game replaces the periodic methods with counters in Calls and silences the managers that
 * would otherwise run along. The constructor puts it on the stage, and each test then steps
 * through Frames and compares the counts.
 */
using System.Collections;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class PeriodTests
{
    private sealed class Game : DataEngine
    {
        /// <summary>
        /// A key appears with its first call, so tests ask ContainsKey for work that hasn't run
        /// yet; reading a missing key would throw.
        /// </summary>
        public readonly Dictionary<string, int> Calls = [];

        public Game()
        {
            d = new Database { i = this, db = new XSONObject("""{"playerInfo":{"serverTime":1,"prestige":0,"prestigeLv":0},"tasks":{"task12":{"done":0}}}""") };
            (u, sync, bcm, hpm, bm) = (new UIEngine(), new Quiet { i = this }, new Banners(), new Hints(), new Buffs());
            // Quests gets Count as a delegate, because a nested class has no access to the
            // instance of Game around it.
            tk = new Quests(Count);
            (enableFinished, enableFrameUpdate, allowInit) = (true, true, false);
        }

        public override void OnCreated() { }
        public override void OnEnabled() { }
        public override void checkBattleStatus() => Count("frame");
        public override void checkAttackReports() { }
        public override void checkAICD() => Count("second");
        public override void checkArenaReset() { }
        public override void updateQuests() => Count("30 seconds");
        public override void buildScrollItemCache() => Count("loot");

        public override IEnumerator checkUnvalidCitiesData(BSONObject par)
        {
            // The body of an iterator runs only when it is stepped, so this counts checks that
            // were really started, not mere calls of the method.
            Count("cities");
            yield break;
        }

        private void Count(string what) => Calls[what] = Calls.GetValueOrDefault(what) + 1;

        private sealed class Quiet : Sync { public override void frameUpdate() { } }
        private sealed class Banners : BroadcastManager { public override void update() { } }
        private sealed class Hints : HelpManager { public override void update() { } }
        private sealed class Buffs : BuffManager { public override void update() { } }

        private sealed class Quests(Action<string> count) : Client.Task
        {
            public override void guideTask() => count("guide");
            public override void update() => count("5 seconds");
        }
    }

    private readonly Stage stage = new();
    private readonly Game game = new();

    public PeriodTests()
    {
        new SceneObject(stage, "game").Add(game);
        // This step isn't counted as a frame: after 4650 frames in the first test, the "frame"
        // count is exactly 4650.
        stage.Advance(0);
    }

    [Fact]
    public void A_period_takes_one_frame_longer_than_the_given_time()
    {
        Frames(1);
        Assert.Equal(1, game.Calls["loot"]);
        Frames(29);
        Assert.False(game.Calls.ContainsKey("second"));
        Frames(1);
        Assert.Equal(1, game.Calls["second"]);
        // With the 31 frames before, this makes 31 * 150 = 4650 frames, or 150 periods of a
        // second. Dividing by 5 and by 30 gives the 30 and 5 calls of the slower work.
        Frames(31 * 149);
        Assert.Equal((4650, 150, 150, 30, 5), (game.Calls["frame"], game.Calls["second"], game.Calls["guide"], game.Calls["5 seconds"], game.Calls["30 seconds"]));
        Assert.False(game.Calls.ContainsKey("cities"));
        Frames(1400);
        Assert.Equal((1, 2), (game.Calls["cities"], game.Calls["loot"]));
    }

    [Fact]
    public void The_check_for_outdated_cities_is_postponed_for_one_period_if_the_world_war_is_on_the_screen()
    {
        // The first check falls due within the first 910 frames, while the war is on the screen,
        // and is skipped.
        game.u.worldWarUI = new SceneObject(stage, "war");
        game.turtleTickMax = 30;
        Frames(910);
        game.u.worldWarUI.Active = false;
        // The skipped check isn't made up for as soon as the war is hidden. It comes with the next
        // period, between frames 1791 and 1810.
        Frames(880);
        Assert.False(game.Calls.ContainsKey("cities"));
        Frames(20);
        Assert.Equal(1, game.Calls["cities"]);
    }

    [Fact]
    public void Nothing_runs_while_the_games_updates_are_turned_off()
    {
        game.enableFrameUpdate = false;
        Frames(100);
        Assert.Empty(game.Calls);
        // The tick stands still as well, so the time spent turned off doesn't count towards a
        // period.
        Assert.Equal(0, game.tick);
    }

    private void Frames(int count)
    {
        // Frames are stepped one at a time, since the periods are counted in frames and one long
        // step would not be the same.
        for (var frame = 0; frame < count; frame++) stage.Advance(Clock.FrameLength);
    }
}
