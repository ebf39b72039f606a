using System.Numerics;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Measures, drawing and the caret. Places count from the box's upper left corner, y down.</summary>
public sealed partial class Text
{
    /// <summary>The only sizes of letters that the game shows, from which a fitted text takes the next smaller.</summary>
    private static readonly float[] Sizes = [22, 15, 13, 11];

    private const float PaleShare = 0.5f;

    [ThreadStatic] private static SKPaint? paint;

    private readonly TextLayout layout = new();
    private SKTextBlob?[] blobs = [];
    private bool read;
    private bool broken;
    private bool drawn;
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

    /// <summary>Height of its lines at the box's width.</summary>
    public float PreferredHeight
    {
        get
        {
            Settle();
            return layout.LineCount * LineHeight;
        }
    }

    /// <summary>True when the text needs more room than its box has, or a word had to be cut at the end of a line.</summary>
    public bool Overflows
    {
        get
        {
            Settle();
            return !Fits(Object.Size);
        }
    }

    /// <summary>The part of the box that its lines take, without the free space above and below them.</summary>
    internal SKRect Written
    {
        get
        {
            Settle();
            var (free, width) = (shownSize * (lineSpacing - 0.7f) / 2, layout.Width * shownSize);
            return new SKRect(Origin.X - width * AlignX, Origin.Y + free, Origin.X + width * (1 - AlignX), Origin.Y + layout.LineCount * LineHeight - free);
        }
    }

    /// <summary>Height of a line, and so of the caret.</summary>
    public float LineHeight
    {
        get
        {
            Settle();
            return shownSize * lineSpacing;
        }
    }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        Settle();
        if (!drawn) MakeBlobs();
        paint ??= new SKPaint { IsAntialias = true };
        var origin = Origin;
        if (Look.Shadow.Alpha > 0)
        {
            paint.Color = Faded(Look.Shadow);
            (paint.Style, paint.StrokeWidth) = (Look.Outline > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill, 2 * Look.Outline);
            foreach (var blob in blobs)
                if (blob is not null) canvas.DrawText(blob, origin.X, origin.Y + 1, paint);
            paint.Style = SKPaintStyle.Fill;
        }
        for (var ink = 0; ink < blobs.Length; ink++)
        {
            if (blobs[ink] is not { } blob) continue;
            paint.Color = ColorOf(ink);
            canvas.DrawText(blob, origin.X, origin.Y, paint);
        }
    }

    /// <summary>The upper end of the caret before the character of that index.</summary>
    /// <param name="ahead">Where two directions meet it stands at that character, not at the one that was typed before.</param>
    public Vector2 CaretAt(int index, bool ahead = false)
    {
        Settle();
        var (line, x) = layout.CaretAt(index, ahead);
        x = LeftOf(line) + x * shownSize;
        // The space at which a line was wrapped lies outside of the box.
        if (wrap) x = Math.Clamp(x, 0, Object.Width);
        return new Vector2(x, Origin.Y + line * LineHeight);
    }

    /// <summary>The character before which a caret comes that is put at the point.</summary>
    public int IndexAt(Vector2 point) => IndexAt(point, out _);

    internal int IndexAt(Vector2 point, out bool ahead)
    {
        Settle();
        var line = (int)Math.Clamp((point.Y - Origin.Y) / LineHeight, 0, layout.LineCount - 1);
        return layout.IndexAt(line, (point.X - LeftOf(line)) / shownSize, value.Length, out ahead);
    }

    /// <summary>Moves a caret by one character to the left or right, or says that its line ends there.</summary>
    internal bool Step(ref int index, ref bool ahead, bool right)
    {
        Settle();
        return layout.Step(ref index, ref ahead, right, value.Length);
    }

    /// <summary>Some of a typed text runs to the left.</summary>
    internal bool IsMixed
    {
        get
        {
            Settle();
            return layout.Mixed;
        }
    }

    /// <summary>The line that holds the caret at the index is read from the right.</summary>
    internal bool IsLineFromRight(int index)
    {
        Settle();
        return layout.IsLineFromRight(index);
    }

    /// <summary>The first index of the line that holds the caret at the index.</summary>
    public int LineStart(int index)
    {
        Settle();
        return layout.LineStart(index);
    }

    /// <summary>The last place of the caret in the line that holds it at the index.</summary>
    public int LineEnd(int index)
    {
        Settle();
        return layout.LineEnd(index, value.Length);
    }

    /// <summary>Replaces the list by the boxes behind the characters from start up to, not with, end: one for what stands in one piece on a line.</summary>
    public void Selection(int start, int end, List<SKRect> boxes)
    {
        Settle();
        boxes.Clear();
        for (var line = 0; line < layout.LineCount; line++)
        {
            var (from, x) = (start, LeftOf(line));
            while (layout.Selected(line, ref from, end, out var left, out var right))
                boxes.Add(SKRect.Create(x + left * shownSize, Origin.Y + line * LineHeight, (right - left) * shownSize, LineHeight));
        }
    }

    public override void OnEnabled() => GrowBox();

    public void OnSizeChanged()
    {
        if (grow == Grow.Height) GrowBox();
    }

    public override void OnDestroyed()
    {
        foreach (var blob in blobs) blob?.Dispose();
        blobs = [];
        drawn = false;
    }

    /// <summary>What is read from the right hangs on the right edge; in a mirrored screen all changes sides.</summary>
    private float AlignX => align switch
    {
        Align.Top or Align.Center or Align.Bottom => 0.5f,
        Align.TopLeft or Align.Left or Align.BottomLeft => Object.Mirrored || (!asTyped && layout.RunsLeft) ? 1 : 0,
        _ => Object.Mirrored ? 0 : 1,
    };

    private float AlignY => align switch
    {
        Align.TopLeft or Align.Top or Align.TopRight => 0,
        Align.Left or Align.Center or Align.Right => 0.5f,
        _ => 1,
    };

    /// <summary>Top of the first line, at the edge or middle that the lines keep to.</summary>
    private Vector2 Origin => new(Object.Width * AlignX, (Object.Height - layout.LineCount * shownSize * lineSpacing) * AlignY);

    private float LeftOf(int line) => Origin.X - layout.WidthOf(line) * shownSize * AlignX;

    /// <summary>To call when it may hang on another edge than before.</summary>
    internal void ChangeSides() => LinesChanged();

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
        if (dots && layout.Shorten(Math.Max(1, (int)(box.Y / (shownSize * lineSpacing) + 0.2f)), box.X / shownSize, Glyph.Of(Look.Font, '…'))) read = false;
        (broken, brokenFor, drawn) = (true, box, false);
    }

    private void Break(float width)
    {
        if (!wrap || width <= 0) layout.Break(float.PositiveInfinity);
        else if (align is Align.Top or Align.Center or Align.Bottom) layout.BreakEvenly(width / shownSize);
        else layout.Break(width / shownSize);
    }

    /// <summary>The free space above the first line and below the last may lie outside of the box.</summary>
    private bool Fits(Vector2 box) =>
        !layout.WordCut && layout.Width * shownSize <= box.X + 0.5f
        && (layout.LineCount * lineSpacing - (lineSpacing - 1)) * shownSize <= box.Y + 0.5f;

    private void MakeBlobs()
    {
        foreach (var blob in blobs) blob?.Dispose();
        if (blobs.Length != layout.InkCount) blobs = new SKTextBlob?[layout.InkCount];
        for (var ink = 0; ink < blobs.Length; ink++) blobs[ink] = layout.Blob(ink, shownSize, shownSize * lineSpacing, AlignX);
        drawn = true;
    }

    private SKColor ColorOf(int ink)
    {
        var look = layout.Look(ink);
        var color = look.Color is { } tag ? Faded(OnGround(Stage.Theme.CodeColors.Tagged(tag))) : Stage.Theme.CodeColors.Text(Color, Look.Color);
        return look.Pale ? color.WithAlpha((byte)(color.Alpha * PaleShare)) : color;
    }

    private SKColor Faded(SKColor color) => color.WithAlpha((byte)(color.Alpha * Math.Clamp(Alpha, 0, 1)));

    /// <summary>Tags have dark colours, made for parchment. Where the look is light the ground is dark, and they are brightened.</summary>
    private SKColor OnGround(SKColor tag)
    {
        if (Brightness(Look.Color) < 150 || Brightness(tag) > 110) return tag;
        var strongest = Math.Max((byte)1, Math.Max(tag.Red, Math.Max(tag.Green, tag.Blue)));
        return new SKColor(Raise(tag.Red), Raise(tag.Green), Raise(tag.Blue), tag.Alpha);

        byte Raise(byte part) => (byte)(100 + part * 125 / strongest);
    }

    [GeneratedRegex(@"(?<=\d:)(?=\d(?!\d))")]
    private static partial Regex LoneDigit();

    [GeneratedRegex(@"(?<=\d)(?=(\d{3})+(?!\d))")]
    private static partial Regex Thousand();

    [GeneratedRegex(@"(?<=(?:>|^)\d+[^\d<]+?) ?0[^\d<]+(?=</color>|$)")]
    private static partial Regex NoMinutes();

    private static int Brightness(SKColor color) => (color.Red * 3 + color.Green * 6 + color.Blue) / 10;
}
