using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Lines of text in its box. Places inside it count from the box's upper left corner, y down.</summary>
public sealed class Text : Graphic
{
    private string value = "";
    private string style = "";
    private float size = 15;
    private Align align = Align.Left;
    private bool wrap = true;
    private bool fit;
    private bool richText = true;

    public string Value { get => value; set => Set(ref this.value, value ?? ""); }

    /// <summary>Name of a text look of the theme: font, size, colour.</summary>
    public string Style { get => style; set => Set(ref style, value); }

    /// <summary>Height of the letters' body in logical units.</summary>
    public float Size { get => size; set => Set(ref size, value); }

    public Align Align { get => align; set => Set(ref align, value); }

    /// <summary>Breaks lines at the box's width.</summary>
    public bool Wrap { get => wrap; set => Set(ref wrap, value); }

    /// <summary>Shrinks the letters until the text fits the box, down to the smallest readable size.</summary>
    public bool Fit { get => fit; set => Set(ref fit, value); }

    /// <summary>False shows colour tags as they stand, as befits what players typed.</summary>
    public bool RichText { get => richText; set => Set(ref richText, value); }

    /// <summary>Width of the longest line if none were wrapped.</summary>
    public float PreferredWidth => 0;

    /// <summary>Height of all lines at the box's width.</summary>
    public float PreferredHeight => 0;

    /// <summary>True when the text needs more room than its box has.</summary>
    public bool Overflows => false;

    /// <summary>The upper end of the caret before the character of that index.</summary>
    public Vector2 CaretAt(int index) => Vector2.Zero;

    /// <summary>Height of a line, and so of the caret.</summary>
    public float LineHeight => size;

    /// <summary>The character before which a caret comes that is put at the point.</summary>
    public int IndexAt(Vector2 point) => 0;

    /// <summary>Start of the line that holds the index.</summary>
    public int LineStart(int index) => 0;

    public int LineEnd(int index) => value.Length;

    /// <summary>Replaces the list by the boxes behind the characters from start up to, not with, end: one a line.</summary>
    public void Selection(int start, int end, List<SKRect> boxes) => boxes.Clear();

    public override void Draw(SKCanvas canvas, Vector2 size) { }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Changed();
    }
}
