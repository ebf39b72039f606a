using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Scepters of one quality, or a material of one quality.</summary>
public class CtlKingItem : GameBehaviour
{
    /// <summary>"sceptre", "policyItem" or "equipmentItem".</summary>
    public string type = "";

    /// <summary>
    /// The name in the player's record, such as "ironBlue", and its two parts: "iron" and the quality "Blue". The rarest materials have no quality.
    /// </summary>
    public string itemFullKey = "", itemPrefix = "", itemQuality = "";

    public long count;

    [Scene("itemBG")] public Image itemBGImage;
    [Scene("itemIcon")] public Image itemIconImage;
    [Scene("itemName")] public Text itemNameText;
    [Scene("itemCount")] public Text itemCountText;

    private bool isRare => itemPrefix is "pearl" or "obsidian";

    public void show(string newType, string key)
    {
        (type, itemFullKey) = (newType, key);
        updateUI();
    }

    public virtual void updateUI()
    {
        extractKeys();
        count = i.getKingStock(type, itemFullKey);
        itemBGImage.SpriteName = isRare ? "itemYellowBG" : "item" + itemQuality + "BG";
        itemIconImage.SpriteName = itemPrefix + "K";
        itemNameText.Value = i.lng.getText(itemPrefix + "Name");
        itemCountText.Value = u.getNumberText(count);
    }

    public virtual void extractKeys()
    {
        itemQuality = Names.Qualities.LastOrDefault(itemFullKey.Contains) ?? itemQuality;
        itemPrefix = itemFullKey;
        foreach (var colour in (ReadOnlySpan<string>)[.. Names.Qualities, "Red", "Gold"]) itemPrefix = itemPrefix.Replace(colour, "");
    }

    public virtual void openExchangeUI()
    {
        if (isRare) u.toast(i.lng.getText("CantExchangeItem"), "red");
        else u.ctlKingAdvantageUI2.ctlExchangeUI.open(type, itemPrefix, itemQuality);
    }
}
