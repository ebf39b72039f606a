using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Places where something has just disappeared by itself.</summary>
public sealed partial class Pointer
{
    /// <summary>A place ignores presses for this many seconds after something has disappeared there.</summary>
    private const double Late = 0.5;

    /// <summary>If something disappears within this many seconds after a press, that press is taken to have closed it.</summary>
    private const double Own = 0.3;

    private readonly List<(Vector2 Low, Vector2 High, double At)> passed = [];
    private double touchedAt = double.MinValue;

    internal void HasPassed(SceneObject item)
    {
        var now = stage.Clock.Seconds;
        passed.RemoveAll(place => now - place.At >= Late);
        if (fingers.Count == 0 && now - touchedAt >= Own) passed.Add((item.ScreenPoint(0, 0), item.ScreenPoint(1, 1), now));
    }

    /// <summary>
    /// Whether the player probably meant to press something that has just disappeared at this point. This is never assumed if the press
    /// hits another object that disappears by itself, or a window that has only just opened.
    /// </summary>
    private bool IsMeantForPassed(Vector2 point, SceneObject? hit)
    {
        if (passed.Count == 0 || hit?.GetInParents<Passing>() is not null) return false;
        var opened = hit?.GetInParents<Dialog>()?.OpenedAt ?? double.MinValue;
        foreach (var (low, high, at) in passed)
            if (stage.Clock.Seconds - at < Late && at - opened >= Late && point.X >= low.X && point.Y >= low.Y && point.X <= high.X && point.Y <= high.Y) return true;
        return false;
    }
}
