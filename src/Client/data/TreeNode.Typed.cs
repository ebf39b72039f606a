using System.Globalization;
using System.Runtime.CompilerServices;

namespace Quorvel.Client;

/// <summary>The operations that take or return nodes. All nodes of a tree have the same class.</summary>
public abstract partial class TreeNode<T> : TreeNode where T : TreeNode<T>, new()
{
    public delegate void GetFieldResponse(T obj);

    public NodeList<T> list => new(this);

    public string? str { get => _str; set { _str = value; Changed(); } }

    /// <summary>The number as it is stored: an <see cref="XSONObject"/> masks its numbers in memory.</summary>
    public long n { get => _n; set { _n = value; Changed(); } }

    public bool b { get => _b; set { _b = value; Changed(); } }

    public static T nullJO => new();
    public static T obj => Create(Type.OBJECT);
    public static T arr => Create(Type.ARRAY);

    public static T Create() => new();
    public static T Create(Type t) { var node = new T(); node.Become(t); return node; }
    public static T Create(bool val) => Leaf(Slot.Of(val));
    public static T CreateStringObject(string? val) => Leaf(Slot.Of(val));
    public static T StringObject(string? val) => CreateStringObject(val);
    public static T CreateBakedObject(string val) => new() { type = Type.BAKED, _str = val };
    public static T Create(Dictionary<string, string> dic) { var node = new T(); node.Fill(dic, Slot.Of); return node; }

    private static T Leaf(in Slot leaf) { var node = new T(); node.Become(leaf); return node; }

    private protected void Fill<V>(Dictionary<string, V> dic, Func<V, Slot> slot)
    {
        Become(Type.OBJECT);
        lock (xlock)
            foreach (var (key, value) in dic)
                Append(key, slot(value));
    }

    private protected void Fill(T[] objs)
    {
        Become(Type.ARRAY);
        foreach (var obj in objs) Append(Slot.Of(obj));
    }

    internal override TreeNode NewChild() => new T();

    // For an int or a Value, the compiler chooses the overload that takes a long, not the one that takes a float. So no bits are lost.
    public void Add(T? obj) { if (obj is not null) Add(Slot.Of(obj)); }
    public void Add(bool val) => Add(Slot.Of(val));
    public void Add(float val) => Add(NumberSlot(val));
    public void Add(double val) => Add(NumberSlot(val));
    public void Add(long val) => Add(NumberSlot(val));
    public void Add(string? str) => Add(Slot.Of(str));

    /// <summary>Adds a field at the end, unless the node already has a field of that name.</summary>
    public void AddField(string name, T? obj) { if (obj is not null) AddField(name, Slot.Of(obj)); }
    public void AddField(string name, bool val) => AddField(name, Slot.Of(val));
    public void AddField(string name, float val) => AddField(name, NumberSlot(val));
    public void AddField(string name, double val) => AddField(name, NumberSlot(val));
    public void AddField(string name, long val) => AddField(name, NumberSlot(val));
    public void AddField(string name, string? val) => AddField(name, Slot.Of(val));

    /// <summary>Replaces the field where it is, or adds it at the end. If the new node is null, an existing field keeps its name but loses its value.</summary>
    public void SetField(string name, T? obj) => SetField(name, Slot.Of(obj));
    public void SetField(string name, bool val) => SetField(name, Slot.Of(val));
    public void SetField(string name, float val) => SetField(name, NumberSlot(val));
    public void SetField(string name, double val) => SetField(name, NumberSlot(val));
    public void SetField(string name, long val) => SetField(name, NumberSlot(val));
    public void SetField(string name, string? val) => SetField(name, Slot.Of(val));

    /// <summary>Copies a field from another tree, and fails if that tree lacks it.</summary>
    internal void CopyField(T from, string name) =>
        SetField(name, from.FindSlot(name) is { IsEmpty: false } slot ? TreeCopier.Clone(slot, from, (T)this) : throw new KeyNotFoundException(name));

    public void RemoveField(string name)
    {
        lock (xlock)
        {
            var at = Find(name);
            if (at < 0) return;
            RemoveAt(at);
            Changed(name);
        }
    }

    /// <summary>Removes an element of an array, even if the element is empty.</summary>
    public void RemoveElement(int at)
    {
        lock (xlock)
        {
            if (!IsArray || (uint)at >= (uint)count) return;
            RemoveAt(at);
            Changed();
        }
    }

    public bool HasField(string name) => Find(name) >= 0;
    public bool HasFields(string[] names) => IsObject && Array.TrueForAll(names, HasField);

    public T? GetField(string name) => Unsafe.As<T>(ChildAt(Find(name)));

    /// <summary>
    /// A field that every undamaged tree has. If it is missing, this throws an exception. Older records and data from
    /// devices may lack any field: use the other operations for them.
    /// </summary>
    public T Must(string name) => GetField(name) ?? throw new KeyNotFoundException(name);

    public void GetField(string name, GetFieldResponse? response, FieldNotFound? fail = null)
    {
        if (response != null && HasField(name)) response(GetField(name));
        else fail?.Invoke(name);
    }

    public bool GetField(ref bool field, string name, bool fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref double field, string name, double fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref int field, string name, int fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref long field, string name, long fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref uint field, string name, uint fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref string field, string name, string fallback) { field = fallback; return GetField(ref field, name); }

    public bool GetField(ref bool field, string name, FieldNotFound? fail = null) => Read(ref field, name, fail, slot => slot.Truth, inBaked: false);
    public bool GetField(ref double field, string name, FieldNotFound? fail = null) => Read(ref field, name, fail, slot => slot.Stored, inBaked: false);
    public bool GetField(ref int field, string name, FieldNotFound? fail = null) => Read(ref field, name, fail, slot => unchecked((int)slot.Stored));
    public bool GetField(ref long field, string name, FieldNotFound? fail = null) => Read(ref field, name, fail, slot => slot.Stored);
    public bool GetField(ref uint field, string name, FieldNotFound? fail = null) => Read(ref field, name, fail, slot => unchecked((uint)slot.Stored));
    public bool GetField(ref string field, string name, FieldNotFound? fail = null) => Read(ref field, name, fail, slot => slot.Text);

    private bool Read<V>(ref V field, string name, FieldNotFound fail, Func<Slot, V> value, bool inBaked = true)
    {
        if (inBaked || type == Type.OBJECT)
        {
            var slot = FindSlot(name);
            if (!slot.IsEmpty)
            {
                field = value(slot);
                return true;
            }
        }
        fail?.Invoke(name);
        return false;
    }

    public T? this[int index]
    {
        get => Unsafe.As<T>(ChildAt(index));
        set
        {
            if (slots == null || (uint)index >= (uint)count) return;
            lock (xlock) Replace(index, Slot.Of(value));
            Changed(type == Type.OBJECT ? names[index] : null);
        }
    }

    public T? this[string name] { get => GetField(name); set => SetField(name, value); }

    public void Clear()
    {
        lock (xlock)
        {
            for (var i = 0; i < count; i++) Replace(i, default);
            count = 0;
            if (names != null) names = FieldNames.None;
            (type, _str, _n, _b) = (Type.NULL, "", 0, false);
        }
        Changed();
    }

    /// <summary>Adds the children of another node to this one, and takes over its value and type. The other node doesn't change.</summary>
    public void Absorb(T? obj)
    {
        if (obj is null) return;
        T[] children = [.. obj.list];
        lock (xlock)
        {
            if (obj.names != null) BecomeObject();
            else if (obj.slots != null) BecomeArray();
            for (var i = 0; i < children.Length; i++)
                if (obj.names != null) Append(obj.names[i], Slot.Of(children[i]));
                else Append(Slot.Of(children[i]));
            (_str, _n, useInt, _b, type) = (obj._str, obj._n ^ obj.Key ^ Key, obj.useInt, obj._b, obj.type);
            Changed();
        }
    }

    /// <summary>The texts, numbers and booleans of an object, with the names of their fields as keys. Null if this node isn't an object.</summary>
    public Dictionary<string, string>? ToDictionary()
    {
        if (type != Type.OBJECT) return null;
        var result = new Dictionary<string, string>(count);
        for (var i = 0; i < count; i++)
            if (slots[i].Type is Type.STRING) result.Add(names[i], slots[i].Text);
            else if (slots[i].Type is Type.NUMBER) result.Add(names[i], slots[i].Stored.ToString(CultureInfo.InvariantCulture));
            else if (slots[i].Type is Type.BOOL) result.Add(names[i], slots[i].Truth ? "True" : "False");
        return result;
    }
}
