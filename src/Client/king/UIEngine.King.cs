using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Texts and colors for qualities, and for the bonuses of the king's policies and equipment.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject kingUI, kingAdvantageUpgradeUI;
    [Scene("kingUI")] public CtlKingAdvantageUI2 ctlKingAdvantageUI2;
    [Scene("kingAdvantageUpgradeUI")] public CtlKingAdvantageUpgradeUI ctlKingAdvantageUpgradeUI;
    [Scene] public SceneObject kingChestUI, specialChestClaimUI;

    private static readonly Dictionary<string, (SKColorF Color, string Tag)> qualities = new()
    {
        ["White"] = (new(1, 1, 1), "#ffffffff"),
        ["Green"] = (new(0.18f, 0.75f, 0), "#2dbfffff"),
        ["Blue"] = (new(0.15f, 0.15f, 1), "#2626ffff"),
        ["Purple"] = (new(0.61f, 0, 1), "#9b00ffff"),
        ["Orange"] = (new(1, 0.39f, 0), "#ff63ffff"),
    };

    public virtual SKColorF getQualityColor(string quality) => qualities.GetValueOrDefault(quality ?? "", qualities["White"]).Color;

    /// <summary>The text in the color of a quality; empty if the quality is unknown.</summary>
    public virtual string getQualityText(string quality, string text) =>
        qualities.TryGetValue(quality ?? "", out var look) ? $"<color={look.Tag}>{text}</color>" : "";

    /// <summary>The palace level or VIP level that unlocks a slot.</summary>
    internal string getUnlockingLevel(XSONObject condition)
    {
        var type = condition.Text("unlockType");
        return (type == "vipLv" ? "VIP" : text("Palace")) + "\nLv. " + condition.Int(type);
    }

    /// <summary>The picture for the level that unlocks a slot: the palace at that level, or the VIP sign.</summary>
    internal Sprite getUnlockingSign(XSONObject condition) =>
        condition.Text("unlockType") == "vipLv" ? getSprite("vipSign") : getBuildingSprite("Palace", condition.Int("palaceLv"));

    /// <summary>Announces, with a sound, that a policy or a piece of equipment has reached its next level.</summary>
    public virtual void tellRaised(string words, string advantageID, int lv) =>
        celebrate(text(words).Replace("[1]", text(advantageID + "Name")).Replace("[2]", lv.ToString()), advantageID, "success");

    /// <summary>Announces the bonus that was picked at random. If it is the same as before, nothing else on the screen shows that one was picked.</summary>
    public virtual void tellDrawn(string type, string advantageID) =>
        celebrate(text("RandomDrawn").Replace("[1]", text(i.getKingAdvantageAttachAttrTypeByID(type, advantageID) + "Name")), advantageID, "success");

    public virtual string getKingAdvantageMainAttrDesc(string type, string advantageID) =>
        text("MainAttr") + " : " + text(i.getKingAdvantageMainBuffTypeByID(type, advantageID) + "Name")
        + getGreenText(" + " + i.getKingAdvantageMainBuffNumberByID(type, advantageID) + "%");

    public virtual string getKingAdvantageAttachAttrDesc(string type, string advantageID)
    {
        var attached = i.getKingAdvantageAttachAttrTypeByID(type, advantageID);
        return text("AttachAttr") + " : " + (string.IsNullOrEmpty(attached)
            ? getRedText(text("AttrLocked"))
            : i.getKingAdvantageAttachAttrPercentByID(type, advantageID) + "% " + text("MainAttr") + " " + text(attached + "Name")
                + getGreenText(" + " + i.getKingAdvantageAttachAttrEffectByID(type, advantageID) + "%"));
    }

    /// <summary>
    /// Shows an item's main bonus. The label's value begins with the words for "main bonus", but the screen draws only what the bonus strengthens and,
    /// if "number" is true, by how much.
    /// </summary>
    public void showKingBonus(Text label, string type, string advantageID, bool number = true)
    {
        label.Value = getKingAdvantageMainAttrDesc(type, advantageID);
        label.Instead = text(i.getKingAdvantageMainBuffTypeByID(type, advantageID) + "Name") + (number ? " " + getGain(i.getKingAdvantageMainBuffNumberByID(type, advantageID)) : "");
    }

    /// <summary>Shows an item's second bonus in the same way. Nothing is drawn as long as there is none.</summary>
    public void showKingExtra(Text label, string type, string advantageID, bool number = true)
    {
        label.Value = getKingAdvantageAttachAttrDesc(type, advantageID);
        label.Instead = !i.isKingAdvantageAttachAttrInited(type, advantageID) ? ""
            : text(i.getKingAdvantageAttachAttrTypeByID(type, advantageID) + "Name") + (number ? " " + getGain(i.getKingAdvantageAttachAttrEffectByID(type, advantageID)) : "");
    }

    public string getGain(int percent) => getGreenText("+" + percent + "%");
}
