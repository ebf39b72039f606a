namespace Quorvel.Client;

/// <summary>
/// Spans of time in milliseconds, the unit of the server's time. All files of the client and the server import these names.
/// Constants that are written without these names may count seconds instead.
/// </summary>
public static class Spans
{
    public const long Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;
}
