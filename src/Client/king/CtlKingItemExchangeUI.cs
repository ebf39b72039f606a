using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Exchanges scepters or materials for ones of a different quality. The player sets the number with a slider or types it.</summary>
public class CtlKingItemExchangeUI : KingPanel
{
    /// <summary>What is exchanged: its type ("sceptre", "policyItem" or "equipmentItem"), its name without the quality, and its quality.</summary>
    public string type = "", itemPrefix = "", itemQuality = "";

    [Scene("itemBG")] public Image itemBGImage;
    [Scene("itemIcon")] public Image itemIconImage;
    [Scene("itemName")] public Text itemNameText;
    [Scene("itemCount")] public Text itemCountText;
    [Scene("itemList")] public List<CtlKingItemExchangeTarget> itemTransList;
    [Scene("sliderItem")] public Slider slider;
    [Scene("exchangeCount")] public InputField exchangeCountInputField;

    /// <summary>How many the player has, and how many of them he wants to exchange.</summary>
    public int totalCount, baseCount;

    /// <summary>How many the player would get of each of the other qualities.</summary>
    public XSONObject exchangeEstimate;

    /// <summary>The name that exchangeItem and getExchangeEstimate use for the type.</summary>
    public string dbType => type switch { "policyItem" => "policy", "equipmentItem" => "equipment", _ => "sceptre" };

    private int stock => (int)Math.Min(int.MaxValue, i.getKingStock(type, itemPrefix + itemQuality));

    public void open(string newType, string prefix, string quality)
    {
        (type, itemPrefix, itemQuality) = (newType, prefix, quality);
        Object.Active = true;
    }

    public override void updateUI()
    {
        base.updateUI();
        if (itemPrefix == "") return;
        (itemBGImage.SpriteName, itemIconImage.SpriteName) = ("item" + itemQuality + "BG", itemPrefix + "K");
        itemNameText.Value = i.lng.getText(itemPrefix + "Name");
        totalCount = stock;
        itemCountText.Value = u.getNumberText(totalCount);
        slider.Interactable = exchangeCountInputField.Interactable = totalCount > 0;
        resetSlider();
    }

    public virtual void resetSlider()
    {
        slider.SetSilently(0);
        take(0);
    }

    public virtual void OnSliderChange() => take(Round.ToInt((double)slider.Value * totalCount));

    public virtual void OnSetExchangeValue()
    {
        if (int.TryParse(exchangeCountInputField.Value, CultureInfo.InvariantCulture, out var count)) take(Math.Clamp(count, 0, totalCount));
        else take(baseCount);
        slider.SetSilently(totalCount == 0 ? 0 : (float)baseCount / totalCount);
    }

    public void exchange(string quality)
    {
        // The stock may have changed since the number was chosen.
        i.exchangeItem(dbType, itemPrefix, itemQuality, Math.Clamp(baseCount, 0, stock), quality, (int)Math.Min(int.MaxValue, exchangeEstimate.Long(quality)));
        i.syncLocalDB();
        u.toast(i.lng.getText("ExchangeSucceeded"), "green");
        Object.Active = false;
    }

    private void take(int count)
    {
        baseCount = count;
        exchangeCountInputField.SetSilently(count.ToString(CultureInfo.InvariantCulture));
        exchangeEstimate = i.getExchangeEstimate(dbType, itemPrefix, itemQuality, count);
        for (var at = 0; at < itemTransList.Count; at++) itemTransList[at].show(this, i.qualityIntToStr(at + 1));
    }
}

/// <summary>One of the other qualities: how many items of it the player would get, and the button that makes the exchange.</summary>
public class CtlKingItemExchangeTarget : GameBehaviour
{
    public string itemQuality = "";
    public long targetCount;

    [Scene("targetBG")] public Image itemBGImage;
    [Scene("targetIcon")] public Image itemIconImage;
    [Scene("targetName")] public Text itemNameText;
    [Scene("targetCount")] public Text itemCountText;
    [Scene] public SceneObject exchangeButton;

    public CtlKingItemExchangeUI ctlKingItemExchangeUI;

    public void show(CtlKingItemExchangeUI panel, string quality)
    {
        (ctlKingItemExchangeUI, itemQuality) = (panel, quality);
        Object.Active = quality != panel.itemQuality;
        updateUI();
    }

    public virtual void updateUI()
    {
        targetCount = ctlKingItemExchangeUI.exchangeEstimate.Long(itemQuality);
        (itemBGImage.SpriteName, itemIconImage.SpriteName) = ("item" + itemQuality + "BG", ctlKingItemExchangeUI.itemPrefix + "K");
        itemNameText.Value = i.lng.getText("Quality" + itemQuality);
        itemCountText.Value = u.getNumberText(targetCount);
        exchangeButton.Allow(targetCount > 0);
    }

    public virtual void exchange() => ctlKingItemExchangeUI.exchange(itemQuality);
}
