/*
 * Fills one requirement row of the king's upgrade window. The window calls show, which stores the
 * panel before updateUI runs, because type and advantageID are read from that panel. updateUI
 * picks the requirement by isAttachAttr and itemType; fill handles scepters and materials, and
 * write sets the texts and check sign for them and for the palace.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One requirement of a bonus's next level, and whether the player meets it.</summary>
public class CtlKingAdvantageUpgradeItem : GameBehaviour
{
    /// <summary>"palace", "sceptre" or "item1" to "item3" for the main bonus. Empty for the second bonus, which needs only one material.</summary>
    public string itemType = "";
    public bool isMainAttr, isAttachAttr;

    [Scene("qualityBG")] public Image qualityBGImage;
    [Scene("icon")] public Image iconImage;
    [Scene("itemCount")] public Text itemCountText;
    [Scene("held")] public Text heldText;
    [Scene("checkSign")] public Image checkSignImage;

    public CtlKingAdvantageUpgradeUI ctlKingAdvantageUpgradeUI;

    private string type => ctlKingAdvantageUpgradeUI.type;
    private string advantageID => ctlKingAdvantageUpgradeUI.advantageID;
    private XSONObject king => i.d.db.At("playerInfo", "king");

    public void show(CtlKingAdvantageUpgradeUI panel)
    {
        ctlKingAdvantageUpgradeUI = panel;
        updateUI();
    }

    public virtual void updateUI()
    {
        // Scepters and materials of the main bonus must have the quality of the next level, not of
        // the present one.
        var quality = i.getKingAdvantageMainAttrNextQuality(type, advantageID);
        // This is tested first, so itemType has no influence on a row for the second bonus. Its
        // material is stored under its plain name, without a quality; "Yellow" only selects the
        // background.
        if (isAttachAttr)
        {
            var material = i.getKingAdvantageAttachAttrUpgradeItemID(type, advantageID);
            fill("Yellow", material, i.getKingAdvantageAttachAttrUpgradeItemNumber(type, advantageID), king.Long(type + "Items", material),
                i.checkKingAdvantageAttachAttrUpgradeItem(type, advantageID));
        }
        else if (itemType == "palace")
        {
            var (lv, met) = (i.getKingAdvantageMainAttrUpgradePalace(type, advantageID), i.checkKingAdvantageMainAttrPalace(type, advantageID));
            // The palace has no quality background. fill switches it on again for the other kinds.
            qualityBGImage.Object.Active = false;
            iconImage.Sprite = u.getBuildingSprite("Palace", lv);
            write(u.getBuildingNameByType("Palace") + " Lv. " + lv, "Lv. " + i.d.db.Int("buildings", "palaceLv"), met);
        }
        else if (itemType == "sceptre")
            fill(quality, "sceptre", i.getKingAdvantageMainAttrNeedSceptreNumber(type, advantageID), king.Long("sceptre" + quality), i.checkKingAdvantageMainAttrSceptre(type, advantageID));
        else if (itemType is "item1" or "item2" or "item3")
        {
            // The digit after "item" is the place of the material: "item2" gives "2".
            var place = itemType[4..];
            var material = i.getKingAdvantageMainAttrNeedItemID(type, advantageID, place);
            // The quality is part of the key of the stock: for a policy, the amount is read from
            // "policyItems" under the material's name followed by the quality.
            fill(quality, material, i.getKingAdvantageMainAttrNeedItemNumber(type, advantageID, place), king.Long(type + "Items", material + quality),
                i.checkKingAdvantageMainAttrItem(type, advantageID, place));
        }
    }

    private void fill(string quality, string thing, int needed, long held, bool met)
    {
        qualityBGImage.Object.Active = true;
        (qualityBGImage.SpriteName, iconImage.SpriteName) = ("item" + quality + "BG", thing + "K");
        write(i.lng.getText(thing + "Name") + " " + needed, u.getNumberText(held), met);
    }

    /// <summary>
    /// The colour and the sign follow met, which comes from the caller's check, not from comparing
    /// the two texts.
    /// </summary>
    private void write(string needs, string has, bool met)
    {
        itemCountText.Value = needs;
        heldText.Value = met ? u.getGreenText(has) : u.getRedText(has);
        checkSignImage.ShowMet(met);
    }
}
