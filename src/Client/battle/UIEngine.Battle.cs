using Quorvel.Engine;

namespace Quorvel.Client;

public partial class UIEngine
{
    [Scene("battleUI")] public CtlBattleUI ctlBattleUI;
    [Scene("messageUI")] public CtlMessageUI ctlMessageUI;
    [Scene("rewardUI")] public CtlRewardUI ctlRewardUI;
    [Scene("barrackTrainUI/trainUI")] public SceneObject trainUI;
    [Scene("noticeUI")] public CtlNoticeUI ctlNoticeUI;

    /// <summary>Opens the list of rewards that the player has just got, by where they come from.</summary>
    public virtual void showRewards(string source)
    {
        ctlRewardUI?.rewardSourece = source;
        rewardUI?.Active = true;
    }

    /// <summary>Opens the inventory where things can be bought.</summary>
    public virtual void jumpToShopInventory()
    {
        // The inventory opens at its scrolls.
        setPopupUI(inventoryUI, "");
        shopInventoryTab.Get<CtlMutexElement>().OnPointerDown(null);
    }
}
