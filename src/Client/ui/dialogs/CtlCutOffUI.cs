using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows a sign while the server doesn't answer. The sign says how many more times the game will try to reach the server. It hides neither the
/// city's counters nor a window's title.
/// </summary>
public class CtlCutOffUI : LiveView
{
    private const float BelowBar = 60, AboveWindow = 4;

    [Scene("cutOffSign")] public SceneObject sign;
    [Scene("cutOffText")] public Text text;

    public override void updateUI()
    {
        text.Value = i.r.isCutOff ? i.lng.getText("ServerCutOff").Replace("[1]", $"{i.r.attemptsLeft}") : i.lng.getText("ServerSilent");
        var top = (u.activePopupUI ?? u.rtsMap.activePopupUI) is null ? BelowBar : AboveWindow;
        sign.Position = new Vector3(Stage.View.Width / 2, Stage.View.Height - top - sign.Height / 2, 0);
    }
}
