/*
 * Keeps its own copy of the inventory screen's choice and compares it with the screen in every
 * frame while allowUpdate is set. When they differ, TakeActive copies the new choice, picks the
 * matching tab and page, and marks the activation and craft panels for refresh. It also sets
 * needUpdate, so updateUI redraws the details later in the same OnFrame. Other code can request a
 * redraw of the same choice through refresh.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The chosen scroll, recipe or item: what it gives, and what can be done with it. Scrolls can be activated or sold, recipes can be crafted, and
/// items can be sold.
/// </summary>
public class CtlInventoryOperate : GameBehaviour
{
    public string itemType = "", itemIndex = "";
    public int itemLv;

    /// <summary>Whether this panel changes when the player chooses something else in the inventory.</summary>
    public bool allowUpdate;

    public bool needUpdate;

    [Scene("large")] public CtlInventoryItem ctlInventoryItem;
    [Scene("operateTabs")] public CtlMutexContainer ctlTabContainer;
    [Scene("operatePages")] public CtlMutexContainer ctlUIContainer;
    [Scene] public SceneObject activateTab, sellTab, inventoryActivateUI, sellContainer, craftContainer;
    [Scene("inventoryActivateUI")] public CtlInventoryActivate ctlInventoryActivate;
    [Scene("craftContainer")] public CtlInventoryCraft ctlInventoryCraft;
    [Scene("itemDesc")] public Text itemDescText;
    [Scene] public List<CtlUnitAttribute> attributes;

    /// <summary>For an item: the scrolls that need it for their activation.</summary>
    [Scene] public SceneObject needers;
    [Scene] public ResourceCell[] neededFor;

    /// <summary>
    /// The screen's mode when the choice was last copied: 0 for the player, 1 for his brotherhood.
    /// </summary>
    private int mode;

    private CtlInventoryUI screen => u.ctlInventoryUI;

    public override void OnEnabled()
    {
        (allowUpdate, needUpdate) = (true, true);
        OnFrame();
    }

    public virtual void refresh() => needUpdate = true;

    public override void OnFrame()
    {
        // This comes before the needUpdate test, because TakeActive sets that flag and the new
        // choice is then drawn without a frame's delay.
        if (allowUpdate && (screen.mode, screen.activeItemType, screen.activeItemIndex, screen.activeItemLv) != (mode, itemType, itemIndex, itemLv)) TakeActive();
        if (!needUpdate) return;
        needUpdate = false;
        updateUI();
    }

    public virtual void updateUI()
    {
        // Nothing has been chosen yet, so there is nothing to look up.
        if (itemIndex == "") return;
        ctlInventoryItem.Fill(screen.mode, itemType, itemIndex, itemLv);
        itemDescText.Value = u.getInventoryItemDesc(itemType, itemIndex);
        ShowNeeders();
        var ofBrotherhood = mode == 1;
        // Power and soldiers are stored under the compound scroll that a recipe makes, while the
        // bonus lookups below still get the type "recipe".
        var kind = itemType == "recipe" ? "compoundScroll" : itemType;
        var power = ofBrotherhood ? i.getBroScrollPower(kind, itemIndex) : i.getScrollPower(kind, itemIndex);
        var quality = i.scrollPowerToQuality(power);
        // Null for a brotherhood, which leaves the held numbers below blank.
        var soldiers = ofBrotherhood ? null : i.getScrollSoldiers(kind, itemIndex);
        foreach (var attribute in attributes)
        {
            attribute.Show(ofBrotherhood ? u.getBroScrollAttrBonus(itemType, itemIndex, quality, attribute.value) : u.getScrollAttrBonus(itemType, itemIndex, quality, attribute.value));
            // For the player's own scroll, the bonus number is hidden when its power would bring
            // no increase.
            attribute.nrText.Object.Active = ofBrotherhood || i.getScrollPowerInc(power) > 0;
            attribute.held.Value = soldiers is null ? "" : u.getNumberText(soldiers.Int(attribute.value));
        }
    }

    private void ShowNeeders()
    {
        needers.Active = itemType == "item" && mode == 0;
        if (!needers.Active) return;
        // Scrolls beyond the number of cells are left out.
        var scrolls = u.getScrollsThatNeed(itemIndex).Take(neededFor.Length).ToList();
        for (var at = 0; at < neededFor.Length; at++)
        {
            // Past the end of the list, default gives a null id, which hides the cell. With 2
            // scrolls and 3 cells, the cell at index 2 is hidden.
            var (type, id) = at < scrolls.Count ? scrolls[at] : default;
            neededFor[at].Show(id is not null, id is null ? "" : i.lng.getText(id + "Name"));
            if (id is not null) neededFor[at].icon.Sprite = u.getInventoryItemSprite(type, id);
        }
    }

    private void TakeActive()
    {
        (mode, itemType, itemIndex, itemLv) = (screen.mode, screen.activeItemType, screen.activeItemIndex, screen.activeItemLv);
        // Recipes share the activation tab but open the craft page. Both kinds of scroll fall
        // through to the last case.
        var (tab, page) = itemType switch { "item" => (sellTab, sellContainer), "recipe" => (activateTab, craftContainer), _ => (activateTab, inventoryActivateUI) };
        activateTab.Active = itemType is "scroll" or "compoundScroll";
        // The && binds first: scrolls of either kind turn the sell tab on in both modes, items
        // only in the brotherhood's inventory, and recipes never.
        sellTab.Active = activateTab.Active || mode == 1 && itemType == "item";
        ctlTabContainer.setActiveChild(tab);
        ctlUIContainer.setActiveChild(page);
        ctlInventoryActivate.refresh();
        // Without this, the craft page could show the previous recipe's costs until the next full
        // second.
        ctlInventoryCraft.refresh();
        needUpdate = true;
    }
}
