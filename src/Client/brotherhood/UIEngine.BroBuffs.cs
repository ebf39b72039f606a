/*
 * Turns a bonus's index into the texts, icons and check signs that describe it. Names and
 * descriptions come from text keys built with the index, while levels, boost and resource type are
 * read from the brotherhood's record at every call. Upgrade costs, and whether they are met, are
 * worked out by the data engine (i); the methods here only format its answers.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The bonuses that the brotherhood gives all its members. In the brotherhood's record, their keys are "1", "2" and so on.</summary>
public partial class UIEngine
{
    private XSONObject broBuff(string index) => brotherhood.At("memberBuff", index);

    /// <summary>
    /// The index becomes part of the text key: "3" gives "BroBuff3Name".
    /// </summary>
    public virtual string getBroBuffName(string index) => text("BroBuff" + index + "Name");
    public virtual string getBroBuffDesc(string index) => text("BroBuff" + index + "Desc");

    /// <summary>The bonus at its present level, in whole percent.</summary>
    public virtual string getBroBuffBoost(string index) => (int)MathF.Floor(broBuff(index).Int("curLv") * (broBuff(index).Int("factor") / 100f)) + text("BroBuffPercent");

    /// <summary>
    /// At level 3 of 10 this reads "Lv. 3/Lv. 10".
    /// </summary>
    public virtual string getBroBuffLv(string index) => "Lv. " + broBuff(index).Int("curLv") + "/Lv. " + broBuff(index).Int("maxLv");
    public virtual float getBroBuffLvProcess(string index) => share(broBuff(index).Int("curLv"), broBuff(index).Int("maxLv"));
    public virtual bool isBroBuffMaxLv(string index) => i.isBroBuffMaxLv(index);

    /// <summary>
    /// A resType of 0 shows the money icon, and any other number shows material.
    /// </summary>
    public virtual Sprite getBroBuffUpgradeResIcon(string index) => getResourceIcon(broBuff(index).Int("resType") != 0 ? "material" : "money");
    public virtual string getBroBuffUpgradeResNr(string index) => getNumberText(i.getBroBuffUpgradeResNr(index));
    public virtual Sprite getBroBuffUpgradeResCheckSign(string index) => checkSign(i.getBroBuffUpgradeResCheck(index));
    public virtual string getBroBuffUpgradeTimeSandNr(string index) => getNumberText(i.getBroBuffUpgradeTimeSandNr(index));
    public virtual Sprite getBroBuffUpgradeTimeSandCheckSign(string index) => checkSign(i.getBroBuffUpgradeTimeSandCheck(index));
    public virtual string getBroBuffUpgradeBroLv(string index) => text("BroLv") + " " + i.getBroBuffUpgradeBroLv(index);
    public virtual Sprite getBroBuffUpgradeBroLvCheckSign(string index) => checkSign(i.getBroBuffUpgradeBroLvCheck(index));
}
