using Quorvel.Client;

namespace Quorvel.Tests;

public class MessagesLooks() : Looks(
[
    .. from tab in new[] { ("mail", "mailTab"), ("attacks", "attackTab"), ("defenses", "defenseTab") }
       from full in new[] { false, true }
       select new Look("messageUI", tab.Item1 + (full ? "" : " empty"), full ? Fill : null, game => game.Press("messageUI/" + tab.Item2)),
    new("announcementUI", "told", game => game.r.announcementMsg = string.Join("\\n", Enumerable.Repeat(game.lng.getText("ClientVersionError"), 4))),
    new("upgradeNotice", "told"),
])
{
    private static void Fill(DataEngine game)
    {
        game.FightBattles();
        game.ReceiveMail();
        game.d.db["interact"]["messages"].Add(new XSONObject("""{"umid":"4","msgType":"CityRankRewards","ucid":"52abcab2-0336-4621-95fc-de57144c3fbe","fallen":1,"soldiersFallen":1234}""")
            .With(("timeStamp", game.d.serverTime)));
        game.d.db["interact"]["messages"].Add(XSONObject.obj.With(("umid", "6"), ("msgType", "CityTooLate"), ("ucid", "52abcab2-0336-4621-95fc-de57144c3fbe"), ("timeStamp", game.d.serverTime)));
        game.d.db["interact"]["messages"].Add(XSONObject.obj.With(("umid", "5"), ("msgType", "PutBack"), ("to", 1_801_400_700_000), ("timeStamp", game.d.serverTime)));
    }
}
