/*
 * Fills the canvas with a dark colour and writes the game's name on it, on a sheet that Open adds
 * to the stage.
 */
using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Desktop;

/// <summary>What the player sees first.</summary>
internal sealed class FirstScreen : Graphic
{
    /// <summary>True once it was drawn.</summary>
    public bool Shown { get; private set; }

    public static FirstScreen Open(Stage stage)
    {
        var sheet = new SceneObject(stage, "sheet");
        sheet.Add<Layer>();
        return sheet.Add<FirstScreen>();
    }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        canvas.Clear(new SKColor(0x14, 0x20, 0x2E));
        using var font = new SKFont(SKTypeface.Default, 48);
        using var paint = new SKPaint { IsAntialias = true, Color = new SKColor(0xF6, 0xDC, 0x9A) };
        // The alignment centres the text only horizontally. The y is that of the baseline, so the
        // letters stand on the middle line.
        canvas.DrawText("Quorvel", size.X / 2, size.Y / 2, SKTextAlign.Center, font, paint);
        Shown = true;
    }
}
