using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>All policies, or all equipment, below the slots in which they work. A press on a slot asks which of them shall lie there.</summary>
public class CtlKingAdvantageUI : KingPanel
{
    /// <summary>"policy" or "equipment".</summary>
    public string type;

    [Scene("slotList")] public List<CtlKingSlotItem> slotItemList;
    [Scene] public SceneObject advantageList;

    /// <summary>As many as there are.</summary>
    public List<CtlKingAdvantageItem> advantageItemList = [];

    public int unlockedSlotCount;

    /// <summary>What opens the locked slots, one after the other.</summary>
    public XSONObject unlockConditions;

    /// <summary>The one of them that gems open next: only that slot has a price.</summary>
    public XSONObject nextForSale;

    /// <summary>What works in a slot comes first, then what can be raised when the panel opens. Then all stays in its place, under the player's hand.</summary>
    private readonly List<string> order = [];

    /// <summary>The player chooses what shall lie in a slot, and what lies there now.</summary>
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

    /// <summary>Asks what shall lie in a slot.</summary>
    public void beginChange(int slotIndex)
    {
        (changing, changingSlotIndex, changingSlotItemID) = (true, slotIndex, i.getSlotID(type, slotIndex));
        showSlots();
    }

    /// <summary>The slots have other items, or none is asked about any more.</summary>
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
