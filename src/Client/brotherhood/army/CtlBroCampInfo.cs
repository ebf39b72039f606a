/*
 * Shows how full the brotherhood's barracks are, with one row for each type of soldiers. The
 * screen draws its own header and gauges first and then updates the rows, all behind the same
 * hasNews check.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The soldiers in the brotherhood's barracks, and how much space is left for more.</summary>
public class CtlBroCampInfo : BrotherhoodView
{
    [Scene] public Image buildingIcon;
    [Scene] public Text buildingName, buildingLv;
    [Scene] public Gauge population, populationCurrent;
    [Scene] public List<CtlBroCampUnitItem> units;

    public override void updateUI()
    {
        if (!hasNews) return;
        showCampInfo();
        foreach (var item in units) item.updateUI();
    }

    public virtual void showCampInfo()
    {
        buildingIcon.Sprite = u.getBrotherhoodIconImage();
        buildingName.Value = i.lng.getText("BroBarrack");
        buildingLv.Value = u.getBroBarrackLv();
        // The two gauges differ in their limit: this one uses the MaxLv values, the next one those
        // of the current level.
        population.Show(u.getResourceIcon("population"), u.getBroMaxLvPopulationDesc(), u.getBroMaxLvPopulationProcess());
        populationCurrent.Show(u.getResourceIcon("population"), u.getBroCurretnLvPopulationDesc(), u.getBroCurretnLvPopulationProcess());
    }
}

/// <summary>The brotherhood's soldiers of one type.</summary>
public class CtlBroCampUnitItem : CtlBuildingInfoUnitItem
{
    /// <summary>
    /// Replaces the inherited drawing without calling it. A locked type keeps its icon and type
    /// name, but its unit name becomes "?", with the unlock notice set as Instead.
    /// </summary>
    public override void updateUI()
    {
        var unlocked = u.isBroUnitTypeUnlocked(unitType);
        unitIcon.Sprite = u.getBroCurrentUnitImageByType(unitType);
        unitIcon.Color = unlocked ? Pressable.Available : Pressable.Unavailable;
        unitTypeText.Value = u.getUnitTypeShowName(unitType);
        (unitName.Value, unitName.Instead) = unlocked ? (u.getBroCurrentUnitShowNameByType(unitType), null) : ("?", u.getBroUnlockNotice(unitType));
        unitNumber.Value = u.getBroUnitOwnedByType(unitType);
        // getShownBroStars returns 0 for a locked type, whatever the record says.
        updateStars(u.getShownBroStars(unitType));
    }
}
