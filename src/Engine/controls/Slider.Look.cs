/*
 * Draws the slider as track, fill and knob, laid out from left to right; for a mirrored screen the
 * canvas is flipped, and PlaceAt flips the pointer to match.
 */
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

public sealed partial class Slider
{
    protected override string DefaultStyle => "slider";

    private float KnobWidth => Look?.Thumb?.Width ?? 0;

    private protected override void DrawBack(SKCanvas canvas, Vector2 size, Style style, SKColor tint)
    {
        // This also mirrors the focus ring, which is drawn later.
        if (Object.Mirrored) canvas.Scale(-1, 1, size.X / 2, 0);
        var knob = Knob(size, style);
        DrawTrack(canvas, style.Background(State), size, size.X, tint);
        // At 0 the knob's middle is still half a knob from the left, so fill would show without
        // this test.
        if (Place > 0) DrawTrack(canvas, style.Fill, size, knob.MidX, tint);
        style.Thumb?.Draw(canvas, knob, tint);
    }

    private protected override SKRect FocusBox(Vector2 size) => Look is { Thumb: not null } style ? Knob(size, style) : base.FocusBox(size);

    private SKRect Knob(Vector2 size, Style style)
    {
        var (width, height) = style.Thumb is { } knob ? (knob.Width, knob.Height) : (0, 0);
        // Keeps the knob inside the box, matching PlaceAt: at 0.5, a knob 20 wide in a width of
        // 200 spans 90 to 110.
        return SKRect.Create(Place * (size.X - width), (size.Y - height) / 2, width, height);
    }

    private static void DrawTrack(SKCanvas canvas, Sprite? sprite, Vector2 size, float width, SKColor tint)
    {
        if (sprite is null) return;
        // A sprite lower than the box keeps its height and is centered.
        var height = Math.Min(size.Y, sprite.Height);
        sprite.Draw(canvas, SKRect.Create(0, (size.Y - height) / 2, width, height), tint);
    }
}
