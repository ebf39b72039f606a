/*
 * Measures the layout of one long paragraph and the drawing of 60 short labels, on a stage without
 * a window. Fill builds the scene once, and the benchmarks then reuse its objects. The two that
 * change texts share a counter, whose parity picks one of two values, so that a repeated call sets
 * a different text from the one before.
 */
using BenchmarkDotNet.Attributes;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>A frame full of texts. Target: it takes almost no time while the texts stay the same, and little time when they change.</summary>
[MemoryDiagnoser]
public class TextBench
{
    private const string Paragraph =
        "The warehouse holds <color=#005C00>12,500</color> money and 300 materials. Build an evolution lab to go on, and don't wait "
        + "for the others: they won't wait for you either, and the city is worth it.";

    private readonly Stage stage = new();
    private readonly Text[] labels = new Text[60];
    private SKSurface surface = null!;
    private Text paragraph = null!;
    private int count;

    [GlobalSetup]
    public void Fill()
    {
        stage.View.Resize(1280, 854);
        surface = SKSurface.Create(new SKImageInfo(1280, 854));
        var sheet = new SceneObject(stage, "sheet");
        sheet.Add<Layer>();
        // Six columns of ten rows: label 7 stands in column 1 of row 1, at (160, 60).
        for (var i = 0; i < labels.Length; i++) labels[i] = Add(sheet, i % 6 * 160, i / 6 * 60, $"Building {i}, level <color=#005C00>{i % 20}</color>");
        paragraph = Add(sheet, 0, 0, Paragraph);
        // The paragraph is only measured, so it is inactive and stays out of the drawing
        // benchmarks.
        paragraph.Object.Active = false;
        stage.Advance(0);
    }

    private Text Add(SceneObject sheet, float x, float y, string value)
    {
        var item = new SceneObject(stage, "text", sheet);
        item.PlaceBox(x, y, 150, 50, Anchor.TopLeft);
        return item.Add(new Text { Value = value, Look = new TextLook("", FontRole.Regular, 13, SKColors.Black, SKColors.Transparent) });
    }

    [Benchmark]
    public float Lay_out_200_characters()
    {
        paragraph.Value = (++count & 1) == 0 ? Paragraph : Paragraph + ".";
        return paragraph.PreferredHeight;
    }

    [Benchmark]
    public void Draw_60_kept_texts() => stage.Draw(surface.Canvas);

    [Benchmark]
    public void Draw_60_changed_texts()
    {
        count++;
        // The two values differ in one digit only, so both take about the same work.
        for (var i = 0; i < labels.Length; i++) labels[i].Value = (count & 1) == 0 ? "0:29:59" : "0:29:58";
        stage.Draw(surface.Canvas);
    }
}
