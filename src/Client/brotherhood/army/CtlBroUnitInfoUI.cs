/*
 * Lists the unlocked types of soldiers, chosen each time the screen is enabled. Each row then
 * redraws itself when the change count of the brotherhood's data differs from the one it last
 * drew.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the brotherhood's soldiers of each type can do.</summary>
public class CtlBroUnitInfoUI : GameBehaviour
{
    [Scene] public List<CtlBroUnitInfoItem> unitItems;

    public override void OnEnabled()
    {
        foreach (var item in unitItems) item.Object.Active = u.isBroUnitTypeUnlocked(item.unitType);
    }
}

public class CtlBroUnitInfoItem : CtlUnitInfoItem
{
    private static readonly DatabasePart part = DatabasePart.Find("brotherhood");

    private long seen;

    protected override int shownStars => u.getShownBroStars(unitType);

    public override void OnFrame()
    {
        if (seen != part.Changes) updateUI();
    }

    protected override void describe()
    {
        // Only this line updates the remembered count. Without it, OnFrame would call updateUI
        // again in every frame once the data had changed.
        seen = part.Changes;
        unitIconImage.Sprite = u.getBroCurrentUnitImageByType(unitType);
        unitNameText.Value = u.getBroUnitTitle(unitType);
        ownCount.Value = u.getBroUnitOwnedByType(unitType);
        foreach (var attribute in attributes) attribute.Show(u.getBroUnitAttribute(unitType, attribute.value));
    }
}
