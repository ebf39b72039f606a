/*
 * Turns the state of strategies and magic into the texts, sprites and fractions that screens show.
 * Prices, checks and countdowns of strategies come from DataEngine methods, which work them out
 * anew on each call, so no result is kept here. Displayed strengths go through strengthOf, which
 * separates the player's own part from the bonus. The table "Strategies" defines the strategies,
 * while "strategies" holds the player's progress in them.
 */
using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Texts, pictures and prices of strategies and of magic. Each kind of magic has the same key as its scroll.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject researchUI;

    public virtual Sprite getStrategyIcon(string strategyIndex) => getSprite(strategyIndex);
    public virtual string getStrategyShowName(string strategyIndex) => isStrategy(strategyIndex) ? text(strategyIndex + "Name") : "";
    public virtual string getStrategyDesc(string strategyIndex) => isStrategy(strategyIndex) ? text(strategyIndex + "Desc") + " (" + getStrategyStrengthEffect(strategyIndex) + ")" : "";

    /// <summary>A strategy's strength, for example "120+6": the player's own part and his brotherhood's.</summary>
    public virtual string getStrategyStrength(string strategyIndex)
    {
        // Without a record the text is empty, whereas strengthOf alone would lead to a 0.
        if (i.d.db.At("strategies", strategyIndex) is null) return "";
        var (own, bonus) = strengthOf(strategyIndex);
        return getNumberText(own) + (bonus >= 1 ? "+" + getNumberText(bonus) : "");
    }

    /// <summary>The percentage that players see next to a strategy, from 0 to 500. The strategy's effect in battles is a fifth of it.</summary>
    public virtual string getStrategyStrengthEffect(string strategyIndex)
    {
        var (own, bonus) = strengthOf(strategyIndex);
        // A negative bonus counts as 0 here. The cast to float keeps the division below from being
        // cut to a whole number.
        var strength = (float)(own + Math.Max(0, bonus));
        // Each further point adds less: 126 gives 126 / 626 * 500 = "100.6%", and 500 gives
        // "250.0%". Strength 0 gives "0.0%".
        return (strength / (strength + 500) * 500).ToString("F1", CultureInfo.InvariantCulture) + "%";
    }

    /// <summary>
    /// Compares the raw strength with the maximum, leaving out the brotherhood's bonus, because
    /// steps raise only the raw part.
    /// </summary>
    public virtual float getStrategyStrengthProcess(string strategyIndex) => share(i.getStrategyRawStrength(strategyIndex), i.getStrategyMaxStrength(strategyIndex));

    public virtual string getStrategyUpgradeMaterial(string strategyIndex) => getNumberText(i.getStrategyUpgradeMaterial(strategyIndex));
    public virtual Sprite getStrategyUpgradeMaterialCheckSign(string strategyIndex) => checkSign(i.checkStrategyUpgradeMaterial(strategyIndex));
    public virtual string getStrategyUpgradeCivRes(string strategyIndex) => getNumberText(i.getStrategyUpgradeCivRes(strategyIndex));
    public virtual Sprite getStrategyUpgradeCivResCheckSign(string strategyIndex) => checkSign(i.checkStrategyUpgradeCivRes(strategyIndex));
    public virtual string getStrategyUpgradeCountdown(string strategyIndex) => getCountdownText(i.getStrategyUpgradeCountdown(strategyIndex));

    /// <summary>
    /// Takes the result of getStrategyUpgradingIndex as it is: that is empty while nothing is being
    /// raised.
    /// </summary>
    public virtual string getStrategyUpgradeCountdownWithName(string strategyIndex) => string.IsNullOrEmpty(strategyIndex)
        ? text("NoStrategyUpgrade") : getStrategyShowName(strategyIndex) + " " + getCountdownDenseText(i.getStrategyUpgradeCountdown(strategyIndex));

    /// <summary>How many gems it costs to finish the strategy's upgrade at once.</summary>
    public virtual string getStrategyUpgradePrice(string strategyIndex) => getNumberText(i.calcTimeToGem(i.getStrategyUpgradeCountdown(strategyIndex)));

    /// <summary>
    /// The sprite is looked up by the scroll's scrollName, not by its key, so renaming a scroll in
    /// the table also changes which picture is sought.
    /// </summary>
    public virtual Sprite getMagicIcon(string scrollIndex) => getSprite(getMagicShowName(scrollIndex));
    public virtual string getMagicShowName(string scrollIndex) => i.d.db.Text("Scrolls", scrollIndex, "scrollName");
    public virtual string getMagicDesc(string scrollIndex) => i.d.db.Text("Scrolls", scrollIndex, "scrollDes");

    public virtual string getMagicCountdown(string scrollIndex) =>
        i.getMagicCountdown(scrollIndex) is > 0 and var left ? text("Activated") + " " + getCountdownText(left) : text("NotActive");

    public virtual string getMagicActivatePrice(string scrollIndex) => getNumberText(i.getMagicGemCost(scrollIndex));

    public virtual void tellStrategyRaised(string strategyIndex) =>
        celebrate(text("StrategyRaised").Replace("[1]", getStrategyShowName(strategyIndex)), strategyIndex, "success");

    /// <summary>
    /// Looks in the definitions, not in the player's progress, so a strategy has its name and
    /// description even before the player has a record of it.
    /// </summary>
    private bool isStrategy(string name) => i.d.db.At("Strategies", name) is not null;

    /// <summary>
    /// The bonus is a share of the raw strength, rounded to a whole number: raw 120 with a buff of
    /// 0.05 gives (120, 6). Without a record both parts are 0.
    /// </summary>
    private (int Own, int Bonus) strengthOf(string name) =>
        i.d.db.At("strategies", name) is not { } record ? default : (record.Int("raw"), Round.ToInt(record.Int("raw") * i.bm.getStrategyBroBuff(name)));
}
