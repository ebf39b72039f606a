using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Tells the player that the game continues in another program, opens that program's page in the browser, and quits.</summary>
public class CtlVantorRedirect : GameBehaviour
{
    private const string Promoted = "redirectPromoted";

    [Scene("info")] public Text infoText;
    [Scene("btnTitle")] public Text btnTitleText;

    /// <summary>Greater than 0 if an earlier run has opened the other program's page. Then the text suggests uninstalling this one.</summary>
    public int times;

    public override void OnEnabled()
    {
        times = (int)Preferences.GetNumber(Promoted);
        infoText.Value = i.lng.getText(times == 0 ? "RedirectMessage" : "UninstallMsg");
    }

    public virtual void onPointerDown()
    {
        var page = i.getStorePage(i.vantorRedirectID);
        var opened = Stage.Platform.OpenWebAddress(page);
        if (opened) Preferences.Set(Promoted, 1);
        if (opened || page == "" || infoText.Value == page) Stage.Platform.Quit();
        // If no browser opens, the player can at least read the address. The next press ends the program.
        else (infoText.Value, btnTitleText.Value) = (page, i.lng.getText("Exit"));
    }
}
