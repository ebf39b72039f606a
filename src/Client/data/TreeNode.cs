using System.Globalization;

namespace Quorvel.Client;

/// <summary>
/// What the two node classes of the game's data trees have in common: seven types, named fields in a fixed order, and whole 64-bit numbers.
/// Code that changes a node's children holds the node's lock. Code that reads them needs no lock.
/// </summary>
public abstract class TreeNode
{
    public enum Type { NULL, STRING, NUMBER, OBJECT, ARRAY, BOOL, BAKED }

    public delegate void FieldNotFound(string name);

    /// <summary>Deeper levels aren't printed.</summary>
    public const int MAX_DEPTH = 100;

    /// <summary>How many seconds printing may take in each frame, if a tree is printed over several frames.</summary>
    public const float maxFrameTime = 0.008f;

    public const string INFINITY = "\"INFINITY\"";
    public const string NEGINFINITY = "\"NEGINFINITY\"";
    public const string NaN = "\"NaN\"";
    public const string WHITESPACE = " \r\n\t\uFEFF\t";

    internal string? _str;
    internal long _n;
    internal bool _b;
    internal bool server;
    internal Slot[]? slots;
    internal int count;
    internal FieldNames? names;

    public Type type { get; internal set; }

    /// <summary>Whether the number was given as a whole number, and not rounded from a fraction.</summary>
    public bool useInt { get; internal set; }

    public object xlock => this;

    public bool isContainer => type is Type.OBJECT or Type.ARRAY;
    public bool IsNull => type == Type.NULL;
    public bool IsString => type == Type.STRING;
    public bool IsNumber => type == Type.NUMBER;
    public bool IsBool => type == Type.BOOL;
    public bool IsArray => type == Type.ARRAY;
    public bool IsObject => type is Type.OBJECT or Type.BAKED;

    /// <summary>The number of children, or -1 for a node that has never been an object or an array.</summary>
    public int Count => slots == null ? -1 : count;

    public float f => _n;

    /// <summary>The names of an object's fields in order, or an empty list for other types.</summary>
    public FieldNames keys => names ?? FieldNames.None;

    public static bool operator ==(TreeNode? a, TreeNode? b) => b is null ? a is null || a.IsNull : ReferenceEquals(a, b);
    public static bool operator !=(TreeNode? a, TreeNode? b) => !(a == b);
    public static bool operator ==(TreeNode? a, object? b) => b is null ? a is null || a.IsNull : ReferenceEquals(a, b);
    public static bool operator !=(TreeNode? a, object? b) => !(a == b);

    /// <summary>False for a missing node and for a node of the type NULL.</summary>
    public static implicit operator bool(TreeNode? node) => node != null;

    public abstract override bool Equals(object? obj);
    public override int GetHashCode() => base.GetHashCode();

    /// <summary>The key that masks stored numbers; 0 leaves them plain.</summary>
    internal virtual long Key => 0;

    /// <summary>Makes an empty node that can become a child of this one: it has the same class and the same mask.</summary>
    internal abstract TreeNode NewChild();

    internal bool IsPlainLeaf => slots == null && type != Type.BAKED && (_str == null || IsString) && !IsShared;

    /// <summary>Whether the node is in several places of a tree, or in several trees.</summary>
    internal virtual bool IsShared => false;

    internal virtual void Joined(TreeNode child) { }
    internal virtual void Parted(TreeNode child) { }

    /// <summary>Called after a change in this node, with the name of the field that was added, replaced or removed, if any.</summary>
    internal virtual void Changed(string? name = null) { }

    /// <summary>Rounds a value to the nearest whole number. If two are equally near, the even one is taken: 0.5 becomes 0, and 1.5 becomes 2.</summary>
    internal static long Whole(double value) => checked((long)Math.Round(value, MidpointRounding.ToEven));

    internal Slot NumberSlot(long value, bool isWhole = true) => Slot.Of(value ^ Key, isWhole);
    internal Slot NumberSlot(double value) => NumberSlot(Whole(value), false);

    internal void Become(Type kind)
    {
        type = kind;
        if (isContainer) slots = [];
        if (kind == Type.OBJECT) names = FieldNames.None;
        _n = Key;
    }

    internal void Become(in Slot leaf)
    {
        (type, _str, _n, useInt, _b) = (leaf.Type, leaf.Text, leaf.Number, leaf.Whole, leaf.Truth);
    }

    /// <summary>The position of the first field of that name, or -1.</summary>
    internal int Find(string name)
    {
        if (!IsObject || names == null) return -1;
        var at = names.IndexOf(name);
        return at < count ? at : -1;
    }

    internal Slot FindSlot(string name)
    {
        var at = Find(name);
        var places = slots;
        return at >= 0 && at < places.Length ? places[at] : default;
    }

    internal TreeNode? ChildAt(int at)
    {
        var places = slots;
        if (places == null || (uint)at >= (uint)count || at >= places.Length) return null;
        return places[at].Node ?? (places[at].IsEmpty ? null : Unfold(at));
    }

    /// <summary>Makes a node for a leaf. Until now, the leaf's slot has held only a plain value.</summary>
    private TreeNode? Unfold(int at)
    {
        lock (xlock)
        {
            if (at >= count) return null;
            ref var slot = ref slots[at];
            if (slot.IsEmpty || slot.Node is not null) return slot.Node;
            var node = NewChild();
            node.Become(slot);
            slot.Value = node;
            return node;
        }
    }

    internal void Append(in Slot slot)
    {
        if (slots == null || count == slots.Length) Array.Resize(ref slots, Math.Max(4, count * 2));
        slots[count++] = slot;
        if (slot.Node is { } child) Joined(child);
    }

    internal void Append(string name, in Slot slot)
    {
        names = names.ToChange();
        names.Append(name ?? "");
        Append(slot);
    }

    private protected void Replace(int at, in Slot slot)
    {
        if (slots[at].Node is { } old) Parted(old);
        slots[at] = slot;
        if (slot.Node is { } child) Joined(child);
    }

    private protected void RemoveAt(int at)
    {
        Replace(at, default);
        slots.AsSpan((at + 1)..count).CopyTo(slots.AsSpan(at));
        slots[--count] = default;
        if (names == null) return;
        names = names.ToChange();
        names.RemoveAt(at);
    }

    private protected void BecomeArray()
    {
        (type, names) = (Type.ARRAY, null);
        slots ??= [];
    }

    private protected void BecomeObject()
    {
        // A baked object stays baked: it is printed as its text, no matter which fields are added later.
        if (type == Type.OBJECT || type == Type.BAKED && names != null) return;
        slots ??= [];
        if (names == null || type == Type.ARRAY)
        {
            var positions = new string[count];
            for (var i = 0; i < count; i++) positions[i] = i.ToString(CultureInfo.InvariantCulture);
            names = new FieldNames(positions, count);
        }
        type = Type.OBJECT;
    }

    private protected void Add(in Slot slot)
    {
        lock (xlock)
        {
            BecomeArray();
            Append(slot);
            Changed();
        }
    }

    internal void AddField(string name, in Slot slot)
    {
        lock (xlock)
        {
            BecomeObject();
            if (Find(name) < 0) Append(name, slot);
            Changed(name);
        }
    }

    internal void SetField(string name, in Slot slot)
    {
        lock (xlock)
        {
            var at = Find(name);
            if (at < 0 && slot.IsEmpty) return;
            if (at >= 0) Replace(at, slot);
            else
            {
                BecomeObject();
                Append(name, slot);
            }
            Changed(name);
        }
    }
}
