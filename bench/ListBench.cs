/*
 * Builds a 400 by 380 window that scrolls a taller list, with six texts in each row, and times
 * three operations on it. Fill must run first, because it makes the surface, view and row that the
 * benchmarks use. The scene isn't rebuilt between calls, so each call starts from the scroll
 * position and row state that the last one left.
 */
using BenchmarkDotNet.Attributes;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>A list of hundreds of rows. Target: about as fast as a list that has only the visible rows.</summary>
[MemoryDiagnoser]
public class ListBench
{
    private readonly Stage stage = new();
    private SKSurface surface = null!;
    private ScrollView view = null!;
    private SceneObject row = null!;
    private float place;

    /// <summary>
    /// With 44 units for a row and its gap, 10 rows are 436 high and nearly fit the window, while
    /// 500 rows are 21,996 high.
    /// </summary>
    [Params(10, 500)]
    public int Rows { get; set; }

    [GlobalSetup]
    public void Fill()
    {
        surface = SKSurface.Create(new SKImageInfo(960, 640));
        var sheet = new SceneObject(stage, "sheet");
        sheet.Add<Layer>();
        var window = new SceneObject(stage, "window", sheet);
        window.PlaceBox(100, 100, 400, 380, Anchor.TopLeft);
        view = window.Add<ScrollView>();
        var list = new SceneObject(stage, "list", window);
        list.PlaceBox(0, 0, 400, 10, Anchor.TopLeft);
        list.Add(new VerticalLayout { FitToContent = true, Spacing = 4 });
        for (var i = 0; i < Rows; i++)
        {
            row = new SceneObject(stage, "row", list);
            row.PlaceBox(0, 0, 400, 40, Anchor.TopLeft);
            for (var column = 0; column < 6; column++)
            {
                var cell = new SceneObject(stage, "cell", row);
                cell.PlaceBox(column * 60, 8, 56, 24, Anchor.TopLeft);
                cell.Add(new Text { Value = $"{i}:{column}", Look = new TextLook("", FontRole.Regular, 13, SKColors.Black, SKColors.Transparent) });
            }
        }
        stage.Advance(0);
    }

    [Benchmark]
    public void Scroll_and_draw()
    {
        // Steps to 0.37, 0.74, 0.11 and so on, so that no call draws the same position as the one
        // before.
        view.VerticalPosition = place = (place + 0.37f) % 1;
        stage.Draw(surface.Canvas);
    }

    [Benchmark]
    public void Hide_a_row_and_arrange()
    {
        // Flips the last row that Fill made, so each call gives the list something to arrange.
        row.Active = !row.Active;
        stage.Arrange();
    }

    [Benchmark]
    public SceneObject Find_what_is_below_the_pointer() => stage.At(new(200, 300));
}
