using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// A machine without a window or browser, for tests and tools. It records what the game asked for, and does nothing outside the program.
/// </summary>
public sealed class PlainPlatform : IPlatform, IClipboard
{
    private int quality = IPlatform.UsualQuality;
    private string? dataFolder;

    public string Language { get; set; } = "en-GB";

    /// <summary>The folder that was set, or the path of a new temporary one. Unlike on a player's machine, the folder may not exist yet.</summary>
    public string DataFolder
    {
        get => dataFolder ??= Path.Combine(Path.GetTempPath(), "quorvel-" + Guid.NewGuid());
        set => dataFolder = value;
    }

    public string PicturesFolder => Path.Combine(DataFolder, "pictures");

    public bool KeepsSecrets => false;

    public int Quality
    {
        get => quality;
        set => quality = Math.Clamp(value, IPlatform.LowestQuality, IPlatform.HighestQuality);
    }

    public int FrameRate { get; set; }

    public IClipboard Clipboard => this;

    string IClipboard.Text { get; set; } = "";

    public Dictionary<string, string> Options { get; } = [];

    public string? Option(string name) => Options.GetValueOrDefault(name);

    public bool QuitAsked { get; private set; }

    /// <summary>The last web address that the game wanted to show.</summary>
    public string? ShownAddress { get; private set; }

    public bool TextInput { get; private set; }

    public void Quit() => QuitAsked = true;

    public bool OpenWebAddress(string address)
    {
        if (!WebAddress.IsSafe(address)) return false;
        ShownAddress = address;
        return true;
    }

    public void BeginTextInput(Vector2 corner, Vector2 size, float caret, bool secret = false) => TextInput = true;

    public void EndTextInput() => TextInput = false;
}
