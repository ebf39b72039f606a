using System.Globalization;

namespace Quorvel.Engine;

/// <summary>Arabic letters, and the shapes that they take next to other letters.</summary>
public static class ArabicLetters
{
    private const char Lam = '\u0644';

    /// <summary>The stroke that stretches a word.</summary>
    private const char Tatweel = '\u0640';

    /// <summary>
    /// Each row has some letters, the first shape of the first letter, and how many shapes each letter has. The codes of the shapes are consecutive, in
    /// this order: alone, at the end, at the start, and inside a word. A letter that never joins the next one has only the first two, and the hamza only
    /// the first.
    /// </summary>
    private static readonly (string Letters, char Shapes, int Count)[] Rows =
    [
        ("\u0621", '\uFE80', 1),                                // hamza
        ("\u0622\u0623\u0624\u0625", '\uFE81', 2),              // alef with madda and hamza, waw with hamza
        ("\u0626", '\uFE89', 4), ("\u0627", '\uFE8D', 2), ("\u0628", '\uFE8F', 4), ("\u0629", '\uFE93', 2),
        ("\u062A\u062B\u062C\u062D\u062E", '\uFE95', 4),        // teh to khah
        ("\u062F\u0630\u0631\u0632", '\uFEA9', 2),              // dal to zain
        ("\u0633\u0634\u0635\u0636\u0637\u0638\u0639\u063A\u0641\u0642\u0643\u0644\u0645\u0646\u0647", '\uFEB1', 4), // seen to heh
        ("\u0648\u0649", '\uFEED', 2), ("\u064A", '\uFEF1', 4), // waw, alef maksura, yeh
        ("\u067E", '\uFB56', 4), ("\u0679", '\uFB66', 4), ("\u0686", '\uFB7A', 4), ("\u0688", '\uFB88', 2), // Persian and Urdu
        ("\u0698\u0691", '\uFB8A', 2), ("\u06A9\u06AF", '\uFB8E', 4), ("\u06BA", '\uFB9E', 2), ("\u06C1\u06BE", '\uFBA6', 4),
        ("\u06D2", '\uFBAE', 2), ("\u06CC", '\uFBFC', 4),
    ];

    private static readonly (char Shapes, int Count)[] Table = BuildTable();

    /// <summary>
    /// Replaces every letter with its joined shape. A lam and an alef after it become a single shape, and '\0' is left in the alef's place.
    /// </summary>
    public static void Join(Span<char> text)
    {
        var joins = false; // true when the previous letter connects to this one
        for (var at = 0; at < text.Length; at++)
        {
            var letter = text[at];
            if (letter == '\0' || IsMark(letter)) continue;
            var (shapes, count) = ShapesOf(letter);
            var next = NextLetter(text, at);
            if (letter == Lam && next < text.Length && LamWith(text[next]) is var pair and not '\0')
            {
                text[next] = '\0';
                text[at] = joins ? (char)(pair + 1) : pair;
                joins = false;
                continue;
            }

            var reaches = (letter == Tatweel || count == 4) && next < text.Length && JoinsBefore(text[next]);
            text[at] = count == 0 ? letter : (char)(shapes + (joins && count > 1 ? 1 : 0) + (reaches ? 2 : 0));
            joins = reaches;
        }
    }

    /// <summary>True for a letter in a joined shape.</summary>
    public static bool IsJoined(int letter) => letter is (>= 0xFB50 and <= 0xFDFF) or (>= 0xFE70 and <= 0xFEFC);

    public static bool IsMark(char letter) =>
        letter >= '\u0300' && char.GetUnicodeCategory(letter) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;

    private static bool JoinsBefore(char letter) => letter == Tatweel || ShapesOf(letter).Count > 1;

    private static int NextLetter(ReadOnlySpan<char> text, int at)
    {
        do at++;
        while (at < text.Length && IsMark(text[at]));
        return at;
    }

    private static char LamWith(char alef) => alef switch
    {
        '\u0622' => '\uFEF5',
        '\u0623' => '\uFEF7',
        '\u0625' => '\uFEF9',
        '\u0627' => '\uFEFB',
        _ => '\0',
    };

    private static (char Shapes, int Count) ShapesOf(char letter) => letter switch
    {
        >= '\u0621' and <= '\u06D2' => Table[letter - '\u0621'],
        // Some keyboards type a lam with an alef as a single character.
        '\uFEF5' or '\uFEF7' or '\uFEF9' or '\uFEFB' => (letter, 2),
        _ => default,
    };

    private static (char Shapes, int Count)[] BuildTable()
    {
        var table = new (char, int)['\u06D2' - '\u0621' + 1];
        foreach (var (letters, shapes, count) in Rows)
        {
            for (var k = 0; k < letters.Length; k++) table[letters[k] - '\u0621'] = ((char)(shapes + k * count), count);
        }

        return table;
    }
}
