using System.Numerics;

namespace Quorvel.Engine;

/// <summary>One moment of a motion: how far the object is scaled, moved, turned (in degrees) and faded compared with how it looks at rest.</summary>
public readonly record struct MotionKey(float At, Vector2 Scale, Vector2 Shift, float Turn, float Alpha);

/// <summary>A named motion. Its keys are sorted by time, with smooth movement between them.</summary>
public sealed record Motion(string Name, float Length, bool Loop, IReadOnlyList<MotionKey> Keys)
{
    public MotionKey Sample(float time)
    {
        var next = 0;
        while (next < Keys.Count && Keys[next].At <= time) next++;
        if (next == 0) return Keys[0];
        if (next == Keys.Count) return Keys[^1];
        var (a, b) = (Keys[next - 1], Keys[next]);
        var t = (time - a.At) / (b.At - a.At);
        t = t * t * (3 - 2 * t);
        return new MotionKey(time, Vector2.Lerp(a.Scale, b.Scale, t), Vector2.Lerp(a.Shift, b.Shift, t),
            float.Lerp(a.Turn, b.Turn, t), float.Lerp(a.Alpha, b.Alpha, t));
    }
}

/// <summary>
/// Plays motions by name. A motion moves, scales, turns and fades the object relative to how it was at the start, and undoes all of that at the end.
/// </summary>
public sealed class Animator : Behaviour
{
    private Motion? motion;
    private float time;
    private Vector3 scale;
    private Vector3 euler;
    private Vector2 shifted;
    private Graphic? graphic;
    private float alpha;

    /// <summary>The motions that can be played. Null stands for those of the stage.</summary>
    public IReadOnlyDictionary<string, Motion>? Motions { get; set; }

    /// <summary>The name of the motion that is playing, or "" at rest.</summary>
    public string State => motion?.Name ?? "";

    /// <summary>The share of the motion that has been played, from 0 to 1. A looping motion starts again at 0.</summary>
    public float Progress => motion is null ? 1 : time / motion.Length;

    public bool IsPlaying(string state) => motion is not null && motion.Name == state;

    /// <summary>Plays a motion from its start. Returns false if there is no motion of that name.</summary>
    public bool Play(string state)
    {
        if (!(Motions ?? Stage.Motions).TryGetValue(state, out var next))
        {
            Log.Error($"{Object.Path} has no motion \"{state}\"");
            return false;
        }
        Rest();
        motion = next;
        time = 0;
        (scale, euler, shifted) = (Object.LocalScale, Object.LocalEuler, default);
        graphic = Get<Graphic>();
        alpha = graphic?.Alpha ?? 1;
        Show();
        return true;
    }

    /// <summary>Ends the motion at once, with the object at rest.</summary>
    public void Rest()
    {
        if (motion is null) return;
        motion = null;
        Object.LocalPosition -= new Vector3(shifted, 0);
        Object.LocalScale = scale;
        Object.LocalEuler = euler;
        if (graphic is not null) graphic.Alpha = alpha;
    }

    public override void OnDisplayFrame(float seconds)
    {
        if (motion is { Loop: false }) GoOn(seconds);
    }

    /// <summary>
    /// Looping motions advance only in the game's own frames, not at the display's rate. They just make the scene look alive, and this way
    /// the window may rest between the frames.
    /// </summary>
    public override void OnLateFrame()
    {
        if (motion is { Loop: true }) GoOn(Stage.Clock.TrueStep);
    }

    public override void OnDisabled() => Rest();

    private void GoOn(float seconds)
    {
        time += seconds * Stage.Clock.Scale;
        if (time < motion!.Length) Show();
        else if (!motion.Loop) Rest();
        else
        {
            time %= motion.Length;
            Show();
        }
    }

    private void Show()
    {
        var key = motion!.Sample(time);
        // The shift is added to the object's current place, since something else may move the object meanwhile.
        Object.LocalPosition += new Vector3(key.Shift - shifted, 0);
        shifted = key.Shift;
        Object.LocalScale = new Vector3(scale.X * key.Scale.X, scale.Y * key.Scale.Y, scale.Z);
        Object.LocalEuler = euler with { Z = euler.Z + key.Turn };
        if (graphic is not null) graphic.Alpha = alpha * key.Alpha;
    }
}
