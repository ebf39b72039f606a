/*
 * Shows the active building's picture, name, level and description, then the details that suit its
 * type. updateUI reads the type from the city's data and calls the matching show method, and that
 * method opens its section through showSection. Several types share a section, so their methods
 * also set the rows in which they differ.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What a building is, and what it makes, holds or houses.</summary>
public partial class CtlBuildingPopupInfo : LiveView
{
    [Scene] public Image buildingIcon;
    [Scene] public Text buildingName, buildingLv, buildingDesc;
    [Scene] public SceneObject resourceInfoUI, militaryInfoUI, spyInfoUI, brotherhoodInfoUI, intelligenceInfoUI;

    public string buildingType;

    public override void updateUI()
    {
        // Without loaded data or a matching building, the popup keeps its previous content.
        if (i.d?.db.At("buildings", u.activeBuildingID ?? "") is not { } building) return;
        // Has to be set before the switch, since showResource reads it to decide on the bank's
        // extra row.
        buildingType = building.Text("type");
        buildingIcon.Sprite = u.getBuildingSpriteByBID(u.activeBuildingID);
        buildingName.Value = u.getBuildingNameByBID(u.activeBuildingID);
        buildingLv.Value = u.getBuildingLvByBID(u.activeBuildingID);
        buildingDesc.Value = u.getBuildingDescByBID(u.activeBuildingID);
        switch (buildingType)
        {
            case "Palace": showPalaceInfo(); break;
            case "EvolutionLab": showEvolutionLabInfo(); break;
            case "Bank": showBankInfo(); break;
            case "Treasury": showTreasuryInfo(); break;
            case "Factory": showFactoryInfo(); break;
            case "Warehouse": showWarehouseInfo(); break;
            case "Camp": showCampInfo(); break;
            case "Barrack": showBarrackInfo(); break;
            case "BlackSuite": showBlackSuiteInfo(); break;
            case "Intelligence": showIntelligenceInfo(); break;
            case "ForeignMinistry": showForeignMinistryInfo(); break;
            // A cemetery has no details: null equals none of the sections, so all five close.
            case "Cemetery": showSection(null); break;
            // The header already shows the new building here, but the sections stay as they were.
            default: xDebug.LogError("Unknown building type"); break;
        }
    }

    public virtual void showIntelligenceInfo() => showSection(intelligenceInfoUI);

    private void showSection(SceneObject section)
    {
        foreach (var each in (ReadOnlySpan<SceneObject>)[resourceInfoUI, militaryInfoUI, spyInfoUI, brotherhoodInfoUI, intelligenceInfoUI]) each.Active = each == section;
    }
}
