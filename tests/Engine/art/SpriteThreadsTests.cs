using System.Diagnostics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

/// <summary>
/// One thread draws, and others make pictures. Memory is so short that each new picture replaces others. If a picture is used after it has
/// been freed, the whole process crashes. So the threads run in a process of their own.
/// </summary>
public sealed class SpriteThreadsTests
{
    public const string Command = "draw-for";

    [Fact]
    public void Any_thread_can_replace_pictures_while_another_one_draws()
    {
        using var process = Process.Start(new ProcessStartInfo(SavingProcess.Dotnet, [typeof(SpriteThreadsTests).Assembly.Location, Command, "5"]) { RedirectStandardError = true });
        var error = process.StandardError.ReadToEnd();
        process.WaitForExit();
        Assert.True(process.ExitCode == 0, $"The process ended with {process.ExitCode}: {error}");
    }

    internal static void DrawFor(double seconds)
    {
        // There are more threads than cores, so the system often interrupts one of them between two steps.
        const int Sprites = 40, Makers = 24;
        var recipes = string.Concat(Enumerable.Range(0, Sprites).Select(static at =>
            $"<Sprite name='{at}' size='9 9' {(at % 3 == 0 ? "slice='3 3 3 3'" : "")}><Rect at='0 0 9 9' /><Rect at='0 0 3 3' fill='black' /></Sprite>"));
        var sprites = new SpriteLibrary([("a.xml", $"<Art>{recipes}</Art>")]) { MemoryLimit = 2000, Improved = static () => { } };
        var clock = Stopwatch.StartNew();
        var makers = Enumerable.Range(0, Makers).Select(maker => new Thread(() =>
        {
            var random = new Random(maker);
            while (clock.Elapsed.TotalSeconds < seconds) sprites.Get($"{random.Next(Sprites)}").Prepare(random.Next(5, 40));
        })).ToArray();
        foreach (var maker in makers) maker.Start();

        using var surface = SKSurface.Create(new SKImageInfo(64, 64));
        using var nowhere = SKSurface.Create(new SKImageInfo(1, 1));
        nowhere.Canvas.Scale(0);
        var random = new Random(Makers);
        while (clock.Elapsed.TotalSeconds < seconds)
        {
            sprites.BeginDrawing();
            if (random.Next(20) == 0) sprites.Scale = 1 + random.Next(4) / 2f;
            sprites.Get($"{random.Next(Sprites)}").Draw(surface.Canvas, new SKRect(0, 0, random.Next(5, 40), 20), random.Next(2) == 0 ? SKColors.White : SKColors.Red);
            // Each drawing first frees what was replaced. At size 0, nothing more is done, so pictures are freed as soon as possible.
            for (var drawn = 0; drawn < 200; drawn++) sprites.Get("0").Draw(nowhere.Canvas, new SKRect(0, 0, 9, 9), SKColors.White);
            sprites.ShowImproved();
        }
        foreach (var maker in makers) maker.Join();
    }
}
