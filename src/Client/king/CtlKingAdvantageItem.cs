using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A policy or a piece of equipment: its bonuses, and what its next level needs or, during an upgrade, the time that is left.</summary>
public class CtlKingAdvantageItem : GameBehaviour
{
    [Scene("qualityBG")] public Image qualityBGImage;
    [Scene("icon")] public Image iconImage;
    [Scene("itemName")] public Text itemNameText;
    [Scene] public Image[] mainAttrStars, attachAttrGems;
    [Scene("mainAttrFrame")] public Image mainAttrFrameImage;
    [Scene("mainAttrDesc")] public Text mainAttrDescText;
    [Scene("attachAttrDesc")] public Text attachAttrDescText;
    [Scene] public SceneObject upgradeButton, finishButton, chooseCover, chooseCoverButton;
    [Scene("finishCountdown")] public Text finishCountdownText;

    /// <summary>Shown while another item of the same kind is being raised to its next level.</summary>
    [Scene] public SceneObject busy;

    /// <summary>Shown while the item is in a slot, and so has an effect.</summary>
    [Scene] public SceneObject inUse;

    /// <summary>What the player lacks for the next level: a larger palace or, if the palace is large enough, scepters and materials.</summary>
    [Scene] public SceneObject palaceLack;
    [Scene] public Text palaceNeeded;
    [Scene] public ResourceCell[] lacking;

    public CtlKingAdvantageUI ctlKingAdvantageUI;
    public string itemID = "", mainQuality = "";
    public int mainLv, attachLv;
    public bool mainUpgrading, attchUpgrading;

    /// <summary>Whether the player is choosing an item for a slot. Then the row doesn't show what the next level needs.</summary>
    private bool choosing;

    /// <summary>Whether the player could raise the item's level when this row was filled. Since then, work on another item may have begun.</summary>
    private bool affordable;

    private string type => ctlKingAdvantageUI.type;

    public void show(CtlKingAdvantageUI panel, string id)
    {
        (ctlKingAdvantageUI, itemID) = (panel, id);
        updateUI();
        OnFrame();
    }

    public virtual void updateUI()
    {
        mainQuality = i.getKingAdvantageMainAttrQuality(type, itemID);
        qualityBGImage.SpriteName = "item" + mainQuality + "BG";
        mainAttrFrameImage.Color = u.getQualityColor(mainQuality);
        (iconImage.SpriteName, itemNameText.Value) = (itemID, i.lng.getText(itemID + "Name"));
        (mainLv, attachLv) = (i.getKingAdvantageMainAttrLv(type, itemID), i.getKingAdvantageAttachAttrLv(type, itemID));
        updateStars(CtlKingAdvantageUpgradeUI.lit(mainLv));
        updateGems(CtlKingAdvantageUpgradeUI.lit(attachLv));
        u.showKingBonus(mainAttrDescText, type, itemID);
        u.showKingExtra(attachAttrDescText, type, itemID);
        affordable = i.canRaiseKingItem(type, itemID);
        inUse.Active = i.isInKingSlot(type, itemID);
        showLacking();
    }

    private void showLacking()
    {
        var worked = i.isKingAdvantageItemMainAttrUpgrading(type, itemID) || i.isKingAdvantageItemAttachAttrUpgrading(type, itemID);
        var (raisable, at) = (!worked && !choosing && mainLv < i.getKingAdvantageMainAttrNextLv(type, itemID), 0);
        palaceLack.Active = raisable && !i.checkKingAdvantageMainAttrPalace(type, itemID);
        if (palaceLack.Active) palaceNeeded.Value = i.lng.getText("Palace") + " Lv. " + i.getKingAdvantageMainAttrUpgradePalace(type, itemID);
        else if (raisable)
        {
            if (!i.checkKingAdvantageMainAttrSceptre(type, itemID)) lack("sceptre", i.getKingAdvantageMainAttrNeedSceptreNumber(type, itemID));
            foreach (var place in (ReadOnlySpan<string>)["1", "2", "3"])
                if (!i.checkKingAdvantageMainAttrItem(type, itemID, place))
                    lack(i.getKingAdvantageMainAttrNeedItemID(type, itemID, place), i.getKingAdvantageMainAttrNeedItemNumber(type, itemID, place));
        }
        while (at < lacking.Length) lacking[at++].Object.Active = false;

        void lack(string thing, int needed)
        {
            lacking[at].Show(needed);
            lacking[at++].icon.SpriteName = thing + "K";
        }
    }

    public virtual void updateStars(int count) => mainAttrStars.Light(count);
    public virtual void updateGems(int count) => attachAttrGems.Light(count, "ruby", "rubyEmpty");

    public override void OnFrame()
    {
        if (ctlKingAdvantageUI is null) return;
        var before = (mainUpgrading, attchUpgrading, choosing);
        (mainUpgrading, attchUpgrading) = (i.isKingAdvantageItemMainAttrUpgrading(type, itemID), i.isKingAdvantageItemAttachAttrUpgrading(type, itemID));
        choosing = ctlKingAdvantageUI.changing;
        // What the next level needs is hidden during an upgrade and while the player is choosing.
        if ((mainUpgrading, attchUpgrading, choosing) != before) updateUI();
        var working = mainUpgrading || attchUpgrading;
        var free = i.isKingAdvantageAllowUpgrade(type);
        upgradeButton.Active = !working && !choosing && free;
        busy.Active = !working && !choosing && !free;
        Object.Get<Panel>().ShowReady(affordable && free);
        finishButton.Active = working && !choosing;
        chooseCover.Active = choosing;
        if (choosing) chooseCoverButton.Active = ctlKingAdvantageUI.changingSlotItemID != itemID;
        upgradeButton.Allow(free);
        if (finishButton.Active)
            u.showCountdown(finishCountdownText, mainUpgrading ? i.getKingAdvantageItemMainAttrUpgradeCountdown(type) : i.getKingAdvantageItemAttachAttrUpgradeCountdown(type));
    }

    public virtual void changeSlot()
    {
        i.changeSlotData(type, ctlKingAdvantageUI.changingSlotIndex, itemID);
        ctlKingAdvantageUI.slotChangeRefresh();
        u.ctlNoticeUI?.finishNotice("n36");
        if (affordable) u.ctlNoticeUI?.startNotice("n37");
    }

    public virtual void openUpgradeUI()
    {
        u.ctlNoticeUI?.finishNotice("n37");
        u.ctlKingAdvantageUpgradeUI.open(type, itemID);
    }

    public virtual void finishUpgradingNow()
    {
        if (mainUpgrading) i.gemRequestFinishAdvantageUpgrading("finishAdvantage", type, itemID, "main", i.lng.getText("GemRequestUpgrade"));
        if (attchUpgrading) i.gemRequestFinishAdvantageUpgrading("finishAdvantage", type, itemID, "attach", i.lng.getText("GemRequestUpgrade"));
    }
}
