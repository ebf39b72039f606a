using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The game goes on in another program: shows the way there, and ends this one.</summary>
public class CtlVantorRedirect : GameBehaviour
{
    private const string Promoted = "redirectPromoted";

    [Scene("info")] public Text infoText;
    [Scene("btnTitle")] public Text btnTitleText;

    /// <summary>Not 0 once the player has been shown the way.</summary>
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
        // Where no browser opens, the player can still read the address; the next press ends the program.
        else (infoText.Value, btnTitleText.Value) = (page, i.lng.getText("Exit"));
    }
}
