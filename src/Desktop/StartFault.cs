using System.Globalization;
using System.Runtime.InteropServices;
using Quorvel.Client;
using Quorvel.Engine;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>The reason why the game can't be played.</summary>
/// <param name="text">The key of the text that explains the reason to the player.</param>
/// <param name="about">What the text names, such as a folder.</param>
internal sealed partial class StartFault(string text, string about, Exception? cause = null) : Exception(about, cause)
{
    private const uint ErrorSign = 0x10;

    /// <summary>
    /// Reports the fault in the terminal, in the log and in a window that stays until the player closes it. If he started
    /// the game by clicking its icon, he sees only the window.
    /// </summary>
    /// <param name="language">The language, such as "en-GB", to use if the player hasn't chosen one in the game. Null for the system's language.</param>
    public static void Tell(Exception failure, string? language)
    {
        var first = failure;
        while (first.InnerException is { } cause) first = cause;
        // Only the first line is shown: if a library is missing, the other lines describe where it was searched for.
        var fault = failure as StartFault ?? new StartFault("GameStopped", first.Message.Split('\n')[0], failure);
        var english = fault.In("EN");
        Terminal.Error($"{english}\n{fault.InnerException}".TrimEnd());
        var spoken = Preferences.GetText(DataEngine.SpokenLanguage, DataEngine.languageCode(language ?? CultureInfo.CurrentUICulture.Name));
        // Some Linux desktops can't show the system's message window, and its substitute has only Latin letters, so English is added.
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
