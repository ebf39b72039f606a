/*
 * Prepares states of the ranking screen: no data yet, full lists, an opened chest and empty lists.
 * Rank builds 50 rows for each list and passes them to getRankCallback, so the data enters the
 * game by the same method as a reply. The looks for single lists then press the tab of that list,
 * and the empty ones pass a reply without rows instead of calling Rank.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class RankLooks() : Looks(
[
    new("rankUI", "waiting", game => (game.rankData, game.playerHonorRankReceived) = (null, false)),
    new("rankUI", "players", Rank),
    new("rankUI", "chest opened", game =>
    {
        Rank(game);
        /// <summary>
        /// This must follow Rank, which sets the field to 0. The value lies 14 hours, 24 minutes
        /// and 3 seconds ahead, in milliseconds.
        /// </summary>
        game.d.db["playerInfo"].SetField("honorNextReward", game.d.serverTime + 51_843_000);
    }),
    .. from list in new[] { "bro", "arena", "ww" } select new Look("rankUI", list, Rank, game => game.Press($"rankUI/{list}Tab")),
    .. from list in new[] { "bro", "ww" } select new Look("rankUI", "no " + list, game => game.getRankCallback(new BSONObject(
        """{"request":"success","playerHonorRank":1,"playerRank":[],"brotherhoodRank":[],"arenaRank":[],"worldDominationRank":[]}""")), game => game.Press($"rankUI/{list}Tab")),
])
{
    /// <summary>Fills all rankings as if the server had sent them, with the player and his brotherhood among the best.</summary>
    internal static void Rank(DataEngine game)
    {
        game.d.db["playerInfo"].SetField("honorNextReward", 0);
        string[] nations = ["DE", "JP", "US", "FR", "VC"], names = ["Maximilian von Rotenburg", "花子", "Iron Wolf", "Konstantin der Eroberer", "Fox"], emblems = ["Wölfe des Nordens", "東京", "Washington Guard"];
        var (players, brotherhoods, holders) = (BSONObject.arr, BSONObject.arr, BSONObject.arr);
        for (var place = 1; place <= 50; place++)
        {
            // The remainders repeat the short arrays over all 50 places, and the icons run from
            // bro1 to bro12: place 11 gets bro12, place 12 gets bro1. Place 3 is the player's own
            // brotherhood.
            var (nation, emblem) = (nations[place % nations.Length], Row.Of(("brotherhoodIcon", "bro" + (1 + place % 12)), ("brotherhoodName", place == 3 ? game.u.getBrotherhoodName() : emblems[place % emblems.Length])));
            var player = Row.Of(("rank", place), ("nation", nation), ("username", place == 4 ? game.u.getPlayerName() : names[place % names.Length]), ("gloryMedals", 23_650 - 410 * place));
            // Every fourth place, including the player's own at 4, has no brotherhood, so the list
            // shows rows of both kinds.
            players.Add(place % 4 == 0 ? player : player.With(("brotherhood", emblem)));
            // The emblem may already be nested in a player's row, so this list and the next add
            // their fields to copies.
            brotherhoods.Add(emblem.Copy().With(("rank", place), ("brotherhoodNation", nation), ("gloryMedals", 412_300 - 7300 * place)));
            holders.Add(emblem.Copy().With(("brotherhoodNation", nation), ("score", 1260 - 25 * place), ("occupied", BSONObject.arr)));
        }
        // The honor rank of 4 has to match the place that carries the player's name in the loop
        // above.
        game.getRankCallback(Row.Of(
            ("request", "success"), ("playerHonorRank", 4), ("playerRank", players), ("arenaRank", players.Copy()), ("brotherhoodRank", brotherhoods), ("worldDominationRank", holders)));
    }
}
