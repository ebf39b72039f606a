/*
 * Parse chooses a conversion by the wanted type and calls itself for each word of a list or an
 * array. Numbers and Whole read with the invariant culture, so a screen file means the same on
 * every computer. Text that doesn't fit ends in a FormatException whose message quotes it, which
 * ObjectPlan and Operations catch and report.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Converts the text of an attribute to the plain value that a field needs.</summary>
internal static class PlainValues
{
    private static readonly char[] Separators = [' ', ','];

    /// <summary>Throws a <see cref="FormatException"/> if the text doesn't describe a value of that type.</summary>
    public static object Parse(string text, Type type)
    {
        if (type == typeof(string)) return text;
        if (type == typeof(bool)) return text switch { "true" => true, "false" => false, _ => throw Wrong(text, "true or false") };
        if (type == typeof(int)) return Whole<int>(text);
        if (type == typeof(long)) return Whole<long>(text);
        if (type == typeof(float)) return Numbers(text, 1)[0];
        // The number is read as a float and then widened, so it has only a float's precision.
        if (type == typeof(double)) return (double)Numbers(text, 1)[0];
        // TryParse also accepts digits, so "99" would pass as a value without a name; IsDefined
        // rejects it.
        if (type.IsEnum)
            return Enum.TryParse(type, text, ignoreCase: true, out var value) && Enum.IsDefined(type, value!)
                ? value!
                : throw Wrong(text, $"one of {string.Join(", ", Enum.GetNames(type)).ToLowerInvariant()}");
        if (type == typeof(Vector2)) return new Vector2(Numbers(text, 2));
        if (type == typeof(Vector3)) return new Vector3(Numbers(text, 3));
        // The pattern always matches and only names the array, so "default" is never used. The
        // order is red, green, blue, alpha: "1 0 0 1" is opaque red.
        if (type == typeof(SKColorF)) return Numbers(text, 4) is var parts ? new SKColorF(parts[0], parts[1], parts[2], parts[3]) : default;
        // A space selects the form with four sides, so "4" is read as one number and "4 8 4 8" as
        // four.
        if (type == typeof(Padding)) return text.Contains(' ') ? Padding(Numbers(text, 4)) : new Padding(Numbers(text, 1)[0]);
        if (type.IsArray) return Entries(text, type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            var list = (IList)Activator.CreateInstance(type)!;
            foreach (var entry in Entries(text, type.GetGenericArguments()[0])) list.Add(entry);
            return list;
        }
        throw new FormatException($"a screen file can't contain a value of type {type.Name}");
    }

    /// <summary>True for lists and arrays. Objects can't share these, because one of them may change the entries.</summary>
    public static bool Changeable(Type type) => type.IsArray || type.IsGenericType;

    public static string[] Words(string text) => text.Split(Separators, StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// The count must match exactly: "10, 20" gives 10 and 20 for a count of 2, but throws for 3.
    /// </summary>
    public static float[] Numbers(string text, int count)
    {
        var words = Words(text);
        var numbers = new float[count];
        var right = words.Length == count;
        for (var i = 0; right && i < count; i++) right = float.TryParse(words[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i]);
        return right ? numbers : throw Wrong(text, count == 1 ? "a number" : $"{count} numbers");
    }

    /// <summary>
    /// Spaces, decimal points and numbers too large for T are refused: "3000000000" fails as an int
    /// but is a valid long.
    /// </summary>
    private static object Whole<T>(string text) where T : struct, IBinaryInteger<T> =>
        T.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : throw Wrong(text, "a whole number");

    private static Padding Padding(float[] sides) => new(sides[0], sides[1], sides[2], sides[3]);

    /// <summary>
    /// Each word is one entry, so "1, 2 3" gives three, and a text without words gives an empty
    /// array. One bad word fails the whole text.
    /// </summary>
    private static Array Entries(string text, Type type)
    {
        var words = Words(text);
        var entries = Array.CreateInstance(type, words.Length);
        for (var i = 0; i < words.Length; i++) entries.SetValue(Parse(words[i], type), i);
        return entries;
    }

    private static FormatException Wrong(string text, string wanted) => new($"\"{text}\" is not {wanted}");
}
