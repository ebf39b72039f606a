/*
 * Lists the states in which dialogs and toasts are shown for checking their looks. Each entry
 * names a screen and a variant, and most carry an action that fills the screen through the running
 * game. The texts come from the game's own language data, with long names, paths and large amounts
 * put in for the placeholder [1] or passed as goods, so that tight layouts show up.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class DialogLooks() : Looks(
[
    new("infoPopup", "full disk", game => game.u.infoPopup.Get<CtlPopupInfo>().setInfo(game.lng.getText("CityUnsaved").Replace("[1]", "/home/anna/.local/share/quorvel"))),
    new("confirmUI", "guest", game => game.u.ctlConfirmUI.ask(game.lng.getText("DeleteGuest").Replace("[1]", "Guest482913"), null, "RemoveAccount")),
    new("confirmUI", "account", game => game.u.ctlConfirmUI.ask(game.lng.getText("DeleteAccount").Replace("[1]", "Alexander von Berg"), null, "RemoveAccount")),
    new("confirmUI", "rewards", game => game.u.ctlConfirmUI.ask(game.lng.getText("DeleteUnclaimed"), null, "Delete")),
    new("roomUI", "one good", null, game => AskRoom(game, ("timeSand", 61_000))),
    new("roomUI", "all goods", null, game => AskRoom(game, ("money", 1_250_000), ("material", 350_000), ("timeSand", 61_000), ("civilizationRes", 12_000))),
    new("waitUI", "waiting", null, static game => game.Stage.Advance(0.5)),
    new("cutOffUI", "trying again"),
    new("toaster", "failure", game => Toast(game, "red", game.lng.getText("RegPwdIllegal"))),
    new("toaster", "success", game => Toast(game, "green", game.lng.getText("RegPwdIllegal"))),
    new("toaster", "three lines", game => Toast(game, "normal", game.lng.getText("NobodyToFight").Replace("[1]", "Heist-op-den-Berg") + "\n+93,978 " + game.u.getResourceShowName("timeSand"))),
    new("fastToastUI", "two", game =>
    {
        /// <summary>
        /// Removes toasts left from before, so that only the two new ones are visible. The children
        /// are copied first because destroying them may change the collection during the loop.
        /// </summary>
        foreach (var old in game.u.toastMsgFast.obj.Children.ToList()) old.Destroy();
        foreach (var key in new[] { "RegNameLeast", "MaxPwd" }) game.u.toastMsgFast.toast(game.lng.getText(key));
    }),
])
{
    // The goods are pairs of a resource name and an amount. Confirming does nothing, as only the
    // look of the question matters.
    private static void AskRoom(DataEngine game, params (string, long)[] goods) => game.u.askRoom(goods, "ClaimAnyway", () => { });

    // Writes text and color straight into the toaster's text component instead of asking the
    // toaster to show a message.
    private static void Toast(DataEngine game, string color, string message)
    {
        game.u.toastMsg.toasterTextComponent.Value = message;
        game.u.toastMsg.toasterTextComponent.Color = game.u.toastMsg.getColor(color);
    }
}
