using System.Xml;

namespace Quorvel.Engine;

/// <summary>An element of a screen file, which may be built many times.</summary>
internal sealed class Markup
{
    public readonly record struct Attribute(string Name, string Value, int Line);

    private readonly string[] parameters;
    private readonly bool holdsContent;

    public Markup(string kind, string file, int line, Attribute[] attributes, Markup[] children)
    {
        (Kind, File, Line, Attributes, Children) = (kind, file, line, attributes, children);
        holdsContent = kind == "Content" || Array.Exists(children, c => c.holdsContent);
        parameters = Array.Exists(attributes, a => a.Value.Contains('{')) || Array.Exists(children, c => c.parameters.Length > 0 && c.Kind != "Template")
            ? [.. attributes.SelectMany(a => NamesIn(a.Value)).Concat(children.Where(c => c.Kind != "Template").SelectMany(c => c.parameters)).Distinct()]
            : [];
    }

    public string Kind { get; }

    public string File { get; }

    public int Line { get; }

    public Attribute[] Attributes { get; }

    public Markup[] Children { get; }

    /// <summary>Names in braces, in it or below it, that whoever uses it gives a value.</summary>
    public IReadOnlyCollection<string> Parameters => parameters;

    /// <summary>What it comes to, found at its first building.</summary>
    public ObjectPlan? Plan { get; set; }

    /// <summary>What a use of a template comes to, found at its first building.</summary>
    public (Markup Markup, string Suffix)[]? Uses { get; set; }

    public string? this[string name]
    {
        get
        {
            foreach (var attribute in Attributes)
                if (attribute.Name == name) return attribute.Value;
            return null;
        }
    }

    public ScreenFault Fault(string message) => new(File, Line, message);

    /// <summary>At the attribute of that name where it has one.</summary>
    public ScreenFault FaultAt(string name, string message)
    {
        foreach (var attribute in Attributes)
            if (attribute.Name == name) return Fault(attribute, message);
        return Fault(message);
    }

    public ScreenFault Fault(in Attribute attribute, string message) => new(File, attribute.Line, message);

    /// <summary>The same element with values for names in braces and with the user's own elements in the place of "Content".</summary>
    public Markup Fill(IReadOnlyDictionary<string, string> values, Markup[]? content)
    {
        if (!(holdsContent && content is not null) && !parameters.Any(values.ContainsKey)) return this;
        var attributes = Array.ConvertAll(Attributes, a => a with { Value = Fill(a.Value, values) });
        var children = Children.SelectMany(c => c.Kind == "Content" && content is not null ? content : [c.Fill(values, content)]);
        return new Markup(Kind, File, Line, attributes, [.. children]);
    }

    public Markup With(IReadOnlyCollection<Attribute> more) => more.Count == 0
        ? this
        : new Markup(Kind, File, Line, [.. Attributes.Where(a => more.All(m => m.Name != a.Name)), .. more], Children);

    private static string Fill(string text, IReadOnlyDictionary<string, string> values)
    {
        if (!text.Contains('{')) return text;
        foreach (var name in NamesIn(text))
            if (values.TryGetValue(name, out var value)) text = text.Replace($"{{{name}}}", value, StringComparison.Ordinal);
        return text;
    }

    private static IEnumerable<string> NamesIn(string text)
    {
        for (int open; (open = text.IndexOf('{')) >= 0;)
        {
            var close = text.IndexOf('}', open);
            if (close < 0) yield break;
            yield return text[(open + 1)..close];
            text = text[(close + 1)..];
        }
    }

    /// <summary>Reads a file's outermost element, or tells what is wrong with the file and returns null.</summary>
    public static Markup? Read(string file, byte[] content, List<ScreenFault> faults)
    {
        try
        {
            using var reader = XmlReader.Create(new MemoryStream(content), Settings);
            reader.MoveToContent();
            return Read(reader, (IXmlLineInfo)reader, file);
        }
        catch (XmlException exception)
        {
            faults.Add(new ScreenFault(file, exception.LineNumber, exception.Message));
            return null;
        }
    }

    private static readonly XmlReaderSettings Settings = new()
    {
        IgnoreComments = true, IgnoreWhitespace = true, DtdProcessing = DtdProcessing.Prohibit, XmlResolver = null,
    };

    private static Markup Read(XmlReader reader, IXmlLineInfo place, string file)
    {
        var (kind, line) = (reader.LocalName, place.LineNumber);
        var attributes = reader.AttributeCount == 0 ? [] : new Attribute[reader.AttributeCount];
        for (var i = 0; i < attributes.Length; i++)
        {
            reader.MoveToAttribute(i);
            attributes[i] = new Attribute(reader.LocalName, reader.Value, place.LineNumber);
        }
        reader.MoveToElement();
        List<Markup>? children = null;
        if (!reader.IsEmptyElement)
        {
            while (reader.Read() && reader.NodeType != XmlNodeType.EndElement)
            {
                if (reader.NodeType != XmlNodeType.Element) throw new XmlException("Texts stand in attributes", null, place.LineNumber, place.LinePosition);
                (children ??= []).Add(Read(reader, place, file));
            }
        }
        return new Markup(kind, file, line, attributes, children is null ? [] : [.. children]);
    }
}
