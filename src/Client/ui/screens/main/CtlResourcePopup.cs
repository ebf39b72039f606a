/*
 * Handles presses on a resource's counter and fills the panel with its details. CtlResourcePopup
 * shows the panel on press and takes it away on release, or opens the shop if isGem is set;
 * CtlResourcePopupDetails reads the values anew in each frame, so they stay current while the
 * panel is held open.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A resource's counter: held, it shows more. That of the gems leads to their shop.</summary>
public class CtlResourcePopup : GameBehaviour, IPointerDown, IPointerUp
{
    public SceneObject resourceDetail, treasureShop;
    public bool isGem;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        // Gems do nothing here because their shop opens on release. The details stay hidden while
        // a window is open.
        if (!isGem && u.activePopupUI is null) u.setPopupResourceDetail(resourceDetail);
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        if (isGem) u.setPopupUI(treasureShop, "");
        else u.unsetPopupResourceDetail();
    }
}

/// <summary>A resource's amount and room, its income, and what speeds that up.</summary>
public class CtlResourcePopupDetails : GameBehaviour
{
    /// <summary>
    /// Choose the resource. One should be set: with several, the last match in OnFrame overwrites
    /// the others, and with none the panel keeps its old content.
    /// </summary>
    public bool isTimesand, isMoney, isMaterial, isCivilization;

    [Scene("detailTitle")] public Text detailTitleText;
    [Scene("resourceIcon")] public Image resourceIconImage;
    [Scene("resourceNumber")] public Text resourceNumberText;
    [Scene("resourceProductionNumber")] public Text resourceProductionNumberText;
    [Scene("resourceBuff")] public Text resourceBuffText;

    /// <summary>
    /// Fills the panel at once, without waiting for its first frame.
    /// </summary>
    public override void OnEnabled() => OnFrame();

    public override void OnFrame()
    {
        if (isTimesand) Show("TimesandDetails", "timeSand", u.getCurrentTimesandDetail(), u.getCurrentTimesandProduction(), i.bm.getTimesandProductBuff());
        if (isCivilization) Show("CivilizationDetails", "civilizationRes", u.getCurrentCivilizationResDetail(), u.getCurrentCivilizationResProduction(), i.bm.getCivResProductBuff());
        if (isMoney) Show("GoldDetails", "money", u.getCurrentMoneyDetail(), u.getCurrentMoneyProduction(), i.bm.getMoneyProductBuff());
        if (isMaterial) Show("MaterialDetails", "material", u.getCurrentMaterialDetail(), u.getCurrentMaterialProduction(), i.bm.getMaterialProductBuff());
    }

    private void Show(string title, string resource, string amount, string production, float boost)
    {
        detailTitleText.Value = i.lng.getText(title);
        resourceIconImage.Sprite = u.getResourceIcon(resource);
        resourceNumberText.Value = amount;
        resourceProductionNumberText.Value = production;
        // boost is a fraction: 0.125 is shown as 12.5%, with a point in any locale.
        resourceBuffText.Value = string.Create(System.Globalization.CultureInfo.InvariantCulture, $"{i.lng.getText("BoostInTotal")} {boost * 100}%");
    }
}
