/*
 * Fills the popup for camps, barracks, spy buildings and the foreign ministry. updateUI calls one
 * of the public methods here according to the building's type. Each opens its section through
 * showSection, which closes the others, and then fills in its rows. Camp and barrack share a
 * section, so showSoldiers switches the parts in which they differ.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the popup shows about buildings for soldiers, for spies and for the player's brotherhood.</summary>
public partial class CtlBuildingPopupInfo
{
    [Scene] public SceneObject barrackTitleUI, campPopulationUI, homecoming, broArmyItem, noBro, inBro;
    [Scene] public Gauge population, populationCurrent, spyPopulation, spyPopulationCurrent;
    [Scene] public Image broIcon, broNation;
    [Scene] public Text broName, broCreatorName, broHonorNumber;

    public virtual void showCampInfo()
    {
        showSoldiers(withRoom: true);
        showRoom(population);
        populationCurrent.Show(u.getResourceIcon("population"), u.getCurrentPopulationDesc(), u.getCurrentPopulationPercent());
        // Appears only above the limit: with a maximum of 100, it is hidden at 100 and shown at
        // 101.
        homecoming.Active = i.getCurrentPopulation() > i.getMaxPopulation();
    }

    public virtual void showBarrackInfo() => showSoldiers(withRoom: false);

    public virtual void showBlackSuiteInfo()
    {
        showSection(spyInfoUI);
        showRoom(spyPopulation);
        spyPopulationCurrent.Show(u.getSpyImage(), u.getCurrentSpyPopulationDesc(), u.getCurrentSpyPopulationPercent());
    }

    public virtual void showForeignMinistryInfo()
    {
        showSection(brotherhoodInfoUI);
        inBro.Active = u.isPlayerInBrotherhood();
        noBro.Active = !inBro.Active;
        // The rows below describe the player's own brotherhood, so they are filled only for a
        // member.
        if (noBro.Active) return;
        broIcon.Sprite = u.getBrotherhoodIconImage();
        broNation.Sprite = u.getBrotherhoodNationImage();
        broName.Value = u.getBrotherhoodName();
        broCreatorName.Value = u.getBrotherhoodCreatorName();
        broHonorNumber.Value = u.getBrotherhoodHonor();
    }

    private void showSoldiers(bool withRoom)
    {
        showSection(militaryInfoUI);
        campPopulationUI.Active = withRoom;
        barrackTitleUI.Active = !withRoom;
        // Depends only on the player's own count of "broArmy" units, so camp and barrack show it
        // alike.
        broArmyItem.Active = i.d.db.Int("units", "broArmy", "own") > 0;
    }

    /// <summary>Shows how many people this building can house.</summary>
    private void showRoom(Gauge gauge) => gauge.Show(u.getResourceIcon("population"), u.getActiveBuildingStorage(), u.getActiveBuildingStorageProcess());
}
