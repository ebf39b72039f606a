using BenchmarkDotNet.Attributes;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>
/// The frames of a full city, drawn without a graphics card. Target: a frame takes less than 6 ms, even while work goes on at four buildings. A frame in
/// which nothing is drawn takes almost no time, and only the buildings' income allocates memory.
/// </summary>
[MemoryDiagnoser]
public class FrameBench
{
    private readonly City city = new(1280, 854);
    private readonly SKSurface surface = SKSurface.Create(new SKImageInfo(1280, 854));

    [Benchmark]
    public void Quiet_frame() => city.Stage.Advance(1 / 60.0);

    [Benchmark]
    public void Draw_a_city() => city.Stage.Draw(surface.Canvas);

    [Benchmark]
    public void Draw_a_city_at_work()
    {
        city.Work(4);
        city.Stage.Advance(1 / 60.0);
        city.Stage.Draw(surface.Canvas);
    }
}
