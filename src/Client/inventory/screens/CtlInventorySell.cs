using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Sells as many of the active thing as the slider says.</summary>
public class CtlInventorySell : GameBehaviour
{
    public string itemType = "", itemIndex = "";
    public int itemLv;

    /// <summary>The slider's share of all copies.</summary>
    public float cursor;

    public Masked totalAmount, chosenAmount, sellMoney;

    [Scene("sellSlider")] public Slider slider;
    [Scene("sellAmount")] public Text sellAmountText;
    [Scene("sellPrice")] public Text sellPriceText;
    [Scene] public SceneObject sellButton;

    private (int, int, int) shown;

    private CtlInventoryUI screen => u.ctlInventoryUI;
    private bool ofBrotherhood => screen.mode == 1;

    /// <summary>Nothing is chosen yet: one press too many sells nothing.</summary>
    public override void OnEnabled()
    {
        slider.SetSilently(0);
        shown = (-1, -1, -1);
        updateUI();
    }

    public override void OnFrame() => updateUI();

    public virtual void updateUI()
    {
        (itemType, itemIndex, itemLv) = (screen.activeItemType, screen.activeItemIndex, screen.activeItemLv);
        var terms = new SaleTerms(i, itemType, itemIndex, itemLv, ofBrotherhood);
        cursor = slider.Value;
        totalAmount = terms.held;
        chosenAmount = (int)(terms.held * cursor);
        sellMoney = (int)Math.Min(int.MaxValue, chosenAmount * terms.price);
        slider.Interactable = terms.held != 0;
        if (shown == (totalAmount, chosenAmount, sellMoney)) return;
        shown = (totalAmount, chosenAmount, sellMoney);
        sellAmountText.Value = u.getNumberText((int)chosenAmount) + " / " + u.getNumberText((int)totalAmount);
        sellPriceText.Value = u.getNumberText((int)sellMoney);
        sellButton.Allow(ofBrotherhood ? chosenAmount > 0 && i.isPresident() : sellMoney > 0);
    }

    /// <summary>A full treasury takes no more money: then nothing is given away.</summary>
    public virtual void sell()
    {
        if (chosenAmount <= 0) return;
        if (ofBrotherhood)
        {
            if (i.isPresident()) i.sellBroInventoryItem(itemType, itemIndex, itemLv, chosenAmount);
        }
        else if (i.resourceVacancy("money") <= 0) u.toast(i.lng.getText("ResouceFull"), "red");
        else if (i.sellInventoryItem(itemType, itemIndex, itemLv, chosenAmount)) u.flyGoods(sellButton, "money");
    }
}
