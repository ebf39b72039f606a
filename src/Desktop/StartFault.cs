using System.Globalization;
using System.Runtime.InteropServices;
using Quorvel.Client;
using Quorvel.Engine;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>What keeps the game from being played.</summary>
/// <param name="text">Names the text that tells the player.</param>
/// <param name="about">What it is about.</param>
internal sealed partial class StartFault(string text, string about, Exception? cause = null) : Exception(about, cause)
{
    private const uint ErrorSign = 0x10;

    /// <summary>Reports it in the terminal, in the log and in a window that waits for the player: a player who starts it by its icon sees only that.</summary>
    /// <param name="language">The system's name for the language of a player who has chosen none in the game.</param>
    public static void Tell(Exception failure, string? language)
    {
        var first = failure;
        while (first.InnerException is { } cause) first = cause;
        // The message about a missing library describes the search for it in many lines.
        var fault = failure as StartFault ?? new StartFault("GameStopped", first.Message.Split('\n')[0], failure);
        var english = fault.In("EN");
        Terminal.Error($"{english}\n{fault.InnerException}".TrimEnd());
        var spoken = Preferences.GetText(DataEngine.SpokenLanguage, DataEngine.languageCode(language ?? CultureInfo.CurrentUICulture.Name));
        // Some Linux desktops have no such window, and the one that stands in for it has only Latin letters.
        var foreign = OperatingSystem.IsLinux() && spoken is "CN" or "TW" or "JP" or "RU" or "AR";
        Show(foreign ? $"{fault.In(spoken)}\n\n{english}" : fault.In(spoken));
    }

    private string In(string language) => new BSONObject(FileIO.readFromSources("Lngs/lng")).Text(text, language)
        .Replace("\\n", "\n").Replace("[1]", Message).Replace("[2]", LogFile.Place);

    private static unsafe void Show(string message)
    {
        try
        {
            if (OperatingSystem.IsWindows()) MessageBox(0, message, "Quorvel", ErrorSign);
            else SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, "Quorvel", message, null);
        }
        catch (DllNotFoundException)
        {
            // The library that shows windows may be the one that is missing.
        }
    }

    [LibraryImport("user32", EntryPoint = "MessageBoxW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBox(nint owner, string text, string title, uint kind);
}
