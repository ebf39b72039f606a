/*
 * Compares two bitmaps of the same row of pictures, one from a stage without an Improved callback
 * and one from a stage whose callback posts ShowImproved. Show builds the row and returns an
 * action that advances the stage and draws only when the stage asks for it. The second action is
 * repeated until both bitmaps have equal pixels or the patience runs out.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class LatePicturesTests
{
    private static readonly string[] Buildings = ["palace5", "barrack4", "treasury4", "intelligence4", "foreignMinistry2", "camp3"];

    [Fact]
    public void A_picture_that_isnt_ready_when_the_screen_is_drawn_appears_a_moment_later()
    {
        using SKBitmap awaited = new(960, 640), followed = new(960, 640);
        Show(new Stage(), awaited)();
        // The first box spans 0 to 150 across and 200 to 350 down, so this is its middle.
        Assert.Equal(255, awaited.GetPixel(75, 275).Alpha);

        var stage = new Stage();
        stage.Sprites.Improved = () => stage.Post(stage.Sprites.ShowImproved);
        var draw = Show(stage, followed);
        Assert.True(SpinWait.SpinUntil(() =>
        {
            draw();
            return awaited.GetPixelSpan().SequenceEqual(followed.GetPixelSpan());
        }, Device.Patience));
    }

    private static Action Show(Stage stage, SKBitmap on)
    {
        var sheet = new SceneObject(stage, "sheet");
        sheet.Add<Layer>();
        var row = new SceneObject(stage, "row", sheet) { Active = false };
        foreach (var name in Buildings)
        {
            var building = new SceneObject(stage, name, row);
            building.PlaceBox(150 * Array.IndexOf(Buildings, name), 200, 150, 150, Anchor.TopLeft);
            building.Add(new Image { SpriteName = name });
        }
        row.Active = true;
        var canvas = new SKCanvas(on);
        var isFirst = true;
        return () =>
        {
            stage.Advance(0.05);
            if (!stage.NeedsDrawing) return;
            foreach (var place in stage.DrawChanges(canvas)) Assert.True(isFirst || place.Top > 400, $"{place} was drawn again");
            isFirst = false;
        };
    }
}
