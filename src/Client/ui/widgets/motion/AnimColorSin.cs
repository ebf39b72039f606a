using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Makes the color of its image swing to and fro while <see cref="allowAnim"/> is set. The swing starts near the image's own color.</summary>
public class AnimColorSin : GameBehaviour
{
    public bool allowAnim, allowAnimR, allowAnimG, allowAnimB, allowAnimA;

    /// <summary>In radians per frame.</summary>
    public float step = 0.1f;

    public Image image;

    private SKColorF start;
    private float sinR, sinG, sinB, sinA;
    private bool alreadyReset;

    public override void OnEnabled()
    {
        image = Get<Image>();
        start = image.Color;
        ResetPhases();
    }

    /// <summary>
    /// Restores the color that the image had at first. Otherwise an image that is hidden in the middle of a swing would keep the color that
    /// it has at that moment.
    /// </summary>
    public override void OnDisabled()
    {
        if (!alreadyReset) image.Color = start;
        alreadyReset = true;
    }

    public override void OnFrame()
    {
        if (allowAnim)
        {
            var now = image.Color;
            image.Color = new SKColorF(
                allowAnimR ? Next(ref sinR, 0.6f) : now.Red, allowAnimG ? Next(ref sinG, 0.6f) : now.Green,
                allowAnimB ? Next(ref sinB, 0.6f) : now.Blue, allowAnimA ? Next(ref sinA, 0.5f) : now.Alpha);
            alreadyReset = false;
        }
        else if (!alreadyReset)
        {
            image.Color = start;
            ResetPhases();
            alreadyReset = true;
        }
    }

    private float Next(ref float phase, float middle) => MathF.Sin(phase += step) * 0.5f + middle;

    private void ResetPhases()
    {
        (sinR, sinG, sinB, sinA) = (Phase(start.Red), Phase(start.Green), Phase(start.Blue), Phase(start.Alpha));

        static float Phase(float value) => MathF.Asin((Math.Clamp(value, 0, 1) - 0.5f) * 2);
    }
}
