namespace Quorvel.Engine;

/// <summary>Calls the handlers of all behaviors in the right order, and only those that their classes override.</summary>
public sealed partial class Stage
{
    private readonly List<Behaviour?> frames = [];
    private readonly List<Behaviour?> lateFrames = [];
    private readonly List<Behaviour?> fixedSteps = [];
    private readonly List<Behaviour?> displayFrames = [];
    private readonly List<Behaviour> pending = [];
    private readonly List<Behaviour?> focusListeners = [];
    private float displaySeconds;

    /// <summary>True while a visible object still waits for its first frame, in which it gets its texts and pictures.</summary>
    private bool unfilled;
    private bool left;

    /// <summary>Starts a behavior if it is enabled and its object is active in the scene. Otherwise, stops it.</summary>
    internal void Refresh(Behaviour behaviour)
    {
        var run = behaviour.Object.ActiveInScene && behaviour.Enabled;
        if (run && !behaviour.Created)
        {
            behaviour.Created = true;
            Guard(behaviour, static b => b.OnCreated());
            run = behaviour.Object.ActiveInScene && behaviour.Enabled;
        }
        if (run == behaviour.Running) return;
        behaviour.Running = run;
        var moments = Moments.Of(behaviour.GetType());
        if (run)
        {
            if (!behaviour.HasStarted) pending.Add(behaviour);
            if (moments.Frame) frames.Add(behaviour);
            unfilled |= moments.Frame || !behaviour.HasStarted;
            if (moments.LateFrame) lateFrames.Add(behaviour);
            if (moments.FixedStep) fixedSteps.Add(behaviour);
            if (moments.DisplayFrame) displayFrames.Add(behaviour);
            if (moments.Focus) focusListeners.Add(behaviour);
            Guard(behaviour, static b => b.OnEnabled());
        }
        else
        {
            if (moments.Frame) Leave(frames, behaviour);
            if (moments.LateFrame) Leave(lateFrames, behaviour);
            if (moments.FixedStep) Leave(fixedSteps, behaviour);
            if (moments.DisplayFrame) Leave(displayFrames, behaviour);
            if (moments.Focus) Leave(focusListeners, behaviour);
            Guard(behaviour, static b => b.OnDisabled());
        }
    }

    public void Focus(bool focused)
    {
        if (!focused)
        {
            Pointer.Cancel();
            Keyboard.Release();
        }
        Each(focusListeners, focused ? static b => b.OnFocus(true) : static b => b.OnFocus(false));
    }

    /// <summary>Raised for each exception that ended a behavior's handler.</summary>
    public event Action<Behaviour, Exception>? Failed;

    /// <summary>Runs a handler. If it throws an exception, the exception is logged and doesn't reach the caller.</summary>
    internal static void Guard(Behaviour behaviour, Action<Behaviour> call)
    {
        try
        {
            call(behaviour);
        }
        catch (Exception exception)
        {
            Log.Error($"{behaviour.GetType().Name} on {behaviour.Object.Path}", exception);
            behaviour.Stage.Failed?.Invoke(behaviour, exception);
        }
    }

    private void StartPending()
    {
        for (var i = 0; i < pending.Count; i++)
        {
            var behaviour = pending[i];
            if (!behaviour.Running || behaviour.HasStarted) continue;
            behaviour.HasStarted = true;
            Guard(behaviour, static b => b.OnStarted());
        }
        pending.Clear();
    }

    private void FixedStep() => Each(fixedSteps, static b => b.OnFixedStep());

    private void Frame()
    {
        var before = Each(frames, static b => b.OnFrame());
        // Objects that were shown during these calls have their first frame now, so that they are never seen empty.
        StartPending();
        Each(frames, static b => b.OnFrame(), before);
        unfilled = false;
        Routines.Frame();
        var moves = Moves;
        Each(lateFrames, static b => b.OnLateFrame());
        Moves = moves;
    }

    private void DisplayFrame(float seconds)
    {
        displaySeconds = seconds;
        Fade(seconds);
        Each(displayFrames, static b => b.OnDisplayFrame(b.Stage.displaySeconds));
    }

    private void Leave(List<Behaviour?> list, Behaviour behaviour)
    {
        var at = list.IndexOf(behaviour);
        if (at < 0) return;
        // The other behaviors keep their places, since a loop may be going through them at the moment.
        list[at] = null;
        left = true;
    }

    private void CloseRanks()
    {
        if (!left) return;
        left = false;
        foreach (var list in (ReadOnlySpan<List<Behaviour?>>)[frames, lateFrames, fixedSteps, displayFrames, focusListeners]) list.RemoveAll(static b => b is null);
    }

    /// <summary>Calls a handler of each behavior on the list, but not of those added meanwhile. Returns the length of the list before the calls.</summary>
    private static int Each(List<Behaviour?> list, Action<Behaviour> call, int from = 0)
    {
        var count = list.Count;
        for (var i = from; i < count; i++)
            if (list[i] is { HasStarted: true } behaviour) Guard(behaviour, call);
        return count;
    }

    /// <summary>Which handlers a class overrides, found out once for each class.</summary>
    private sealed record Moments(bool Frame, bool LateFrame, bool FixedStep, bool DisplayFrame, bool Focus)
    {
        private static readonly System.Collections.Concurrent.ConcurrentDictionary<Type, Moments> Known = new();

        public static Moments Of(Type type) => Known.GetOrAdd(type, static t => new Moments(
            Handles(t, nameof(Behaviour.OnFrame)), Handles(t, nameof(Behaviour.OnLateFrame)), Handles(t, nameof(Behaviour.OnFixedStep)),
            Handles(t, nameof(Behaviour.OnDisplayFrame)), Handles(t, nameof(Behaviour.OnFocus))));

        private static bool Handles(Type type, string moment) => type.GetMethod(moment)!.DeclaringType != typeof(Behaviour);
    }
}
