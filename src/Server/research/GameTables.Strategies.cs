/*
 * Builds the strategies' table, which holds two kinds of rows side by side: one for each
 * strategy's name with its limits, and one for each strength with the price of that upgrade.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameTables
{
    private const int StrategyStep = 20, StrategyMax = 500;

    private static BSONObject Strategies()
    {
        var table = Row.Each(Names.Strategies, _ => Row.Of(("maxStrength", StrategyMax), ("upgradeStep", StrategyStep)));
        // Strength runs from 20 to 500, so step runs from 1 to 25. StrategyMax must stay a
        // multiple of StrategyStep, or the row for the highest strength is missing.
        for (var strength = StrategyStep; strength <= StrategyMax; strength += StrategyStep)
        {
            var step = strength / StrategyStep;
            table.AddField(strength.ToString(), Row.Of(
                ("upgradeMaterial", Round(4000 * Math.Pow(step, 1.9))),
                ("upgradeCivRes", Round(60 * Math.Pow(step, 1.7))),
                ("upgradeTime", Round(90 * Math.Pow(step, 2.1)))));
        }
        return table;
    }
}
