using System.Numerics;

namespace Quorvel.Engine;

/// <summary>What the game needs from the machine it runs on, besides drawing, input and sound. Use it only on the main thread.</summary>
public interface IPlatform
{
    /// <summary>The player's language and, where known, region: "en-GB", "pt-BR", "zh-TW", "fr".</summary>
    string Language { get; }

    /// <summary>The folder in which the game's files are kept. It exists.</summary>
    string DataFolder { get; }

    /// <summary>The folder for the player's pictures. It may not exist yet.</summary>
    string PicturesFolder { get; }

    /// <summary>Whether the game may keep its secrets in the operating system's own place for them, such as a keyring.</summary>
    bool KeepsSecrets { get; }

    /// <summary>
    /// The quality of the graphics, from <see cref="LowestQuality"/> to <see cref="HighestQuality"/>. A value outside this range becomes the
    /// nearer of the two. The lower the quality, the fewer particles appear. In the lower half, no more than 30 frames are drawn each second.
    /// </summary>
    int Quality { get; set; }

    /// <summary>The highest number of frames drawn each second, or 0 to draw as many as the display shows. The game's own clock doesn't depend on it.</summary>
    int FrameRate { get; set; }

    IClipboard Clipboard { get; }

    /// <summary>
    /// The value of an option that the program was started with, such as "server", or null if the option wasn't given. "ownServer" has a value if the
    /// game plays on the server inside the program, which nobody else can reach. "serverFault" is the key of the text that says why that server can't start.
    /// </summary>
    string? Option(string name);

    /// <summary>Saves everything and ends the program, just as closing the window does.</summary>
    void Quit();

    /// <summary>Shows a page in the player's browser. Returns false if the address doesn't begin with https, or if no browser can be opened.</summary>
    bool OpenWebAddress(string address);

    /// <summary>
    /// Lets the player write with the system's input method or on-screen keyboard, whose windows appear next to
    /// the caret. Call this again when the caret moves.
    /// </summary>
    /// <param name="corner">Screen point of the field's lower left corner.</param>
    /// <param name="size">The field's size in screen units.</param>
    /// <param name="caret">The caret's distance from the field's left edge.</param>
    /// <param name="secret">True for passwords, which no input method should learn.</param>
    void BeginTextInput(Vector2 corner, Vector2 size, float caret, bool secret = false);

    void EndTextInput();

    const int LowestQuality = 0;
    const int UsualQuality = 5;
    const int HighestQuality = 6;
}

public interface IClipboard
{
    /// <summary>The text in the clipboard, or "" when there is none.</summary>
    string Text { get; set; }
}
