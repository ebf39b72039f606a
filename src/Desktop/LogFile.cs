using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>
/// The program's log, in the data folder. A new log begins with each run, and when the log has become too long. The previous one is kept next to
/// it, so that a fault can still be looked up. If another program has locked the file, nothing is logged.
/// </summary>
public static class LogFile
{
    private const int Longest = 1_000_000;

    private static readonly Lock Gate = new();
    private static StreamWriter file = StreamWriter.Null;

    /// <summary>The file's path, once it has been opened.</summary>
    public static string Place { get; private set; } = "log.txt";

    public static void Open(string folder)
    {
        Place = Path.Combine(folder, "log.txt");
        Begin();
        Log.Sink = (error, line) =>
        {
            lock (Gate)
            {
                try
                {
                    if (file.BaseStream.Length > Longest) Begin();
                    file.WriteLine($"{DateTime.Now:HH:mm:ss.fff} {(error ? '!' : ' ')} {line}");
                }
                catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
                {
                    // On a disk that is full or has become read-only, the line is lost, but the game goes on.
                }
            }
        };
    }

    private static void Begin()
    {
        file.Dispose();
        file = StreamWriter.Null;
        // Without a buffer, a full disk leaves nothing behind that would make closing the file fail.
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, Share = FileShare.Read, BufferSize = 0 };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            if (File.Exists(Place)) File.Move(Place, Path.ChangeExtension(Place, "old.txt"), overwrite: true);
            file = new StreamWriter(Place, options) { AutoFlush = true };
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.WriteToConsole(error: true, $"There is no log: {failure.Message}");
        }
    }
}
