using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows how long it takes until a city opens for attacks, or closes again. "Show" may be called often, because it writes a text only when
/// the text changes.
/// </summary>
public sealed class CityCountdown
{
    private (long Unit, long Count) shown;

    /// <summary>Makes sure that the next text is written. Call this after the city or the language has changed.</summary>
    public void Forget() => shown = default;

    /// <param name="opens">The server time at which the city opens.</param>
    /// <param name="closes">The last server time at which soldiers can be sent.</param>
    public void Show(UIEngine u, Text label, long opens, long closes)
    {
        var now = u.i.d.serverTime;
        if (now > closes)
        {
            if (IsShown(1, 0)) return;
            (label.Value, label.Instead, label.Clock, label.Tail) = ("--:--:--", null, false, 0);
        }
        else if (now > opens)
        {
            // In the last half hour, the countdown shows hundredths of a second.
            if (!IsShown(closes - now < 30 * Minute ? 10 : Second, closes - now)) u.showClosing(label, closes - now);
        }
        else if (!IsShown(-UnitOf(opens - now), opens - now))
        {
            label.Instead = null;
            u.showCountdown(label, 0, u.getReadableCountdownText(opens - now));
        }
    }

    private static long UnitOf(long left) => left switch { >= Day => Hour, >= Hour => Minute, _ => Second };

    private bool IsShown(long unit, long left)
    {
        var before = shown;
        shown = (unit, left / unit);
        return before == shown;
    }
}
