/*
 * Sends a scroll down one of three paths: magic, the player's own soldiers or the brotherhood's.
 * The last two build ActivationTerms first, then refuse if the terms aren't met or the unit is
 * locked, and only then call the act method that matches the scroll's type. The player's soldiers
 * gain their stats later, in learn, when the activation is over, whereas the brotherhood's gain
 * them here, before the report goes out.
 */
namespace Quorvel.Client;

/// <summary>
/// Uses a scroll: magic scrolls take effect at once, all others make soldiers stronger. The result says whether the use was accepted, and what to
/// tell the player.
/// </summary>
public partial class DataEngine
{
    /// <summary>The scroll that strengthens even soldiers who aren't unlocked yet.</summary>
    public const string ForAnyUnit = "scroll90";

    /// <summary>
    /// The number in the ID decides: 1 to 17 is magic, and higher ones are for soldiers. An ID with
    /// a number below 1 gives null instead of an answer, so callers have to expect that.
    /// </summary>
    public virtual XSONObject useScroll(string scrollIndex) => getNumberFromString(scrollIndex) switch
    {
        < 1 => null,
        <= LastMagic and var number => useMagic(scrollIndex, number),
        _ => useOwn("scroll", scrollIndex),
    };

    /// <summary>
    /// Skips the check for magic, so a low number in a compound scroll's ID has no special meaning.
    /// </summary>
    public virtual XSONObject useCompoundScroll(string scrollIndex) => useOwn("compoundScroll", scrollIndex);

    public virtual XSONObject useBroScroll(string scrollIndex) => useOfBrotherhood("scroll", scrollIndex);

    public virtual XSONObject useBroCompoundScroll(string scrollIndex) => useOfBrotherhood("compoundScroll", scrollIndex);

    /// <summary>
    /// Unmet terms are reported before a locked unit, so a player who lacks both reads only about
    /// the demand.
    /// </summary>
    private XSONObject useOwn(string type, string index)
    {
        var terms = new ActivationTerms(this, type, index);
        if (!terms.met) return answered(false, lng.getText("ScrollFailedDemand"));
        if (index != ForAnyUnit && !isUnitUnlocked(terms.unit)) return answered(false, unitMissing(terms));
        var (timeSand, money, part1, part2) = (terms.row.Int("timeSand"), terms.moneyEach, getNumberFromString(terms.part1), getNumberFromString(terms.part2));
        if (type == "scroll") scrollAct(timeSand, terms.factor, money, terms.factor, part1, part2, terms.parts, index, terms.copies);
        else compoundscrollAct(timeSand, terms.factor, money, terms.factor, part1, part2, terms.parts, index, terms.com1, terms.com2, terms.copies);
        // For ForAnyUnit the answer carries no text, only the acceptance.
        return answered(true, index == ForAnyUnit ? null : lng.getText("ScrollActivateSuccess2"));
    }

    /// <summary>Makes the brotherhood's soldiers stronger at once, and reports it to the server.</summary>
    private XSONObject useOfBrotherhood(string type, string index)
    {
        var terms = new ActivationTerms(this, type, index, ofBrotherhood: true);
        if (type == "scroll") xDebug.LogError($"{nameof(useBroScroll)} {index} power {terms.power} quality {terms.quality} needs {terms.copies} has {terms.Held(index)}");
        if (!terms.met)
        {
            xDebug.LogError($"com1Check {terms.hasCom1}" + (terms.com2 is null ? "" : $" com2Check {terms.hasCom2}") + $" part1Check {terms.hasPart1} part2Check {terms.hasPart2}"
                + $" moneyCheck {terms.hasMoney} timeCheck {terms.hasTimeSand} maxPowerCheck {!terms.isMastered}");
            return answered(false, lng.getText("ScrollFailedDemand"));
        }
        if (!isBroUnitUnlocked(terms.unit)) return answered(false, unitMissing(terms));

        // The gain follows from the power before this use: at 10 it is 3. Soldiers, act method and
        // report all get this same number.
        var (brotherhood, inc) = (d.db["brotherhood"], getScrollPowerInc(terms.power));
        // The brotherhood keeps its soldiers by unit type, not by unit name, so the type is looked
        // up first.
        var unitType = d.db.Text("Units", terms.unit, "unitType");
        var (soldiers, report) = (brotherhood["units"][unitType], BSONObject.obj);
        report.With(("type", type), (type == "scroll" ? "scrollIndex" : "compoundScrollIndex", index));
        if (type == "compoundScroll") report.With(("com1ID", terms.com1), ("com2ID", terms.com2));
        report.With(("scrollNeed", terms.copies), ("powerInc", inc), ("unitType", unitType));
        foreach (var stat in Names.Stats)
        {
            // A stat of 4 at quality 3 adds 12. The report carries this gain, not the soldiers'
            // new total.
            var gain = terms.row.Long(stat) * terms.quality;
            soldiers[stat].IncNumber(gain);
            report.AddField(stat, gain);
        }
        // Soldiers without a power field start from 0, so that the gain has a number to add to.
        if (!soldiers.HasField("power")) soldiers.SetField("power", 0);
        soldiers["power"].IncNumber(inc);

        var (timeSand, money, part1, part2) = (terms.row.Int("timeSand"), terms.moneyEach, getNumberFromString(terms.part1), getNumberFromString(terms.part2));
        if (type == "scroll") broScrollAct(timeSand, terms.factor, money, terms.factor, part1, part2, terms.parts, index, terms.copies, inc);
        else broCompoundscrollAct(timeSand, terms.factor, money, terms.factor, part1, part2, terms.parts, index, terms.copies, inc);
        // The star is updated while the report is being filled, so this has to stay after the
        // stats and the power are raised.
        report.With(
            ("star", updateBroUnitStar(terms.unit, unitType)), ("timeSand", terms.timeSand), ("money", terms.money),
            ("itemPart1ID", terms.part1), ("itemPart1Nr", terms.parts), ("itemPart2ID", terms.part2), ("itemPart2Nr", terms.parts));
        r.brotherhoodActivateScroll(report);
        return answered(true, lng.getText("ScrollActivateSuccess2"));
    }

    private string unitMissing(in ActivationTerms terms) => lng.getText("ScrollFailedUnit").Replace("[1]", u.getUnitShowNameByName(terms.unit));

    /// <summary>
    /// The field "des" exists only if there is something to tell, so readers must allow for its
    /// absence.
    /// </summary>
    private static XSONObject answered(bool accepted, string told)
    {
        var answer = XSONObject.obj.With(("res", accepted));
        if (told is not null) answer.SetField("des", told);
        return answer;
    }
}
