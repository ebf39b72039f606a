using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Tells at which letter the list of nations stands: it is in the order of their English names.</summary>
public class CtlNationScrollView : GameBehaviour
{
    private const float LeastMove = 0.03f;

    [Scene("nationHint")] public Text hintText;

    public float oldPosition = -1;

    public override void OnCreated() => Get<ScrollView>().Scrolled += () => OnValueChange(1 - Get<ScrollView>().VerticalPosition);

    public virtual void OnValueChange(float pos)
    {
        if (u.countryArray is not { Count: > 0 } nations || MathF.Abs(pos - oldPosition) < LeastMove) return;
        oldPosition = pos;
        var nation = nations[Math.Min((int)(Math.Clamp(pos, 0, 1) * nations.Count), nations.Count - 1)].str;
        hintText.Value = u.countryData.Text(nation, "na") is [var letter, ..] ? letter.ToString() : "";
    }
}
