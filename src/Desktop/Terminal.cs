using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>Tells who started the program what concerns him. It stands in the log, too.</summary>
internal static class Terminal
{
    public static void Info(string line)
    {
        Console.Out.WriteLine(line);
        Log.Info(line);
    }

    public static void Error(string line)
    {
        Console.Error.WriteLine(line);
        Log.Error(line);
    }
}
