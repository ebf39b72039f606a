using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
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
        Terminal.Error($"{fault.English}\n{fault.InnerException}".TrimEnd());
        Show(fault.Speak(language));
    }

    /// <summary>Tells the player that his city can't be saved, and returns whether to try again. Otherwise, he wants to quit without saving it.</summary>
    public static unsafe bool OfferToSaveAgain(string folder, string? language)
    {
        const int quits = 1;
        var fault = new StartFault("CityUnsaved", folder);
        Terminal.Error(fault.English);
        fixed (byte* title = "Quorvel"u8, message = Encode(fault.Speak(language)),
            again = Encode(Translate("Sure", language, " / ")), quit = Encode(Translate("QuitUnsaved", language, " / ")))
        {
            const SDL_MessageBoxButtonFlags keys = SDL_MessageBoxButtonFlags.SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT | SDL_MessageBoxButtonFlags.SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT;
            var buttons = stackalloc SDL_MessageBoxButtonData[] { new() { flags = keys, text = again }, new() { buttonID = quits, text = quit } };
            var box = new SDL_MessageBoxData { flags = SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title = title, message = message, numbuttons = 2, buttons = buttons };
            var pressed = 0;
            return SDL_ShowMessageBox(&box, &pressed) && pressed != quits;
        }

        static byte[] Encode(string text) => Encoding.UTF8.GetBytes(text + '\0');
    }

    private string English => Fill(Find(text, "EN"));

    private string Speak(string? language) => Fill(Translate(text, language));

    private string Fill(string found) => found.Replace("\\n", "\n").Replace("[1]", Message).Replace("[2]", LogFile.Place);

    private static string Find(string key, string language) => new BSONObject(FileIO.readFromSources("Lngs/lng")).Text(key, language);

    /// <summary>
    /// Returns the text in the player's language. Some Linux desktops can't show the system's message window, and its substitute has only Latin letters, so
    /// English is added.
    /// </summary>
    private static string Translate(string key, string? language, string separator = "\n\n")
    {
        var spoken = Preferences.GetText(DataEngine.SpokenLanguage, DataEngine.languageCode(language ?? CultureInfo.CurrentUICulture.Name));
        var foreign = OperatingSystem.IsLinux() && spoken is "CN" or "TW" or "JP" or "RU" or "AR";
        return string.Join(separator, new[] { spoken, foreign ? "EN" : spoken }.Select(language => Find(key, language)).Distinct());
    }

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
