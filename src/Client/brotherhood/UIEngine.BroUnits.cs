/*
 * Formats what the data engine (i) works out about the brotherhood's soldiers and barracks. The
 * soldier methods take a unit type, ask the engine for its current phase and then look up the
 * picture or name for that type and phase. The barracks methods give each upgrade requirement as a
 * text, a yes-or-no check and a sign drawn from that same check, so the sign can't contradict the
 * check.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The brotherhood's soldiers and their barracks.</summary>
public partial class UIEngine
{
    /// <summary>
    /// Phase 0 stands for a type that has no unit yet.
    /// </summary>
    public virtual bool isBroUnitTypeUnlocked(string unitType) => i.getBroCurrentUnitPhaseByType(unitType) != 0;
    public virtual Sprite getBroCurrentUnitImageByType(string unitType) => getUnitImageByTypePhase(unitType, i.getBroCurrentUnitPhaseByType(unitType));
    public virtual string getBroCurrentUnitNameByType(string unitType) => getUnitNameByTypePhase(unitType, i.getBroCurrentUnitPhaseByType(unitType));
    public virtual string getBroCurrentUnitShowNameByType(string unitType) => getUnitShowNameByTypePhase(unitType, i.getBroCurrentUnitPhaseByType(unitType));
    public virtual string getBroUnitOwnedByType(string unitType) => getNumberText(i.getBroUnitOwnedByType(unitType));
    public virtual string getBroCurrentUnitPopulationByType(string unitType) => getNumberText(i.getBroCurrentUnitPopulationByType(unitType));
    public virtual string getBroCurrentUnitPriceByType(string unitType) => getNumberText(i.getBroCurrentUnitPriceByType(unitType));
    public virtual string getBroCurrentUnitTimeSandByType(string unitType) => getNumberText(i.getBroCurrentUnitTimeSandByType(unitType));
    /// <summary>
    /// A value of 0 is shown as an empty text, not as "0".
    /// </summary>
    public virtual string getBroUnitAttribute(string unitType, string attrName) => i.getBroUnitAttribute(unitType, attrName) is not 0 and var value ? getNumberText(value) : "";

    public virtual string getBroBarrackLv() => "Lv. " + i.getBroBarrackLv();
    public virtual string getBroBarrackNextLv() => "Lv. " + (i.getBroBarrackLv() + 1);
    public virtual string getBroBarrackUpgradeNotice() => text("BroBarrackUpgradeHint");
    /// <summary>
    /// The highest level is reached when no next level exists. Code that reads i.nextBroBarrack
    /// relies on this check to avoid null.
    /// </summary>
    public virtual bool isBroBarrackMaxLv() => i.nextBroBarrack is null;

    /// <summary>
    /// Compares the space at the present level with the space at the highest level. With 200 now
    /// and 1000 at the end, it shows 200 of 1000.
    /// </summary>
    public virtual string getBroMaxLvPopulationDesc() => getNumberText(i.getBroMaxPopulation()) + "/" + getNumberText(i.getBroMaxLvPopulation());
    public virtual float getBroMaxLvPopulationProcess() => share(i.getBroMaxPopulation(), i.getBroMaxLvPopulation());
    /// <summary>
    /// Here the present level's space is the upper limit, and the soldiers' current population is
    /// measured against it.
    /// </summary>
    public virtual string getBroCurretnLvPopulationDesc() => getNumberText(i.getBroCurrentPopulation()) + "/" + getNumberText(i.getBroMaxPopulation());
    public virtual float getBroCurretnLvPopulationProcess() => share(i.getBroCurrentPopulation(), i.getBroMaxPopulation());

    public virtual string getBroBarrackUpgradeMaterial() => getNumberText(i.getBroBarrackUpgradeMaterial());
    /// <summary>
    /// Having exactly the required amount is enough: 500 in stock meets a price of 500. The checks
    /// for time sand and level treat equality the same way.
    /// </summary>
    public virtual bool getBroBarrackUpgradeMaterialCheck() => i.getBrotherhoodMaterial() >= i.getBroBarrackUpgradeMaterial();
    public virtual Sprite getBroBarrackUpgradeMaterialCheckSign() => checkSign(getBroBarrackUpgradeMaterialCheck());
    public virtual string getBroBarrackUpgradeTimeSand() => getNumberText(i.getBroBarrackUpgradeTimeSand());
    public virtual bool getBroBarrackUpgradeTimeSandCheck() => i.getBrotherhoodTimeSand() >= i.getBroBarrackUpgradeTimeSand();
    public virtual Sprite getBroBarrackUpgradeTimeSandCheckSign() => checkSign(getBroBarrackUpgradeTimeSandCheck());
    public virtual string getBroBarrackUpgradeBrotherhoodLv() => text("Brotherhood") + " Lv. " + i.getBroBarrackUpgradeBrotherhoodLv();
    public virtual bool getBroBarrackUpgradeBrotherhoodLvCheck() => i.getBrotherhoodLv() >= i.getBroBarrackUpgradeBrotherhoodLv();
    public virtual Sprite getBroBarrackUpgradeBrotherhoodLvCheckSign() => checkSign(getBroBarrackUpgradeBrotherhoodLvCheck());
}
