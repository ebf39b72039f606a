/*
 * Follows a window through its fade by drawing the stage into a bitmap and reading the alpha of
 * the window's middle pixel. Strength clears the canvas before each drawing, so that an earlier
 * frame can't add to its result.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class FadingTests
{
    private sealed class Red : Graphic
    {
        public override void Draw(SKCanvas canvas, System.Numerics.Vector2 size) => canvas.DrawRect(0, 0, size.X, size.Y, new SKPaint { Color = SKColors.Red });
    }

    [Fact]
    public void A_closed_window_ignores_presses_while_it_fades_out_and_causes_no_redrawing_once_it_is_gone()
    {
        var stage = new Stage();
        var sheet = new SceneObject(stage, "sheet");
        sheet.Add<Layer>();
        var screen = new SceneObject(stage, "screen", sheet);
        var window = new SceneObject(stage, "window", screen);
        window.PlaceBox(0, 0, 400, 300, Anchor.Center);
        window.Add<Red>();
        using var bitmap = new SKBitmap(960, 640);
        using var canvas = new SKCanvas(bitmap);
        int Strength()
        {
            canvas.Clear();
            stage.Draw(canvas);
            return bitmap.GetPixel(480, 320).Alpha;
        }

        Assert.Equal(255, Strength());
        screen.Active = false;
        stage.FadeOut(window, 0.1f);
        stage.Advance(0.05);
        // Half of the 0.1 seconds has passed, so about 127 of 255 should be left.
        Assert.InRange(Strength(), 100, 155);
        Assert.Null(stage.At(new(480, 320)));
        // Together with the 0.05 before, this makes 0.11 seconds, just past the end of the fade.
        stage.Advance(0.06);
        Assert.Equal(0, Strength());
        stage.Advance(0.1);
        Assert.False(stage.NeedsDrawing);
    }
}
