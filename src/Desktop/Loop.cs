using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Quorvel.Engine;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>
/// Advances the stage's time and draws the stage. While something moves, this happens at the display's rate. Otherwise the loop sleeps until
/// an event comes or the game's next frame is due.
/// </summary>
internal sealed unsafe class Loop : IDisposable
{
    /// <summary>A player who has done nothing for this long is only watching: clocks and smoke look just as good at half the frame rate.</summary>
    private static readonly TimeSpan Watching = TimeSpan.FromSeconds(2);

    /// <summary>Events don't wait longer than this for the speaker. Usually they wait for some milliseconds.</summary>
    private static readonly TimeSpan LongestSearch = TimeSpan.FromSeconds(1);

    private readonly Stage stage;
    private readonly Window window;
    private readonly DesktopPlatform platform;
    private readonly Events events;
    private readonly GCHandle self;
    private long advanced = Stopwatch.GetTimestamp();
    private double due;
    private bool moving;
    private long taken = Stopwatch.GetTimestamp();

    /// <summary>When events began to wait for the speaker. Null while they don't.</summary>
    private long? waiting;

    public Loop(Stage stage, Window window, DesktopPlatform platform)
    {
        (this.stage, this.window, this.platform) = (stage, window, platform);
        events = new Events(stage, window, platform);
        self = GCHandle.Alloc(this);
        SDL_AddEventWatch(&WhileResizing, GCHandle.ToIntPtr(self));
    }

    public void Dispose()
    {
        SDL_RemoveEventWatch(&WhileResizing, GCHandle.ToIntPtr(self));
        self.Free();
    }

    /// <summary>The time since the player last did anything.</summary>
    public TimeSpan Calm => Stopwatch.GetElapsedTime(taken);

    /// <summary>Handles events until the next step is due, and then takes this step.</summary>
    public void Turn()
    {
        Collector.BeforeWait(Wait());
        if (Speaker.Search.TryEnter(Wait()))
        {
            waiting = null;
            TakeEvents();
            Speaker.Search.Exit();
        }
        // If a sound server hangs, the game goes on. SDL is in danger only for a few short moments of a search.
        else if (Stopwatch.GetElapsedTime(waiting ??= Stopwatch.GetTimestamp()) > LongestSearch) TakeEvents();
        if (!platform.QuitAsked) Step();
    }

    private void TakeEvents()
    {
        SDL_Event e;
        for (var wait = Wait(); !platform.QuitAsked && SDL_WaitEventTimeout(&e, wait); wait = Wait())
        {
            taken = Stopwatch.GetTimestamp();
            do events.Take(e); while (SDL_PollEvent(&e));
        }
    }

    /// <summary>Advances the stage's time, and redraws the window if anything has changed.</summary>
    public void Step()
    {
        var now = Stopwatch.GetTimestamp();
        stage.Advance(Stopwatch.GetElapsedTime(advanced, now).TotalSeconds);
        advanced = now;
        moving = false;
        if (!stage.NeedsDrawing || !window.Visible) return;
        moving = stage.Glides;
        window.Draw(stage);
        // The next redraw is timed from when this one was due, not from when it happened, so that small delays don't add up.
        due = Math.Max(due, Seconds(now) - 0.002) + Period;
    }

    /// <summary>Draws while the player drags the window's edge: some systems halt the loop meanwhile and only ask for redraws.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool WhileResizing(nint data, SDL_Event* e)
    {
        if (e->Type != SDL_EventType.SDL_EVENT_WINDOW_EXPOSED || e->window.data1 != 1) return true;
        var loop = (Loop)GCHandle.FromIntPtr(data).Target!;
        loop.events.Take(*e);
        loop.Step();
        return true;
    }

    private double Period
    {
        get
        {
            var display = window.WaitsForDisplay ? window.RefreshSeconds * 0.8 : window.RefreshSeconds;
            if (platform.Quality <= IPlatform.UsualQuality / 2) display = Math.Max(display, 1.0 / 30);
            return platform.FrameRate > 0 ? Math.Max(display, 1.0 / platform.FrameRate) : display;
        }
    }

    /// <summary>Whole milliseconds until the next step.</summary>
    private int Wait()
    {
        var now = Stopwatch.GetTimestamp();
        var drawing = moving || (stage.NeedsDrawing && window.Visible);
        var left = drawing ? due - Seconds(now) : stage.SecondsToFrame - Stopwatch.GetElapsedTime(advanced, now).TotalSeconds;
        // While the player only watches, the loop waits for two frames and makes them together, which costs little more than making one.
        if (!drawing && stage.Rests && Calm > Watching) left += Clock.FrameLength;
        return left <= 0 ? 0 : (int)Math.Ceiling(left * 1000);
    }

    private static double Seconds(long timestamp) => timestamp / (double)Stopwatch.Frequency;
}
