/*
 * Runs routines as stacks of enumerators: the top one is stepped while those below wait for it to
 * end. Run takes the first step at once and keeps the routine only if it hasn't finished; Frame
 * later steps the kept ones whose pause is over. Stop only sets a flag, which Frame and Step
 * check.
 */
using System.Collections;

namespace Quorvel.Engine;

/// <summary>A pause in a routine. A routine may also yield null (to wait for one frame) or another IEnumerator (to run it to its end first).</summary>
public sealed class Wait
{
    internal readonly double Duration;

    private Wait(double duration) => Duration = duration;

    public static Wait Seconds(double seconds) => new(seconds);
}

public sealed class Routine
{
    internal readonly SceneObject Owner;
    internal readonly Stack<IEnumerator> Steps = new();
    internal double ResumeAt;

    internal Routine(SceneObject owner, IEnumerator first)
    {
        Owner = owner;
        Steps.Push(first);
    }

    public bool Finished { get; private set; }

    public void Stop() => Finished = true;
}

internal sealed class Routines(Stage stage)
{
    private readonly List<Routine> running = [];

    public Routine Run(SceneObject owner, IEnumerator first)
    {
        var routine = new Routine(owner, first);
        Step(routine);
        if (!routine.Finished) running.Add(routine);
        return routine;
    }

    public void Frame()
    {
        // A step may call Run, which appends to this list. With the count taken beforehand, such a
        // routine doesn't get a second step in the same frame.
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            var routine = running[i];
            if (routine.Owner.Destroyed) routine.Stop();
            if (!routine.Finished && stage.Clock.Seconds >= routine.ResumeAt) Step(routine);
        }
        running.RemoveAll(static r => r.Finished);
    }

    private void Step(Routine routine)
    {
        try
        {
            while (!routine.Finished)
            {
                if (!routine.Steps.Peek().MoveNext())
                {
                    routine.Steps.Pop();
                    // The outer enumerator goes on at once, without losing a frame.
                    if (routine.Steps.Count > 0) continue;
                    routine.Stop();
                    return;
                }
                switch (routine.Steps.Peek().Current)
                {
                    case IEnumerator inner:
                        routine.Steps.Push(inner);
                        continue;
                    case Wait wait:
                        // At 2.0 seconds, a wait of 0.5 ends in the first frame at 2.5 or later.
                        routine.ResumeAt = stage.Clock.Seconds + wait.Duration;
                        return;
                    default:
                        return;
                }
            }
        }
        catch (Exception exception)
        {
            // A failure in an inner enumerator ends the whole routine; the outer ones don't
            // resume.
            routine.Stop();
            Log.Error($"A routine of {routine.Owner.Path} ended", exception);
        }
    }
}
