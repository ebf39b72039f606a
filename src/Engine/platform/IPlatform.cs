using System.Numerics;

namespace Quorvel.Engine;

/// <summary>What the game asks of the machine it runs on, besides drawing, input and sound. Everything here is for the main thread.</summary>
public interface IPlatform
{
    /// <summary>The player's language and, where known, region: "en-GB", "pt-BR", "zh-TW", "fr".</summary>
    string Language { get; }

    /// <summary>The folder that keeps the game's files from run to run; it exists.</summary>
    string DataFolder { get; }

    /// <summary>Where the player keeps his pictures. It may have to be made.</summary>
    string PicturesFolder { get; }

    /// <summary>True when the system's store for secrets may hold those of the game.</summary>
    bool KeepsSecrets { get; }

    /// <summary>
    /// From <see cref="LowestQuality"/> to <see cref="HighestQuality"/>; other values become the nearest of them.
    /// Lower ones throw fewer particles, higher ones more; the lower half shows no more than 30 pictures a second.
    /// </summary>
    int Quality { get; set; }

    /// <summary>The most pictures a second; 0 follows the display. The game's own clock doesn't depend on it.</summary>
    int FrameRate { get; set; }

    IClipboard Clipboard { get; }

    /// <summary>
    /// What the program was started with ("server"), or null. "ownServer" is there when that is the program's own server, which nobody else reaches;
    /// "serverFault" names the text that says why it can't start.
    /// </summary>
    string? Option(string name);

    /// <summary>Ends the program after everything is saved, as a closed window does.</summary>
    void Quit();

    /// <summary>Shows a page in the player's browser. False when the address isn't an https one or nothing can show it.</summary>
    bool OpenWebAddress(string address);

    /// <summary>
    /// Lets the system's input method and on-screen keyboard write, with their windows beside the caret.
    /// Call this again when the caret moves.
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
