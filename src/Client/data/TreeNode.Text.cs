using System.Diagnostics;
using System.Text;

namespace Quorvel.Client;

/// <summary>Merging, comparison and the text form.</summary>
public abstract partial class TreeNode<T>
{
    /// <summary>Measures how much of the current frame <see cref="StringifyAsync"/> has used. All trees of the same class share it.</summary>
    private static readonly Stopwatch printWatch = new();

    /// <summary>
    /// Takes over the fields of another tree. Objects and arrays are merged, and other values are replaced. An array that is longer than this
    /// tree's own is ignored. The nodes aren't copied: afterwards, they belong to both trees.
    /// </summary>
    public void Merge(T obj) => MergeRecur((T)this, obj);

    public static void MergeRecur(T left, T right)
    {
        var pairs = new Queue<(T, T)>();
        pairs.Enqueue((left, right));
        while (pairs.TryDequeue(out var pair))
        {
            (left, right) = pair;
            if (left is null || right is null) continue;
            if (left.IsNull) left.Absorb(right);
            else if (left.type == Type.OBJECT && right.type == Type.OBJECT) MergeFields(left, right, pairs);
            else if (left.IsArray && right.IsArray && right.count <= left.count) MergeElements(left, right, pairs);
        }
    }

    private static void MergeFields(T left, T right, Queue<(T, T)> pairs)
    {
        for (var i = 0; i < right.count; i++)
        {
            var (name, child) = (right.names[i], right[i]);
            if (child is null) continue;
            if (!left.HasField(name)) left.AddField(name, child);
            else if (child.isContainer) pairs.Enqueue((left[name], child));
            else left.SetField(name, child);
        }
    }

    private static void MergeElements(T left, T right, Queue<(T, T)> pairs)
    {
        for (var i = 0; i < right.count; i++)
        {
            var child = right[i];
            if (child is null || left.slots[i].IsEmpty || left.slots[i].Type != child.type) continue;
            if (child.isContainer) pairs.Enqueue((left[i], child));
            else left[i] = child;
        }
    }

    /// <summary>Two trees are equal when they print the same.</summary>
    public bool Equals(T? obj)
    {
        if (obj is null || obj.IsNull) return IsNull;
        if (ReferenceEquals(this, obj)) return true;
        if (type == obj.type)
            switch (type)
            {
                case Type.NUMBER: return _n == obj._n;
                case Type.BOOL: return _b == obj._b;
                case Type.STRING: return _str.AsSpan().SequenceEqual(obj._str);
            }
        using var ours = TreePrinter.Print(this);
        using var theirs = TreePrinter.Print(obj);
        return ours.Text.SequenceEqual(theirs.Text);
    }

    /// <summary>A new tree that prints the same.</summary>
    public T Copy() => TreeCopier.Copy(this, new T());

    /// <summary>Turns the node into its text. Its fields can still be read, but later changes to them aren't printed.</summary>
    public void Bake()
    {
        if (type == Type.BAKED) return;
        str = ToString();
        type = Type.BAKED;
    }

    public override string ToString() => Print();
    public string ToString(bool pretty) => Print(pretty);

    /// <summary>The text form in borrowed memory, for trees whose text is long and only needed briefly.</summary>
    public TextBuffer ToBuffer() => TreePrinter.Print(this);

    public string Print(bool pretty = false)
    {
        using var output = TreePrinter.Print(this, pretty);
        return output.ToString();
    }

    /// <summary>
    /// The text for logs. Log a tree only in this form: it hides passwords and keys, and shows the plain numbers. The other forms show numbers
    /// as they are in memory, XORed with a secret key, so that every zero would reveal the key.
    /// </summary>
    public string ToLogString()
    {
        using var output = TreePrinter.Print(this, hideSecrets: true, plain: true);
        return output.ToString();
    }

    public void Stringify(int depth, StringBuilder builder, bool pretty = false)
    {
        using var output = TreePrinter.Print(this, pretty, depth: depth);
        builder.Append(output.Text);
    }

    /// <summary>Prints in steps, one per frame. Returns null for each step, and the text at the end.</summary>
    public IEnumerator<string> PrintAsync(bool pretty = false)
    {
        var text = new StringBuilder();
        printWatch.Restart();
        using var steps = StringifyAsync(0, text, pretty);
        while (steps.MoveNext()) yield return null;
        yield return text.ToString();
    }

    public IEnumerator<string> StringifyAsync(int depth, StringBuilder builder, bool pretty = false)
    {
        using var output = new TextBuffer();
        var printer = new TreePrinter(output, pretty, depth);
        printer.Begin(this);
        while (!printer.Run(printWatch))
        {
            printWatch.Reset();
            yield return null;
            printWatch.Start();
        }
        builder.Append(output.Text);
    }

    public IEnumerator<string> BakeAsync()
    {
        if (type == Type.BAKED) yield break;
        using var printing = PrintAsync();
        while (printing.MoveNext())
            if (printing.Current == null) yield return null;
            else str = printing.Current;
        type = Type.BAKED;
    }
}
