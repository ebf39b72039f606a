using System.Runtime.CompilerServices;
using System.Text;
using Quorvel.Client;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

/// <summary>
/// How well texts stand out from their background, measured in a picture of each style. <see cref="ScreenFilesTests"/> measures the texts of
/// the real screens.
/// </summary>
public class ContrastTests
{
    private const int Width = 200, Height = 48;

    static ContrastTests() => RuntimeHelpers.RunModuleConstructor(typeof(GameScene).Module.ModuleHandle);

    [Theory]
    [InlineData(4.5, """<Button style="{0}" text="HHHHH" />""", "primary primaryLarge steel danger note tab toggle")]
    [InlineData(3.0, """<Button style="{0}" text="HHHHH" interactable="false" />""", "primary primaryLarge steel danger note tab toggle")]
    [InlineData(4.5, """<Text style="{0}" text="HHHHH" />""", "heading label text number small good bad hint")]
    [InlineData(4.5, """<Panel style="{0}"><Text style="{0}" text="HHHHH" /></Panel>""", "card inset row pill bar tooltip toast topbar")]
    [InlineData(4.5, """<Image sprite="{0}" /><Text style="lightSmall" text="HHHHH" />""", "barFill barFillGold barFillRed barFillBlue")]
    [InlineData(4.5, """<Input style="{0}" placeholder="HHHHH" />""", "field")]
    [InlineData(3.0, """<Panel style="row" /><Text style="{0}" text="HHHHH" color="0 1 1 1" />""", "label")]
    [InlineData(4.5, """<Panel style="row" color="1 1 1 0.4" /><Text style="{0}" text="[HHHHH" />""", "label")]
    public void Texts_can_be_read(double least, string element, string styles)
    {
        var faint = styles.Split(' ').Select(style => (Style: style, Contrast: Measure(string.Format(element, style)))).Where(s => s.Contrast < least);
        Assert.Equal("", string.Join(", ", faint.Select(s => $"{s.Style}: {s.Contrast:0.0}")));
    }

    private static double Measure(string element)
    {
        var stage = new Stage();
        // Twice as large as in the picture, which shows only a part of it: in small letters, thin lines are pale on some systems.
        stage.View.Resize(1920, 1280);
        stage.Screens.Translate = key => key.Replace("[", "<color=#D36D6DFF>");
        var root = new SceneObject(stage, "Root") { Active = false };
        var file = $"""<Screen name="hereUI"><Panel style="card" /><Object rect="40 40 {Width} {Height}">{element}</Object></Screen>""";
        foreach (var _ in stage.Screens.Build(root, [("hereUI.xml", Encoding.UTF8.GetBytes(file))])) { }
        Assert.Empty(stage.Screens.Faults);
        root.Active = stage.Screens.All["hereUI"].Active = true;
        stage.Advance(0.1);
        var written = Picture(stage);
        HideTexts(root);
        var empty = Picture(stage);
        var inked = written.Zip(empty, (ink, ground) => (Ink: ink, Ground: ground, Distance: Math.Abs(ink.Red - ground.Red) + Math.Abs(ink.Green - ground.Green) + Math.Abs(ink.Blue - ground.Blue))).ToList();
        // Only the inside of the letters is measured, because their edges blend with the background.
        var most = inked.Max(p => p.Distance);
        return inked.Where(p => p.Distance > most * 0.9).Select(p => Contrast.Of(p.Ink, p.Ground)).Average();
    }

    private static void HideTexts(SceneObject item)
    {
        item.Get<Text>()?.Enabled = false;
        foreach (var child in item.Children) HideTexts(child);
    }

    private static SKColor[] Picture(Stage stage)
    {
        using var picture = new SKBitmap(960, 640);
        using var canvas = new SKCanvas(picture);
        stage.Draw(canvas);
        canvas.Flush();
        return picture.Pixels;
    }
}
