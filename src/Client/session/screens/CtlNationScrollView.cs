/*
 * Each scroll passes 1 minus the vertical position to OnValueChange, which shows the first letter
 * of the nation at that share of the list; OnFrame hides it 0.8 seconds after the last accepted
 * move.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows which letter the player has reached while he scrolls the list of nations. The list is sorted by the nations' English names.</summary>
public class CtlNationScrollView : GameBehaviour
{
    private const float LeastMove = 0.03f;
    private const double ShownTime = 0.8;

    [Scene("nationHint")] public Text hintText;
    [Scene] public SceneObject nationLetter;

    /// <summary>
    /// Changes only with an accepted move, so slow scrolling adds up to LeastMove; -1 lets the
    /// first position through.
    /// </summary>
    public float oldPosition = -1;

    private double movedAt;

    public override void OnCreated() => Get<ScrollView>().Scrolled += () => OnValueChange(1 - Get<ScrollView>().VerticalPosition);

    public override void OnFrame()
    {
        if (nationLetter.Active && Stage.Clock.Seconds - movedAt > ShownTime) nationLetter.Active = false;
    }

    public virtual void OnValueChange(float pos)
    {
        if (u.countryArray is not { Count: > 0 } nations || MathF.Abs(pos - oldPosition) < LeastMove) return;
        oldPosition = pos;
        // With 200 nations, 0.5 gives index 100; 1 would give 200, past the end, so it becomes
        // 199.
        var nation = nations[Math.Min((int)(Math.Clamp(pos, 0, 1) * nations.Count), nations.Count - 1)].str;
        hintText.Value = u.countryData.Text(nation, "na") is [var letter, ..] ? letter.ToString() : "";
        (nationLetter.Active, movedAt) = (hintText.Value != "", Stage.Clock.Seconds);
    }
}
