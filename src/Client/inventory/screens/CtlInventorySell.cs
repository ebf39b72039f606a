using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Sells as many copies of the chosen scroll or item as the slider says.</summary>
public class CtlInventorySell : GameBehaviour
{
    public string itemType = "", itemIndex = "";
    public int itemLv;

    /// <summary>The slider's position: the share of the copies to sell, from 0 to 1.</summary>
    public float cursor;

    public Masked totalAmount, chosenAmount, sellMoney;

    [Scene("sellSlider")] public Slider slider;
    [Scene("sellAmount")] public Text sellAmountText;
    [Scene("sellPrice")] public Text sellPriceText;
    [Scene] public SceneObject sellButton;

    private (int, int, int) shown;

    private CtlInventoryUI screen => u.ctlInventoryUI;
    private bool ofBrotherhood => screen.mode == 1;

    /// <summary>The slider begins at zero, so that pressing the button by accident sells nothing.</summary>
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
        (sellAmountText.Value, sellAmountText.Instead) = ($"{(int)chosenAmount}", u.getNumberText((int)chosenAmount) + " / " + u.getNumberText((int)totalAmount));
        (sellPriceText.Value, sellPriceText.Instead) = ($"{(int)sellMoney}", u.getNumberText((int)sellMoney));
        sellButton.Allow(ofBrotherhood ? chosenAmount > 0 && i.isPresident() : sellMoney > 0);
    }

    /// <summary>After a sale, the slider goes back to zero, so that a second press sells nothing.</summary>
    public virtual void sell()
    {
        if (chosenAmount <= 0) return;
        var (type, index, lv, amount) = (itemType, itemIndex, itemLv, (int)chosenAmount);
        if (ofBrotherhood)
        {
            if (i.isPresident() && !u.mustWait(nameof(i.r.brotherhoodSellItem)) && i.sellBroInventoryItem(type, index, lv, amount)) chooseNone();
        }
        else
            u.askRoom([("money", amount * new SaleTerms(i, type, index, lv).price)], "SellAnyway", () =>
            {
                if (!i.sellInventoryItem(type, index, lv, amount)) return;
                u.flyGoods(sellButton, "money");
                chooseNone();
            });
    }

    private void chooseNone()
    {
        slider.SetSilently(0);
        updateUI();
    }
}
