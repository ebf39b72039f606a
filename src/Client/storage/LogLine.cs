using System.Runtime.CompilerServices;

namespace Quorvel.Client;

/// <summary>
/// A line for the log with values in it, as in <c>$"{count} chests"</c>. While the
/// log is off, neither the line nor its values are computed.
/// </summary>
[InterpolatedStringHandler]
public ref struct LogLine
{
    private DefaultInterpolatedStringHandler text;

    public LogLine(int literals, int values, out bool wanted)
    {
        wanted = xDebug.allowLog;
        if (wanted) text = new DefaultInterpolatedStringHandler(literals, values);
    }

    public void AppendLiteral(string part) => text.AppendLiteral(part);
    public void AppendFormatted<T>(T value) => text.AppendFormatted(value);
    public void AppendFormatted<T>(T value, string format) => text.AppendFormatted(value, format);

    internal string Written() => text.ToStringAndClear();
}
