using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's scrolls and items, or his brotherhood's. What he presses is shown in full next to the list.</summary>
public partial class CtlInventoryUI : GameBehaviour
{
    /// <summary>0 for the player's scrolls and items, 1 for his brotherhood's. The button that opens the inventory sets it.</summary>
    public int mode;

    /// <summary>The owner of the scrolls and items: the player's database or the brotherhood's record.</summary>
    public XSONObject pointer => mode == 1 ? i.d.db.At("brotherhood") : i.d.db;

    /// <summary>What is listed: "scroll", "item" or "craft", and for which soldiers.</summary>
    public string inventoryType = "", unitType = "";

    /// <summary>The chosen scroll or item, which the panel next to the list shows.</summary>
    public string activeItemType = "", activeItemIndex = "";
    public int activeItemLv = 1;

    [Scene] public SceneObject scrollPanel, itemPanel, craftTab, shopInventoryTab, noItems, currentPower, scrollList, hint;
    [Scene] public CtlMutexContainer tabs, lists;
    [Scene] public SceneObject scrollTab, itemTab;
    [Scene] public Text ownerTitle, hintText, noScrolls;
    [Scene("unitPower")] public Text unitPowerText;
    [Scene] public Text unitPowerTitle;
    [Scene("currentPowerFill")] public Image currentPowerFillImage;
    [Scene] public SceneObject scrollContainer, itemContainer;
    [Scene("categories")] public List<CtlInventoryCategory> categories;
    [Scene("inventoryOperateUI")] public SceneObject operateUI;
    [Scene("inventoryOperateUI")] public CtlInventoryOperate ctlInventoryOperate;

    /// <summary>The cells that were made so far. They are reused.</summary>
    public List<CtlInventoryItem> scrollElementList = [], itemElementList = [];

    private static readonly string[] Kinds = ["scroll", "compoundScroll"];

    /// <summary>The listed scrolls. While the list is open, all of them keep their places, so that none moves away under the player's hand.</summary>
    private List<string> order = [];

    private long shownPower = -1;
    private int modeBefore;

    private bool isOfScrolls => inventoryType != "item";

    public override void OnEnabled()
    {
        if (u.isComingBack) mode = modeBefore;
        initVars();
        if (u.isComingBack) refreshInventory();
        else
        {
            startDownAnimation();
            activeScrollUI();
        }
    }

    /// <summary>
    /// The next time it is opened, the inventory shows the player's own scrolls and items, unless a button asks for his brotherhood's. If the
    /// player only comes back from another window, he sees the same inventory as before.
    /// </summary>
    public override void OnDisabled() => (modeBefore, mode) = (mode, 0);

    public override void OnFrame()
    {
        if (mode == 1 && u.closeToStrangers(Object)) return;
        if (!isOfScrolls || unitType == "") return;
        ShowPower();
        ShowReady();
    }

    public virtual void initVars()
    {
        ownerTitle.Value = i.lng.getText(mode == 0 ? "BtnInventory" : "BtnBroInventory");
        shopInventoryTab.Active = craftTab.Active = mode == 0;
    }

    public virtual void updateUI() => activeScrollUI();

    public virtual void activeScrollUI() => ListScrolls("scroll", scrollTab);

    /// <summary>Lists the compound scrolls that can be made by joining two others.</summary>
    public virtual void activeCraftUI() => ListScrolls("craft", craftTab);

    public virtual void activeItemUI()
    {
        tabs.setActiveChild(itemTab);
        lists.setActiveChild(itemPanel);
        loadInventory("item", "");
    }

    public virtual void refreshInventory() => loadInventory(inventoryType, unitType);

    public virtual void loadInventory(string newType, string newUnitType)
    {
        (inventoryType, unitType, shownPower) = (newType, newUnitType, -1);
        hintText.Value = i.lng.getText(mode == 1 && !i.isPresident() ? "BroInventoryHint" : newType == "craft" ? "CraftNotice" : !isOfScrolls ? "ItemsHelp" : mode == 1 ? "BroScrollsHint" : "UnitStarHelp2");
        if (newType == "item")
        {
            fillItems();
            return;
        }
        currentPower.Active = mode == 0;
        ShowPower();
        if (newUnitType != "") fillScrolls();
    }

    public virtual void fillScrolls()
    {
        var listed = Kinds.Where(kind => kind != "scroll" || inventoryType == "scroll").SelectMany(kind => ScrollsFor(unitType, kind).OrderBy(id => phaseOf(kind, id)).Select(id => (kind, id)));
        // Scrolls that can be activated come first, and among them those that can earn a star for the player's present soldiers.
        if (activates) listed = listed.OrderByDescending(scroll => (i.canActivateScroll(scroll.kind, scroll.id), i.isUnitActive(unitOf(scroll.kind, scroll.id))));
        // Whatever has been added since the list was opened comes last.
        (string Kind, string ID)[] scrolls = [.. listed.OrderBy(scroll => (uint)order.IndexOf(scroll.id))];
        order = [.. scrolls.Select(static scroll => scroll.ID)];
        scrollElementList.Show(scrollContainer, "ScrollCell", scrolls.Length, (cell, at) => cell.Fill(mode, inventoryType == "craft" ? "recipe" : scrolls[at].Kind, scrolls[at].ID));
        noScrolls.Object.Active = scrolls.Length == 0;
        noScrolls.Value = i.lng.getText(inventoryType == "craft" ? "NoRecipes" : mode == 0 && !u.isUnitTypeUnlocked(unitType) ? "BattleNeedBarrack" : "NoScrolls");
        readyAt = 0;

        int phaseOf(string kind, string id) => i.d.db.Int("Units", unitOf(kind, id), "unitPhase");
        string unitOf(string kind, string id) => i.d.db.Text(NumberedIDs.Table(kind), id, "unlockUnit");
    }

    private IEnumerable<string> ScrollsFor(string soldiers, string kind)
    {
        var (table, owned) = (i.d.db.At(NumberedIDs.Table(kind)), pointer.At(NumberedIDs.Section(kind)));
        foreach (var id in i.scrollsOf(kind))
        {
            var unit = table.Text(id, "unlockUnit");
            if (unit is "" or "null" || owned.At(id) is null || u.getUnitTypeByUnitName(unit) != soldiers) continue;
            if (mode == 0 && !i.isUnitUnlocked(unit)) continue;
            yield return id;
        }
    }

    public virtual void fillItems()
    {
        var items = pointer.At("items");
        string[] held = [.. items.Keys().Where(id => items.Int(id, "count") > 0)];
        itemElementList.Show(itemContainer, "ItemCell", held.Length, (cell, at) => cell.Fill(mode, "item", held[at]));
        noItems.Active = held.Length == 0;
    }

    /// <summary>Shows the list that contains the given scroll, and chooses this scroll.</summary>
    public void show(string type, string id)
    {
        loadInventory("scroll", u.getUnitTypeByUnitName(i.d.db.Text(NumberedIDs.Table(type), id, "unlockUnit")));
        if (scrollElementList.Find(cell => cell.Object.Active && cell.itemIndex == id) is not { } found) return;
        Choose(type, id, 1);
        scrollList.Get<ScrollView>().ScrollTo(found.Object);
    }

    public virtual void emptyContainer(SceneObject container)
    {
        foreach (var child in container.Children.ToArray()) child.Destroy();
    }

    public void Choose(string type, string id, int level)
    {
        (activeItemType, activeItemIndex, activeItemLv, goesOn) = (type, id, level, false);
        startUpAnimation();
    }

    public bool IsChosen(string type, string id) => operateUI.Active && (activeItemType, activeItemIndex) == (type, id);

    /// <summary>Opens the panel about the chosen scroll or item in place of the hint.</summary>
    public virtual void startUpAnimation()
    {
        ctlInventoryOperate.allowUpdate = true;
        (operateUI.Active, hint.Active) = (true, false);
    }

    public virtual void startDownAnimation() => (operateUI.Active, hint.Active, goesOn) = (false, true, false);

    /// <summary>
    /// Activates the chosen scroll. Returns whether that worked, and what to tell the player. Null if nothing was tried, for example because the
    /// scroll is already being activated.
    /// </summary>
    public XSONObject UseActive()
    {
        if (mode == 0 && activeItemType is "scroll" or "compoundScroll" && i.isScrollActivating(activeItemType, activeItemIndex)) return null;
        return (mode, activeItemType) switch
        {
            (0, "scroll") => i.useScroll(activeItemIndex),
            (0, "compoundScroll") => i.useCompoundScroll(activeItemIndex),
            (1, "scroll") => i.useBroScroll(activeItemIndex),
            (1, "compoundScroll") => i.useBroCompoundScroll(activeItemIndex),
            _ => null,
        };
    }

    private void ListScrolls(string type, SceneObject tab)
    {
        order.Clear();
        tabs.setActiveChild(tab);
        lists.setActiveChild(scrollPanel);
        foreach (var category in categories) (category.isScroll, category.isCraft) = (type == "scroll", type == "craft");
        // A newcomer may not have unlocked heavy infantry yet. The list then opens with a type of soldier that he has unlocked.
        var first = mode == 1 || u.isUnitTypeUnlocked("heavyInfantry") ? "heavyInfantry" : Array.Find(Names.Units, u.isUnitTypeUnlocked) ?? "heavyInfantry";
        // The inventory's button is marked while a scroll can be activated. The list opens with the soldiers that this scroll is for.
        if (mode == 0 && type == "scroll") first = Array.Find(Names.Units, hasReady) ?? first;
        loadInventory(type, first);
    }

    private void ShowPower()
    {
        var soldiers = pointer.At("units", unitType);
        if (soldiers.Long("power") == shownPower) return;
        shownPower = soldiers.Long("power");
        unitPowerText.Value = u.getNumberText(shownPower);
        // Only the player's own soldiers can earn another star, so only they have a bar that shows their progress.
        var star = soldiers.Int("star") + 1;
        var way = mode == 0 && star is > 1 and < 6 ? u.getWayToStar(unitType, star) : null;
        unitPowerTitle.Instead = way is null ? null : i.lng.getText("ToNextStar").Replace("[1]", star.ToString());
        unitPowerText.Instead = way is var (power, needed) ? $"{power}/{needed}" : null;
        if (mode == 1) return;
        var (now, goal) = way ?? i.unitPower(i.d.db, u.getCurrentUnitNameByType(unitType));
        currentPowerFillImage.Fill = (float)now / Math.Max(1, goal);
    }
}
