using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows a sign while the server doesn't answer. If the game is going to give up, the sign says after how many more attempts. It hides neither the
/// city's counters nor a window's title.
/// </summary>
public class CtlCutOffUI : LiveView
{
    private const float BelowBar = 60, AboveWindow = 4;

    [Scene("cutOffSign")] public SceneObject sign;
    [Scene("cutOffText")] public Text text;

    public override void updateUI()
    {
        text.Value = i.r?.attemptsLeft is { } left ? i.lng.getText("ServerCutOff").Replace("[1]", $"{left}") : i.lng.getText("ServerSilent");
        var top = (u.activePopupUI ?? u.rtsMap.activePopupUI) is null ? BelowBar : AboveWindow;
        sign.Position = new Vector3(Stage.View.Width / 2, Stage.View.Height - top - sign.Height / 2, 0);
    }
}
