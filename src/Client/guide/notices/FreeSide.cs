using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Finds the side of a notice's target on which the notice's words hide the fewest titles, tabs and buttons.</summary>
internal sealed class FreeSide
{
    /// <summary>The side is chosen again when the target has moved about this far.</summary>
    private const float Step = 24;

    /// <summary>How far the words may reach over a title or a button before it counts as hidden.</summary>
    private const float Edge = 4;

    private static readonly string[] sides = ["above", "below", "right", "left", "above right", "above left"];

    private readonly List<SceneObject> parts = [];
    private (SceneObject Thing, Vector2 Size, float Width, Vector2 At) known;
    private bool settled;

    /// <summary>
    /// Whether the words or their target have changed or moved since the last call. After such a change, the next call returns true as well,
    /// because a screen that has just opened gets its texts a moment later.
    /// </summary>
    public bool HasMoved(SceneObject thing, Vector2 size)
    {
        var at = thing.ScreenPoint() / Step;
        var now = (thing, size, thing.Stage.View.Width, new Vector2(MathF.Round(at.X), MathF.Round(at.Y)));
        var isNew = known != now;
        var again = isNew || !settled;
        (known, settled) = (now, !isNew);
        return again;
    }

    /// <param name="screen">The screen whose titles, tabs and buttons should stay visible.</param>
    /// <param name="wanted">The side to use unless another one hides less.</param>
    /// <param name="placeOn">The middle of the words on a given side; null if they don't fit there.</param>
    public string Choose(SceneObject screen, string wanted, Func<string, Vector2?> placeOn)
    {
        parts.Clear();
        Gather(screen);
        var (chosen, least, half) = (wanted, int.MaxValue, known.Size / 2 - new Vector2(Edge));
        foreach (var side in sides.Prepend(wanted))
            if (placeOn(side) is { } place && Hidden(place - half, place + half) is var hidden && hidden < least) (chosen, least) = (side, hidden);
        return chosen;
    }

    private void Gather(SceneObject from)
    {
        foreach (var part in from.Children)
        {
            if (!part.Active) continue;
            if (!known.Thing.IsBelow(part) && IsNeeded(part)) parts.Add(part);
            Gather(part);
        }
    }

    private static bool IsNeeded(SceneObject part) =>
        part.Get<Control>() is { } control ? control.Interactable && control is not ScrollBar
        : part.Get<IPointerDown>() is not null || part.Get<IPointerClick>() is not null || part.Get<Text>() is { Style: "title" or "heading", Value: not ("" or "0") };

    /// <summary>How many titles, tabs and buttons would be hidden by words with these corners. The button that a screen recommends counts twice.</summary>
    private int Hidden(Vector2 low, Vector2 high) =>
        parts.Where(part => IsTouched(part, low, high) && NoticePointer.IsInSight(part)).Sum(static part => part.Get<Button>() is { Style: "primary" } ? 2 : 1);

    /// <summary>Whether a part of a screen overlaps the rectangle with these corners.</summary>
    public static bool IsTouched(SceneObject part, Vector2 low, Vector2 high)
    {
        var (left, right) = part.Get<Text>() is { } text ? (text.Written.Left / part.Width, text.Written.Right / part.Width) : (0, 1);
        var (from, to) = (part.ScreenPoint(left, 0), part.ScreenPoint(right, 1));
        return from.X < high.X && to.X > low.X && from.Y < high.Y && to.Y > low.Y;
    }
}
