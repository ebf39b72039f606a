using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class FootprintTests
{
    [Theory]
    [InlineData(1, 0, -90), InlineData(0, -1, -180), InlineData(0, 1, 0), InlineData(-1, 0, 90), InlineData(-1, -1, 135), InlineData(1, 1, -45), InlineData(0, 0, 0)]
    public void A_footprint_points_in_the_direction_of_the_step(float x, float y, float turned) =>
        Assert.Equal(turned, new AnimFootprints().calcRotationAngle(new Vector3(3, 4, 0), new Vector3(3 + x, 4 + y, 0)), 0.001);

    [Fact]
    public void Footprints_fade_and_are_reused()
    {
        System.Runtime.CompilerServices.RuntimeHelpers.RunModuleConstructor(typeof(GameScene).Module.ModuleHandle);
        var stage = new Stage { Random = new Random(2) };
        var land = new SceneObject(stage, "land");
        land.Add(new AnimFootprints { allowGenerate = true, minInterval = 20, stepDistance = 12, footDistance = 6, refWidth = 300, refHeight = 200 });
        var most = 0;
        for (var seconds = 0f; seconds < 200; seconds += 0.1f)
        {
            stage.Advance(0.1);
            most = Math.Max(most, land.Children.Count(print => print.Active));
            // Left feet stay within 120 units of the middle horizontally and 80 vertically. Right feet may be up to 6 units farther out.
            Assert.All(land.Children, print => Assert.True(Math.Abs(print.LocalPosition.X) <= 126 && Math.Abs(print.LocalPosition.Y) <= 86, $"{print.LocalPosition}"));
        }
        Assert.InRange(most, 8, 60);
        // Faded prints are reused, so there are hardly more objects than prints that were visible at the same time.
        Assert.InRange(land.Children.Count, most, most + 8);
    }
}
