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
        btnTitleText.Value = i.lng.getText("DownloadBtn");
    }

    public virtual void onPointerDown()
    {
        if (Stage.Platform.OpenWebAddress(i.getStorePage(i.vantorRedirectID))) Preferences.Set(Promoted, 1);
        Stage.Platform.Quit();
    }
}
