using BenchmarkDotNet.Attributes;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>
/// The map of the world with 3,000 cities, drawn by the processor. Target: while the map glides, a frame takes less than 6 ms. A quiet frame is one
/// in which nothing changes, so nothing is drawn.
/// </summary>
[MemoryDiagnoser]
public class WorldMapBench
{
    private readonly WorldPicture world = new(1280, 854, 48, times: 8);
    private readonly SKSurface surface = SKSurface.Create(new SKImageInfo(1280, 854));
    private bool east;

    [GlobalSetup]
    public void Look()
    {
        world.Map.LookAt(48, 10);
        for (var frame = 0; frame < 10; frame++) Glide();
    }

    [Benchmark]
    public void Quiet_frame() => world.Stage.Advance(1 / 60.0);

    [Benchmark]
    public void Glide()
    {
        if (!world.Map.Gliding) world.Map.GlideTo(48, (east = !east) ? 40 : 10);
        world.Stage.Advance(1 / 60.0);
        world.Stage.Draw(surface.Canvas);
    }
}
