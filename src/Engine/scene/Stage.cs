namespace Quorvel.Engine;

/// <summary>
/// A running game: its scene, clock, view, input and sound. Nothing in it is static, so several stages can exist at the same time, and an old one leaves
/// nothing behind. Everything here belongs to the main thread. Other threads can only pass work to it through <see cref="Post"/>.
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

    /// <summary>
    /// Held while the objects do their work, but not while they are drawn. Another thread that takes this lock never sees half-finished changes.
    /// </summary>
    public Lock Gate { get; set; } = new();

    public View View { get; }

    /// <summary>The random numbers of the game's effects and of most of its rules. Tests replace them with a fixed series.</summary>
    public Random Random { get; set; } = new();

    /// <summary>The motions that <see cref="Animator"/> can play, by name.</summary>
    public IReadOnlyDictionary<string, Motion> Motions => motions ??= Engine.Motions.Packaged();

    internal Routines Routines { get; }

    /// <summary>
    /// True when something visible has changed since the last drawing. If an object has just been shown, drawing waits for its first frame.
    /// </summary>
    public bool NeedsDrawing => changed && !unfilled;

    /// <summary>This number changes whenever something moves, appears or disappears, except for slight movements such as smoke.</summary>
    internal int Moves { get; private set; }

    /// <summary>True when something moves at the display's rate.</summary>
    public bool Glides { get; private set; }

    /// <summary>True when nothing moves, appears or disappears. Ticking clocks and smoking chimneys don't count.</summary>
    public bool Rests { get; private set; }

    /// <summary>Causes everything to be redrawn.</summary>
    public void Invalidate()
    {
        allChanged = true;
        Change();
    }

    /// <summary>Call this after something has changed its look or its place, so that it is redrawn.</summary>
    internal void Change(bool inPlace = false)
    {
        changed = true;
        changes++;
        if (!inPlace) Moves++;
    }

    /// <summary>How many seconds are left until the game's next frame is due.</summary>
    public double SecondsToFrame => Math.Max(0, Clock.FrameLength - untilFrame);

    /// <summary>Runs work on the main thread when the stage next advances. Can be called from any thread.</summary>
    public void Post(Action work) => posted.Enqueue(work);

    /// <summary>The first active object of that name. If the name contains "/", it is a path from the top, and the object may be hidden.</summary>
    public SceneObject? Find(string name) => name.Contains('/') ? Top.Child(name) : Top.Search(name, activeOnly: true);

    /// <summary>
    /// Advances the stage's time. First comes the work that other threads have posted, then fixed steps, game frames,
    /// and everything that moves at the display's rate.
    /// </summary>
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
