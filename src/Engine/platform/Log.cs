namespace Quorvel.Engine;

/// <summary>The program's log. It is written to the console unless <see cref="Sink"/> is replaced.</summary>
public static class Log
{
    /// <summary>Receives every line, on any thread. The first argument is true for an error.</summary>
    public static Action<bool, string> Sink { get; set; } = WriteToConsole;

    public static void Info(string line) => Sink(false, line);

    public static void Error(string line) => Sink(true, line);

    public static void Error(string where, Exception exception) => Sink(true, $"{where}: {exception}");

    public static void WriteToConsole(bool error, string line)
    {
        try
        {
            (error ? Console.Error : Console.Out).WriteLine(line);
        }
        catch (IOException)
        {
            // The output may go to a file on a full disk. The program must go on without it.
        }
    }
}
