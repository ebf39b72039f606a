using System.Globalization;
using System.Runtime.CompilerServices;

namespace Quorvel.Tests;

/// <summary>Sets the culture for all tests, and is the main program when a test starts this assembly as a process of its own.</summary>
public static class Program
{
    /// <summary>Sets the same culture as the game does when it starts, so that numbers are written the same way on every system.</summary>
    [ModuleInitializer]
    internal static void Begin() => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

    public static void Main(string[] args)
    {
        if (args is [SavingProcess.Command, var folder]) SavingProcess.SaveForever(folder);
        if (args is [StartTests.FillLog, var place]) StartTests.Fill(place);
        if (args is [SpriteThreadsTests.Command, var seconds]) SpriteThreadsTests.DrawFor(double.Parse(seconds));
    }
}
