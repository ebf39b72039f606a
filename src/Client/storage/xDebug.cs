namespace Quorvel.Client;

/// <summary>The game's log. While a switch below is off, its lines cost no more than the check of that switch.</summary>
public static class xDebug
{
    /// <summary>Write the lines of the game itself.</summary>
    public static volatile bool allowLog;

    /// <summary>Write the lines of the server connection.</summary>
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
