using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The buttons above the chosen building, for everything that can be done with it now.</summary>
public class CtlBuildingPopupButtons : GameBehaviour
{
    /// <summary>
    /// The gap between the roof and the buttons, how far the buttons may overlap the roof, and the space for the name and bars below a building.
    /// </summary>
    private const float Gap = 6, Roof = 16, Names = 56;

    /// <summary>
    /// The space that the main controls take up: the height of the bar at the upper edge of the view, how far down the columns at its sides reach, and
    /// their width.
    /// </summary>
    private const float TopBar = 52, Columns = 236, ColumnWidth = 236;

    /// <summary>The buttons that only one type of building has.</summary>
    private static readonly Dictionary<string, string[]> own = new()
    {
        ["Bank"] = ["buttonAlchemy"],
        ["Barrack"] = ["buttonTrain"],
        ["BlackSuite"] = ["buttonTrainSpy", "buttonMarchSpy"],
        ["EvolutionLab"] = ["buttonEvolve"],
        ["Intelligence"] = ["buttonResearch"],
        ["Warehouse"] = ["buttonInventory"],
        ["ForeignMinistry"] = ["buttonBrotherhood", "buttonBroWar", "buttonBroBarrack", "buttonBroInventory", "buttonBroBuff"],
    };

    [Scene] public SceneObject allButtons, buttonInfo, buttonMove, buttonUpgrade, buttonFinishNow, buttonAlchemy, buttonBroBarrack, buttonBroInventory, buttonBroBuff;

    [Scene("finishNowPrice")] public Text finishNowPriceText;

    public string buildingType;

    public override void OnEnabled() => updateUI2();

    public override void OnFrame() => updateUI2();

    public void close() => u.unsetPopupButtons(true);

    public virtual void updateUI2()
    {
        if (i.d?.db.At("buildings", u.activeBuildingID ?? "") is not { } building) return;
        buildingType = building.Text("type");
        updateButtons(own.GetValueOrDefault(buildingType, []));
        if (buttonFinishNow.Active) tellPrice(building);
        if (buildingType == "Bank") buttonAlchemy.Allow(!building.Flag("printing") && building.Int("lv") > 0);
    }

    private void tellPrice(XSONObject building)
    {
        finishNowPriceText.Value = u.getNumberText(i.priceToEnd(building));
        if (i.tellsOfFinishing(building)) i.endTellingOfFinishing();
    }

    public virtual void updateButtons(string[] list)
    {
        var (upgrading, finished) = (u.isActiveBuildingUpgrading(), u.isActiveBuildingMaxLv());
        var inBrotherhood = i.getUBID() != "";
        foreach (var button in allButtons.Children)
        {
            button.Active = button == buttonInfo || button == buttonMove
                || (button == buttonUpgrade ? !finished && !upgrading
                : button == buttonFinishNow ? !finished && upgrading
                : list.Contains(button.Name) && (inBrotherhood || !(button == buttonBroBarrack || button == buttonBroInventory || button == buttonBroBuff)));
        }
    }

    /// <summary>Keeps the buttons next to the building while the view moves.</summary>
    public override void OnDisplayFrame(float seconds)
    {
        if (u.activeBuildingObj is not { Destroyed: false } building) return;
        var (view, half) = (Stage.View, allButtons.Size / 2);
        var place = u.buildingCamera.WorldToScreen(building.Position + new Vector3(0, building.Height * 0.3f, 0));
        var (x, y) = (Within(Gap), place.Y + Gap + half.Y);
        if (y + half.Y > view.Height - Columns)
        {
            var (between, highest) = (Within(ColumnWidth), view.Height - TopBar - half.Y);
            var fits = 2 * (half.X + ColumnWidth) <= view.Width;
            if (fits && Math.Abs(between - place.X) <= half.X / 3 && y <= highest + Roof) (x, y) = (between, Math.Min(y, highest));
            // If the building is in a corner or at the upper edge, or has many buttons, they go below its name.
            else y = Math.Min(view.Height - Columns, place.Y - building.Height * 0.8f * u.buildingCamera.Zoom - Names * Math.Max(1, u.buildingCamera.Zoom)) - half.Y;
        }
        allButtons.Position = new Vector3(x, Math.Max(y, half.Y), 0);

        float Within(float margin) => Math.Clamp(place.X, half.X + margin, Math.Max(half.X + margin, view.Width - half.X - margin));
    }
}
