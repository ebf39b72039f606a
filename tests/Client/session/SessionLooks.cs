using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class SessionLooks() : Looks(
[
    new("startUI", "choices"),
    new("startUI", "accounts", game =>
    {
        (game.startInitUI.Active, game.startAccountsUI.Active) = (false, true);
        foreach (var (row, name) in game.accountsItemList.Zip(["Konstantin", "Maximilian von Rotenburg", "小龙"]))
        {
            row.sourceData = Row.Of(("username", name), ("prefix", name), ("uuid", name));
            row.updateUI();
        }
        for (var at = 3; at < game.accountsItemList.Count; at++) game.accountsItemList[at].Object.Active = false;
    }),
    new("lockedUI", "told", game => game.d.lockedAccount = "Maximilian von Rotenburg"),
    new("lockedUI", "refused", game => game.d.refusedAccount = "Maximilian von Rotenburg"),
    new("loginUI", "empty"),
    new("loginUI", "full", game => Fill(game, "loginUI/userNameObj", "loginUI/passwordObj")),
    new("registerUI", "waiting", game => game.u.countryArray = null),
    new("registerUI", "full", game => Fill(game, "registerUI/userNameObj", "registerUI/passwordObj", "registerUI/invitationCode")),
    new("quitUI", "question"),
    new("maintenanceUI", "closed"),
    new("maintenanceUI", "no server", game => game.r.maintenanceMsg = game.lng.getText("ServerUnavailable")),
    new("maintenanceUI", "told", game => game.r.maintenanceMsg = string.Join("\\n", Enumerable.Repeat(game.lng.getText("ClientVersionError"), 3))),
    new("vantorRedirectUI", "moved"),
])
{
    private static void Fill(DataEngine game, params string[] fields)
    {
        foreach (var field in fields) game.On<InputField>(field).SetSilently("Maximilian von Rot");
    }
}
