/*
 * Fills the one section that the palace, evolution lab, bank, factory, treasury and warehouse
 * share. Each public method tells showResource which resource the building has and whether it
 * makes or stores it. The four that make something then call showBoost for the bonus on
 * production.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the popup shows about buildings that earn resources or store them.</summary>
public partial class CtlBuildingPopupInfo
{
    [Scene] public Gauge resourceProductionUI, resourceStorageUI, bankPrintUI;
    [Scene] public SceneObject resourceBoostUI, councilBuffUI;
    [Scene] public Image resBoostIcon;
    [Scene] public Text resBoost, councilBuffDesc;

    public virtual void showPalaceInfo()
    {
        showResource("timeSand", makes: true, stores: true);
        showBoost(i.bm.getTimesandProductBuff(), i.bm.getTimesandProductBuffInfo());
    }

    public virtual void showEvolutionLabInfo()
    {
        showResource("civilizationRes", makes: true, stores: true);
        showBoost(i.bm.getCivResProductBuff(), i.bm.getCivResProductBuffInfo());
    }

    public virtual void showBankInfo()
    {
        showResource("money", makes: true, stores: false, councilHelps: i.bm.isMoneyPolicyBuffValid());
        showBoost(i.bm.getMoneyProductBuff(), i.bm.getMoneyProductBuffInfo());
        // The text is set even while the council's row is hidden, because showResource alone
        // decides whether the row is visible.
        councilBuffDesc.Value = i.bm.getMoneyPolicyBuffInfo();
        bankPrintUI.Show(u.getResourceIcon("money"), u.getBankPrintProduction(u.activeBuildingID), u.getBankPrintProductionProcess(u.activeBuildingID));
    }

    public virtual void showFactoryInfo()
    {
        showResource("material", makes: true, stores: false, councilHelps: i.bm.isMaterialPolicyBuffValid());
        showBoost(i.bm.getMaterialProductBuff(), i.bm.getMaterialProductBuffInfo());
        councilBuffDesc.Value = i.bm.getMaterialPolicyBuffInfo();
    }

    /// <summary>
    /// Nothing is made here, so showResource hides the boost row and showBoost isn't needed.
    /// </summary>
    public virtual void showTreasuryInfo() => showResource("money", makes: false, stores: true);

    public virtual void showWarehouseInfo() => showResource("material", makes: false, stores: true);

    private void showResource(string resource, bool makes, bool stores, bool councilHelps = false)
    {
        showSection(resourceInfoUI);
        // Every row is switched on or off for each building, because the section is shared.
        // Otherwise the bank's print row, for example, would still be there when a factory is
        // opened next.
        resourceProductionUI.Object.Active = resourceBoostUI.Active = makes;
        resourceStorageUI.Object.Active = stores;
        // Relies on updateUI having set buildingType before it calls the method for the building.
        bankPrintUI.Object.Active = buildingType == "Bank";
        councilBuffUI.Active = councilHelps;
        var icon = u.getResourceIcon(resource);
        if (makes) resourceProductionUI.Show(icon, u.getActiveBuildingProduction(), u.getActiveBuildingProductionProcess());
        if (stores) resourceStorageUI.Show(icon, u.getActiveBuildingStorage(), u.getActiveBuildingStorageProcess());
    }

    private void showBoost(float boost, string text)
    {
        // Only the icon's color depends on the number: a boost of 0 gives the unavailable color,
        // 0.1 the available one. The text is shown in both cases.
        resBoostIcon.Color = boost > 0 ? Pressable.Available : Pressable.Unavailable;
        resBoost.Value = text;
    }
}
