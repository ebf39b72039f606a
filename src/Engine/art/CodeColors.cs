using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// Some colors that the game sets for texts and images are only codes, such as (0, 1, 1, 1) for something that isn't available. The
/// <see cref="Theme"/> says in which color each code is drawn. Any other color is drawn as it is.
/// </summary>
public sealed class CodeColors
{
    private readonly List<(string Name, SKColorF Code, SKColor Text, SKColor Image)> known = [];
    private readonly Dictionary<SKColor, SKColor> tags = [];

    public IEnumerable<string> Names => known.Select(k => k.Name);

    public void Add(string name, SKColorF code, SKColor text, SKColor image) => known.Add((name, code, text, image));

    /// <summary>The color in which a text is drawn. White stands for the color of the text's style.</summary>
    public SKColor Text(SKColorF set, SKColor styled)
    {
        if (set is { Red: 1, Green: 1, Blue: 1 }) return Faded(styled, set.Alpha);
        foreach (var k in known)
            if (Same(k.Code, set)) return Faded(k.Text, set.Alpha);
        return (SKColor)set;
    }

    public void AddTag(SKColor tag, SKColor text) => tags[tag] = text;

    /// <summary>The color in which text between color tags is drawn.</summary>
    public SKColor Tagged(SKColor tag) => tags.GetValueOrDefault(tag, tag);

    /// <summary>The tint of an image.</summary>
    public SKColor Image(SKColorF set)
    {
        foreach (var k in known)
            if (Same(k.Code, set)) return Faded(k.Image, set.Alpha);
        return (SKColor)set;
    }

    private static bool Same(SKColorF a, SKColorF b) =>
        MathF.Abs(a.Red - b.Red) + MathF.Abs(a.Green - b.Green) + MathF.Abs(a.Blue - b.Blue) < .01f;

    private static SKColor Faded(SKColor color, float alpha) => color.WithAlpha((byte)Math.Clamp(color.Alpha * alpha + .5f, 0, 255));
}
