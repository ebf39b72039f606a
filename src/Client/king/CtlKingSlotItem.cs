using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A slot for a policy or a piece of equipment. A locked slot shows how the player can open it.</summary>
public class CtlKingSlotItem : GameBehaviour
{
    [Scene("slotBG")] public Image slotBGImage;
    [Scene("qualityBG")] public Image qualityBGImage;
    [Scene("icon")] public Image iconImage;
    [Scene] public SceneObject unlockCover, changeHint, changeCancelIcon, gemCover, nextForSale;
    [Scene("unlockHint")] public Text unlockHintText;
    [Scene("gemPrice")] public Text gemPriceText;

    public CtlKingAdvantageUI ctlKingAdvantageUI;
    public int slotIndex;

    /// <summary>The item in the slot; "" if there is none.</summary>
    public string slotID = "";

    public bool unlocked;

    /// <summary>What opens the slot. Null if it is open already.</summary>
    public XSONObject condition;

    private OnePress press;

    public void show(CtlKingAdvantageUI panel, int index)
    {
        (ctlKingAdvantageUI, slotIndex, unlocked) = (panel, index, index < panel.unlockedSlotCount);
        var locked = index - panel.unlockedSlotCount;
        condition = locked >= 0 && locked < panel.unlockConditions.Count ? panel.unlockConditions[locked] : null;
        Object.Active = unlocked || condition is not null;
        if (Object.Active) updateUI();
    }

    public virtual void updateUI()
    {
        var type = ctlKingAdvantageUI.type;
        var asked = unlocked && ctlKingAdvantageUI.changing && ctlKingAdvantageUI.changingSlotIndex == slotIndex;
        slotID = unlocked ? i.getSlotID(type, slotIndex) : "";
        var filled = slotID != "";

        slotBGImage.Object.Active = !filled;
        slotBGImage.SpriteName = unlocked ? "itemYellowBG" : "itemWhiteBG";
        qualityBGImage.Object.Active = iconImage.Object.Active = filled;
        if (filled) (qualityBGImage.SpriteName, iconImage.SpriteName) = ("item" + i.getKingAdvantageMainAttrQuality(type, slotID) + "BG", slotID);
        changeHint.Active = unlocked && !filled && !asked;
        changeCancelIcon.Active = asked;

        var unlockType = condition.Text("unlockType");
        gemCover.Active = unlockType == "gem";
        unlockCover.Active = unlockType is "palaceLv" or "vipLv";
        nextForSale.Active = gemCover.Active && condition == ctlKingAdvantageUI.nextForSale;
        if (gemCover.Active) gemPriceText.Value = u.getNumberText(condition.Long("price"));
        if (unlockCover.Active) unlockHintText.Value = u.getUnlockingLevel(condition);
    }

    /// <summary>
    /// A press on an open slot lets the player choose an item for it, and another press cancels the choice. The second click of a double click
    /// doesn't cancel it.
    /// </summary>
    public virtual void changeSlotItem()
    {
        var isAnew = press.Take(i);
        if (!unlocked) tryGemUnlock();
        else if (!changeCancelIcon.Active) ctlKingAdvantageUI.beginChange(slotIndex);
        else if (isAnew) cancelChange();
    }

    public virtual void tryGemUnlock()
    {
        if (condition.Text("unlockType") == "gem") ctlKingAdvantageUI.tryGemUnlock();
    }

    public virtual void cancelChange() => ctlKingAdvantageUI.slotChangeRefresh();
}
