using Quorvel.Client;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class BattleBoardTests
{
    /// <summary>
    /// A player who enters the map sees only sea at first. While the land fades in, it must never look darker than both the sea and the finished land.
    /// </summary>
    [Fact]
    public void Land_never_gets_too_dark_while_it_fades_in()
    {
        var stage = new Stage();
        stage.Sprites.Improved = static () => { };
        var layer = new SceneObject(stage, "ground");
        layer.Add(new Layer { Camera = new SceneObject(stage, "camera").Add<Camera>() });
        new SceneObject(stage, "board", layer) { Size = new(4096, 2048) }.Add<BattleBoard>();
        using var picture = new SKBitmap(960, 640, isOpaque: true);
        using var canvas = new SKCanvas(picture);
        List<SKColor> seen = [];
        Assert.True(SpinWait.SpinUntil(() =>
        {
            stage.Advance(Clock.FrameLength);
            stage.Draw(canvas);
            seen.Add(picture.GetPixel(654, 369));
            return seen[^1] != seen[0] && seen[^1] == seen[Math.Max(0, seen.Count - 5)];
        }, Device.Patience));
        Assert.All(seen, color => Assert.InRange(color.Blue, Math.Min(seen[0].Blue, seen[^1].Blue) - 1, 255));
    }
}
