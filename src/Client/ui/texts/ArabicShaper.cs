using System.Text;
using System.Text.RegularExpressions;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Prepares Arabic text for a renderer that draws one character after another from the left: joins the letters, puts the characters of each line in
/// the order in which they are drawn, and keeps the color tags around the same words.
/// </summary>
public static partial class ArabicShaper
{
    /// <summary>Makes a text ready for drawing. Text without a right-to-left script stays as it is.</summary>
    /// <param name="tashkeel">Whether to keep the vowel marks.</param>
    /// <param name="hinduNumbers">Whether to write Eastern Arabic digits.</param>
    public static string Shape(string text, bool tashkeel = true, bool hinduNumbers = false)
    {
        if (!RightToLeftOrder.IsIn(text)) return text;
        Span<char> letters = text.Length <= 512 ? stackalloc char[text.Length] : new char[text.Length];
        Span<byte> colours = text.Length <= 512 ? stackalloc byte[text.Length] : new byte[text.Length];
        var tags = new List<string> { "" };
        var length = TakeColours(text, letters, colours, tags);
        if (!tashkeel) length = Drop(letters[..length], colours, ArabicLetters.IsMark);
        ArabicLetters.Join(letters[..length]);
        length = Drop(letters[..length], colours, static letter => letter == '\0');

        var result = new StringBuilder(text.Length);
        var colour = 0;
        for (var start = 0; start <= length;)
        {
            var size = letters[start..length].IndexOf('\n');
            if (size < 0) size = length - start;
            AppendLine(result, letters.Slice(start, size), colours.Slice(start, size), tags, ref colour, hinduNumbers);
            start += size + 1;
            if (start <= length) result.Append('\n');
        }

        var drawn = Switch(result, tags, ref colour, 0).ToString();
        return drawn.AsSpan().ContainsAny('[', '%', '+') ? Sign().Replace(drawn, "${right}${line}${left}") : drawn;
    }

    private static void AppendLine(
        StringBuilder result, Span<char> line, ReadOnlySpan<byte> colours, List<string> tags, ref int colour, bool hinduNumbers)
    {
        Span<int> order = line.Length <= 512 ? stackalloc int[line.Length] : new int[line.Length];
        if (RightToLeftOrder.IsIn(line)) RightToLeftOrder.Arrange(line, order);
        else for (var at = 0; at < order.Length; at++) order[at] = at;
        foreach (var at in order)
        {
            var letter = line[at];
            if (hinduNumbers && char.IsAsciiDigit(letter)) letter = (char)(letter - '0' + '\u0660');
            Switch(result, tags, ref colour, colours[at]).Append(letter);
        }
    }

    /// <summary>Ends the current color and begins the next one, if the two differ.</summary>
    private static StringBuilder Switch(StringBuilder result, List<string> tags, ref int colour, int next)
    {
        if (colour == next) return result;
        if (colour != 0) result.Append("</color>");
        if (next != 0) result.Append(tags[next]);
        colour = next;
        return result;
    }

    /// <summary>Copies the text without its tags, and notes for each character which tag colors it.</summary>
    private static int TakeColours(string text, Span<char> letters, Span<byte> colours, List<string> tags)
    {
        var open = new Stack<byte>();
        var length = 0;
        for (var at = 0; at < text.Length; at++)
        {
            if (text[at] == '<' && ColourTag().Match(text, at) is { Success: true } tag)
            {
                if (tag.Value[1] == '/') open.TryPop(out _);
                else
                {
                    if (tags.Count <= byte.MaxValue) tags.Add(tag.Value);
                    open.Push((byte)(tags.Count - 1));
                }

                at += tag.Length - 1;
                continue;
            }

            colours[length] = open.TryPeek(out var colour) ? colour : (byte)0;
            letters[length++] = text[at];
        }

        return length;
    }

    private static int Drop(Span<char> letters, Span<byte> colours, Func<char, bool> which)
    {
        var length = 0;
        for (var at = 0; at < letters.Length; at++)
        {
            if (which(letters[at])) continue;
            colours[length] = colours[at];
            letters[length++] = letters[at];
        }

        return length;
    }

    /// <summary>
    /// A sign that is on the wrong side of its number or placeholder after the line has been put in order, as in "%30", "1+", "%[1]" and "100/[1]".
    /// </summary>
    [GeneratedRegex(@"(?<left>\d+)(?<line>/)(?<right>\[\d\])|(?<left>%)(?<right>\[\d\]|\d+)|(?<left>\[\d\])(?<right>[+-])(?![\[\d])|(?<left>\d[\d,]*%?)(?<right>\+)(?!\d)")]
    private static partial Regex Sign();

    [GeneratedRegex(@"\G(<color=[^<>]*>|</color>)")]
    private static partial Regex ColourTag();
}
