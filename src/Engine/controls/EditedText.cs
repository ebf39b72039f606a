using System.Globalization;

namespace Quorvel.Engine;

/// <summary>
/// A text with a caret, a selection and undo. A place is an index into the text. It never splits what a reader sees as one character, such
/// as a letter with its accents or an emoji of several parts.
/// </summary>
internal sealed class EditedText
{
    private const int StepsKept = 100;

    private readonly List<Step> done = [];
    private readonly List<Step> undone = [];
    private EditKind lastEdit;

    private readonly record struct Step(string Value, int Caret, int Anchor);

    private enum EditKind
    {
        None,
        Typing,
        Deleting,
        Other,
    }

    public string Value { get; private set; } = "";

    public int Caret
    {
        get;
        private set => (field, Ahead) = (value, false);
    }

    /// <summary>
    /// Whether the caret is drawn next to the character after it, and not next to the one before it. Where text of two directions meets, these
    /// two characters can be far apart.
    /// </summary>
    public bool Ahead { get; private set; }

    /// <summary>The selection's fixed end. Its other end is the caret. Without a selection, both are at the same place.</summary>
    public int Anchor { get; private set; }

    public int Start => Math.Min(Caret, Anchor);

    public int End => Math.Max(Caret, Anchor);

    public string Selected => Value[Start..End];

    public static int Count(ReadOnlySpan<char> text)
    {
        var count = 0;
        for (; text.Length > 0; count++) text = text[StringInfo.GetNextTextElementLength(text)..];
        return count;
    }

    /// <summary>Sets a text that the player hasn't typed, so he can't undo it. If the caret was at the end, it moves to the new end.</summary>
    public void Reset(string value)
    {
        var atEnd = Caret == Value.Length;
        Value = value;
        Caret = Anchor = atEnd ? value.Length : Snap(Caret);
        done.Clear();
        undone.Clear();
        lastEdit = EditKind.None;
    }

    public void MoveTo(int place, bool select, bool ahead = false)
    {
        Caret = Snap(place);
        Ahead = ahead;
        if (!select) Anchor = Caret;
        lastEdit = EditKind.None;
    }

    public void Select(int from, int to)
    {
        (Anchor, Caret) = (Snap(from), Snap(to));
        lastEdit = EditKind.None;
    }

    /// <summary>Replaces the selection with a text, or with as much of it as the limit allows (0 for no limit).</summary>
    public bool Insert(string text, int limit)
    {
        text = Shorten(text, limit);
        if (text == "" && Start == End) return false;
        // Undo removes typed text word by word.
        var typing = Count(text) == 1 && !char.IsWhiteSpace(text[0]) && Start == End;
        Remember(typing ? EditKind.Typing : EditKind.Other);
        Replace(Start, End, text);
        return true;
    }

    /// <summary>Deletes the selection or, without one, what lies between the caret and the given place.</summary>
    public bool Delete(int to)
    {
        var (from, until) = Start != End ? (Start, End) : (Math.Min(Caret, to), Math.Max(Caret, to));
        if (from == until) return false;
        Remember(Start == End ? EditKind.Deleting : EditKind.Other);
        Replace(from, until, "");
        return true;
    }

    public bool Undo() => Travel(done, undone);

    public bool Redo() => Travel(undone, done);

    public int Next(int place) => place >= Value.Length ? Value.Length : place + StringInfo.GetNextTextElementLength(Value, place);

    public int Previous(int place)
    {
        var at = 0;
        while (at < place)
        {
            var next = Next(at);
            if (next >= place) break;
            at = next;
        }
        return at;
    }

    /// <summary>The nearest end of a word after the place.</summary>
    public int NextWord(int place)
    {
        while (place < Value.Length && Kind(place) == WordKind.Space) place = Next(place);
        return WordEnd(place);
    }

    /// <summary>The nearest start of a word before the place.</summary>
    public int PreviousWord(int place)
    {
        if (place > 0 && Kind(Previous(place)) == WordKind.Space) place = WordStart(Previous(place));
        return place == 0 ? 0 : WordStart(Previous(place));
    }

    /// <summary>Selects the word at a place, or the space between two words.</summary>
    public void SelectWord(int place)
    {
        if (place >= Value.Length) place = Previous(Value.Length);
        Select(WordStart(place), WordEnd(place));
    }

    private enum WordKind
    {
        Space,
        Letters,
        Signs,
    }

    private WordKind Kind(int place) =>
        char.IsWhiteSpace(Value[place]) ? WordKind.Space
        : char.IsLetterOrDigit(Value, place) || Value[place] is '_' or '\'' or '’' ? WordKind.Letters
        : WordKind.Signs;

    private int WordEnd(int place)
    {
        if (place >= Value.Length) return Value.Length;
        var kind = Kind(place);
        while (place < Value.Length && Kind(place) == kind) place = Next(place);
        return place;
    }

    private int WordStart(int place)
    {
        var (start, kind) = (0, WordKind.Space);
        for (var at = 0; at <= place && at < Value.Length; at = Next(at))
            if (Kind(at) != kind) (start, kind) = (at, Kind(at));
        return start;
    }

    private int Snap(int place)
    {
        if (place <= 0) return 0;
        if (place >= Value.Length) return Value.Length;
        var before = Previous(place);
        return Next(before) == place ? place : before;
    }

    private string Shorten(string text, int limit)
    {
        if (limit <= 0 || text == "" || Count(string.Concat(Value.AsSpan(0, Start), text, Value.AsSpan(End))) <= limit) return text;
        var room = limit - Count(Value.AsSpan(0, Start)) - Count(Value.AsSpan(End));
        var length = 0;
        for (; room > 0 && length < text.Length; room--) length += StringInfo.GetNextTextElementLength(text, length);
        return text[..length];
    }

    private void Replace(int from, int to, string text)
    {
        Value = string.Concat(Value.AsSpan(0, from), text, Value.AsSpan(to));
        Caret = from + text.Length;
        // The inserted text may have merged with the character after it.
        Caret = Anchor = Snap(Caret) == Caret ? Caret : Next(Snap(Caret));
    }

    private void Remember(EditKind kind)
    {
        undone.Clear();
        if (kind == lastEdit && kind != EditKind.Other) return;
        lastEdit = kind;
        if (done.Count == StepsKept) done.RemoveAt(0);
        done.Add(new Step(Value, Caret, Anchor));
    }

    private bool Travel(List<Step> from, List<Step> to)
    {
        if (from.Count == 0) return false;
        to.Add(new Step(Value, Caret, Anchor));
        var step = from[^1];
        from.RemoveAt(from.Count - 1);
        (Value, Caret, Anchor) = (step.Value, step.Caret, step.Anchor);
        lastEdit = EditKind.None;
        return true;
    }
}
