using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Scrolls that can be activated are shown in gold. When the player has activated one, the next such scroll is chosen automatically, so he only has
/// to press the button again.
/// </summary>
public partial class CtlInventoryUI
{
    /// <summary>Whether the next scroll that can be activated is chosen automatically. This ends when the player chooses one himself.</summary>
    private bool goesOn;

    /// <summary>When to check again what can be activated.</summary>
    private double readyAt;

    /// <summary>Whether the list shows the player's own scrolls.</summary>
    private bool activates => mode == 0 && inventoryType == "scroll";

    /// <summary>
    /// Shows which of the player's scrolls can be activated, and which types of soldiers have such scrolls. Both depend on his resources, so this
    /// is checked once a second.
    /// </summary>
    private void ShowReady()
    {
        if (Stage.Clock.Seconds < readyAt) return;
        readyAt = Stage.Clock.Seconds + 1;
        if (goesOn) goOnToNext();
        foreach (var cell in scrollElementList)
            if (cell.Object.Active) cell.Object.Get<Button>().ShowReady(activates && i.canActivateScroll(cell.itemType, cell.itemIndex));
        foreach (var category in categories)
            category.ready.Active = activates && hasReady(category.unitType);
    }

    private bool hasReady(string soldiers) => Array.Exists(Kinds, kind => ScrollsFor(soldiers, kind).Any(id => i.canActivateScroll(kind, id)));

    /// <summary>
    /// If the chosen scroll can't be activated, chooses the next one in the list that can. If there is none yet, the first one that becomes ready is
    /// chosen automatically. A scroll that a quest asks for stays chosen: activating another one might use up the resources that it needs.
    /// </summary>
    public void goOnToNext()
    {
        var from = scrollElementList.FindIndex(cell => cell.itemIndex == activeItemIndex);
        goesOn = activates && from >= 0 && !i.canActivateScroll(activeItemType, activeItemIndex) && !i.isQuestFor(activeItemIndex);
        // While the guide points at the countdown of the chosen scroll, that scroll stays chosen.
        if (!goesOn || u.ctlNoticeUI?.activeIndex == "n33b" && i.isScrollActivating(activeItemType, activeItemIndex)) return;
        var next = scrollElementList.Skip(from).Concat(scrollElementList.Take(from)).FirstOrDefault(cell => cell.Object.Active && i.canActivateScroll(cell.itemType, cell.itemIndex));
        if (next is not null) Choose(next.itemType, next.itemIndex, next.itemLv);
    }
}
