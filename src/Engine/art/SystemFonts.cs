using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// The fonts of the player's system. On Linux, this class asks fontconfig for them, if it is installed. The drawing library can't do that
/// itself: the game uses the library's variant without fontconfig, because the other variant doesn't load on a system that lacks fontconfig.
/// </summary>
internal static partial class SystemFonts
{
    private const string Fontconfig = "libfontconfig.so.1";

    /// <summary>A regular and a bold weight in the numbers that fontconfig uses.</summary>
    private const int Regular = 80, Bold = 200;

    private static readonly bool HasFontconfig = OperatingSystem.IsLinux() && NativeLibrary.TryLoad(Fontconfig, out _);
    private static readonly ConcurrentDictionary<(string File, int Index), SKTypeface?> Loaded = new();

    /// <summary>A typeface that has the character, or null. The first call takes tens of milliseconds.</summary>
    public static SKTypeface? For(FontRole role, int character)
    {
        if (!OperatingSystem.IsLinux())
            return SKFontManager.Default.MatchCharacter(null, role == FontRole.Regular ? SKFontStyle.Normal : SKFontStyle.Bold, null, character);
        // Fontconfig always returns its nearest match, even if no font has the character.
        return HasFontconfig && Match(role == FontRole.Regular ? Regular : Bold, character) is { } face && Fonts.Holds(face, character) ? face : null;
    }

    private static SKTypeface? Match(int weight, int character)
    {
        var (pattern, characters, match) = (FcPatternCreate(), FcCharSetCreate(), (nint)0);
        try
        {
            FcCharSetAddChar(characters, (uint)character);
            FcPatternAddCharSet(pattern, "charset", characters);
            FcPatternAddInteger(pattern, "weight", weight);
            FcConfigSubstitute(0, pattern, 0);
            FcDefaultSubstitute(pattern);
            match = FcFontMatch(0, pattern, out _);
            if (match == 0 || FcPatternGetString(match, "file", 0, out var file) != 0 || Marshal.PtrToStringUTF8(file) is not { } path) return null;
            FcPatternGetInteger(match, "index", 0, out var index);
            return Loaded.GetOrAdd((path, index), static font => SKTypeface.FromFile(font.File, font.Index));
        }
        finally
        {
            if (match != 0) FcPatternDestroy(match);
            FcCharSetDestroy(characters);
            FcPatternDestroy(pattern);
        }
    }

    [LibraryImport(Fontconfig)]
    private static partial nint FcPatternCreate();

    [LibraryImport(Fontconfig)]
    private static partial void FcPatternDestroy(nint pattern);

    [LibraryImport(Fontconfig)]
    private static partial nint FcCharSetCreate();

    [LibraryImport(Fontconfig)]
    private static partial void FcCharSetDestroy(nint characters);

    [LibraryImport(Fontconfig)]
    private static partial int FcCharSetAddChar(nint characters, uint character);

    [LibraryImport(Fontconfig, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternAddCharSet(nint pattern, string name, nint characters);

    [LibraryImport(Fontconfig, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternAddInteger(nint pattern, string name, int value);

    [LibraryImport(Fontconfig)]
    private static partial int FcConfigSubstitute(nint settings, nint pattern, int kind);

    [LibraryImport(Fontconfig)]
    private static partial void FcDefaultSubstitute(nint pattern);

    [LibraryImport(Fontconfig)]
    private static partial nint FcFontMatch(nint settings, nint pattern, out int result);

    [LibraryImport(Fontconfig, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetString(nint pattern, string name, int place, out nint value);

    [LibraryImport(Fontconfig, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetInteger(nint pattern, string name, int place, out int value);
}
