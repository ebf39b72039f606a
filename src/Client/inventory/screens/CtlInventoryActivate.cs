using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the next activation of the chosen scroll costs. For gems, the player can buy what he lacks, or finish a running activation at once.</summary>
public class CtlInventoryActivate : GameBehaviour
{
    public string itemType = "", itemIndex = "";
    public int itemPower, itemQuality;
    public bool needUpdate;

    [Scene] public SceneObject activateUI, maxNotice, activateButton, buyButton, finishNowButton, partsHint;
    [Scene("countdownTitle")] public Text countdownTitleText;
    [Scene("finishPrice")] public Text finishPriceText;
    [Scene("requireCom1")] public ScrollPrice requireCom1Obj;
    [Scene("requireCom2")] public ScrollPrice requireCom2Obj;
    [Scene("requireItem1")] public ScrollPrice requireItem1Obj;
    [Scene("requireItem2")] public ScrollPrice requireItem2Obj;
    [Scene("requireRes")] public ScrollPrice requireResObj;
    [Scene("requireTimeSand")] public ScrollPrice requireTimeSandObj;

    private long second;
    private int shown;

    private CtlInventoryUI screen => u.ctlInventoryUI;
    private bool ofBrotherhood => screen.mode == 1;

    public override void OnEnabled()
    {
        needUpdate = true;
        OnFrame();
    }

    public virtual void refresh() => needUpdate = true;

    /// <summary>Compares the prices with the player's resources once a second, because the resources grow while the panel is open.</summary>
    public override void OnFrame()
    {
        if (needUpdate || second != i.d.serverTime / 1000) updateUI();
        needUpdate = false;
        var running = !ofBrotherhood && itemIndex != "" && i.isScrollActivating(itemType, itemIndex);
        finishNowButton.Active = running;
        countdownTitleText.Object.Active = running;
        if (!running) return;
        activateButton.Active = buyButton.Active = partsHint.Active = false;
        var left = i.getScrollActivateCountdown(itemType, itemIndex);
        u.showCountdown(countdownTitleText, left);
        // "Finish now" appears where "Activate" was, so a double click on "Activate" may hit it. While only a few seconds are
        // left, it is disabled, so that nobody pays gems to save so little time.
        finishNowButton.Allow(left >= 10 * Spans.Second);
        finishPriceText.Value = u.getNumberText(i.calcTimeToGem(Math.Max(0, left)));
    }

    public virtual void updateUI()
    {
        second = i.d.serverTime / 1000;
        if (screen.activeItemType is not ("scroll" or "compoundScroll")) return;
        (itemType, itemIndex) = (screen.activeItemType, screen.activeItemIndex);
        var terms = new ActivationTerms(i, itemType, itemIndex, ofBrotherhood);
        (itemPower, itemQuality) = (terms.power, terms.quality);
        maxNotice.Active = terms.isMastered;
        activateUI.Active = !terms.isMastered;
        if (terms.isMastered) return;

        activateButton.Active = true;
        buyButton.Active = !ofBrotherhood && !terms.isPayable;
        // The hint doesn't fit below the six rows of a compound scroll.
        partsHint.Active = buyButton.Active && terms.com2 is null && !terms.hasThings;
        activateButton.Allow(terms.met && (!ofBrotherhood || i.isPresident()));
        if (!needUpdate && shown == terms.state) return;
        shown = terms.state;
        ShowScroll(requireCom1Obj, terms.com1, terms);
        if (terms.com2 is null) requireCom2Obj.Object.Active = false;
        else ShowScroll(requireCom2Obj, terms.com2, terms);
        ShowItem(requireItem1Obj, terms.part1, terms);
        ShowItem(requireItem2Obj, terms.part2, terms);
        ShowResource(requireResObj, "money", terms.heldMoney, terms.money);
        ShowResource(requireTimeSandObj, "timeSand", terms.heldTimeSand, terms.timeSand);
    }

    public virtual void activateScroll()
    {
        screen.UseActive();
        refresh();
        u.ctlInventoryOperate.refresh();
    }

    public virtual void finishActivate() => i.gemRequestFinishScrollActivate(itemType, itemIndex);

    public virtual void buyItem()
    {
        if (!new ActivationTerms(i, itemType, itemIndex).isPayable) i.gemRequestBuyScrollMaterial(itemType, itemIndex);
    }

    private void ShowResource(ScrollPrice row, string resource, long held, long price)
    {
        if (ofBrotherhood) row.Show(u.getResourceIcon(resource), u.getResourceShowName(resource), held, price);
        else row.ShowPrice(resource, price);
    }

    private void ShowScroll(ScrollPrice row, string id, in ActivationTerms terms) =>
        row.Show(u.getInventoryItemSprite("scroll", id), i.lng.getText(id + "Name"), terms.Held(id), terms.copies);

    private void ShowItem(ScrollPrice row, string id, in ActivationTerms terms) =>
        row.Show(u.getInventoryItemSprite("item", id), i.lng.getText(id + "Name"), terms.HeldParts(id), terms.parts);
}
