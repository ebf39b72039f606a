/*
 * Turns a scroll's stored power into color, quality and stars, and sets the next gain. The bands
 * must stay in step: with the gains of getScrollPowerInc, a scroll that starts at 0 passes through
 * 10, 25, 45, 70 and 100, five activations for each color. Both learn and useOfBrotherhood take
 * the quality and the gain before they raise any power.
 */
namespace Quorvel.Client;

/// <summary>Each activation adds to a scroll's power. The power decides the scroll's color, from 1 to 5, and its stars within that color.</summary>
public partial class DataEngine
{
    /// <summary>
    /// A limit belongs to the lower color: 10 is still color 1, and 11 is color 2.
    /// </summary>
    public virtual int scrollPowerToColor(int power) => power switch { < 0 => 0, <= 10 => 1, <= 25 => 2, <= 45 => 3, <= 70 => 4, _ => 5 };

    public virtual int scrollPowerToQuality(int power) => scrollPowerToColor(power);

    /// <summary>The power at which a quality begins.</summary>
    public virtual int scrollQualityToPower(int quality) => Enumerable.Range(0, 101).First(power => power == 100 || scrollPowerToQuality(power) >= quality);

    /// <summary>
    /// Counts the gains within the color by integer division: 19 is color 2, and (19 - 10) / 3
    /// gives 3 stars.
    /// </summary>
    public virtual int scrollPowerToStar(int power) => scrollPowerToColor(power) switch
    {
        0 => 0,
        1 => power / 2,
        2 => (power - 10) / 3,
        3 => (power - 25) / 4,
        4 => (power - 45) / 5,
        _ => (power - 70) / 6,
    };

    public virtual int getScrollQuality(string scrollType, string scrollIndex) => scrollPowerToQuality(getScrollPower(scrollType, scrollIndex));

    public virtual int getScrollPower(string scrollType, string scrollIndex) => scrollPower(d.db, scrollType, scrollIndex);

    public virtual int getBroScrollPower(string scrollType, string scrollIndex) => scrollPower(d.db["brotherhood"], scrollType, scrollIndex);

    /// <summary>How much power the next activation adds.</summary>
    public virtual int getScrollPowerInc(int power) => power switch { < 10 => 2, < 25 => 3, < 45 => 4, < 70 => 5, < 100 => 6, _ => 0 };

    /// <summary>
    /// An unknown type gives 0 silently, but a missing record also logs an error.
    /// </summary>
    private static int scrollPower(XSONObject owner, string scrollType, string scrollIndex)
    {
        if (scrollType is not ("scroll" or "compoundScroll")) return 0;
        if (owner.At(NumberedIDs.Section(scrollType), scrollIndex, "power") is { } power) return (int)power.GetNumber();
        xDebug.LogError("无法获得卷轴 power scrollType " + scrollType + " scrollIndex " + scrollIndex);
        return 0;
    }
}
