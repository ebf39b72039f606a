using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>A hand that drags something by 100 units in a fifth of a second, at an even speed, and lets go.</summary>
public static class Flick
{
    private const int Length = 200, Way = 100;

    /// <summary>
    /// Slow and fast mice and displays, a busy machine and a stalled one. Each entry holds the milliseconds between two mouse events, and the lengths of
    /// the frames in milliseconds, which repeat in this order.
    /// </summary>
    private static readonly (int Pause, int[] Frames)[] paces =
        [(8, [17, 16, 17]), (8, [33]), (8, [7]), (1, [17, 16, 17]), (1, [7]), (16, [7]), (40, [17, 16, 17]), (8, [90, 5, 20, 60, 5]), (8, [150])];

    /// <summary>
    /// Checks that a dragged thing, once the hand lets go, glides equally far with every mouse and display, and that it doesn't glide at all if the hand
    /// rests first.
    /// </summary>
    /// <param name="glide">How far the thing should glide after the hand has let go.</param>
    /// <param name="prepare">Puts the thing back where it was, and returns the point at which the hand takes hold of it.</param>
    /// <param name="moved">Returns how far the thing has moved in total, by the drag and by gliding.</param>
    public static void GlidesAlike(Stage stage, float glide, Vector2 direction, Func<Vector2> prepare, Func<float> moved)
    {
        var wrong = new List<string>();
        foreach (var (pause, frames) in paces)
            foreach (var rest in new[] { 0, 300 })
            {
                Throw(stage, prepare(), direction, pause, frames, rest);
                for (var frame = 0; frame < 50; frame++) stage.Advance(Clock.FrameLength);
                var wanted = rest > 0 ? 0 : glide;
                if (Math.Abs(moved() - Way - wanted) > 10 + wanted * 0.2f)
                    wrong.Add($"{pause} ms between mouse events, frames of {string.Join(", ", frames)} ms, {rest} ms of rest: moved by {moved()}");
            }
        Assert.True(wrong.Count == 0, string.Join('\n', wrong));
    }

    /// <param name="rest">Milliseconds for which the hand holds still before it lets go.</param>
    public static void Throw(Stage stage, Vector2 from, Vector2 direction, int pause = 8, int[] frames = null, int rest = 0)
    {
        frames ??= [17];
        stage.Pointer.Move(from);
        stage.Pointer.Press(from);
        var (point, frame) = (from, 0);
        for (int time = 1, due = frames[0]; time <= Length + rest; time++)
        {
            if (time <= Length && time % pause == 0) stage.Pointer.Move(point = from + direction * Way * time / Length);
            if (time < due) continue;
            stage.Advance(frames[frame++ % frames.Length] / 1000.0);
            due += frames[frame % frames.Length];
        }
        stage.Pointer.Release(point);
        stage.Advance(frames[frame % frames.Length] / 1000.0);
    }
}
