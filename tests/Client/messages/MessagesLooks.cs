/*
 * Describes the states in which the message window, the announcement window and the upgrade notice
 * are to be looked at. A look names a screen and a label, and may bring a step that prepares the
 * game's data and a press on a tab. Six looks come from combining three tabs with an empty and a
 * filled game, and the others are written out. Fill plays battles and receives mail first, then
 * raises their numbers and adds further messages straight to the tree.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class MessagesLooks() : Looks(
[
    .. from tab in new[] { ("mail", "mailTab"), ("attacks", "attackTab"), ("defenses", "defenseTab") }
       from full in new[] { false, true }
       select new Look("messageUI", tab.Item1 + (full ? "" : " empty"), full ? Fill : null, game => game.Press("messageUI/" + tab.Item2)),
    new("messageUI", "refusals", game =>
    {
        // The type doubles as the umid, so the two refusals get different ids.
        foreach (var type in new[] { "BroLeft", "BroDeclined" })
            game.d.db["interact"]["messages"].Add(XSONObject.obj.With(("umid", type), ("msgType", type), ("brotherhood", "Wächter der Wolken"), ("timeStamp", game.d.serverTime)));
    }, game => game.Press("messageUI/mailTab")),
    new("announcementUI", "told", game => game.r.announcementMsg = string.Join("\\n", Enumerable.Repeat(game.lng.getText("ClientVersionError"), 4))),
    new("upgradeNotice", "told"),
])
{
    private static void Fill(DataEngine game)
    {
        // Battles and mail must come first, because the lines below look up message 2 and the
        // first report of either list and expect to find them.
        game.FightBattles();
        game.ReceiveMail();
        // Loot from a rich city must fit into the lists, too, and so must the prize of the best brotherhood.
        game.getMessageByUMID("2")["rewards"].Set(("money", 1_500_000), ("material", 1_500_000));
        // The amounts with and without reward differ, so a screen that shows the wrong one can be
        // recognised: 12,345,678 of material becomes 14,345,678, which is 2,000,000 more.
        game.getAllAttackReports()[0].Set(("oppLootMoney", 1_234_567), ("oppLootMoneyWithReward", 1_358_024), ("oppLootMaterial", 12_345_678), ("oppLootMaterialWithReward", 14_345_678), ("oppLootCivRes", 123_456));
        game.getAllDefenseReports()[0].Set(("oppLootMoney", 1_234_567), ("oppLootMaterial", 12_345_678), ("oppLootCivRes", 123_456));
        // The server's time is known only at run time, so it is added after the text has been
        // parsed.
        game.d.db["interact"]["messages"].Add(new XSONObject("""{"umid":"4","msgType":"CityRankRewards","ucid":"52abcab2-0336-4621-95fc-de57144c3fbe","fallen":1,"soldiersFallen":1234}""")
            .With(("timeStamp", game.d.serverTime)));
        game.d.db["interact"]["messages"].Add(XSONObject.obj.With(("umid", "6"), ("msgType", "CityTooLate"), ("ucid", "52abcab2-0336-4621-95fc-de57144c3fbe"), ("timeStamp", game.d.serverTime)));
        game.d.db["interact"]["messages"].Add(new XSONObject("""{"umid":"7","msgType":"BroCityRewards","ucid":"52abcab2-0336-4621-95fc-de57144c3fbe","winnerName":"Maximilian von Rotenburg","rewardClaimed":false,"rewards":{"timeSand":12000}}""")
            .With(("timeStamp", game.d.serverTime)));
        game.d.db["interact"]["messages"].Add(XSONObject.obj.With(("umid", "8"), ("msgType", "BroNewLeader"), ("leader", "Maximilian von Rotenburg"), ("timeStamp", game.d.serverTime)));
        game.d.db["interact"]["messages"].Add(XSONObject.obj.With(("umid", "9"), ("msgType", "BroWarTied"), ("enemy", "The Extremely Brav"), ("prize", "0"), ("honor", "0"), ("timeStamp", game.d.serverTime)));
        // This reward is already claimed, while that of message 7 is not, so the list holds both
        // states. The placeholder [1] gives way to a country's name in red.
        game.d.db["interact"]["messages"].Add(new XSONObject("""{"umid":"10","msgType":"NationMission","rewardClaimed":true,"rewards":{"gem":20}}""").With(
            ("title", game.lng.getText("NationMissionLine")), ("msg", game.lng.getText("NationMission3rd").Replace("[1]", game.u.getRedText(game.u.getCountryFullName("US")))), ("timeStamp", game.d.serverTime)));
        game.d.db["interact"]["messages"].Add(XSONObject.obj.With(("umid", "5"), ("msgType", "PutBack"), ("to", 1_801_400_700_000), ("timeStamp", game.d.serverTime)));
        game.d.db["interact"]["messages"].Add(XSONObject.obj.With(("umid", "8"), ("msgType", "LesserCopy"), ("timeStamp", game.d.serverTime)));
    }
}
