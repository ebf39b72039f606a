using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Writes spans of time as texts. A span is in milliseconds, unless the parameter is called "seconds".</summary>
public partial class UIEngine
{
    private const int MinuteSeconds = 60, HourSeconds = 60 * MinuteSeconds, DaySeconds = 24 * HourSeconds;

    /// <summary>Countdowns show hundredths while less than this time is left.</summary>
    internal const long LastSpan = 30 * Minute;

    public virtual string getCountdownText(long span) => getCountdownDenseText(span);

    /// <summary>The time left, down to hundredths in the last half hour; empty when the time is over.</summary>
    public virtual string getCountdownDenseText(long span)
    {
        if (span < 0) return "";
        var seconds = span / 1000;
        return span < LastSpan
            ? $"{seconds / MinuteSeconds}:{seconds % MinuteSeconds}:{span % 1000 / 10:00}"
            : $"{seconds / HourSeconds}:{seconds % HourSeconds / MinuteSeconds}:{seconds % MinuteSeconds}";
    }

    /// <summary>
    /// Every countdown on a screen goes through here: its seconds have two digits, and its hundredths are small and pale, so that nobody
    /// takes them for seconds.
    /// </summary>
    /// <param name="label">The text that shows the countdown.</param>
    /// <param name="left">The time left, which decides whether there are hundredths.</param>
    /// <param name="words">The whole text, if it is more than a countdown. It must end with the countdown.</param>
    public void showCountdown(Text label, long left, string words = null)
    {
        label.Value = words ?? getCountdownText(left);
        label.Clock = true;
        label.Tail = left is > 0 and < LastSpan ? ":00".Length : 0;
    }

    public virtual string getReadableCountdownText(long span) => readable(countdownParts(span));

    private static string readable((long Large, string LargeUnit, long Small, string SmallUnit) parts) =>
        parts.Large < 0 ? "- - -" : parts.Large + parts.LargeUnit + " : " + parts.Small + parts.SmallUnit;

    private (long Large, string LargeUnit, long Small, string SmallUnit) countdownParts(long span)
    {
        if (span < 0) return (-1, "", 0, "");
        var seconds = span / 1000;
        return seconds switch
        {
            >= DaySeconds => (seconds / DaySeconds, text("D"), seconds % DaySeconds / HourSeconds, text("H")),
            < HourSeconds => (seconds / MinuteSeconds, text("M"), seconds % MinuteSeconds, text("S")),
            _ => (seconds / HourSeconds, text("H"), seconds % HourSeconds / MinuteSeconds, text("M")),
        };
    }

    /// <summary>How long ago something happened.</summary>
    public virtual string getTimeStampText(long span)
    {
        if (span < 0) return text("JustNow");
        var seconds = span / 1000;
        return seconds < HourSeconds ? seconds / MinuteSeconds + text("MinAgo") : seconds / HourSeconds + text("HourAgo");
    }

    /// <summary>
    /// Shows how long ago something happened, as people say it: "5 min ago", "vor 5 Min.", or "just now" within the first minute. All screens
    /// use this method.
    /// </summary>
    public void showAge(Text label, long span)
    {
        var seconds = span / 1000;
        label.Value = getTimeStampText(span);
        label.Instead = seconds < MinuteSeconds ? text("JustNow")
            : seconds >= 2 * DaySeconds ? text("DaysAgo").Replace("[1]", (seconds / DaySeconds).ToString())
            : text("Ago").Replace("[1]", seconds < HourSeconds ? seconds / MinuteSeconds + text("Min").TrimEnd() : seconds / HourSeconds + text("Hr").TrimEnd());
    }

    /// <summary>Date and time in the time zone of the player's machine.</summary>
    internal string getMomentText(long time) => DateTimeOffset.FromUnixTimeMilliseconds(time).ToLocalTime().ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);

    public virtual string getReadableTime(int seconds) => seconds / HourSeconds < 1
        ? seconds / MinuteSeconds + text("Min") + seconds % MinuteSeconds + text("Sec")
        : seconds / HourSeconds + text("Hr") + seconds % HourSeconds / MinuteSeconds + text("Min");

    /// <summary>How long something takes, rounded up to minutes or, from an hour on, to hours.</summary>
    private string roughTime(long seconds) => seconds < HourSeconds ? (seconds + MinuteSeconds - 1) / MinuteSeconds + text("Min").TrimEnd() : (seconds + HourSeconds - 1) / HourSeconds + text("Hr").TrimEnd();

    /// <summary>How long an effect lasts, as people say it: "24 h", but "7 days". The text always stays on one line.</summary>
    private string getDuration(int seconds)
    {
        var said = seconds > DaySeconds && seconds % DaySeconds == 0 ? text("Days").Replace("[1]", (seconds / DaySeconds).ToString())
            : seconds % HourSeconds == 0 ? seconds / HourSeconds + text("Hr").TrimEnd() : getReadableTime(seconds);
        // ArabicWords already keeps a number and its unit on one line.
        return i.lng.isArabic ? said : said.Replace(' ', '\u00A0');
    }
}
