/*
 * Fills a scrolling list with rows that set their values in every frame, and checks that a stage
 * in which nothing visible changes neither allocates nor asks to be drawn. Two passes and three
 * drawings come before the measured pass, so that whatever is made only once isn't counted.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class IdleFrameTests
{
    /// <summary>Sets its values in every frame, as the game's screens do, but changes nothing that can be seen.</summary>
    private sealed class Screen : Behaviour
    {
        public override void OnFrame()
        {
            Get<Text>()!.Value = "Palace Lv. 7";
            Get<Image>()!.SpriteName = "pill";
            // The fill does change, but in the two seconds of a pass only by 2 / 36,000, about
            // 0.00006, which is too little to see.
            Get<Image>()!.Fill = 0.5f + (float)(Stage.Clock.Seconds / 36_000);
            Object.Active = true;
        }
    }

    [Fact]
    public void A_frame_without_changes_allocates_nothing_and_isnt_drawn()
    {
        var stage = new Stage();
        var sheet = new SceneObject(stage, "sheet");
        sheet.Add<Layer>();
        var list = new SceneObject(stage, "list", sheet);
        list.PlaceBox(0, 0, 400, 300, Anchor.Center);
        list.Add<ScrollView>();
        var rows = new SceneObject(stage, "rows", list);
        rows.PlaceBox(0, 0, 400, 10, Anchor.TopLeft);
        rows.Add(new VerticalLayout { FitToContent = true });
        for (var i = 0; i < 20; i++)
        {
            var row = new SceneObject(stage, "row", rows);
            row.PlaceBox(0, 0, 400, 40, Anchor.TopLeft);
            row.Add<Image>();
            row.Add<Text>();
            row.Add<Button>();
            row.Add<Screen>();
            row.Add<OverlapBox>();
            row.Add<Animator>().Play("Pressed");
        }
        stage.Pointer.Move(new(480, 320));
        using var surface = SKSurface.Create(new SKImageInfo(960, 640));
        void Pass()
        {
            // 120 frames of 1/60 second are two seconds.
            for (var i = 0; i < 120; i++) stage.Advance(1 / 60.0);
        }
        Pass();
        for (var i = 0; i < 3; i++) stage.Draw(surface.Canvas);
        Pass();

        Assert.Equal(0, Garbage.Of(() =>
        {
            Pass();
            Assert.False(stage.NeedsDrawing);
            // Drawing is measured too, although the stage doesn't ask for it here.
            stage.Draw(surface.Canvas);
        }));
    }
}
