using System.Globalization;
using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>Numbers and colors inside texts.</summary>
public partial class UIEngine
{
    private const int Exact = 10_000_000;

    public virtual string getNumberText(int number) => getNumberText((long)number);
    public virtual string getNumberText(Value number) => getNumberText((long)number);
    public virtual string getNumberText(long number) => number.ToString("#,0", CultureInfo.InvariantCulture);

    public virtual string getGreenNumberText(int number) => getGreenText(getNumberText(number));

    public virtual string getGreenText(string text) => "<color=#005C00>" + text + "</color>";
    public virtual string getLightGreenText(string text) => "<color=#1BE800FF>" + text + "</color>";
    public virtual string getRedText(string text) => "<color=#A12727>" + text + "</color>";

    /// <summary>
    /// The text without its colors. An invisible mark takes the place of each color tag, so that Arabic texts which were separated only by
    /// their colors stay separate.
    /// </summary>
    internal static string withoutColors(string text) => ColorTags.Replace(text, "\u2060");

    /// <summary>
    /// What a player typed, ready to be put into a text with colors. An invisible mark after each "&lt;" keeps tags that he typed from having
    /// an effect.
    /// </summary>
    public virtual string getTypedText(string text) => text?.Replace("<", "<\u2060");

    public virtual string getAmbiguousNumberText(int number) => getAmbiguousNumberText((long)number);

    /// <summary>
    /// Shows roughly how large a number is: its first digit, and a question mark for each of the others. Numbers from 100 million on may show more
    /// digits. A number with only one digit becomes a question mark.
    /// </summary>
    public virtual string getAmbiguousNumberText(long number)
    {
        if (number is >= 0 and <= 9) return "?";
        var unit = 1L;
        while (unit < Exact && number / unit >= 10) unit *= 10;
        return getNumberText(number - Math.Max(0, number) % unit).Replace('0', '?');
    }

    /// <summary>What a player typed, without emoji, and without the quotation marks and backslashes that would break a message to the server.</summary>
    public virtual string censorInput(string text)
    {
        var clean = TextFilter.check(text.Replace('"', '\'').Replace("\\", ""));
        // In trees, these words are numbers. With a full stop, they stay texts.
        return $"\"{clean.Trim()}\"" is TreeNode.INFINITY or TreeNode.NEGINFINITY or TreeNode.NaN ? clean + "." : clean;
    }

    private string text(string key) => i.lng.getText(key);

    [GeneratedRegex("</?color[^>]*>")]
    private static partial Regex ColorTags { get; }
}
