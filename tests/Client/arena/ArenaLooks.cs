/*
 * Lists the states in which the arena's screens are shown, for the base class Looks. Each entry
 * names a screen and a state and has a step that changes the game's data; "ranking" also presses a
 * tab. Several entries start from Challenge and then overwrite part of what it set.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class ArenaLooks() : Looks(
[
    new("battleEntranceUI", "arena locked", game => game.d.db["buildings"].SetField("palaceLv", 1)),
    new("arenaUI", "waiting", game => game.arenaMatchData = null),
    new("arenaUI", "offer", Challenge),
    new("arenaUI", "dear", game =>
    {
        /// <summary>
        /// Must come first, because Challenge sets attackTimes to 1 and arenaNextReward to 0, which
        /// the next line replaces.
        /// </summary>
        Challenge(game);
        game.d.db["playerInfo"]["arena"].Set(("attackTimes", 8), ("arenaNextReward", game.d.serverTime + 9_000_000));
        game.d.db["playerInfo"]["timeSand"].SetField("curPoints", 0);
    }),
    new("arenaUI", "first", game =>
    {
        Challenge(game);
        game.arenaMatchData.Set(("arenaRank", 1), ("matchData", XSONObject.obj));
    }),
    new("arenaUI", "ranking", game =>
    {
        var places = BSONObject.arr;
        for (var place = 1; place <= 30; place++)
        {
            // Names get 4 to 23 letters, within the 24 of the full text: place 19 gives 23, place
            // 20 gives 4.
            places.Add(Row.Of(("rank", place), ("nation", place % 3 == 0 ? "DE" : "JP"), ("username", place == 4 ? game.u.getPlayerName() : "Maximilian von Rotenburg"[..(4 + place % 20)])));
            if (place % 2 == 0) places[place - 1].AddField("brotherhood", Row.Of(("brotherhoodIcon", "bro7"), ("brotherhoodName", "Knights of the Eastern Gate")));
        }
        game.rankData = Row.Of(("arenaRank", places));
    }, game => game.Press("arenaUI/rankTab")),
])
{
    private static void Challenge(DataEngine game)
    {
        game.MeetOpponents();
        var (offered, rival) = (XSONObject.obj, game.arenaMatchData["matchData"]["rival"]);
        // Makes five opponents, at places 241, 253, 265, 277 and 289. Each needs its own clone, or
        // they would share one arenaRank.
        for (var place = 241; place <= 289; place += 12) offered.AddField("rival" + place, rival.deepClone().With(("arenaRank", place)));
        game.arenaMatchData.Set(("arenaRank", 301), ("arenaSize", 301), ("matchData", offered));
        game.u.ctlArenaMatchUI.dataReceieved = true;
        game.d.db["playerInfo"]["arena"].Set(("arenaCoin", 1240), ("attackTimes", 1), ("arenaNextReward", 0));
    }
}
