/*
 * Matches scrolls to units by name, adds up their power in two passes over the scroll tables, then
 * writes the totals and a percentage to each type's record.
 */
namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>Sums up how far the scrolls of each type's present unit have been strengthened.</summary>
    private void recountUnitPower()
    {
        var units = Names.Units.Select(type => (Type: type, Name: u.getCurrentUnitNameByType(type))).ToArray();
        var power = new int[units.Length];
        var most = new int[units.Length];
        count("Scrolls", "scrolls", "scroll", 18);
        count("CompoundScrolls", "compoundScrolls", "compoundScroll", 1);
        for (var at = 0; at < units.Length; at++)
        {
            var unit = d.db["units"][units[at].Type];
            unit.SetField("currentPowerMax", most[at]);
            unit.SetField("currentPower", power[at]);
            // Two matching scrolls with power 30 and 50 give 80 of 200, so 40. A type without
            // scrolls gets 0 instead of a division by zero.
            unit.SetField("currentPowerPercent", most[at] == 0 ? 0 : Round.ToInt((float)power[at] / most[at] * 100));
        }

        void count(string table, string owned, string name, int first)
        {
            for (var number = first; number <= 100; number++)
            {
                // Numbers may have gaps, so a missing row is skipped.
                if (d.db[table][name + number] is not { } scroll) continue;
                var unit = scroll["unlockUnit"].str;
                int scrollPower = d.db[owned][name + number]["power"].GetNumber();
                for (var at = 0; at < units.Length; at++)
                {
                    // The loop goes on after a match, so types with the same unit name each get
                    // the scroll's power.
                    if (units[at].Name != unit) continue;
                    power[at] += scrollPower;
                    most[at] += 100;
                }
            }
        }
    }
}
