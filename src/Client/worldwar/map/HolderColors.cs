using SkiaSharp;

namespace Quorvel.Client;

/// <summary>The colors that show who holds a city. They also differ in lightness, for players who can't tell red from green.</summary>
public static class HolderColors
{
    /// <summary>The color of the player himself. Nobody else is gold.</summary>
    public static readonly SKColor Own = new(0xFF, 0xC6, 0x3A);

    public static readonly SKColor Nobody = new(0x8A, 0x84, 0x78);

    /// <summary>Dark red, light green, blue, almost white and almost black.</summary>
    public static IReadOnlyList<SKColor> Others { get; } =
    [
        new(0xA3, 0x1F, 0x24), new(0x6E, 0xD6, 0xC0), new(0x3D, 0x7F, 0xD0), new(0xF4, 0xF1, 0xE6), new(0x1E, 0x1B, 0x22),
    ];

    /// <summary>The color of the nation that holds a city. It is the same on every device.</summary>
    public static SKColor Of(string holder)
    {
        if (string.IsNullOrEmpty(holder)) return Nobody;
        var sum = 0u;
        foreach (var letter in holder) sum = sum * 31 + letter;
        return Others[(int)(sum % (uint)Others.Count)];
    }
}
