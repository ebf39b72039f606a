/*
 * Supplies `Looks` with the states of the war screens, each as a UI object's name, a label and an
 * action that prepares the game. Most entrance and confirmation entries start from the same sample
 * list of arenas and then change one detail, so the list has to be built before the change. The
 * war-end entries pass a letter as JSON, from which a matching table of standings is made.
 * `MarchTests` uses the same helpers and relies on the order and numbers of the sample list.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class RealTimeLooks() : Looks(
[
    new("mainButtonsUI", "map", game => game.OpenArena()),
    new("mainButtonsUI", "over", game => game.OpenArena()["ctl"].SetField("until", game.d.serverTime - 1)),
    new("warEndUI", "victory", game => game.EndWar("""{"rank":"1","rewards":{"gem":30},"paid":{"money":9490,"material":3298}}""")),
    new("warEndUI", "prize", game => game.EndWar("""{"rank":"2","rewards":{"gem":6},"paid":{"money":28000,"timeSand":1000}}""")),
    new("warEndUI", "a throne", game => game.EndWar("""{"rank":"1","rewards":{"gem":60},"throne":"chancellor"}""")),
    new("warEndUI", "no prize", game => game.EndWar("""{"rank":"14","paid":{"money":12345678,"material":2345678,"timeSand":123456,"civilizationRes":12345}}""")),
    new("warEndUI", "fourth victory of the day", game => game.EndWar("""{"rank":"1","prizesWon":1}""")),
    new("rtsEntranceUI", "arenas", game => game.ListArenas()),
    new("rtsEntranceUI", "last war too easy", game =>
    {
        game.ListArenas();
        /// <summary>
        /// Index 1 is the `Match` entry. The mark has to follow `ListArenas`, which replaces the
        /// whole list.
        /// </summary>
        game.u.ctlRTSEntranceUI.arenaList[1].SetField("lastTooEasy", true);
    }),
    new("rtsEntranceUI", "a friend's war", game =>
    {
        game.ListArenas();
        game.u.ctlRTSEntranceUI.arenaList[1].Set(("playerCount", 1), ("friend", "Großmütterchen Ilse"));
    }),
    new("rtsEntranceUI", "poor", game =>
    {
        game.ListArenas();
        game.d.db["battles"].SetField("gloryMedals", 3);
        game.d.db["playerInfo"]["money"].SetField("curPoints", 7);
    }),
    new("rtsEntranceUI", "two begin soon", game =>
    {
        game.ListArenas();
        game.u.ctlRTSEntranceUI.arenaList = new XSONObject("[" + Match(3) + "]");
        // `ListArenas` empties the countdowns, so they are set after it. In milliseconds from now,
        // they leave 7:05 for the world and 1:02 for the nation.
        game.u.ctlRTSEntranceUI.countdownArenas = XSONObject.obj.With(("World", game.d.serverTime + 425_000), ("Nation", game.d.serverTime + 62_000));
    }),
    new("rtsEntranceUI", "wars between two sides", game =>
    {
        game.ListArenas();
        game.u.ctlRTSEntranceUI.arenaList = new XSONObject("""
            [{"uaid":"n","arenaType":"NationWar","playerCount":61,"unionKey":"FR:DE"},
             {"uaid":"b","arenaType":"BroWar","playerCount":44,"bro1Info":{"brotherhoodIcon":"bro4","brotherhoodName":"Keepers of the Lantern"},"bro2Info":{"brotherhoodIcon":"bro9","brotherhoodName":"王者之盟"}}]
            """);
    }),
    new("joinConfirmUI", "for honor", game => game.AskFor("World")),
    new("joinConfirmUI", "too poor", game =>
    {
        game.AskFor("Nation");
        game.d.db["playerInfo"]["material"].SetField("curPoints", 12);
    }),
])
{
    // Returns a bare object without brackets, so that it can stand alone in a list or between
    // other entries.
    internal static string Match(int players) => $$"""{"uaid":"match-9","arenaType":"Match","playerCount":{{players}},"maxCount":24}""";
}

/// <summary>The list of arenas as a server sends it. The player is in the world's arena.</summary>
public static class SampleArenaList
{
    public static void ListArenas(this DataEngine game)
    {
        var entrance = game.u.ctlRTSEntranceUI;
        // Keep the order World, Match, Nation, because callers pick entries by index. The nation's
        // 44,569,000 ms are the 12:22:49 that a test expects to read.
        entrance.arenaList = new XSONObject($$"""
            [{"uaid":"world-1","arenaType":"World","playerCount":31,"maxCount":500,"until":{{game.d.serverTime + 231_400_000}}},{{RealTimeLooks.Match(0)}},
             {"uaid":"FR-1","arenaType":"Nation","nationAB":"{{game.getPlayerNation()}}","playerCount":30,"maxCount":500,"rivals":9000000,"until":{{game.d.serverTime + 44_569_000}}}]
            """);
        (entrance.playerArenas, entrance.countdownArenas) = (XSONObject.obj.With(("world-1", 1)), XSONObject.obj);
        game.initRTSDataReceieved = true;
    }

    /// <summary>Ends the war on the sample arena's map, and shows what the given letter says about the player's result.</summary>
    public static void EndWar(this DataEngine game, string mail)
    {
        game.OpenArena()["ctl"].SetField("until", game.d.serverTime - 1);
        var told = new XSONObject(mail);
        // The letter must contain a whole number as `rank`, or parsing throws.
        var own = int.Parse(told.Text("rank"));
        var others = new XSONObject("""[{"username":"Mirabel","nation":"US","brotherhood":{"brotherhoodIcon":"bro4"}},{"username":"SwiftAdmiral","nation":"JO"},{"username":"Graf Wolkenstein von Rabenfels","nation":"DE"}]""");
        // Gives the three rows consecutive places that include the player's: rank 1 or 2 yields 1
        // to 3, and rank 14 yields 12 to 14. Cities fall 7, 5, 3 and points 27, 18, 9.
        for (var at = 0; at < others.Count; at++) others[at].With(("place", Math.Max(own, 3) - 2 + at), ("cities", 7 - 2 * at), ("points", 27 - 9 * at));
        // The row at the player's own place gets his uuid but keeps its sample name. A rank below
        // 1 would match no row, and `First` would throw.
        others.list.First(other => other.Int("place") == own).SetField("uuid", game.d.uuid);
        game.u.warEndUI.Get<CtlWarEndUI>().show(told.With(("standings", others)));
    }

    public static void AskFor(this DataEngine game, string type)
    {
        game.ListArenas();
        // Takes the first arena of the given type, and throws if the sample list has none, as with
        // `BroWar`.
        game.u.ctlRTSEntranceUI.rtsJoinConfirmUI.sourceData = game.u.ctlRTSEntranceUI.arenaList.list.First(arena => arena.Text("arenaType") == type);
    }
}
