using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A counter in the top bar, which says how much of a resource the player has. While he holds it down, it shows details. The counter of gems opens
/// the shop instead.
/// </summary>
public class CtlResourcePopup : GameBehaviour, IPointerDown, IPointerUp
{
    public SceneObject resourceDetail, treasureShop;
    public bool isGem;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!isGem && u.activePopupUI is null) u.setPopupResourceDetail(resourceDetail);
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        if (!isGem) u.unsetPopupResourceDetail();
        else if (!pointer.Dragging) u.setPopupUI(treasureShop, "");
    }
}

/// <summary>How much of a resource the player has, how much he can store, how much he earns, and which bonuses raise his income.</summary>
public class CtlResourcePopupDetails : LiveView
{
    public bool isTimesand, isMoney, isMaterial, isCivilization;

    [Scene] public Text detailTitle, resourceNumber, resourceProductionNumber, resourceBuff;
    [Scene] public Image resourceIcon, resourceProductionIcon;

    public override void updateUI()
    {
        if (i.d?.db is null) return;
        if (isTimesand) Show("timeSand", u.getCurrentTimesandDetail(), u.getCurrentTimesandProduction(), i.bm.getTimesandProductBuffInfo());
        if (isCivilization) Show("civilizationRes", u.getCurrentCivilizationResDetail(), u.getCurrentCivilizationResProduction(), i.bm.getCivResProductBuffInfo());
        if (isMoney) Show("money", u.getCurrentMoneyDetail(), u.getCurrentMoneyProduction(), i.bm.getMoneyProductBuffInfo());
        if (isMaterial) Show("material", u.getCurrentMaterialDetail(), u.getCurrentMaterialProduction(), i.bm.getMaterialProductBuffInfo());
    }

    private void Show(string resource, string amount, string production, string boost)
    {
        resourceIcon.Sprite = resourceProductionIcon.Sprite = u.getResourceIcon(resource);
        resourceNumber.Value = amount;
        resourceProductionNumber.Value = production;
        resourceBuff.Value = boost;
    }
}
