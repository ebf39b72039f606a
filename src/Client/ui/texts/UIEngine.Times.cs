namespace Quorvel.Client;

/// <summary>Spans of time as texts. Spans are milliseconds, as between a stored end and the server's time.</summary>
public partial class UIEngine
{
    private const int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

    public virtual string getCountdownText(long span) => getCountdownDenseText(span);

    /// <summary>Down to hundredths in the last half hour; nothing once the end has passed.</summary>
    public virtual string getCountdownDenseText(long span)
    {
        if (span < 0) return "";
        var seconds = span / 1000;
        return span < 30 * Minute * 1000
            ? $"{seconds / Minute}:{seconds % Minute}:{span % 1000 / 10:00}"
            : $"{seconds / Hour}:{seconds % Hour / Minute}:{seconds % Minute}";
    }

    public virtual string getReadableCountdownText(long span)
    {
        if (span < 0) return "- - -";
        var seconds = span / 1000;
        return seconds switch
        {
            >= Day => both(seconds / Day, "D", seconds % Day / Hour, "H"),
            < Hour => both(seconds / Minute, "M", seconds % Minute, "S"),
            _ => both(seconds / Hour, "H", seconds % Hour / Minute, "M"),
        };

        string both(long large, string largeUnit, long small, string smallUnit) => large + text(largeUnit) + " : " + small + text(smallUnit);
    }

    /// <summary>How long ago something happened.</summary>
    public virtual string getTimeStampText(long span)
    {
        if (span < 0) return text("JustNow");
        var seconds = span / 1000;
        return seconds < Hour ? seconds / Minute + text("MinAgo") : seconds / Hour + text("HourAgo");
    }

    public virtual string getReadableTime(int seconds) => seconds / Hour < 1
        ? seconds / Minute + text("Min") + seconds % Minute + text("Sec")
        : seconds / Hour + text("Hr") + seconds % Hour / Minute + text("Min");
}
