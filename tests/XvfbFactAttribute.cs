namespace Quorvel.Tests;

/// <summary>A test that opens the game's window on a display of its own. If the program Xvfb isn't installed, the test is skipped.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class XvfbFactAttribute : FactAttribute
{
    public XvfbFactAttribute()
    {
        var folders = Environment.GetEnvironmentVariable("PATH") ?? "";
        if (!folders.Split(Path.PathSeparator).Any(static folder => File.Exists(Path.Combine(folder, "Xvfb")))) Skip = "Xvfb isn't installed";
    }
}
