using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shown when the game can't continue: says why, and ends the program after a while. If a newer version is needed, the
/// button opens its download page. Only the player installs a new version, never the game.
/// </summary>
public class CtlMaintenanceUI : GameBehaviour
{
    private const float ReadingTime = 20, UpgradeTime = 10000;

    [Scene("info")] public Text infoText;
    [Scene] public Text exitTitle;

    /// <summary>The seconds after which the program ends, and the seconds that have passed.</summary>
    public float selfDestruct, timer;

    private string NewVersion => i.r.lastestURL is null or "" or "store" or "Store" ? i.getStorePage(i.activeGoogleID) : i.r.lastestURL;

    private bool OffersUpgrade => i.r is { needUpgrade: true } && WebAddress.IsSafe(NewVersion);

    public override void OnEnabled()
    {
        (selfDestruct, timer) = (ReadingTime, 0);
        u.waiting = false;
        u.waitUI.Active = false;
        var reason = i.r?.maintenanceMsg;
        infoText.Value = string.IsNullOrEmpty(reason) ? i.lng.getText("MaintenanceHint") : reason.Replace("\\n", "\n");
        exitTitle.Value = i.lng.getText(OffersUpgrade ? "BtnUpgrade" : "Exit");
        exitTitle.Instead = OffersUpgrade ? i.lng.getText("BtnUpdateGame") : null;
    }

    public override void OnFrame()
    {
        if (timer < selfDestruct) timer += Stage.Clock.TrueStep;
        else Stage.Platform.Quit();
    }

    public virtual void onPointerDown()
    {
        if (!OffersUpgrade)
        {
            Stage.Platform.Quit();
            return;
        }
        selfDestruct = UpgradeTime;
        // If no browser opens, the player can at least read the address.
        if (!Stage.Platform.OpenWebAddress(NewVersion)) infoText.Value = NewVersion;
    }
}
