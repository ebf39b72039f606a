using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A footprint that fades. Then it stays hidden until it is used again.</summary>
public class Footprint : GameBehaviour
{
    private const float Lasts = 14, Fades = 5;

    private float age;

    public override void OnEnabled() => (age, Get<Image>().Alpha) = (0, 1);

    public override void OnFrame()
    {
        age += Stage.Clock.Step;
        // It fades in steps, because each change redraws the map.
        if (age > Lasts - Fades) Get<Image>().Alpha = MathF.Ceiling((Lasts - age) / Fades * 10) / 10;
        if (age >= Lasts) Object.Active = false;
    }
}
