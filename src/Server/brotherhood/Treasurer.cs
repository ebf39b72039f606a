using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>How a computer player who leads a brotherhood spends its funds. The rules and prices are the same as for other presidents.</summary>
internal static class Treasurer
{
    /// <summary>
    /// Trains soldiers until a third of the places in the barracks is taken, then upgrades the barracks, and buys buffs with what the barracks don't need. A
    /// tenth of each fund is never spent.
    /// </summary>
    public static bool Spend(DataEngine game)
    {
        var least = (Money: game.getBrotherhoodMoney() / 10, Material: game.getBrotherhoodMaterial() / 10, Sand: game.getBrotherhoodTimeSand() / 10);
        Train();
        while (Build() | Strengthen()) { }
        return true;

        void Train()
        {
            var known = Names.Units.Where(game.isBroUnitTypeUnlocked).ToArray();
            var places = game.getBroMaxPopulation() / 3 - game.getBroCurrentPopulation();
            var order = XSONObject.obj;
            foreach (var type in known)
                order.AddField(type + "Amount", Math.Max(0, new[]
                {
                    places / known.Length / game.getBroCurrentUnitPopulationByType(type),
                    (game.getBrotherhoodMoney() - least.Money) / known.Length / Math.Max(1, game.getBroCurrentUnitPriceByType(type)),
                    (game.getBrotherhoodTimeSand() - least.Sand) / known.Length / Math.Max(1, game.getBroCurrentUnitTimeSandByType(type)),
                }.Min()));
            var cost = XSONObject.obj;
            game.getBroTrainCost(order, cost);
            game.broTrain(cost);
        }

        bool Build()
        {
            var level = game.getBroBarrackLv();
            if (game.u.isBroBarrackMaxLv() || game.getBroBarrackUpgradeBrotherhoodLv() > game.getBrotherhoodLv()
                || game.getBrotherhoodMaterial() - game.getBroBarrackUpgradeMaterial() < least.Material
                || game.getBrotherhoodTimeSand() - game.getBroBarrackUpgradeTimeSand() < least.Sand) return false;
            game.upgradeBroBarrack();
            return game.getBroBarrackLv() > level;
        }

        bool Strengthen()
        {
            // If the brotherhood's level allows the next upgrade of the barracks, the material and time sand for it are set aside.
            var (material, sand) = !game.u.isBroBarrackMaxLv() && game.getBroBarrackUpgradeBrotherhoodLv() <= game.getBrotherhoodLv()
                ? (game.getBroBarrackUpgradeMaterial(), game.getBroBarrackUpgradeTimeSand()) : (0, 0);
            var buffs = game.getAllBroMemberBuffs();
            var open = buffs.keys.Where(index => !game.isBroBuffMaxLv(index) && game.getBroBuffUpgradeBroLvCheck(index));
            return open.OrderBy(game.getBroBuffUpgradeResNr).FirstOrDefault(isPaid) is { } next && game.broUpgradeBuff(next);

            bool isPaid(string index)
            {
                var (fund, left) = buffs.Int(index, "resType") == 0 ? (game.getBrotherhoodMoney(), least.Money) : (game.getBrotherhoodMaterial(), least.Material + material);
                return fund - game.getBroBuffUpgradeResNr(index) >= left && game.getBrotherhoodTimeSand() - game.getBroBuffUpgradeTimeSandNr(index) >= least.Sand + sand;
            }
        }
    }
}
