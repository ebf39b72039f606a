using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An amount next to the picture of what it counts. It takes up no space when the amount is zero.</summary>
public class ResourceCell : GameBehaviour
{
    /// <summary>The resource whose picture the cell shows. If this is empty, the cell keeps the picture from the screen's file.</summary>
    public string resource = "";

    [Scene] public Image icon;
    [Scene] public Text number;

    public override void OnEnabled()
    {
        if (resource != "") icon.Sprite = u.getResourceIcon(resource);
    }

    public void Show(long amount) => Show(amount != 0, u.getNumberText(amount));

    public void Show(bool any, string text)
    {
        Object.Active = any;
        if (any) number.Value = text;
    }
}
