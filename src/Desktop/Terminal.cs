using System.Runtime.InteropServices;
using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>Writes messages to the terminal and to the log.</summary>
internal static class Terminal
{
    private const int Output = -11, Starter = -1;

    /// <summary>On Windows, a program with a window isn't connected to the terminal that it was started from. This connects it.</summary>
    public static void Open()
    {
        if (OperatingSystem.IsWindows() && GetStdHandle(Output) == 0) AttachConsole(Starter);
    }

    public static void Info(string line)
    {
        Log.WriteToConsole(error: false, line);
        Log.Info(line);
    }

    public static void Error(string line)
    {
        Log.Error(line);
        Log.WriteToConsole(error: true, line);
    }

    [DllImport("kernel32")]
    private static extern nint GetStdHandle(int stream);

    [DllImport("kernel32")]
    private static extern int AttachConsole(int process);
}
