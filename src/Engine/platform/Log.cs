namespace Quorvel.Engine;

/// <summary>The program's log: an information and an error level, written to the console unless somebody else takes the lines.</summary>
public static class Log
{
    /// <summary>Takes every line; called on any thread.</summary>
    public static Action<bool, string> Sink { get; set; } = WriteToConsole;

    public static void Info(string line) => Sink(false, line);

    public static void Error(string line) => Sink(true, line);

    public static void Error(string where, Exception exception) => Sink(true, $"{where}: {exception}");

    private static void WriteToConsole(bool error, string line) =>
        (error ? Console.Error : Console.Out).WriteLine(line);
}
