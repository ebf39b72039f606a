/*
 * Shows one entry of the player's items, chosen by itemID, which must be set before updateUI is
 * called. updateUI fills the whole row and then calls OnFrame, which alone keeps the countdown of
 * a booster current. A press goes through activate to use, which spends the item and fills the row
 * again, whether or not the use succeeded.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A booster, a box or a shadow card: what it does, how many the player has, and the button that uses one.</summary>
public class CtlPlayerItem : GameBehaviour
{
    public string itemID = "";

    [Scene] public SceneObject unitInfo, itemActivatePanel;
    [Scene("itemIcon")] public Image itemIconImage;
    [Scene("unitIcon")] public Image unitIconImage;
    [Scene("buffIcon")] public Image buffIconImage;
    [Scene("buffNr")] public Text buffNrText;
    [Scene("countdown")] public Text countdownText;
    [Scene("itemName")] public Text itemNameText;
    [Scene("itemDesc")] public Text itemDescText;
    [Scene("itemCountNr")] public Text itemCountNrText;
    [Scene("itemActivateButton")] public SceneObject itemActivateButton;

    /// <summary>
    /// The whole second last written to the countdown. The text is rewritten only when this
    /// changes; -1 matches no remaining time and so forces a rewrite.
    /// </summary>
    private long second;
    private OnePress press;

    /// <summary>"unitBuff", "treasureBox" or "shadowCard".</summary>
    public string itemType => i.d.db.Text("gameSettings", "itemControl", itemID, "type");

    public int itemCount => i.d.db.Int("playerInfo", "items", itemID);

    public virtual void updateUI()
    {
        var (item, isBooster) = (i.d.db.At("gameSettings", "itemControl", itemID), itemType == "unitBuff");
        (unitInfo.Active, itemIconImage.Object.Active) = (isBooster, !isBooster);
        if (isBooster) u.showBooster(item, unitIconImage, buffIconImage, buffNrText);
        else itemIconImage.SpriteName = itemType == "shadowCard" ? "illusion" : "TreasureChest";
        var content = itemType != "treasureBox" ? null : item.Text("subType") == "kingship" ? i.lng.getText("BtnMajesty") : i.lng.getText("Scroll") + i.lng.getText("Item");
        itemNameText.Value = content is null ? u.getPlayerItemTitle(itemID) : i.lng.getText("KingChest") + " - " + content;
        // A box shows a title composed from its content and keeps its own title in Instead. Null
        // clears what an earlier item left in a reused row.
        itemNameText.Instead = content is null ? null : u.getPlayerItemTitle(itemID);
        (itemDescText.Value, itemDescText.Instead) = (u.getPlayerItemDesc(itemID), u.drawnPlayerItemDesc(itemID));
        itemCountNrText.Value = itemCount.ToString();
        itemActivatePanel.Active = itemType != "shadowCard";
        itemActivateButton.Allow(itemCount >= 1);
        second = -1;
        OnFrame();
    }

    public override void OnFrame()
    {
        var left = itemType == "unitBuff" ? Math.Max(0, i.d.db.Long("buff", itemID) - i.d.serverTime) : 0;
        // With 4500 ms left the quotient is 4, so frames down to 4000 ms are skipped. At zero this
        // doesn't return, so the text is cleared.
        if (left > 0 && left / 1000 == second) return;
        second = left / 1000;
        if (left > 0) u.showCountdown(countdownText, left);
        else countdownText.Value = "";
    }

    public virtual void activate()
    {
        if (press.Take(i)) use();
    }

    private void use()
    {
        var used = i.usePlayerItem(itemID);
        if (used && itemType == "unitBuff") u.celebrate(u.drawnPlayerItemDesc(itemID), buffIconImage.SpriteName, "success");
        // The count is read again after the use, so another box is offered only if one is left.
        // The offer calls use directly, without going through press.
        if (used && itemType == "treasureBox" && itemCount > 0) u.ctlRewardUI.OfferNext(use);
        updateUI();
    }
}
