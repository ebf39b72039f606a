using System.Numerics;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>The text's lines and their measurements. Positions are measured from the upper left corner of the box, and y grows downward.</summary>
public sealed partial class Text
{
    /// <summary>The only sizes of letters in the game. A text that has to fit its box takes the largest one that fits.</summary>
    private static readonly float[] Sizes = [22, 15, 13, 11];

    /// <summary>Made when first needed: most texts are never shown.</summary>
    private TextLayout layout => field ??= new();

    private bool read;
    private bool broken;
    private Vector2 brokenFor;
    private float shownSize;

    /// <summary>Width that the text needs without wrapping.</summary>
    public float PreferredWidth
    {
        get
        {
            Read();
            return layout.UnwrappedWidth * Look.Size;
        }
    }

    /// <summary>Height that the text needs at the box's width.</summary>
    public float PreferredHeight
    {
        get
        {
            Settle();
            return layout.LineCount * LineHeight;
        }
    }

    /// <summary>True when the text needs more space than its box has, or a word had to be cut at the end of a line.</summary>
    public bool Overflows
    {
        get
        {
            Settle();
            return !Fits(Object.Size);
        }
    }

    /// <summary>The part of the box that the lines fill, without the free space above and below them.</summary>
    public SKRect Written
    {
        get
        {
            Settle();
            var (free, width) = (shownSize * (lineSpacing - 0.7f) / 2, layout.Width * shownSize);
            return new SKRect(Origin.X - width * AlignX, Origin.Y + free, Origin.X + width * (1 - AlignX), Origin.Y + layout.LineCount * LineHeight - free);
        }
    }

    public float LineHeight
    {
        get
        {
            Settle();
            return shownSize * lineSpacing;
        }
    }

    /// <summary>
    /// Waits until the fonts for all letters have been found. Until then, boxes are drawn in place of some letters. Call this before taking a
    /// picture that is kept.
    /// </summary>
    public void AwaitFonts()
    {
        Read();
        if (layout.Unknown is not { } unknown) return;
        Glyph.Search(Look.Font, unknown).Wait();
        TextChanged();
    }

    public override void OnEnabled() => GrowBox();

    public void OnSizeChanged()
    {
        if (grow == Grow.Height) GrowBox();
    }

    /// <summary>
    /// Where lines are aligned, from 0 (left) to 1 (right). A text that is read from right to left is aligned to the right, but only if it may
    /// wrap: a name on a single line stays next to its flag. In a mirrored screen, left and right change places.
    /// </summary>
    private float AlignX => align switch
    {
        Align.Top or Align.Center or Align.Bottom => 0.5f,
        Align.TopLeft or Align.Left or Align.BottomLeft => Object.Mirrored || (wrap && !asTyped && layout.RunsLeft) ? 1 : 0,
        _ => Object.Mirrored ? 0 : 1,
    };

    private float AlignY => align switch
    {
        Align.TopLeft or Align.Top or Align.TopRight => 0,
        Align.Left or Align.Center or Align.Right => 0.5f,
        _ => 1,
    };

    /// <summary>The top of the first line: at the left, in the middle or at the right, depending on how the lines are aligned.</summary>
    private Vector2 Origin => new(Object.Width * AlignX, (Object.Height - layout.LineCount * shownSize * lineSpacing) * AlignY);

    private float LeftOf(int line) => Origin.X - layout.WidthOf(line) * shownSize * AlignX;

    /// <summary>Call this when the text may have to be aligned to the other side, or written as in another language.</summary>
    internal void ChangeSides() => TextChanged();

    private void TextChanged()
    {
        read = false;
        LinesChanged();
    }

    private void LinesChanged()
    {
        broken = false;
        GrowBox();
        Redraw();
    }

    private void GrowBox()
    {
        if (grow == Grow.None || Object is null) return;
        if (grow is Grow.Width or Grow.Both) Object.Resize(new Vector2(MathF.Ceiling(PreferredWidth), Object.Height));
        if (grow is Grow.Height or Grow.Both) Object.Resize(new Vector2(Object.Width, MathF.Ceiling(PreferredHeight)));
    }

    private void Read()
    {
        if (read) return;
        var shown = instead ?? value;
        if (clock) shown = LoneDigit().Replace(shown, "0");
        if (thousands) shown = Thousand().Replace(shown, ",");
        if (brief) shown = NoMinutes().Replace(shown, "");
        if (asTyped) layout.ReadTyped(value, Look.Font, fromRight);
        else layout.Read(Stage.Screens.Arrange(shown, !richText), Look.Font, richText, tail, paleZeros);
        read = true;
        broken = false;
        if (layout.Unknown is { } unknown) Glyph.Search(Look.Font, unknown).ContinueWith(_ => Stage.Post(() =>
        {
            if (!Object.Destroyed) TextChanged();
        }), TaskContinuationOptions.OnlyOnRanToCompletion);
    }

    private void Settle()
    {
        var box = Object.Size;
        if (broken && (brokenFor == box || !(fit || dots || (wrap && brokenFor.X != box.X)))) return;
        Read();
        shownSize = Look.Size;
        Break(box.X);
        for (var i = 0; fit && i < Sizes.Length && !Fits(box); i++)
        {
            if (Sizes[i] >= shownSize) continue;
            shownSize = Sizes[i];
            Break(box.X);
        }
        if (dots && !Fits(box) && layout.Shorten(Math.Max(1, (int)(box.Y / (shownSize * lineSpacing) + 0.2f)), box.X / shownSize, Glyph.Of(Look.Font, '…'))) read = false;
        (broken, brokenFor, drawn) = (true, box, false);
    }

    private void Break(float width)
    {
        if (!wrap || width <= 0) layout.Break(float.PositiveInfinity);
        else if (align is Align.Top or Align.Center or Align.Bottom) layout.BreakEvenly(width / shownSize);
        else layout.Break(width / shownSize);
    }

    /// <summary>True when the lines fit into the box. The free space above the first line and below the last one may lie outside.</summary>
    private bool Fits(Vector2 box) =>
        !layout.WordCut && layout.Width * shownSize <= box.X + 0.5f
        && (layout.LineCount * lineSpacing - (lineSpacing - 1)) * shownSize <= box.Y + 0.5f;

    [GeneratedRegex(@"(?<=\d:)(?=\d(?!\d))")]
    private static partial Regex LoneDigit();

    /// <summary>Finds the places at which thousands are separated, except in a color such as "#005000".</summary>
    [GeneratedRegex(@"(?<=\d)(?=(\d{3})+(?!\d))(?<!#\w*)")]
    private static partial Regex Thousand();

    [GeneratedRegex(@"(?<=(?:>|^)\d+[^\d<]+?) ?0[^\d<]+(?=</color>|$)")]
    private static partial Regex NoMinutes();
}
