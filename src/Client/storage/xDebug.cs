namespace Quorvel.Client;

/// <summary>
/// The game's log. While <see cref="allowLog"/> is off, interpolated strings passed to Log and LogError aren't even put together.
/// </summary>
public static class xDebug
{
    /// <summary>Whether Log and LogError write their lines, which are about the game itself.</summary>
    public static volatile bool allowLog;

    /// <summary>Whether LogR and LogRError write their lines, which are about the connection to the server.</summary>
    public static volatile bool allowRLog;

    public static void Log(string line)
    {
        if (allowLog) Engine.Log.Info(line);
    }

    public static void Log(LogLine line)
    {
        if (allowLog) Engine.Log.Info(line.Written());
    }

    public static void Log(Exception exception)
    {
        if (allowLog) Engine.Log.Info(exception.ToString());
    }

    public static void LogError(string line)
    {
        if (allowLog) Engine.Log.Error(line);
    }

    public static void LogError(LogLine line)
    {
        if (allowLog) Engine.Log.Error(line.Written());
    }

    public static void LogError(Exception exception)
    {
        if (allowLog) Engine.Log.Error(exception.ToString());
    }

    public static void LogR(string line)
    {
        if (allowRLog) Engine.Log.Info(line);
    }

    public static void LogR(Exception exception)
    {
        if (allowRLog) Engine.Log.Info(exception.ToString());
    }

    public static void LogRError(string line)
    {
        if (allowRLog) Engine.Log.Error(line);
    }

    public static void LogRError(Exception exception)
    {
        if (allowRLog) Engine.Log.Error(exception.ToString());
    }
}
