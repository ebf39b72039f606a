using System.Globalization;
using System.Numerics;

namespace Quorvel.Client;

/// <summary>
/// Reads a tree from its text in one pass, without recursion. What can't be read becomes a null node or is left out, and a text that ends too early gives a
/// partial tree. Escape sequences stay as they are written. Only a number that doesn't fit in 64 bits raises an error.
/// </summary>
internal ref struct TreeParser
{
    /// <summary>An array or object whose text is being read.</summary>
    private struct Frame
    {
        public TreeNode Node;
        public bool IsObject;
        public int MaxDepth;

        /// <summary>
        /// The number of open brackets inside the container, or -1 after its closing bracket. Its frame is
        /// kept until a comma or the closing bracket of the outer container follows.
        /// </summary>
        public int Depth;

        /// <summary>Where the text of the current element starts.</summary>
        public int Start;

        public string Key;
        public bool AfterColon;

        /// <summary>Where the container's elements begin in the list of all finished elements.</summary>
        public int First;

        /// <summary>Whether a number inside doesn't fit in 64 bits. That is an error, unless this container is dropped.</summary>
        public bool Overflow;

        /// <summary>The names of the last object read at this level: the next object often has the same names.</summary>
        public FieldNames Model;
    }

    private readonly ReadOnlySpan<char> text;
    private readonly long key;
    private readonly bool storeExcessLevels;
    private readonly string[] known;

    private Frame[] frames = new Frame[8];
    private int top = -1;
    private Slot[] slots;
    private string[] names;
    private int count;

    private TreeParser(ReadOnlySpan<char> text, long key, bool storeExcessLevels)
    {
        this.text = text;
        this.key = key;
        this.storeExcessLevels = storeExcessLevels;
        var size = Math.Clamp(text.Length / 64, 8, 4096);
        known = new string[BitOperations.RoundUpToPowerOf2((uint)size)];
        slots = new Slot[size];
        names = new string[size];
    }

    /// <summary>Fills a new node from its text, and masks the numbers with the key.</summary>
    /// <param name="maxDepth">How many levels below the node's own elements to read. With -1, the node stays empty; with -2, all levels are read.</param>
    /// <param name="storeExcessLevels">With a maxDepth of -1, keeps the node's elements as unread texts.</param>
    /// <param name="strict">Whether to read only objects and arrays. The node stays null if the text is anything else.</param>
    public static void Read(TreeNode node, ReadOnlySpan<char> source, long key, int maxDepth = -2, bool storeExcessLevels = false, bool strict = false)
    {
        var text = source.Trim(TreeNode.WHITESPACE);
        if (text.IsEmpty) return;
        if (text[0] is '[' or '{')
        {
            var parser = new TreeParser(text, key, storeExcessLevels);
            parser.Push(node, 0, maxDepth);
            parser.Run();
            parser.FinishFirst();
        }
        else if (!strict)
        {
            if (!TryLeaf(text, key, out var leaf)) throw new OverflowException("A number doesn't fit in 64 bits.");
            node.Become(leaf);
        }
    }

    private void Run()
    {
        ref var f = ref frames[0];
        for (var i = 1; i < text.Length; i++)
        {
            var c = text[i];
            switch (c)
            {
                case ' ' or '\r' or '\n' or '\t' or '\uFEFF':
                    break;

                case '\\':
                    i++;
                    break;

                case '"':
                    if (f.Depth < 0) f = ref DropInObject(ref f);
                    if (f.Depth == 0 && f.IsObject) f.Start = i;
                    var close = EndOfQuotes(i + 1);
                    if (close == text.Length) return;
                    if (f.Depth == 0) Quoted(ref f, i, close);
                    i = close;
                    if (f.Depth < 0) EndElement(ref f, i);
                    break;

                case ':':
                    if (f.Depth < 0) f = ref DropInObject(ref f);
                    if (f.Depth == 0 && f.IsObject) (f.Start, f.AfterColon) = (i + 1, true);
                    else if (f.Depth < 0) EndElement(ref f, i);
                    break;

                case '[' or '{':
                    if (f.Depth == 0 && f.MaxDepth != -1 && StartsAt(ref f, i))
                    {
                        f.Depth = 1;
                        Push(f.Node.NewChild(), i, f.MaxDepth < -1 ? -2 : f.MaxDepth - 1);
                        f = ref frames[top];
                    }
                    else if (++f.Depth < 0) EndElement(ref f, i);
                    break;

                case ',':
                    if (f.Depth < 0 && top > 0) f = ref Attach(i, 0);
                    else if (f.Depth <= 0) EndElement(ref f, i);
                    break;

                case ']' or '}':
                    if (f.Depth < 0 && top > 0) f = ref Attach(i, -1);
                    else if (--f.Depth < 0) EndElement(ref f, i);
                    break;

                default:
                    if (f.Depth < 0) EndElement(ref f, i);
                    else if (f.Depth == 0 && (char.IsAsciiDigit(c) || c == '-') && StartsAt(ref f, i)) i = Digits(ref f, i);
                    break;
            }
        }
    }

    private readonly int EndOfQuotes(int from)
    {
        while (from < text.Length)
        {
            var at = text[from..].IndexOfAny('"', '\\');
            if (at < 0) break;
            if (text[from + at] == '"') return from + at;
            from += at + 2;
        }
        return text.Length;
    }

    private readonly bool EndsAt(int i) => i < text.Length && text[i] is ',' or ']' or '}';

    /// <summary>Whether only blanks are between the element's start and this position.</summary>
    private readonly bool StartsAt(ref Frame f, int i)
    {
        while (f.Start < i && TreeNode.WHITESPACE.Contains(text[f.Start])) f.Start++;
        return f.Start == i;
    }

    /// <summary>Handles a quoted text at the container's own level: the name of a field or, in most other cases, a whole element.</summary>
    private void Quoted(ref Frame f, int open, int close)
    {
        if (f.IsObject && !f.AfterColon) f.Key = Name(ref f, text[(open + 1)..close]);
        else if (f.MaxDepth != -1 && EndsAt(close + 1) && StartsAt(ref f, open))
        {
            Add(ref f, IsWord(text[open..(close + 1)]) ? Slot.Of(key, false) : Slot.Of(Known(text[(open + 1)..close])));
            f.Start = close + 1;
        }
    }

    /// <summary>Reads a plain whole number at once. Any other number is read when its element ends.</summary>
    private int Digits(ref Frame f, int i)
    {
        if (f.MaxDepth == -1) return i;
        var at = text[i] == '-' ? i + 1 : i;
        var first = at;
        long value = 0;
        for (; at < text.Length && char.IsAsciiDigit(text[at]) && at - first < 18; at++) value = value * 10 + (text[at] - '0');
        if (at == first || !EndsAt(at)) return i;
        Add(ref f, Slot.Of((first > i ? -value : value) ^ key, true));
        f.Start = at;
        return at - 1;
    }

    private void EndElement(ref Frame f, int end)
    {
        var element = end > f.Start ? text[f.Start..end].Trim(TreeNode.WHITESPACE) : default;
        (f.Start, f.AfterColon) = (end + 1, false);
        if (element.IsEmpty) return;
        if (f.MaxDepth == -1)
        {
            if (storeExcessLevels && top == 0) Add(ref f, Slot.Of(Made(f.Node.NewChild(), TreeNode.Type.BAKED, element.ToString())));
        }
        // Text that follows a closed container and starts with a bracket is read as an empty container.
        else if (element[0] is '[' or '{') Add(ref f, Slot.Of(Made(f.Node.NewChild(), Kind(element[0]))));
        else if (TryLeaf(element, key, out var leaf)) Add(ref f, leaf);
        else f.Overflow = true;
    }

    private static TreeNode.Type Kind(char bracket) => bracket == '[' ? TreeNode.Type.ARRAY : TreeNode.Type.OBJECT;

    private static TreeNode Made(TreeNode node, TreeNode.Type type, string text = null)
    {
        node.Become(type);
        node._str = text;
        return node;
    }

    private void Add(ref Frame f, in Slot slot)
    {
        if (count == slots.Length)
        {
            Array.Resize(ref slots, count * 2);
            Array.Resize(ref names, count * 2);
        }
        slots[count] = slot;
        names[count++] = f.Key;
    }

    private void Push(TreeNode node, int at, int maxDepth)
    {
        if (top == frames.Length - 1) Array.Resize(ref frames, frames.Length * 2);
        node.Become(Kind(text[at]));
        ref var f = ref frames[++top];
        f = new Frame { Node = node, IsObject = node.IsObject, MaxDepth = maxDepth, Start = at + 1, Key = "", First = count, Model = f.Model };
    }

    /// <summary>Adds the innermost container, which is complete, to the container around it.</summary>
    private ref Frame Attach(int end, int depth)
    {
        ref var child = ref frames[top--];
        ref var f = ref frames[top];
        Finish(ref child);
        f.Overflow |= child.Overflow;
        (f.Depth, f.Start, f.AfterColon) = (depth, end + 1, false);
        Add(ref f, Slot.Of(child.Node));
        return ref f;
    }

    /// <summary>In an object, drops a container that has just been closed, because a quoted text or a colon follows it instead of a comma.</summary>
    private ref Frame DropInObject(ref Frame closed)
    {
        if (top == 0 || !frames[top - 1].IsObject) return ref closed;
        count = closed.First;
        ref var f = ref frames[--top];
        f.Depth = 0;
        return ref f;
    }

    private void FinishFirst()
    {
        if (top > 0) count = frames[1].First;
        if (frames[0].Overflow) throw new OverflowException("A number doesn't fit in 64 bits.");
        Finish(ref frames[0]);
    }

    private void Finish(ref Frame f)
    {
        var own = count - f.First;
        if (own > 0)
        {
            f.Node.slots = slots.AsSpan(f.First, own).ToArray();
            f.Node.count = own;
            if (f.IsObject) f.Node.names = Names(ref f, names.AsSpan(f.First, own));
        }
        count = f.First;
    }

    private static FieldNames Names(ref Frame f, ReadOnlySpan<string> own)
    {
        if (f.Model?.Is(own) == true) f.Model.Shared = true;
        else f.Model = new FieldNames(own.ToArray(), own.Length);
        return f.Model;
    }

    private readonly string Name(ref Frame f, ReadOnlySpan<char> name)
    {
        var at = count - f.First;
        return at < f.Model?.Count && name.SequenceEqual(f.Model[at]) ? f.Model[at] : Known(name);
    }

    /// <summary>Short texts come up again and again, so a table keeps the latest ones for reuse.</summary>
    private readonly string Known(ReadOnlySpan<char> word)
    {
        if (word.Length > 24) return new string(word);
        ref var last = ref known[FieldNames.Hash(word) & (uint)(known.Length - 1)];
        return last != null && word.SequenceEqual(last) ? last : last = new string(word);
    }

    private static bool TryLeaf(ReadOnlySpan<char> text, long key, out Slot leaf)
    {
        leaf = Slot.Null;
        if (text[0] == '"') leaf = IsWord(text) ? Slot.Of(key, false) : Slot.Of(text.Length < 2 ? "" : new string(text[1..^1]));
        else if (text.Equals("true", StringComparison.OrdinalIgnoreCase)) leaf = Slot.True;
        else if (text.Equals("false", StringComparison.OrdinalIgnoreCase)) leaf = Slot.False;
        else return TryNumber(text, key, ref leaf);
        return true;
    }

    /// <summary>Whether the text is one of the three words for infinity and not-a-number. All of them are read as 0.</summary>
    private static bool IsWord(ReadOnlySpan<char> text) => text is TreeNode.INFINITY or TreeNode.NEGINFINITY or TreeNode.NaN;

    private static bool TryNumber(ReadOnlySpan<char> text, long key, ref Slot leaf)
    {
        var isWhole = !text.Contains('.');
        if (isWhole && long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var whole))
        {
            leaf = Slot.Of(whole ^ key, true);
            return true;
        }
        // double.TryParse also accepts words for infinity and not-a-number, which aren't numbers here.
        if (text.ContainsAny('n', 'N') || !double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value)) return true;
        value = Math.Round(value, MidpointRounding.ToEven);
        if (value is < long.MinValue or >= -(double)long.MinValue || isWhole && !text.ContainsAny('e', 'E')) return false;
        if (!isWhole) leaf = Slot.Of((long)value ^ key, false);
        return true;
    }
}
