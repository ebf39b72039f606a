using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A scroll or an item that the inventory lists. A scroll also shows its power, and completes its activation when the time is up.</summary>
public class CtlInventoryItem : InventoryItem, IPointerDown
{
    /// <summary>0 for the player's own scroll or item, 1 for his brotherhood's.</summary>
    public int mode;

    public int itemLv = 1, count;
    public string unlockUnit = "";

    /// <summary>Whether this cell has been filled. Only then is it updated in each frame.</summary>
    public bool allowUpdate;

    [Scene(Optional = true)] public SceneObject chosen, powerBar, starRow, running;
    [Scene("powerFill", Optional = true)] public Image powerFillImage;
    [Scene("powerTitle", Optional = true)] public Text powerTitleText;
    [Scene("starBack", Optional = true)] public Image starBackImage;
    [Scene("stars", Optional = true)] public Image[] stars;
    [Scene("countdown", Optional = true)] public Text countdownText;
    [Scene("unitIcon", Optional = true)] public Image unitIconImage;
    [Scene("unitName", Optional = true)] public Text unitNameText;

    private int shownPower = -1;
    private long shownTime;

    private bool isScroll => itemType != "item";

    /// <summary>The type under which the scroll or item is stored. A recipe counts as the compound scroll that it makes.</summary>
    private string kind => itemType == "recipe" ? "compoundScroll" : itemType;

    private XSONObject owner => mode == 1 ? i.d.db.At("brotherhood") : i.d.db;

    public override void OnEnabled()
    {
        if (itemIndex == "") return;
        initVars();
        updateUI();
    }

    public override void OnStarted()
    {
        if (mode == 0 && itemType == "scroll") u.ctlNoticeUI?.startNotice("n31");
    }

    public override void OnFrame()
    {
        if (!allowUpdate) return;
        updateUI();
        updateProcess();
    }

    public void Fill(int newMode, string type, string index, int lv = 1)
    {
        (mode, itemType, itemIndex, itemLv) = (newMode, type, index, lv);
        initVars();
        updateUI();
        allowUpdate = true;
        Object.Active = true;
    }

    public virtual void initVars()
    {
        (count, shownPower, shownTime) = (-1, -1, long.MinValue);
        itemIcon_img.Sprite = u.getInventoryItemSprite(itemType, itemIndex);
        // The picture already shows whether this is a scroll or an item, so the name is drawn without "(Scroll)" or "(Item)".
        (itemName_text.Value, itemName_text.Instead) = (u.getInventoryItemName(itemType, itemIndex), i.lng.getText(itemIndex + "Name"));
        unlockUnit = isScroll ? i.d.db.Text(NumberedIDs.Table(itemType), itemIndex, "unlockUnit") : "";
        unitIconImage?.SpriteName = unlockUnit;
        unitNameText?.Value = isScroll ? u.getUnitShowNameByName(unlockUnit) : "";
        powerBar?.Active = isScroll;
        starRow?.Active = isScroll;
        running?.Active = false;
        updateProcess();
    }

    public virtual void updateUI()
    {
        chosen?.Active = u.ctlInventoryUI.IsChosen(itemType, itemIndex);
        var now = isScroll ? owner.Int(NumberedIDs.Section(kind), itemIndex, "lv1Count") : owner.Int("items", itemIndex, "count");
        if (now != count)
        {
            count = now;
            itemCount_text.Value = u.getNumberText(now);
        }
        if (mode == 0 && isScroll) ShowActivation();
    }

    public virtual void updateProcess()
    {
        if (!isScroll) return;
        var power = mode == 1 ? i.getBroScrollPower(kind, itemIndex) : i.getScrollPower(kind, itemIndex);
        if (power == shownPower) return;
        shownPower = power;
        powerFillImage?.Fill = power / 100f;
        powerTitleText?.Value = power + "/100";
        starBackImage?.Color = u.getQualityColor(i.qualityIntToStr(i.scrollPowerToColor(power)));
        stars?.Light(i.scrollPowerToStar(power));
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var screen = u.ctlInventoryUI;
        xDebug.Log("item clicked");
        if (mode == 1 && !i.isPresident()) return;
        screen.Choose(itemType, itemIndex, itemLv);
        if (mode == 0 && itemType == "scroll") u.ctlNoticeUI?.finishAndStartNotice("n31", "n33");
    }

    public virtual void finishActivate()
    {
        if (mode == 0) i.gemRequestFinishScrollActivate(kind, itemIndex);
    }

    private void ShowActivation()
    {
        var active = i.isScrollActivating(kind, itemIndex);
        if (active)
        {
            i.checkScrollActivate(kind, itemIndex);
            active = i.isScrollActivating(kind, itemIndex);
        }
        if (running is null) return;
        running.Active = active;
        powerBar?.Active = !active;
        if (!active || i.d.serverTime == shownTime) return;
        shownTime = i.d.serverTime;
        u.showCountdown(countdownText, i.getScrollActivateCountdown(kind, itemIndex));
    }
}
