namespace Quorvel.Engine;

/// <summary>
/// One running game: its scene, clock, view, input and sound. Nothing of it is static, so several can live side by side
/// and an old one leaves nothing behind. Everything here belongs to the main thread; other threads hand over through <see cref="Post"/>.
/// </summary>
public sealed partial class Stage
{
    private readonly System.Collections.Concurrent.ConcurrentQueue<Action> posted = new();
    private bool changed = true, allChanged = true;
    private int changes;
    private double untilFrame;
    private double untilFixed;
    private IReadOnlyDictionary<string, Motion>? motions;

    public Stage()
    {
        Top = new SceneObject(this);
        View = new View(this);
        Routines = new Routines(this);
    }

    /// <summary>The invisible parent of all other objects.</summary>
    public SceneObject Top { get; }

    public Clock Clock { get; } = new();

    /// <summary>Held while the objects do their work, not while they are drawn: another thread that takes it sees nothing half done.</summary>
    public Lock Gate { get; set; } = new();

    public View View { get; }

    /// <summary>The source of every random draw of the game; tests put their own in its place.</summary>
    public Random Random { get; set; } = new();

    /// <summary>What <see cref="Animator"/> can play, by state name.</summary>
    public IReadOnlyDictionary<string, Motion> Motions => motions ??= Engine.Motions.Packaged();

    internal Routines Routines { get; }

    /// <summary>True when something visible changed since the last drawing. What was just shown waits for its first frame.</summary>
    public bool NeedsDrawing => changed && !unfilled;

    /// <summary>Has a new value whenever something has moved, appeared or disappeared, except for signs of life.</summary>
    internal int Moves { get; private set; }

    /// <summary>True when something moves at the display's rate.</summary>
    public bool Glides { get; private set; }

    /// <summary>True when nothing moves, appears or disappears except for signs of life: at most, clocks tick and chimneys smoke.</summary>
    public bool Rests { get; private set; }

    /// <summary>Causes everything to be redrawn.</summary>
    public void Invalidate()
    {
        allChanged = true;
        Change();
    }

    /// <summary>Causes whatever looks different, or lies elsewhere, to be redrawn.</summary>
    internal void Change(bool inPlace = false)
    {
        changed = true;
        changes++;
        if (!inPlace) Moves++;
    }

    /// <summary>How long the game can be left alone before its next frame is due.</summary>
    public double SecondsToFrame => Math.Max(0, Clock.FrameLength - untilFrame);

    /// <summary>Runs the work on the main thread at the next advance; callable from any thread.</summary>
    public void Post(Action work) => posted.Enqueue(work);

    /// <summary>The first active object of that name, or, with "/" in it, the object at that path from the top, hidden or not.</summary>
    public SceneObject? Find(string name) => name.Contains('/') ? Top.Child(name) : Top.Search(name, activeOnly: true);

    /// <summary>Lets time pass: handed-over work, fixed steps, game frames, then what moves at the display's rate.</summary>
    public void Advance(double seconds)
    {
        using var held = Gate.EnterScope();
        seconds = Math.Clamp(seconds, 0, Clock.LongestAdvance);
        var moves = Moves;
        CloseRanks();
        while (posted.TryDequeue(out var work)) Guard(work);
        Keyboard.Advance((float)seconds);
        untilFixed += seconds;
        untilFrame += seconds;
        var start = Clock.Seconds;
        Clock.CalmPause = Pointer.IsLeft ? 4 : 2;
        while (untilFixed >= Clock.FixedLength - 1e-9)
        {
            untilFixed -= Clock.FixedLength;
            StartPending();
            FixedStep();
            Overlaps.Step();
        }
        while (untilFrame >= Clock.FrameLength - 1e-9)
        {
            untilFrame -= Clock.FrameLength;
            Clock.Seconds = Math.Max(Clock.Seconds, start + seconds - untilFrame);
            Clock.Frames++;
            StartPending();
            Frame();
        }
        Clock.Seconds = start + seconds;
        var before = changes;
        DisplayFrame((float)seconds);
        Glides = changes != before;
        Rests = Moves == moves;
        Arrange();
        Pointer.Follow();
    }

    internal static void Guard(Action work)
    {
        try
        {
            work();
        }
        catch (Exception exception)
        {
            Log.Error("Work on the main thread failed", exception);
        }
    }
}
