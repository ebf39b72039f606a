/*
 * Turns production bonuses into translated text, reading them afresh at each call: fractions
 * become percentages, and a running boost becomes a countdown.
 */
using System.Globalization;

namespace Quorvel.Client;

/// <summary>The bonuses that speed up production, as texts for the player.</summary>
public partial class BuffManager
{
    public virtual string getTimesandProductBuffInfo() => inTotal(getTimesandProductBuff());
    public virtual string getCivResProductBuffInfo() => inTotal(getCivResProductBuff());
    public virtual string getMoneyProductBuffInfo() => inTotal(getMoneyProductBuff());
    public virtual string getMaterialProductBuffInfo() => inTotal(getMaterialProductBuff());

    public virtual string getMoneyPolicyBuffInfo() => byCouncil(getMoneyPolicyBuff());
    public virtual string getMaterialPolicyBuffInfo() => byCouncil(getMaterialPolicyBuff());

    /// <summary>
    /// The size in the text key is fixed and must be kept in step with the boost's factor: 2 goes
    /// with 200, 1 with 100.
    /// </summary>
    public virtual string getTimesandDoubleBuffInfo() => boost("Boost200Left", "timeSand");
    public virtual string getCivResDoubleBuffInfo() => boost("Boost200", "civilizationRes");
    public virtual string getMoneyDoubleBuffInfo() => boost("Boost100", "money");
    public virtual string getMaterialDoubleBuffInfo() => boost("Boost100", "material");

    /// <summary>How much a boost adds, and how much time it has left.</summary>
    private string boost(string size, string resource)
    {
        if (!isBoosted(resource)) return i.lng.getText("NotBoosting");
        var seconds = secondsTo(i.d.db.Long("playerInfo", resource, "doubleUntil"));
        // The parts aren't padded with zeros: 3725 seconds give 1:2:5. The check above keeps out
        // boosts that have ended, whose seconds would be negative.
        return $"{i.lng.getText(size)} {seconds / 3600}:{seconds % 3600 / 60}:{seconds % 60}";
    }

    /// <summary>
    /// Seven digits hide float noise but keep fractions, and the invariant culture keeps the
    /// decimal point a dot: 0.125 gives 12.5%.
    /// </summary>
    private string inTotal(float buff) => string.Create(CultureInfo.InvariantCulture, $"{i.lng.getText("BoostInTotal")} {buff * 100:G7}%");

    private string byCouncil(float buff) => $"{i.lng.getText("SCBoost")} +{Round.ToInt(buff * 100)}%";
}
