using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>The places of the caret and the selection in a text.</summary>
public sealed partial class Text
{
    /// <summary>The upper end of a caret that stands before the character at the given index.</summary>
    /// <param name="ahead">
    /// Matters only where left-to-right text meets right-to-left text: true puts the caret next to that character, false next to the one typed
    /// before it.
    /// </param>
    public Vector2 CaretAt(int index, bool ahead = false)
    {
        Settle();
        var (line, x) = layout.CaretAt(index, ahead);
        x = LeftOf(line) + x * shownSize;
        // The space at which a line was wrapped may lie outside the box, but the caret stays inside.
        if (wrap) x = Math.Clamp(x, 0, Object.Width);
        return new Vector2(x, Origin.Y + line * LineHeight);
    }

    /// <summary>The index of the character before which the caret is put when the player clicks a point.</summary>
    public int IndexAt(Vector2 point) => IndexAt(point, out _);

    internal int IndexAt(Vector2 point, out bool ahead)
    {
        Settle();
        var line = (int)Math.Clamp((point.Y - Origin.Y) / LineHeight, 0, layout.LineCount - 1);
        return layout.IndexAt(line, (point.X - LeftOf(line)) / shownSize, value.Length, out ahead);
    }

    /// <summary>Moves a caret by one character to the left or right. Returns false if its line ends there.</summary>
    internal bool Step(ref int index, ref bool ahead, bool right)
    {
        Settle();
        return layout.Step(ref index, ref ahead, right, value.Length);
    }

    /// <summary>True when this is the text of an input field, and a part of it is read from right to left.</summary>
    internal bool IsMixed
    {
        get
        {
            Settle();
            return layout.Mixed;
        }
    }

    /// <summary>True when the line that contains the given index is read from right to left.</summary>
    internal bool IsLineFromRight(int index)
    {
        Settle();
        return layout.IsLineFromRight(index);
    }

    /// <summary>The first index of the line that contains the given index.</summary>
    public int LineStart(int index)
    {
        Settle();
        return layout.LineStart(index);
    }

    /// <summary>The last index of the line that contains the given index.</summary>
    public int LineEnd(int index)
    {
        Settle();
        return layout.LineEnd(index, value.Length);
    }

    /// <summary>Fills the list with the boxes behind the characters from start to end (exclusive): one for each unbroken piece of a line.</summary>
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
}
