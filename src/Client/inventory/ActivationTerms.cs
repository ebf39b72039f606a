namespace Quorvel.Client;

/// <summary>
/// What the next activation of a scroll costs, and whether its owner can pay for it. The scroll's panel shows these figures, and they are checked
/// again before the price is taken.
/// </summary>
public readonly struct ActivationTerms
{
    /// <summary>A brotherhood needs five times as many copies and parts as a player, and five times as much money and time sand.</summary>
    public const int BrotherhoodFactor = 5;

    private readonly DataEngine i;
    private readonly string index;
    private readonly bool ofBrotherhood;

    public readonly int power, quality;

    /// <summary>How many copies of each scroll are used up, and how many of each of the two parts.</summary>
    public readonly int copies, parts;

    /// <summary>The factor by which the scroll's prices in money and time sand are multiplied.</summary>
    public readonly int factor;

    /// <summary>The table's price in money, or a higher one for a player with a large treasury.</summary>
    public readonly int moneyEach;

    /// <summary>The scroll's row in the table of scrolls; null if it isn't there.</summary>
    public readonly XSONObject row;

    /// <summary>Ids of the scrolls that are used up: the scroll itself, or the two scrolls from which a compound one is made.</summary>
    public readonly string com1, com2;

    public readonly string part1, part2;

    public ActivationTerms(DataEngine i, string type, string index, bool ofBrotherhood = false)
    {
        (this.i, this.index, this.ofBrotherhood) = (i, index, ofBrotherhood);
        row = type is "scroll" or "compoundScroll" ? i.d.db.At(NumberedIDs.Table(type), index) : null;
        if (row is null) return;
        power = ofBrotherhood ? i.getBroScrollPower(type, index) : i.getScrollPower(type, index);
        quality = i.scrollPowerToQuality(power);
        if (quality == 0 && !ofBrotherhood) xDebug.LogError("unknown case");
        (copies, parts, factor) = ofBrotherhood
            ? (i.getBroScrollActivateComCount(quality), BrotherhoodFactor * PartsAt(quality), BrotherhoodFactor * FactorAt(quality))
            : (i.getScrollActivateComCount(quality), PartsAt(quality == 0 ? 5 : quality), FactorAt(quality == 0 ? 5 : quality));
        moneyEach = ofBrotherhood ? row.Int("money") : MoneyEach(i, row);
        com1 = i.u.getScrollActivateCom1ID(type, index);
        com2 = type == "scroll" ? null : i.u.getScrollActivateCom2ID(type, index);
        part1 = ofBrotherhood ? i.u.getBroItemIDByName(row.Text("part1")) : i.u.getItemIDByName(row.Text("part1"));
        part2 = ofBrotherhood ? i.u.getBroItemIDByName(row.Text("part2")) : i.u.getItemIDByName(row.Text("part2"));
    }

    public static int CopiesAt(int quality) => quality switch { 1 => 1, 2 => 3, 3 => 10, 4 => 30, _ => 100 };
    public static int PartsAt(int quality) => quality switch { 1 => 1, 2 => 3, 3 => 6, 4 => 10, 5 => 15, _ => 0 };
    public static int FactorAt(int quality) => quality is >= 1 and <= 5 ? quality * quality : 0;

    /// <summary>A player's price in money, before it is multiplied by <see cref="factor"/>. The server checks payments with the same price.</summary>
    public static int MoneyEach(DataEngine i, XSONObject row) => Round.ToInt(row.Int("money") * i.priceGrowth("money"));

    public long money => (long)moneyEach * factor;
    public long timeSand => row.Long("timeSand") * factor;

    /// <summary>The unit that becomes stronger.</summary>
    public string unit => row.Text("unlockUnit");

    public long heldMoney => ofBrotherhood ? owner.Long("money") : i.held("money");
    public long heldTimeSand => ofBrotherhood ? owner.Long("timeSand") : i.held("timeSand");

    public int Held(string scroll) => owner.Int("scrolls", scroll ?? "", "lv1Count");
    public int HeldParts(string part) => owner.Int("items", part ?? "", "count");

    public bool hasCom1 => Held(com1) >= copies;
    public bool hasCom2 => com2 is null || Held(com2) >= copies;
    public bool hasPart1 => HeldParts(part1) >= parts;
    public bool hasPart2 => HeldParts(part2) >= parts;
    public bool hasMoney => heldMoney >= money;
    public bool hasTimeSand => heldTimeSand >= timeSand;

    public bool isMastered => power >= 100;

    /// <summary>Whether the owner has all the scrolls and parts that are needed.</summary>
    public bool hasThings => hasCom1 && hasCom2 && hasPart1 && hasPart2;

    public bool isPayable => row is not null && hasThings && hasMoney && hasTimeSand;

    public bool met => isPayable && !isMastered;

    /// <summary>A number that changes with anything that the panel shows.</summary>
    public int state => HashCode.Combine(HashCode.Combine(index, ofBrotherhood, power), Held(com1), Held(com2), HeldParts(part1), HeldParts(part2), heldMoney, heldTimeSand);

    private XSONObject owner => ofBrotherhood ? i.d.db.At("brotherhood") : i.d.db;
}
