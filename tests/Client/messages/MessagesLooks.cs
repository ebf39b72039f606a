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
    }
}
