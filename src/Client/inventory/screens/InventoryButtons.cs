using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens the inventory of the player or of his brotherhood.</summary>
public class BtnInventoryOpen : GameBehaviour, IPointerDown
{
    /// <summary>0 for the player's inventory, 1 for the brotherhood's.</summary>
    public int inventoryMode;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        u.ctlInventoryUI.mode = inventoryMode;
        u.goOnTo(u.inventoryUI, Object);
        u.unsetPopupButtons(false);
    }
}

/// <summary>Enables the button only if the brotherhood's inventory is stored in the current format.</summary>
public class CtlInventoryVersionCheck : GameBehaviour
{
    public override void OnEnabled() => OnFrame();

    public override void OnFrame()
    {
        if (i.enableFrameUpdate) Object.Allow(i.isPlayerInBrotherhood() && i.d.db["brotherhood"].HasField("inventoryV2"));
    }
}

/// <summary>A tab of the inventory: scrolls, items or crafting.</summary>
public class BtnInventorySwtich : GameBehaviour, IPointerDown
{
    public bool isScroll, isItem, isCraft;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var screen = u.ctlInventoryUI;
        if (isScroll) screen.activeScrollUI();
        if (isItem) screen.activeItemUI();
        if (isCraft) screen.activeCraftUI();
        screen.startDownAnimation();
    }
}

/// <summary>Closes the panel about the chosen scroll or item.</summary>
public class BtnInventoryPopupClose : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer) => u.ctlInventoryUI.startDownAnimation();
}

/// <summary>Opens the inventory at the tab with boosters, boxes and shadow cards.</summary>
public class BtnJumpInventoryShopItem : BtnJumpTab;

/// <summary>A button that does something with the chosen scroll or item. Two quick presses count as one.</summary>
public abstract class BtnInventoryDeed : GameBehaviour, IPointerDown
{
    private OnePress press;

    protected CtlInventoryUI screen => u.ctlInventoryUI;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!press.Take(i)) return;
        if (screen.activeItemType == "" || screen.activeItemIndex == "") u.toast(i.lng.getText(NothingChosen), "red");
        else Do();
    }

    protected abstract string NothingChosen { get; }
    protected abstract void Do();
}

public class BtnInventoryDoActivate : BtnInventoryDeed
{
    protected override string NothingChosen => "ScrollActivateFailed";

    protected override void Do()
    {
        if (screen.UseActive() is not { } answer) return;
        var accepted = answer.Flag("res");
        u.toast(answer.At("des")?.str ?? i.lng.getText("ScrollActivateSuccess2"), accepted ? "green" : "red");
        u.ctlInventoryActivate.refresh();
        u.ctlInventoryOperate.refresh();
        if (!accepted) return;
        u.ctlNoticeUI?.explainLearning();
        screen.goOnToNext();
    }
}

public class BtnInventoryDoCraft : BtnInventoryDeed
{
    protected override string NothingChosen => "ScrollCraftFailed";

    protected override void Do()
    {
        var crafted = i.scrollCraft(screen.activeItemIndex, 1);
        u.toast(i.lng.getText(crafted ? "ScrollCraftSuccess" : "ScrollCraftFailed"), crafted ? "green" : "red");
        u.ctlInventoryOperate.ctlInventoryCraft.refresh();
    }
}

/// <summary>Turns three copies of a scroll into one of the next level. Only one upgrade can run at a time.</summary>
public class BtnInventoryDoUpgrade : BtnInventoryDeed
{
    protected override string NothingChosen => "ScrollUpgradeCant";

    public override void OnPointerDown(PointerEvent pointer)
    {
        if (!i.d.db.Flag("scrolls", "upgrading")) base.OnPointerDown(pointer);
    }

    protected override void Do() => i.scrollUpgrade(screen.activeItemType, screen.activeItemIndex, screen.activeItemLv);
}
