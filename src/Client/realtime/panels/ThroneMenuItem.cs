using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A button that chooses which throne the panel around it shows. A button outside of such a panel controls the panel in the city.</summary>
public class ThroneMenuItem : GameBehaviour
{
    private static readonly SKColorF Chosen = new(0.88f, 0.5f, 0.01f, 0.7f), Other = new(0.89f, 0.89f, 0.89f, 0.51f);

    /// <summary>"World", or a nation.</summary>
    public string key;
    public bool isWorld, isHomeNation;

    /// <summary>Whether this button's throne is the chosen one.</summary>
    public bool isActive;

    [Scene("throneIcon")] public Image throneIconImage;
    [Scene("throneTitle")] public Text throneTitleText;
    [Scene("bg")] public Image bgImage;

    private RTSThroneUI throneCtl => field ??= Object.GetInParents<RTSThroneUI>() ?? u.throneInUICtl;

    public override void OnEnabled() => initVars();

    public virtual void initVars()
    {
        if (isWorld) key = "World";
        if (isHomeNation) key = u.getPlayerNation();
        throneIconImage.Sprite = u.getThroneIcon(key);
        throneTitleText.Value = u.getCountryFullName(key);
    }

    public virtual void changeStatus()
    {
        isActive = key == throneCtl.targetKey;
        bgImage.Color = isActive ? Chosen : Other;
    }

    public virtual void chooseThrone() => throneCtl.chooseThrone(key);

    public virtual void updateUI()
    {
        initVars();
        changeStatus();
    }
}
