namespace Quorvel.Client;

/// <summary>
/// Spans of time in milliseconds, as the server's time counts them. Every file can use these names as they are.
/// A constant that counts seconds says so in its own name.
/// </summary>
public static class Spans
{
    public const long Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;
}
