using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// The card of a civilization. It is gold if the people can learn the civilization now, and pulses while they are learning it. It is pale and
/// shows a lock while the lab's level is too low or an earlier civilization isn't known yet.
/// </summary>
public class CtlCivilizationItem : LiveView
{
    /// <summary>The card's place in the list, from 0.</summary>
    public int place;

    /// <summary>The civilization's number.</summary>
    public string index;

    [Scene] public Image bg, civIcon;
    [Scene] public Text civName;
    [Scene] public SceneObject chosen, civLocked, civLearned;

    /// <summary>The colored picture, which covers the gray one, and the sign that the people can learn the civilization now.</summary>
    [Scene] public SceneObject civOpen, civReady;
    [Scene] public Panel frame;
    [Scene] public Image openIcon;

    public bool upgrading;

    /// <summary>How pale the pulse is now, and by how much it changes each second.</summary>
    public float green = 0.9f, stepSet = 1;

    private float stepFrame = 0.03f;

    public override void OnEnabled()
    {
        civName.Value = u.getCivilizationNameByID(index);
        civIcon.SpriteName = openIcon.SpriteName = u.getCivilizationKeyNameByID(index);
        base.OnEnabled();
    }

    public override void OnFrame()
    {
        base.OnFrame();
        if (upgrading) pulse();
    }

    public override void updateUI()
    {
        var terms = new CivilizationTerms(i, "civilization" + index);
        if (!terms.exists) return;
        upgrading = terms.isBeingLearned;
        chosen.Active = u.ctlCivilizationUI.activeIndex == index;
        (civLocked.Active, civLearned.Active) = (!terms.isKnown && !terms.isWithinReach, terms.isKnown);
        civOpen.Active = !terms.isKnown && !upgrading;
        openIcon.Alpha = terms.isWithinReach ? 1 : 0.4f;
        civReady.Active = terms.met;
        frame.ShowReady(terms.met);
        civIcon.Color = terms.isKnown || upgrading ? Pressable.Available : Pressable.Unavailable;
        if (!upgrading) bg.Color = terms.isKnown ? Pressable.Available : Pressable.Unavailable.WithAlpha(0.4f);
    }

    public virtual void choose() => u.ctlCivilizationUI.activeIndex = index;

    private void pulse()
    {
        var step = Math.Abs(stepSet * Stage.Clock.TrueStep);
        if (green > 0.98f) stepFrame = -step;
        else if (green < 0.1f) stepFrame = step;
        green += stepFrame;
        // The color moves between light green and white.
        bg.Color = new SKColorF(0.75f + 0.25f * green, 0.89f + 0.11f * green, 0.63f + 0.37f * green, 1);
    }
}
