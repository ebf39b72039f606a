using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows what it takes to raise either of an item's two bonuses by one level. Here the player can also pay gems for a random second bonus.</summary>
public class CtlKingAdvantageUpgradeUI : KingPanel
{
    public string type = "", advantageID = "";

    [Scene("qualityBG")] public Image qualityBGImage;
    [Scene("icon")] public Image iconImage;
    [Scene("itemName")] public Text itemNameText;
    [Scene("mainAttrDesc")] public Text mainAttrDescText;
    [Scene] public Image[] mainAttrStarsNow, mainAttrStarsNext, attachAttrStarsNow, attachAttrStarsNext;
    [Scene("mainAttrFrameNow")] public Image mainAttrFrameNowImage;
    [Scene("mainAttrFrameNext")] public Image mainAttrFrameNextImage;
    [Scene("mainUpgradeList")] public List<CtlKingAdvantageUpgradeItem> mainUpgradeTransList;
    [Scene] public SceneObject mainNext, mainTimeRow, mainUpgradeList, mainBuyPanel, mainUpgradeButton, mainMaxCover;
    [Scene("mainBuyPrice")] public Text mainBuyPriceText;
    [Scene("mainTime")] public Text mainTimeText;
    [Scene("attachAttrDesc")] public Text attachAttrDescText;
    [Scene("attachUpgradeList")] public List<CtlKingAdvantageUpgradeItem> attachUpgradeTransList;
    [Scene] public SceneObject attachNext, attachTimeRow, attachUpgradeList, attachUpgradeButton, attachRandomButton, attachUnlockCover, attachUnlockButton, attachUnlockHint, attachMax, attachLater;
    [Scene("attachRandomPrice")] public Text attachRandomPriceText;
    [Scene("attachUnlockPrice")] public Text attachUnlockButtonTitleText;
    [Scene("attachUnlockCoverTitle")] public Text attachUnlockCoverTitleText;
    [Scene("attachTime")] public Text attachTimeText;

    /// <summary>The size of both bonuses, now and at the next level. "attachShare" says what share of the main bonus the second one is.</summary>
    [Scene] public Text mainNow, mainThen, attachNow, attachThen, attachShare;

    /// <summary>Shown as soon as the item has a second bonus.</summary>
    [Scene] public SceneObject attached;

    /// <summary>How many stars are lit. A quality has five levels, with a star for each.</summary>
    public static int lit(int lv) => lv % 5 == 0 ? 5 : lv % 5;

    public void open(string newType, string id)
    {
        (type, advantageID) = (newType, id);
        Object.Active = true;
    }

    public override void updateUI()
    {
        base.updateUI();
        if (advantageID == "") return;
        qualityBGImage.SpriteName = "item" + i.getKingAdvantageMainAttrQuality(type, advantageID) + "BG";
        (iconImage.SpriteName, itemNameText.Value) = (advantageID, i.lng.getText(advantageID + "Name"));
        showMain();
        showAttached();
    }

    /// <summary>Lights the stars of a bonus. The second bonus has rubies instead.</summary>
    public virtual void updateStars(int count, Image[] images)
    {
        if (images == attachAttrStarsNow || images == attachAttrStarsNext) images.Light(lit(count), "ruby", "rubyEmpty");
        else images.Light(lit(count));
    }

    /// <summary>Offers the missing scepters and materials for gems.</summary>
    public virtual void buyItems() => i.gemRequestKingAdvantageMainAttrBuy(type, advantageID);

    public virtual void upgradeMainAttr()
    {
        i.upgradeKingAdvantageMainAttr(type, advantageID);
        Object.Active = false;
    }

    public virtual void upgradeAttachAttr()
    {
        i.upgradeKingAdvantageAttachAttr(type, advantageID);
        Object.Active = false;
    }

    public virtual void randomAttachAttr() => i.gemRequestRandomAdvantageAttr("randomAttr", type, advantageID,
        i.lng.getText(i.isKingAdvantageAttachAttrInited(type, advantageID) ? "RandomConfirm" : "RandomInitConfirm"));

    private void showMain()
    {
        var (now, next) = (i.getKingAdvantageMainAttrLv(type, advantageID), i.getKingAdvantageMainAttrNextLv(type, advantageID));
        u.showKingBonus(mainAttrDescText, type, advantageID, number: false);
        mainNow.Value = "+" + i.getKingAdvantageMainBuffNumberByLv(type, now) + "%";
        mainThen.Value = u.getGain(i.getKingAdvantageMainBuffNumberByLv(type, next));
        mainAttrFrameNowImage.Color = u.getQualityColor(i.getKingAdvantageMainAttrQuality(type, advantageID));
        mainAttrFrameNextImage.Color = u.getQualityColor(i.getKingAdvantageMainAttrNextQuality(type, advantageID));
        updateStars(now, mainAttrStarsNow);
        updateStars(next, mainAttrStarsNext);
        foreach (var row in mainUpgradeTransList) row.show(this);

        var maxed = now == next;
        mainMaxCover.Active = maxed;
        mainNext.Active = mainUpgradeButton.Active = mainTimeRow.Active = mainUpgradeList.Active = !maxed;
        if (maxed)
        {
            mainBuyPanel.Active = false;
            return;
        }
        mainTimeText.Value = u.getReadableCountdownText(i.getKingAdvantageMainAttrUpgradeTime(type, advantageID) * 1000L);
        mainUpgradeButton.Allow(i.upgradeKingAdvantageMainAttrCheck(type, advantageID));
        // The gems buy only the missing scepters and materials. The upgrade may still have to wait for a larger palace or for another item's upgrade.
        var price = i.getKingAdvantageMainAttrUpgradeGemInfo(type, advantageID).Int("price");
        mainBuyPanel.Active = price > 0;
        mainBuyPriceText.Value = u.getNumberText(price);
    }

    private void showAttached()
    {
        var (now, next) = (i.getKingAdvantageAttachAttrLv(type, advantageID), i.getKingAdvantageAttachAttrNextLv(type, advantageID));
        u.showKingExtra(attachAttrDescText, type, advantageID, number: false);
        attachNow.Value = "+" + i.getKingExtraEffect(type, advantageID, now) + "%";
        attachThen.Value = u.getGain(i.getKingExtraEffect(type, advantageID, next));
        attachShare.Value = i.lng.getText("MainAttrShare").Replace("[1]", i.getKingAdvantageAttachAttrPercentByID(type, advantageID).ToString());
        updateStars(now, attachAttrStarsNow);
        updateStars(next, attachAttrStarsNext);
        foreach (var row in attachUpgradeTransList) row.show(this);
        attachMax.Active = now == next;
        attachNext.Active = attachUpgradeButton.Active = attachTimeRow.Active = attachUpgradeList.Active = now != next;
        // If the main bonus is small, the next level of the second bonus may be rounded to the same percentage as the present level.
        attachLater.Active = now != next && attachThen.Value == u.getGain(i.getKingExtraEffect(type, advantageID, now));
        attachTimeText.Value = u.getReadableCountdownText(i.getKingAdvantageAttachAttrUpgradeTime(type, advantageID) * 1000L);
        attachUpgradeButton.Allow(i.canUpgradeKingExtra(type, advantageID));
        attachRandomPriceText.Value = attachUnlockButtonTitleText.Value = i.getKingAdvantageAttachAttrRandomPrice(type).ToString();

        // Until the item has the necessary level, paying for a random bonus would only waste gems, so a hint takes the place of the button.
        var (drawn, ready) = (i.isKingAdvantageAttachAttrInited(type, advantageID), i.checkKingAdvantageRandomBuffMinLv(type, advantageID));
        attached.Active = attachRandomButton.Active = drawn;
        attachUnlockCover.Active = !drawn;
        attachUnlockButton.Active = ready;
        attachUnlockHint.Active = !ready;
        if (ready) return;
        var quality = i.kingAdvantageMainAttrLvToQuality(type, i.getKingAdvantageRandomBuffMinLv(type));
        attachUnlockCoverTitleText.Value = i.lng.getText("NeedQualityHint").Replace("[1]", u.getQualityText(quality, i.lng.getText("Quality" + quality)));
    }
}
