using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// All policies, or all equipment, below the slots in which they have an effect. A press on a slot asks which of them to put there.
/// </summary>
public class CtlKingAdvantageUI : KingPanel
{
    /// <summary>"policy" or "equipment".</summary>
    public string type;

    [Scene("slotList")] public List<CtlKingSlotItem> slotItemList;
    [Scene] public SceneObject advantageList;

    public List<CtlKingAdvantageItem> advantageItemList = [];

    public int unlockedSlotCount;

    /// <summary>What opens the locked slots: one condition for each, in the order of the slots.</summary>
    public XSONObject unlockConditions;

    /// <summary>The condition of the next slot that can be bought with gems. Only this slot shows its price.</summary>
    public XSONObject nextForSale;

    /// <summary>
    /// The order of the items. When the panel opens, those in slots come first, then those whose level can be raised. While the panel is open,
    /// the order stays the same, so that nothing moves under the player's pointer.
    /// </summary>
    private readonly List<string> order = [];

    /// <summary>Whether the player is choosing an item for a slot, which slot that is, and which item is there now.</summary>
    public bool changing;
    public int changingSlotIndex;
    public string changingSlotItemID = "";

    public override void OnEnabled()
    {
        changing = false;
        order.Clear();
        order.AddRange(i.kingItemNames(type).OrderByDescending(id => i.isInKingSlot(type, id)).ThenByDescending(id => i.canRaiseKingItem(type, id)));
        base.OnEnabled();
    }

    public override void updateUI()
    {
        base.updateUI();
        unlockedSlotCount = i.getKingUnlockedSlotCount(type);
        unlockConditions = i.getUnlockConditions(type);
        nextForSale = unlockConditions.list.FirstOrDefault(condition => condition.Text("unlockType") == "gem");
        showSlots();
        advantageItemList.Show(advantageList, "KingAdvantage", order.Count, (row, at) => row.show(this, order[at]));
    }

    /// <summary>Asks what to put in a slot.</summary>
    public void beginChange(int slotIndex)
    {
        (changing, changingSlotIndex, changingSlotItemID) = (true, slotIndex, i.getSlotID(type, slotIndex));
        showSlots();
    }

    /// <summary>Call this after a slot's item has changed, or when the player stops choosing.</summary>
    public virtual void slotChangeRefresh()
    {
        changing = false;
        showSlots();
    }

    public virtual void tryGemUnlock()
    {
        var price = i.getKingSlotPrice(type);
        if (i.d.db.Long("playerInfo", "gem") < price) u.toast(i.lng.getText("GemNotEnough"), "red");
        else u.ctlConfirmUI.ask(i.lng.getText("BuySlotConfirm").Replace("[1]", u.getNumberText(price)), confirmBuy);
    }

    public virtual void confirmBuy()
    {
        if (!i.buyKingSlot(type)) u.toast(i.lng.getText("GemNotEnough"), "red");
        else
        {
            changing = false;
            updateUI();
        }
    }

    private void showSlots()
    {
        for (var at = 0; at < slotItemList.Count; at++) slotItemList[at].show(this, at);
    }
}
