/*
 * Fills one row of item bonuses by looking everything up under unitType, which must therefore be
 * set before the row is enabled. CtlUnitInfoUI activates the row only while the attack or the
 * health bonus is above zero.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The attack and health that a type of soldiers gains from items, and how long these bonuses last.</summary>
public class CtlUnitBuffItem : LiveView
{
    public string unitType;

    [Scene("unitIcon")] public Image unitIconImage;
    [Scene("unitName")] public Text unitNameText;
    [Scene] public SceneObject[] stars;
    [Scene("atkBuffNr")] public Text atkBuffNrText;
    [Scene("atkCountdown")] public Text atkCountdownText;
    [Scene("healthBuffNr")] public Text healthBuffNrText;
    [Scene("healthCountdown")] public Text healthCountdownText;

    public override void OnEnabled()
    {
        // updateUI doesn't touch the stars, so a new star count needs another call of updateStars.
        updateStars(u.getShownStars(unitType));
        base.OnEnabled();
    }

    public override void updateUI()
    {
        // The row's visibility depends on the bonuses alone, so a type that is still locked can
        // appear here, with its unlock notice as the name.
        var unlocked = u.isUnitTypeUnlocked(unitType);
        unitIconImage.Color = unlocked ? Pressable.Available : Pressable.Unavailable;
        unitIconImage.Sprite = u.getCurrentUnitImageByType(unitType);
        unitNameText.Value = unlocked ? u.getUnitTitle(unitType) : u.getUnlockNotice(unitType);
        atkBuffNrText.Value = u.getUnitItemAtkBuff(unitType);
        healthBuffNrText.Value = u.getUnitItemHealthBuff(unitType);
        // Either bonus keeps the row visible, so with attack at 10 and health at 0 both countdowns
        // are still updated.
        u.showCountdown(atkCountdownText, i.getUnitItemAtkBuffCountdown(unitType), u.getUnitItemAtkBuffCountdown(unitType));
        u.showCountdown(healthCountdownText, i.getUnitItemHealthBuffCountdown(unitType), u.getUnitItemHealthBuffCountdown(unitType));
    }

    public virtual void updateStars(int starCount) => stars.Show(starCount);
}
