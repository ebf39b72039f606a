using System.Globalization;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>What is wrong in a recipe file, and where.</summary>
public sealed class ArtFault(string place, string what) : Exception($"{place}: {what}");

/// <summary>
/// One element of a recipe file, which describes in XML how sprites are drawn. "{color}" in an attribute is replaced by the value of the
/// parameter "color". The node remembers which attributes were read, so that misspelled ones are found.
/// </summary>
sealed class ArtNode(XElement xml, string file, IReadOnlyDictionary<string, string> parameters)
{
    private static readonly char[] Blanks = [' ', ',', '\n', '\r', '\t'];
    private readonly HashSet<string> read = [];

    public string Kind { get; } = xml.Name.LocalName;
    public XElement Xml => xml;
    public string File => file;
    public IReadOnlyDictionary<string, string> Parameters => parameters;
    public string Place => PlaceOf(xml, file);
    public IEnumerable<ArtNode> Children => xml.Elements().Select(e => new ArtNode(e, file, parameters));
    public IEnumerable<string> UnreadAttributes => xml.Attributes().Select(a => a.Name.LocalName).Where(n => !read.Contains(n));

    public static string PlaceOf(XObject at, string file) =>
        ((IXmlLineInfo)at).HasLineInfo() ? $"{file}:{((IXmlLineInfo)at).LineNumber}" : file;

    public ArtFault Fault(string what) => new(Place, $"<{Kind}> {what}");

    public bool Has(string name) => !string.IsNullOrEmpty(Text(name));

    public string? Text(string name)
    {
        read.Add(name);
        return xml.Attribute(name) is { } a ? Fill(a.Value) : null;
    }

    public string Text(string name, string otherwise) => Text(name) is { Length: > 0 } text ? text : otherwise;

    public string Content => Fill(xml.Value.Trim());

    public float Number(string name, float otherwise) =>
        Text(name) is { Length: > 0 } text ? Parse(name, text) : otherwise;

    public float Number(string name) => Has(name) ? Number(name, 0) : throw Fault($"needs \"{name}\"");

    /// <summary>The numbers of an attribute. If some are missing at the end, they are taken from "otherwise".</summary>
    public float[] Numbers(string name, params float[] otherwise)
    {
        if (Text(name) is not { Length: > 0 } text) return otherwise;
        var numbers = Split(text).Select(part => Parse(name, part)).ToArray();
        return numbers.Length >= otherwise.Length ? numbers : [.. numbers, .. otherwise[numbers.Length..]];
    }

    /// <summary>The numbers of an attribute. It is a fault if the attribute is missing or has a different count of numbers.</summary>
    public float[] Exactly(int count, string name)
    {
        var numbers = Numbers(name);
        return numbers.Length == count ? numbers : throw Fault($"needs \"{name}\" with {count} numbers");
    }

    public static string[] Split(string text) => text.Split(Blanks, StringSplitOptions.RemoveEmptyEntries);

    public SKColor Color(Palette palette, string name, string otherwise)
    {
        var text = Text(name, otherwise);
        return palette.TryParse(text, out var color) ? color : throw Fault($"{name}: unknown color \"{text}\"");
    }

    private float Parse(string name, string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
            ? number
            : throw Fault($"{name}: \"{text}\" isn't a number");

    private string Fill(string text)
    {
        for (int open; (open = text.IndexOf('{')) >= 0;)
        {
            var close = text.IndexOf('}', open);
            var key = close < 0 ? "" : text[(open + 1)..close];
            if (!parameters.TryGetValue(key, out var value)) throw Fault($"no parameter \"{key}\" in \"{text}\"");
            text = text[..open] + value + text[(close + 1)..];
        }
        return text;
    }
}
