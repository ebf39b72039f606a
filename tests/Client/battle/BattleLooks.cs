/*
 * Lists the states in which the battle screens are to be seen. An entry names a screen and a state
 * and gives a function that prepares the game; where a button has to be pressed, a second function
 * does so. The preparations build on BattleScenes, often through the local Offer, which makes the
 * opponents and selects one. Making opponents also arms the player afresh, so his soldiers can be
 * changed only afterwards, while other changes must come before the offer that is to show them.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class BattleLooks() : Looks(
[
    new("battleEntranceUI", "open", game => game.GatherArmy()),
    new("battleEntranceUI", "no brotherhood", game => game.d.db["interact"].SetField("ubid", "")),
    new("battleEntranceUI", "cooldown", game => game.d.db["battles"].SetField("aiNextAvaiable", game.d.serverTime + 9_000_000)),
    .. from mode in new[] { "normal", "target", "campaign", "arena", "broWar" } select new Look("battleUI", mode, game => Offer(game, mode)),
    new("battleUI", "tired", game =>
    {
        game.d.db["playerInfo"]["pvpData"].SetField("currentStamina", 0);
        Offer(game, "normal");
    }),
    new("battleUI", "campaign, won before", game =>
    {
        // The campaign opponent must exist before its battle can be changed, and the offer comes
        // last to show the change.
        game.MeetOpponents();
        // The description of this battle is the longest in most languages.
        game.campaignBattleID = "battle7";
        game.aiOpp.SetField("battleID", "battle7");
        game.d.db["campaigns"].SetField("battle7", 2);
        game.Offer("campaign");
    }),
    new("battleUI", "all away", game =>
    {
        game.MeetOpponents();
        // MeetOpponents has just armed the player, so his soldiers can only be taken away now.
        foreach (var type in Names.Units) game.d.db["units"][type].SetField("own", 0);
        game.d.db["units"].SetField("broArmy", XSONObject.obj);
        game.ownArmies = new XSONObject("""{"52abcab2-0336-4621-95fc-de57144c3fbe":{"cavalry":{"own":300} } }""");
        game.Offer("arena");
    }),
    .. from stores in (string[][])[["civilizationRes"], ["material", "civilizationRes"], ["money", "material", "civilizationRes"]] select new Look("battleUI", $"{stores.Length} full", game =>
    {
        // At a high palace level, prices have many digits. In the first of these looks, the player has too little time sand to pay for a search.
        game.d.db["buildings"].SetField("palaceLv", 10);
        game.d.db["playerInfo"]["timeSand"].SetField("curPoints", stores.Length == 1 ? 20_000 : 200_000);
        // The opponents start as copies of the player, so they get these full stores too, except
        // for money and material, which are set anew for them.
        foreach (var store in stores) game.d.db["playerInfo"][store].SetField("curPoints", game.d.db.Long("playerInfo", store, "maxPoints"));
        Offer(game, "normal");
    }),
    new("battleUI", "much looted today", game =>
    {
        var day = game.d.db["playerInfo"]["dailyResourceControl"];
        // The next refresh is 2.5 hours away, so today's loot still counts, and it has reached the
        // maximum.
        day.Set(("nextRefresh", game.d.serverTime + 9_000_000), ("moneyLoot", day.Long("moneyMax")));
        Offer(game, "normal");
    }),
    new("battleUI", "council's bonus", game =>
    {
        game.d.db["councils"]["current"].SetField("brotherhoods", new XSONObject($$"""[{"ubid":"{{game.getUBID()}}","buff":900}]"""));
        game.bm.updateWorldWarBuff();
        Offer(game, "normal");
    }),
    new("battleUI", "searching", game => Offer(game, "normal"), game => game.Press("battleUI/tsMatchButton")),
    new("battleUI", "nobody", game => Offer(game, "normal"), game =>
    {
        // Starts a search, which is then ended by hand without an opponent.
        game.Press("battleUI/tsMatchButton");
        (game.u.waiting, game.u.ctlBattleUI.oppID) = (false, "");
    }),
    new("honorStageUI", "stages", game => Offer(game, "normal")),
    .. from report in new[] { "won", "lost", "campaign" }.Index() select new Look("attackReportUI", report.Item, game =>
    {
        game.FightBattles();
        // A name's position picks the report, so the names must keep the order in which
        // FightBattles adds its reports.
        game.u.ctlMessageUI.activeAttackURID = game.getAttackReportByIndex(report.Index).Text("urid");
    }),
    new("attackReportUI", "arena", game =>
    {
        game.FightBattles();
        game.getAllAttackReports()[0].Set(("mode", "arena"), ("lootScrolls", XSONObject.arr), ("lootItems", XSONObject.arr));
    }),
    .. from report in new[] { "lost", "held" }.Index() select new Look("defenseReportUI", report.Item, game =>
    {
        game.FightBattles();
        // The sides are swapped here: the player's victory at 0 is a lost defense, his defeat at 1
        // a held one.
        game.u.ctlMessageUI.activeDefenseURID = game.getAllDefenseReports()[report.Index].Text("urid");
    }),
])
{
    private static void Offer(DataEngine game, string mode)
    {
        if (mode == "broWar") game.GoToWar();
        game.MeetOpponents();
        game.Offer(mode);
    }
}
