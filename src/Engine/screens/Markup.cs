using System.Xml;

namespace Quorvel.Engine;

/// <summary>An element of a screen file. Any number of objects may be built from it.</summary>
internal sealed class Markup
{
    /// <summary>In repeated elements, "{i}" stands for the number of the repetition, which starts at 0.</summary>
    public const string Counter = "i";

    private readonly Parameter[] parameters;
    private readonly bool holdsContent;

    public Markup(string kind, string file, int line, Attribute[] attributes, Markup[] children)
    {
        (Kind, File, Line, Attributes, Children) = (kind, file, line, attributes, children);
        holdsContent = kind == "Content" || Array.Exists(children, c => c.holdsContent);
        parameters = Array.Exists(attributes, a => a.Value.Contains('{')) || Array.Exists(children, c => c.parameters.Length > 0)
            ? [.. attributes.SelectMany(a => ParametersIn(a.Value)).Concat(children.SelectMany(c => c.parameters)).DistinctBy(p => p.Name)]
            : [];
        if (Repeats) parameters = Array.FindAll(parameters, p => p.Name != Counter);
        if (kind == "Template") parameters = [];
    }

    /// <summary>An attribute knows its file and line, so that a wrong value is reported where it was written.</summary>
    public readonly record struct Attribute(string Name, string Value, string File, int Line)
    {
        public ScreenFault Fault(string message) => new(File, Line, $"{Name}: {message}");
    }

    /// <summary>A name in braces, such as "{title}". In "{size=48 48}", the name has a default value: "48 48" is used if no other value is given.</summary>
    public readonly record struct Parameter(string Name, string? Otherwise);

    public string Kind { get; }

    public bool Repeats => Kind == "Repeat";

    public string File { get; }

    public int Line { get; }

    public Attribute[] Attributes { get; }

    public Markup[] Children { get; }

    /// <summary>The names in braces, in this element and those below it, that get their values from outside this element.</summary>
    public IReadOnlyList<Parameter> Parameters => parameters;

    /// <summary>The element that uses a template, if this is the outermost element of that template. Null for other elements.</summary>
    public Markup? User { get; private init; }

    /// <summary>The plan by which objects are built from this element, or null if it hasn't been made yet.</summary>
    public ObjectPlan? Plan { get; set; }

    /// <summary>The elements that replace this one if it uses a template or repeats. Null for other elements, and before the replacements are made.</summary>
    public Markup[]? Uses { get; set; }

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

    /// <summary>A fault at the attribute of that name, or at the element if it has no such attribute.</summary>
    public ScreenFault FaultAt(string name, string message)
    {
        foreach (var attribute in Attributes)
            if (attribute.Name == name) return attribute.Fault(message);
        return Fault($"{name}: {message}");
    }

    /// <summary>
    /// A copy of the element with the given values in place of the names in braces, and with the given elements in place of "Content".
    /// </summary>
    public Markup Fill(IReadOnlyDictionary<string, Attribute> values, Markup[]? content)
    {
        if (!(holdsContent && content is not null) && !Array.Exists(parameters, p => values.ContainsKey(p.Name))) return this;
        var attributes = Array.ConvertAll(Attributes, a => Fill(a, values));
        var inside = Repeats && values.ContainsKey(Counter) ? values.Where(v => v.Key != Counter).ToDictionary() : values;
        var children = Children.SelectMany(c => c.Kind == "Content" && content is not null ? content : [c.Fill(inside, content)]);
        return new Markup(Kind, File, Line, attributes, [.. children]) { User = User };
    }

    public Markup With(IReadOnlyCollection<Attribute> more, Markup? user) =>
        new(Kind, File, Line, [.. Attributes.Where(a => more.All(m => m.Name != a.Name)), .. more], Children) { User = user };

    private static Attribute Fill(Attribute attribute, IReadOnlyDictionary<string, Attribute> values)
    {
        if (!attribute.Value.Contains('{')) return attribute;
        foreach (var parameter in ParametersIn(attribute.Value))
        {
            if (!values.TryGetValue(parameter.Name, out var value)) continue;
            var inBraces = parameter.Otherwise is null ? $"{{{parameter.Name}}}" : $"{{{parameter.Name}={parameter.Otherwise}}}";
            attribute = attribute with { Value = attribute.Value.Replace(inBraces, value.Value, StringComparison.Ordinal) };
            if (value.File != "") attribute = attribute with { File = value.File, Line = value.Line };
        }
        return attribute;
    }

    private static IEnumerable<Parameter> ParametersIn(string text)
    {
        for (int open; (open = text.IndexOf('{')) >= 0;)
        {
            var close = text.IndexOf('}', open);
            if (close < 0) yield break;
            var name = text[(open + 1)..close];
            var equals = name.IndexOf('=');
            yield return equals < 0 ? new Parameter(name, null) : new Parameter(name[..equals], name[(equals + 1)..]);
            text = text[(close + 1)..];
        }
    }

    /// <summary>Reads the outermost element of a file. If the file is faulty, this reports the fault and returns null.</summary>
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
            attributes[i] = new Attribute(reader.LocalName, reader.Value, file, place.LineNumber);
        }
        reader.MoveToElement();
        List<Markup>? children = null;
        if (!reader.IsEmptyElement)
        {
            while (reader.Read() && reader.NodeType != XmlNodeType.EndElement)
            {
                if (reader.NodeType != XmlNodeType.Element) throw new XmlException("Texts must be in attributes, not between elements.", null, place.LineNumber, place.LinePosition);
                (children ??= []).Add(Read(reader, place, file));
            }
        }
        return new Markup(kind, file, line, attributes, children is null ? [] : [.. children]);
    }
}
