namespace Quorvel.Engine;

/// <summary>Which dimensions of the box are adjusted to the text.</summary>
public enum Grow
{
    None,
    Width,
    Height,
    Both,
}

/// <summary>
/// Lines of text in a box. They are laid out again only when the text, its look or its box has changed. If <see cref="Graphic.Color"/>
/// isn't white, it replaces the color of the text's look.
/// </summary>
public sealed partial class Text : Graphic, ISizeListener
{
    private string value = "";
    private string style = "text";
    private TextLook? look;
    private float lineSpacing = 1.3f;
    private Align align = Align.Left;
    private Grow grow;
    private bool wrap = true;
    private bool fit;
    private bool dots;
    private bool richText = true;
    private int tail;
    private bool paleZeros;
    private bool clock;
    private bool thousands;
    private bool brief;
    private string? instead;
    private bool asTyped;
    private bool fromRight;

    public string Value
    {
        get => value;
        set
        {
            value ??= "";
            if (this.value == value) return;
            this.value = value;
            TextChanged();
        }
    }

    /// <summary>Name of a text look or of a control's style in the theme.</summary>
    public string Style
    {
        get => style;
        set
        {
            if (style == value) return;
            style = value;
            look = null;
            TextChanged();
        }
    }

    /// <summary>Font, size and colors. They come from <see cref="Style"/> unless another look has been set since.</summary>
    public TextLook Look
    {
        get => look ??= Stage.Theme.Style(style).Text();
        set
        {
            if (look == value) return;
            look = value;
            TextChanged();
        }
    }

    /// <summary>If false, color tags are shown as plain text, which is right for anything that players have typed.</summary>
    public bool RichText
    {
        get => richText;
        set
        {
            if (richText == value) return;
            richText = value;
            TextChanged();
        }
    }

    /// <summary>How many characters at the end of the text are small and pale, such as the hundredths of a countdown.</summary>
    public int Tail
    {
        get => tail;
        set
        {
            if (tail == value) return;
            tail = value;
            TextChanged();
        }
    }

    /// <summary>If true, parts of the text whose number is zero are pale, such as "+ 0 %" or the hours in "6d : 0h".</summary>
    public bool PaleZeros
    {
        get => paleZeros;
        set
        {
            if (paleZeros == value) return;
            paleZeros = value;
            TextChanged();
        }
    }

    /// <summary>If true, a time is drawn the way clocks show it: "2:30:0" as 2:30:00.</summary>
    public bool Clock
    {
        get => clock;
        set
        {
            if (clock == value) return;
            clock = value;
            TextChanged();
        }
    }

    /// <summary>If true, thousands are separated: "15230" is drawn as 15,230.</summary>
    public bool Thousands
    {
        get => thousands;
        set
        {
            if (thousands == value) return;
            thousands = value;
            TextChanged();
        }
    }

    /// <summary>
    /// If true, a zero at the end of a duration is left out: "24 h 0 min" is drawn as 24 h. The duration must be the whole text or have a
    /// color tag of its own.
    /// </summary>
    public bool Brief
    {
        get => brief;
        set
        {
            if (brief == value) return;
            brief = value;
            TextChanged();
        }
    }

    /// <summary>If set, this is drawn in place of the value, for instance while a counter is still running up to it.</summary>
    public string? Instead
    {
        get => instead;
        set
        {
            if (instead == value) return;
            instead = value;
            TextChanged();
        }
    }

    /// <summary>If true, the characters stay in the order in which they were typed, so that a caret can be put between them.</summary>
    internal bool AsTyped
    {
        get => asTyped;
        set
        {
            if (asTyped == value) return;
            asTyped = value;
            TextChanged();
        }
    }

    /// <summary>True for a typed text that runs from right to left even if it begins with a foreign word.</summary>
    internal bool FromRight
    {
        get => fromRight;
        set
        {
            if (fromRight == value) return;
            fromRight = value;
            TextChanged();
        }
    }

    /// <summary>The height of a line, as a multiple of the size of the letters.</summary>
    public float LineSpacing { get => lineSpacing; set => Set(ref lineSpacing, value); }

    public Align Align { get => align; set => Set(ref align, value); }

    /// <summary>If true, lines are broken at the width of the box.</summary>
    public bool Wrap { get => wrap; set => Set(ref wrap, value); }

    /// <summary>If true, the letters become smaller, one size at a time, until the text fits its box or has the smallest size.</summary>
    public bool Fit { get => fit; set => Set(ref fit, value); }

    /// <summary>If true, a text that doesn't fit is cut off and ends with dots.</summary>
    public bool Dots { get => dots; set => Set(ref dots, value); }

    /// <summary>
    /// With Width, the box becomes so wide that no line has to be wrapped. With Height, it becomes as high as all lines together. The box is
    /// adjusted right after each change.
    /// </summary>
    public Grow Grow { get => grow; set => Set(ref grow, value); }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        LinesChanged();
    }
}
