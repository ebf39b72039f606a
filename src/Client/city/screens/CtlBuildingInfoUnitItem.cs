/*
 * Fills a display of one unit type with its icon, names, number and stars when it is enabled or
 * when updateUI is called, not in every frame. The flag isBroArmy chooses the source, so it and
 * unitType have to be set before that.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's soldiers of one type, or those that his brotherhood has lent him.</summary>
public class CtlBuildingInfoUnitItem : GameBehaviour
{
    [Scene] public Image unitIcon;
    [Scene] public Text unitTypeText, unitName, unitNumber;
    [Scene] public SceneObject[] stars;

    public string unitType;
    public bool isBroArmy;

    public override void OnEnabled() => updateUI();

    public virtual void updateUI()
    {
        // Without a loaded database, the display keeps what it showed until the next call.
        if (i.d?.db is null) return;
        if (isBroArmy) showLent(i.d.db.At("units", "broArmy"));
        else showOwn(u.isUnitTypeUnlocked(unitType));
    }

    public virtual void updateStars(int count) => stars.Show(count);

    private void showOwn(bool unlocked)
    {
        unitIcon.Sprite = u.getCurrentUnitImageByType(unitType);
        unitIcon.Color = unlocked ? Pressable.Available : Pressable.Unavailable;
        unitTypeText.Value = u.getUnitTypeShowName(unitType);
        unitName.Value = unlocked ? u.getCurrentUnitShowNameByType(unitType) : "?";
        unitNumber.Value = u.getUnitOwnedByType(unitType);
        updateStars(u.getShownStars(unitType));
    }

    private void showLent(XSONObject army)
    {
        // Type and phase come from the lent army's own record; unitType plays no part here.
        var (type, phase) = (army.Text("unitType"), army.Int("unitPhase"));
        unitIcon.Sprite = u.getUnitImageByTypePhase(type, phase);
        (unitTypeText.Value, unitTypeText.Instead) = (i.lng.getText("Brotherhood") + " " + u.getUnitTypeShowName(type), i.lng.getText("Brotherhood"));
        unitName.Value = u.getUnitShowNameByTypePhase(type, phase);
        unitNumber.Value = u.getNumberText(army.Int("own"));
        // A record without "star" shows one star, while a stored 0 is passed on as 0.
        updateStars(army.At("star") is { } star ? star.Int() : 1);
    }
}
