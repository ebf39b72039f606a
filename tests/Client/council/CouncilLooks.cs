/*
 * Lists the states of the mission window and its rules, with running, finished and missing
 * missions and with full and empty ranks. Begin prepares the three policies that have missions,
 * and a second step opens the tab. Ranks are handed straight to the game's callback, after the tab
 * is open, so no server has to answer.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class CouncilLooks() : Looks(
[
    new("missionUI", "one mission", game => Begin(game, 4), game => game.Press("missionUI/missionTab")),
    new("missionUI", "all missions", game =>
    {
        Begin(game, 4, 8, 14);
        /// <summary>
        /// Comes after Begin, so that the third run is already set up. The third mission, policy
        /// 14, gets no points here.
        /// </summary>
        game.d.db["missions"]["policy4"].Set(("curPoints", 275), ("s1Claimed", true));
        game.d.db["missions"]["policy8"].Set(("curPoints", 900), ("s1Claimed", true), ("s2Claimed", true), ("s3Claimed", true));
    }, game => game.Press("missionUI/missionTab")),
    new("missionUI", "joined during the mission", game =>
    {
        Begin(game, 8);
        // Begin dates the start 3,600,000 before the server's time, so joining now falls within
        // the mission.
        game.d.db["brotherhood"]["members"][game.d.uuid].SetField("joined", game.d.serverTime);
    }, game => game.Press("missionUI/missionTab")),
    new("missionUI", "over", game =>
    {
        // Without any index the list is empty, and all three missions have ended.
        Begin(game);
        game.d.db["missions"]["policy14"].SetField("curPoints", 205);
    }, game => game.Press("missionUI/missionTab")),
    new("missionUI", "no mission", game => Begin(game), game => game.Press("missionUI/missionTab")),
    new("missionUI", "ranks without a mission", game => Begin(game), game => game.Press("missionUI/rankTab")),
    new("missionUI", "no ranks yet", game => Begin(game, 4), game =>
    {
        game.Press("missionUI/rankTab");
        // A successful answer with three empty lists, which isn't the same as having no answer
        // yet.
        game.getMissionRanksCallback(new BSONObject("""{"request":"success","missionPlayerRank":[],"missionBrotherhoodRank":[],"missionNationRank":[]}"""));
    }),
    .. from kind in new[] { "player", "brotherhood", "nation" }
       select new Look("missionUI", kind + " ranks", game => Begin(game, 4, 8, 14), game =>
       {
           // The tab for ranks comes first, then the one for the kind: "nation" presses
           // "missionUI/nationRankTab". All three kinds get the same answer.
           game.Press("missionUI/rankTab");
           game.Press($"missionUI/{kind}RankTab");
           Rank(game);
       }),
    new("missionInfoUI", "rules"),
])
{
    /// <summary>Starts the third run of each given mission. The other missions are over.</summary>
    private static void Begin(DataEngine game, params int[] running)
    {
        // With only 8 given, policy 8 has status 1 and ends in 50,000,000, while 4 and 14 have
        // status 0 and ended 1000 ago. All three are in run 3.
        foreach (var index in new[] { 4, 8, 14 })
            game.d.db["councils"]["current"]["policies"]["policy" + index].Set(
                ("status", running.Contains(index) ? 1 : 0), ("funcNum", 3), ("funcStart", game.d.serverTime - 3_600_000), ("funcEnd", game.d.serverTime + (running.Contains(index) ? 50_000_000 : -1000)));
        // Has to follow the loop, so that it finds the run numbers of all three policies.
        game.checkMissionFuncNum();
    }

    // Three dollar signs mean that only triple braces insert a value, so the braces of the JSON
    // can stand as they are. The fourth player gets the name of the game's own player, which puts
    // the player's own row among the others. Only the first one has a brotherhood, so rows with
    // and without one are both shown.
    private static void Rank(DataEngine game) => game.getMissionRanksCallback(new BSONObject($$$"""
        {"request":"success",
         "missionPlayerRank":[{"nation":"FR","username":"Konstantin der Eroberer","score":1230,"brotherhood":{"brotherhoodIcon":"bro4","brotherhoodName":"Keepers of the Lantern"}},
          {"nation":"US","username":"Iron Wolf","score":905},{"nation":"JP","username":"花子","score":640},{"nation":"DE","username":"{{{game.u.getPlayerName()}}}","score":95},{"nation":"UK","username":"Fox","score":5}],
         "missionBrotherhoodRank":[{"brotherhoodNation":"FR","brotherhoodIcon":"bro4","brotherhoodName":"Keepers of the Lantern","score":5230},
          {"brotherhoodNation":"US","brotherhoodIcon":"bro7","brotherhoodName":"Washington Guard","score":4100},{"brotherhoodNation":"JP","brotherhoodIcon":"bro9","brotherhoodName":"東京","score":300},
          {"brotherhoodNation":"DE","brotherhoodIcon":"bro12","brotherhoodName":"Berlin Guard","score":25}],
         "missionNationRank":[{"nation":"FR","score":15230},{"nation":"US","score":12000},{"nation":"VC","score":900},{"nation":"DE","score":25}]}
        """));
}
