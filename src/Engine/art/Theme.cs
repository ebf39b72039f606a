using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>How texts of one kind look. The size is in logical units.</summary>
/// <param name="Shadow">Drawn one unit below the text, to keep it readable on pictures. Transparent for no shadow.</param>
public sealed record TextLook(string Name, FontRole Font, float Size, SKColor Color, SKColor Shadow)
{
    /// <summary>How far the shadow reaches around the letters. Words that have no panel behind them need this to be readable.</summary>
    public float Outline { get; init; }
}

/// <summary>
/// The game's look, read from the recipe files: named colors, text looks, and styles, which combine a text look with sprites. An unknown
/// name is logged, and a plain look takes its place.
/// </summary>
public sealed class Theme
{
    private readonly SpriteLibrary sprites;
    private readonly Dictionary<string, TextLook> texts = new(StringComparer.Ordinal);
    private readonly Dictionary<string, Style> styles = new(StringComparer.Ordinal);
    private readonly Dictionary<string, Style> unknown = new(StringComparer.Ordinal);
    private readonly List<string> problems = [];
    private readonly TextLook plain = new("", FontRole.Regular, 13, SKColors.Black, SKColors.Transparent);

    public Theme(SpriteLibrary sprites)
    {
        this.sprites = sprites;
        foreach (var node in sprites.Book.ThemeNodes)
            try
            {
                var name = node.Text("name", "");
                if (node.Kind == "Text") styles[name] = new(name, texts[name] = ReadText(node, name));
                else if (node.Kind == "Style") styles[name] = ReadStyle(node, name);
                else ReadTint(node);
                foreach (var unread in node.UnreadAttributes) problems.Add(node.Fault($"has an unknown attribute \"{unread}\"").Message);
            }
            catch (ArtFault fault) { problems.Add(fault.Message); }
    }

    /// <summary>What is wrong with the theme, with file and line.</summary>
    public IReadOnlyList<string> Problems => problems;

    public IEnumerable<string> StyleNames => styles.Keys;

    /// <summary>The game sets some colors only as codes, such as one for "not available". This says which color is drawn for each code.</summary>
    public CodeColors CodeColors { get; } = new();

    public bool Has(string style) => styles.ContainsKey(style);

    /// <summary>The style with the given name. The name of a text look is also the name of a style, which has that look and no sprites.</summary>
    public Style Style(string name)
    {
        if (styles.TryGetValue(name, out var style) || unknown.TryGetValue(name, out style)) return style;
        Log.Error($"no style \"{name}\"");
        return unknown[name] = new(name, plain);
    }

    /// <summary>A color by its name in the recipes. The name may include a change: "brass-20" is darker brass, "ink@50" half-transparent ink.</summary>
    public SKColor Color(string name)
    {
        if (sprites.Palette.TryParse(name, out var color)) return color;
        Log.Error($"unknown color \"{name}\"");
        return SKColors.Gray;
    }

    private TextLook ReadText(ArtNode node, string name)
    {
        var font = node.Text("font", "regular");
        if (!Enum.TryParse<FontRole>(font, true, out var role)) throw node.Fault($"font: \"{font}\" is none of heading, regular, bold");
        return new(name, role, node.Number("size", 13), node.Color(sprites.Palette, "color", "ink"), node.Color(sprites.Palette, "shadow", "clear")) { Outline = node.Number("outline", 0) };
    }

    private Style ReadStyle(ArtNode node, string name)
    {
        var text = node.Text("text", "label");
        if (!texts.TryGetValue(text, out var look)) throw node.Fault($"text: no text look \"{text}\"");
        var p = node.Numbers("padding", 0, 0, 0, 0);
        var back = node.Text("back", "");
        return new(name, look)
        {
            Normal = Part(node, "back"),
            Hover = sprites.Find(back + "Hover"),
            Pressed = sprites.Find(back + "Pressed"),
            Disabled = sprites.Find(back + "Disabled"),
            On = sprites.Find(back + "On"),
            Fill = Part(node, "fill"),
            Thumb = Part(node, "thumb"),
            Focus = Part(node, "focus"),
            DisabledText = look with { Color = node.Color(sprites.Palette, "disabled", "muted"), Shadow = SKColors.Transparent },
            Padding = new(p[0], p[1], p[2], p[3]),
            Sinks = node.Number("sinks", 0),
        };
    }

    private Sprite? Part(ArtNode node, string attribute) =>
        node.Text(attribute) is not { Length: > 0 } name ? null : sprites.Find(name) ?? throw node.Fault($"{attribute}: no sprite \"{name}\"");

    private void ReadTint(ArtNode node)
    {
        if (node.Text("tag") is { Length: > 0 })
        {
            CodeColors.AddTag(node.Color(sprites.Palette, "tag", ""), node.Color(sprites.Palette, "text", "ink"));
            return;
        }
        var c = node.Exactly(4, "code");
        CodeColors.Add(node.Text("name", ""), new(c[0], c[1], c[2], c[3]),
            node.Color(sprites.Palette, "text", "ink"), node.Color(sprites.Palette, "image", "white"));
    }
}
