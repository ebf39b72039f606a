using System.Runtime.InteropServices;
using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>Writes messages both to the terminal, for whoever started the program there, and to the log.</summary>
internal static class Terminal
{
    private const int Output = -11, Starter = -1;

    /// <summary>Windows gives no terminal to a program that has windows. This connects the program to the terminal that it was started from.</summary>
    public static void Open()
    {
        if (OperatingSystem.IsWindows() && GetStdHandle(Output) == 0) AttachConsole(Starter);
    }

    public static void Info(string line)
    {
        Console.Out.WriteLine(line);
        Log.Info(line);
    }

    public static void Error(string line)
    {
        Log.Error(line);
        Console.Error.WriteLine(line);
    }

    [DllImport("kernel32")]
    private static extern nint GetStdHandle(int stream);

    [DllImport("kernel32")]
    private static extern int AttachConsole(int process);
}
