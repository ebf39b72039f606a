using System.Globalization;

namespace Quorvel.Engine;

/// <summary>How a character affects where a line may end.</summary>
internal enum CharacterKind : byte
{
    Letter,
    Digit,
    Space,
    NewLine,

    /// <summary>An accent or another mark that belongs to the character before it.</summary>
    Mark,

    /// <summary>Keeps the characters on both sides of it on the same line.</summary>
    Glue,
    Hyphen,
    Opening,
    Closing,

    /// <summary>A Chinese or Japanese character, or an emoji. A line may end before or after it.</summary>
    Ideograph,
    WideOpening,

    /// <summary>Full-width punctuation and small kana, which can't begin a line.</summary>
    WideClosing,
}

internal static class Characters
{
    public const int NoBreakSpace = 0xA0;

    private const string WideOpenings = "（［｛〔〈《「『【〘〖〝｟＄￥￡";
    private const string WideClosings =
        "、。，．・：；？！゛゜ヽヾゝゞ々ー）］｝〕〉》」』】〙〗〟｠…‥％‰℃～"
        + "ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶㇰㇱㇲㇳㇴㇵㇶㇷㇸㇹㇺㇻㇼㇽㇾㇿ｡｣､･ｧｨｩｪｫｬｭｮｯｰ";

    public static CharacterKind Of(int character) => character switch
    {
        '\n' or 0x2028 or 0x2029 => CharacterKind.NewLine,
        ' ' or '\t' or 0x200B or 0x3000 or (>= 0x2000 and <= 0x200A and not 0x2007) => CharacterKind.Space,
        NoBreakSpace or 0x2007 or 0x202F or 0x2060 or 0xFEFF => CharacterKind.Glue,
        >= '0' and <= '9' => CharacterKind.Digit,
        '-' or '/' or 0x2010 or 0x2013 or 0x2014 => CharacterKind.Hyphen,
        '(' or '[' or '{' or '«' or '¿' or '¡' or '$' or '€' or '£' or '“' or '‘' or '„' or '‚' => CharacterKind.Opening,
        ')' or ']' or '}' or '»' or '.' or ',' or '!' or '?' or ':' or ';' or '%' or '”' or '’' => CharacterKind.Closing,
        < 0x300 => CharacterKind.Letter,
        < 0x10000 when IsMark((char)character) => CharacterKind.Mark,
        < 0x10000 when WideOpenings.Contains((char)character) => CharacterKind.WideOpening,
        < 0x10000 when WideClosings.Contains((char)character) => CharacterKind.WideClosing,
        (>= 0x2E80 and < 0xA000) or (>= 0xF900 and < 0xFB00) or (>= 0xFF00 and < 0xFFF0) => CharacterKind.Ideograph,
        >= 0x1F3FB and <= 0x1F3FF or >= 0xE0000 => CharacterKind.Mark,
        >= 0x1F000 => CharacterKind.Ideograph,
        _ => CharacterKind.Letter,
    };

    /// <summary>True for characters that take up no space, such as control characters and marks that only change how their neighbors are drawn.</summary>
    public static bool IsInvisible(int character) =>
        character is < ' ' and not '\t' or (>= 0x7F and < NoBreakSpace) or 0xAD or (>= 0x200B and <= 0x200F) or (>= 0x2028 and <= 0x202E)
            or (>= 0x2060 and <= 0x206F) or (>= 0xFE00 and <= 0xFE0F) or 0xFEFF or >= 0xE0000;

    public static bool MayBreak(CharacterKind before, CharacterKind after) => (before, after) switch
    {
        (_, CharacterKind.Space or CharacterKind.Mark or CharacterKind.Glue or CharacterKind.Closing or CharacterKind.WideClosing) => false,
        (CharacterKind.Space, _) => true,
        (CharacterKind.Glue or CharacterKind.Opening or CharacterKind.WideOpening, _) or (_, CharacterKind.Hyphen) => false,
        (CharacterKind.Ideograph or CharacterKind.WideClosing, _) or (_, CharacterKind.Ideograph or CharacterKind.WideOpening) => true,
        (CharacterKind.Hyphen, CharacterKind.Letter) => true,
        _ => false,
    };

    private static bool IsMark(char character) =>
        character is '\u200C' or '\u200D' or '\u20E3'
        || char.GetUnicodeCategory(character) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.SpacingCombiningMark;
}
