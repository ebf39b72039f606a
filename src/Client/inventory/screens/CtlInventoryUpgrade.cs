/*
 * Fills the upgrade panel for the scroll that is selected on the inventory screen. OnEnabled,
 * OnFrame and refresh all go through updateUI, which copies the selection and calls updateInfo.
 * That reads the running upgrade from the player's data, lets ShowState choose the visible panels,
 * and fills in the price and success rate. The selection belongs to the screen; only
 * checkUpgrading writes to it, and the next updateUI then picks up the change.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// What it costs to turn three copies of a scroll into one of the next level, and the countdown of the running upgrade. Only one upgrade can run at
/// a time.
/// </summary>
public class CtlInventoryUpgrade : GameBehaviour
{
    public string itemType = "", itemIndex = "";
    public int itemLv;

    /// <summary>The scroll that is being upgraded, with its level before the upgrade.</summary>
    public string upgradingItemType = "", upgradingItemIndex = "";
    public int upgradingItemLv;

    public bool isUpgrading, isMaximum;

    [Scene] public SceneObject upgradeUI, upgradeButton, upgradingUI, maxUI, occupiedUI;
    [Scene("requireScroll")] public ScrollPrice requireScrollObj;
    [Scene("requireRes")] public ScrollPrice requireResObj;
    [Scene] public SceneObject[] requireStars;
    [Scene("successRate")] public Text successRateText;
    [Scene("upgradeNotice")] public Text upgradeNoticeText;
    [Scene("upgradeCountdown")] public Text upgradeCountdownText;
    [Scene("occupiedNotice")] public Text occupiedNoticeText;
    [Scene("large")] public CtlInventoryItem ctlInventoryItem;

    private CtlInventoryUI screen => u.ctlInventoryUI;
    /// <summary>
    /// Type, index and level must all match. While level 3 of a scroll is being upgraded, level 4
    /// of the same scroll counts as another one and gets the occupied panel.
    /// </summary>
    private bool isShownUpgrading => isUpgrading && (upgradingItemType, upgradingItemIndex, upgradingItemLv) == (itemType, itemIndex, itemLv);

    public override void OnEnabled() => OnFrame();

    public override void OnFrame()
    {
        updateUI();
        // The enlarged scroll previews the result, one level above the selection.
        ctlInventoryItem.itemLv = screen.activeItemLv + 1;
    }

    public virtual void refresh() => updateUI();

    public virtual void activeStarIndex(int count) => requireStars.Show(count);

    /// <summary>Only the player's own scrolls can be upgraded, not his brotherhood's.</summary>
    public virtual void updateUI()
    {
        if (screen.mode != 0) return;
        (itemType, itemIndex, itemLv) = (screen.activeItemType, screen.activeItemIndex, screen.activeItemLv);
        updateInfo();
    }

    public virtual void updateInfo()
    {
        var upgrade = i.d.db["scrolls"];
        // The stored level is the one the upgrade leads to, so 1 is subtracted: a stored 4 means
        // that level 3 is being upgraded. These fields must be set before ShowState compares them
        // with the selection.
        isUpgrading = upgrade.Flag("upgrading");
        (upgradingItemType, upgradingItemIndex, upgradingItemLv) = (upgrade.Text("harvestScrollType"), upgrade.Text("harvestScrollID"), upgrade.Int("harvestScrollLv") - 1);
        // For other item types the panels stay as they were, while the price below is still filled
        // in.
        if (itemType is "scroll" or "compoundScroll") ShowState();

        var owned = u.getInventoryItemCountNr(itemType, itemIndex, itemLv);
        requireScrollObj.Show(u.getInventoryItemSprite(itemType, itemIndex), u.getInventoryItemName(itemType, itemIndex), owned, DataEngine.CopiesForNext);
        activeStarIndex(itemLv);
        requireResObj.ShowPrice("money", u.getScrollUpgradeResCountNr(itemType, itemIndex, itemLv));
        successRateText.Value = u.getScrollUpgradeSuccessRate(itemType, itemIndex, itemLv);
    }

    /// <summary>Selects the scroll whose upgrade is running.</summary>
    public virtual void checkUpgrading() =>
        (screen.activeItemType, screen.activeItemIndex, screen.activeItemLv) = (upgradingItemType, upgradingItemIndex, upgradingItemLv);

    private void ShowState()
    {
        isMaximum = u.isScrollMaximum(itemType, itemIndex, itemLv);
        // A running upgrade takes precedence over the maximum: a scroll at its highest level shows
        // the occupied panel, not the maximum panel, while another one is being upgraded.
        var isOpen = !isUpgrading && !isMaximum;
        maxUI.Active = !isUpgrading && isMaximum;
        occupiedUI.Active = isUpgrading && !isShownUpgrading;
        upgradeUI.Active = isOpen || isShownUpgrading;
        upgradeButton.Active = isOpen;
        upgradingUI.Active = isShownUpgrading;
        upgradeNoticeText.Value = isOpen ? i.lng.getText("ScrollUpgradeHint") : "";
        if (isOpen) upgradeButton.Allow(u.getScrollUpgradeCheck(itemType, itemIndex, itemLv) && u.getScrollUpgradeResCheck(itemType, itemIndex, itemLv));
        if (isShownUpgrading) u.showCountdown(upgradeCountdownText, i.d.db.Long("scrolls", "harvestTime") - i.d.serverTime, u.getScrollUpgradeCountdown());
        if (occupiedUI.Active)
            occupiedNoticeText.Value = i.lng.getText("UpgradeOccupiedHint")
                .Replace("[1]", u.getGreenText(u.getInventoryItemName(upgradingItemType, upgradingItemIndex))).Replace("[2]", upgradingItemLv.ToString());
    }
}
