using BenchmarkDotNet.Attributes;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>
/// The world war's screen in front of the player's city, drawn without a graphics card. Target: a frame takes less than 6 ms while the map glides
/// behind the list, and almost no time while nothing changes.
/// </summary>
[MemoryDiagnoser]
public class WorldWarBench
{
    private readonly TestClient client = TestClient.InCity(width: 1280, height: 854);
    private readonly SKSurface surface = SKSurface.Create(new SKImageInfo(1280, 854));
    private CtlWorldWarUI screen;
    private bool east;

    [GlobalSetup]
    public void Open()
    {
        client.LoadCity();
        client.LoadWorld();
        client.Game.LoadWar();
        client.Game.Enabled = false;
        client.UI.setPopupUI(client.UI.worldWarUI, "");
        client.Advance(6);
        screen = client.UI.ctlWorldWarUI;
        screen.setNearbyPageVars();
        // The screen waits for an answer, but none will come here.
        client.UI.waiting = false;
        client.Advance(2);
        for (var frame = 0; frame < 200; frame++) Glide();
    }

    [Benchmark]
    public void Quiet_frame() => client.Stage.Advance(1 / 60.0);

    [Benchmark]
    public void Glide()
    {
        if (!screen.map.Gliding) screen.map.GlideTo(48, (east = !east) ? 20 : 0);
        client.Stage.Advance(1 / 60.0);
        client.Stage.Draw(surface.Canvas);
    }
}
