/*
 * Gives the engine what it needs from the desktop, such as folders, the language, the clipboard,
 * options and text input. Quit raises a flag that the game's loops read through QuitAsked, and
 * nothing here lowers it again. BeginTextInput and EndTextInput share the field typing, which
 * holds the kind of input that was started, or null.
 */
using System.Numerics;
using Quorvel.Engine;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

internal sealed unsafe class DesktopPlatform(Options options, string dataFolder, Stage stage, Window window, LocalServer? server) : IPlatform, IClipboard
{
    private int quality = IPlatform.UsualQuality;
    private SDL_TextInputType? typing;

    public string Language { get; } = options["language"] ?? SystemLanguage();

    public string DataFolder => dataFolder;

    /// <summary>
    /// The system's answer is empty if it has no such folder. Then a folder within the game's data
    /// takes its place.
    /// </summary>
    public string PicturesFolder => Environment.GetFolderPath(Environment.SpecialFolder.MyPictures) is { Length: > 0 } folder ? folder : Path.Combine(dataFolder, "pictures");

    public bool KeepsSecrets => true;

    public int Quality
    {
        get => quality;
        set => quality = Math.Clamp(value, IPlatform.LowestQuality, IPlatform.HighestQuality);
    }

    public int FrameRate { get; set; }

    public IClipboard Clipboard => this;

    string IClipboard.Text
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    public bool QuitAsked { get; private set; }

    /// <summary>
    /// A running local server answers for its own address. Without one, "server" falls through to
    /// the option of that name.
    /// </summary>
    public string? Option(string name) => name switch
    {
        "server" when server is not null => server.Address,
        "ownServer" => server is null ? null : "",
        "serverFault" => server?.Fault,
        _ => options[name],
    };

    public void Quit() => QuitAsked = true;

    public bool OpenWebAddress(string address)
    {
        if (WebAddress.IsSafe(address) && SDL_OpenURL(new Uri(address).AbsoluteUri)) return true;
        Log.Error($"This address can't be opened: {address}");
        return false;
    }

    public void BeginTextInput(Vector2 corner, Vector2 size, float caret, bool secret = false)
    {
        // In the window, y is measured from the upper edge down.
        var scale = stage.View.Scale / window.Density;
        // The stage measures y from the lower edge up. With a view 720 high, a field 40 high at y
        // = 100 starts 720 - 100 - 40 = 580 below the upper edge, before scaling.
        var area = new SDL_Rect
        {
            x = (int)(corner.X * scale),
            y = (int)((stage.View.Height - corner.Y - size.Y) * scale),
            w = (int)(size.X * scale),
            h = (int)(size.Y * scale),
        };
        SDL_SetTextInputArea(window.Handle, &area, (int)(caret * scale));
        var kind = secret ? SDL_TextInputType.SDL_TEXTINPUT_TYPE_TEXT_PASSWORD_HIDDEN : SDL_TextInputType.SDL_TEXTINPUT_TYPE_TEXT;
        // A repeated call for the same kind only moves the area and the caret. Another kind needs
        // a restart, because it is passed when the input starts.
        if (typing == kind) return;
        EndTextInput();
        typing = kind;
        var properties = SDL_CreateProperties();
        fixed (byte* name = SDL_PROP_TEXTINPUT_TYPE_NUMBER) SDL_SetNumberProperty(properties, name, (long)kind);
        SDL_StartTextInputWithProperties(window.Handle, properties);
        SDL_DestroyProperties(properties);
    }

    public void EndTextInput()
    {
        if (typing is null) return;
        typing = null;
        SDL_StopTextInput(window.Handle);
    }

    private static string SystemLanguage()
    {
        using var locales = SDL_GetPreferredLocales();
        if (locales is null || locales.Count == 0) return "en";
        var first = locales[0];
        var (language, region) = (PtrToStringUTF8(first.language), PtrToStringUTF8(first.country));
        return string.IsNullOrEmpty(region) ? language ?? "en" : $"{language}-{region}";
    }
}
