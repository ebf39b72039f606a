using System.Globalization;
using System.Text;

namespace Quorvel.Client;

/// <summary>What the two node classes of the game's data trees have in common.</summary>
public abstract class TreeNode<T> where T : TreeNode<T>, new()
{
    public enum Type { NULL, STRING, NUMBER, OBJECT, ARRAY, BOOL, BAKED }

    public delegate void FieldNotFound(string name);
    public delegate void GetFieldResponse(T obj);

    public const int MAX_DEPTH = 100;
    public const float maxFrameTime = 0.008f;
    public const string INFINITY = "\"INFINITY\"";
    public const string NEGINFINITY = "\"NEGINFINITY\"";
    public const string NaN = "\"NaN\"";
    public static readonly char[] WHITESPACE = [' ', '\r', '\n', '\t', '\uFEFF', '\t'];

    private List<T> children;
    private List<string> names;
    private string text;
    private long number;
    private bool truth;

    public Type type { get; protected set; }
    public bool useInt { get; protected set; }
    public object xlock => this;

    /// <summary>The children in order; empty for a node that has none.</summary>
    public NodeList<T> list => new(this);
    public IReadOnlyList<string> keys => names ?? (IReadOnlyList<string>)[];

    public string str { get => text; set { text = value; Changed(); } }
    public long n { get => number; set { number = value; Changed(); } }
    public bool b { get => truth; set { truth = value; Changed(); } }
    public float f => number;

    public bool isContainer => type is Type.OBJECT or Type.ARRAY;
    public bool IsNull => type == Type.NULL;
    public bool IsString => type == Type.STRING;
    public bool IsNumber => type == Type.NUMBER;
    public bool IsBool => type == Type.BOOL;
    public bool IsArray => type == Type.ARRAY;
    public bool IsObject => type is Type.OBJECT or Type.BAKED;
    public int Count => children?.Count ?? -1;

    public static T nullJO => new();
    public static T obj => Create(Type.OBJECT);
    public static T arr => Create(Type.ARRAY);

    protected virtual void Changed() { }
    protected virtual void Joined(T child, string name) { }
    protected virtual long Mask(long value) => value;
    protected abstract T Number(long value, bool whole);

    private T Self => (T)this;

    protected void Become(Type kind)
    {
        type = kind;
        if (kind is Type.OBJECT or Type.ARRAY) children = [];
        if (kind == Type.OBJECT) names = [];
        number = Mask(0);
    }

    protected void BecomeNumber(long value, bool whole) => (type, number, useInt) = (Type.NUMBER, Mask(value), whole);
    protected void BecomeBool(bool value) => (type, truth) = (Type.BOOL, value);

    protected void BecomeFields<V>(Dictionary<string, V> dic, Func<V, T> node)
    {
        Become(Type.OBJECT);
        foreach (var (key, value) in dic) { names.Add(key); children.Add(node(value)); }
    }

    protected void BecomeArray(T[] objs) { Become(Type.ARRAY); children.AddRange(objs); }

    public static T Create() => new();
    public static T Create(Type t) { var node = new T(); node.Become(t); return node; }
    public static T Create(bool val) { var node = new T(); node.BecomeBool(val); return node; }
    public static T CreateStringObject(string val) => new() { type = Type.STRING, text = val };
    public static T StringObject(string val) => CreateStringObject(val);
    public static T CreateBakedObject(string val) => new() { type = Type.BAKED, text = val };
    public static T Create(Dictionary<string, string> dic) { var node = new T(); node.BecomeFields(dic, CreateStringObject); return node; }

    /// <summary>A fractional value as the nearest whole number, halves to the even one.</summary>
    protected static long Whole(double value) => checked((long)Math.Round(value, MidpointRounding.ToEven));

    public T this[int index]
    {
        get => children != null && (uint)index < (uint)children.Count ? children[index] : null;
        set
        {
            if (children == null || (uint)index >= (uint)children.Count) return;
            children[index] = value;
            if (value is not null) Joined(value, "0");
            Changed();
        }
    }

    public T this[string name] { get => GetField(name); set => SetField(name, value); }

    private int IndexOf(string name) => IsObject && names != null ? names.IndexOf(name) : -1;

    public void Add(T obj)
    {
        if (obj is null) return;
        lock (xlock)
        {
            type = Type.ARRAY;
            names = null;
            (children ??= []).Add(obj);
            Joined(obj, "0");
            Changed();
        }
    }

    public void Add(bool val) => Add(Create(val));
    public void Add(float val) => Add(Number(Whole(val), false));
    public void Add(double val) => Add(Number(Whole(val), false));
    public void Add(int val) => Add(Number(val, true));
    public void Add(long val) => Add(Number(val, true));
    public void Add(Value val) => Add(Number(val, true));
    public void Add(string str) => Add(CreateStringObject(str));

    public void AddField(string name, T obj)
    {
        if (obj is null) return;
        lock (xlock)
        {
            BecomeObject();
            if (IndexOf(name) < 0) Append(name, obj);
            Changed();
        }
    }

    public void AddField(string name, bool val) => AddField(name, Create(val));
    public void AddField(string name, float val) => AddField(name, Number(Whole(val), false));
    public void AddField(string name, double val) => AddField(name, Number(Whole(val), false));
    public void AddField(string name, int val) => AddField(name, Number(val, true));
    public void AddField(string name, long val) => AddField(name, Number(val, true));
    public void AddField(string name, Value val) => AddField(name, Number(val, true));
    public void AddField(string name, string val) => AddField(name, CreateStringObject(val));

    public void SetField(string name, T obj)
    {
        lock (xlock)
        {
            var at = IndexOf(name);
            if (at >= 0) { children[at] = obj; if (obj is not null) Joined(obj, name); }
            else if (obj is null) return;
            else { BecomeObject(); Append(name, obj); }
            Changed();
        }
    }

    public void SetField(string name, bool val) => SetField(name, Create(val));
    public void SetField(string name, float val) => SetField(name, Number(Whole(val), false));
    public void SetField(string name, double val) => SetField(name, Number(Whole(val), false));
    public void SetField(string name, int val) => SetField(name, Number(val, true));
    public void SetField(string name, long val) => SetField(name, Number(val, true));
    public void SetField(string name, Value val) => SetField(name, Number(val, true));
    public void SetField(string name, string val) => SetField(name, CreateStringObject(val));

    private void BecomeObject()
    {
        if (type == Type.OBJECT) return;
        children ??= [];
        if (names == null || type == Type.ARRAY) names = [.. children.Select((_, i) => i.ToString(CultureInfo.InvariantCulture))];
        type = Type.OBJECT;
    }

    private void Append(string name, T obj)
    {
        names.Add(name);
        children.Add(obj);
        Joined(obj, name);
    }

    public void RemoveField(string name)
    {
        lock (xlock)
        {
            var at = IndexOf(name);
            if (at < 0) return;
            names.RemoveAt(at);
            children.RemoveAt(at);
            Changed();
        }
    }

    protected void RemoveFirst(Predicate<T> match)
    {
        var at = children.FindIndex(match);
        if (at >= 0) children.RemoveAt(at);
    }

    public bool HasField(string name) => IndexOf(name) >= 0;
    public bool HasFields(string[] names) => IsObject && names.All(HasField);

    public T GetField(string name)
    {
        var at = IndexOf(name);
        return at < 0 ? null : children[at];
    }

    public void GetField(string name, GetFieldResponse response, FieldNotFound fail = null)
    {
        if (response != null && HasField(name)) response(GetField(name));
        else fail?.Invoke(name);
    }

    private bool Find(string name, FieldNotFound fail, out T found)
    {
        found = GetField(name);
        if (found is not null) return true;
        fail?.Invoke(name);
        return false;
    }

    public bool GetField(ref bool field, string name, bool fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref double field, string name, double fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref int field, string name, int fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref long field, string name, long fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref uint field, string name, uint fallback) { field = fallback; return GetField(ref field, name); }
    public bool GetField(ref string field, string name, string fallback) { field = fallback; return GetField(ref field, name); }

    public bool GetField(ref bool field, string name, FieldNotFound fail = null) { if (!Find(name, fail, out var it)) return false; field = it.truth; return true; }
    public bool GetField(ref double field, string name, FieldNotFound fail = null) { if (!Find(name, fail, out var it)) return false; field = it.number; return true; }
    public bool GetField(ref int field, string name, FieldNotFound fail = null) { if (!Find(name, fail, out var it)) return false; field = (int)it.number; return true; }
    public bool GetField(ref long field, string name, FieldNotFound fail = null) { if (!Find(name, fail, out var it)) return false; field = it.number; return true; }
    public bool GetField(ref uint field, string name, FieldNotFound fail = null) { if (!Find(name, fail, out var it)) return false; field = (uint)it.number; return true; }
    public bool GetField(ref string field, string name, FieldNotFound fail = null) { if (!Find(name, fail, out var it)) return false; field = it.text; return true; }

    public void Clear()
    {
        type = Type.NULL;
        children?.Clear();
        names?.Clear();
        (text, number, truth) = ("", 0, false);
        Changed();
    }

    public void Absorb(T obj)
    {
        lock (xlock)
        {
            if (obj.children != null) (children ??= []).AddRange(obj.children);
            if (obj.names != null) (names ??= []).AddRange(obj.names);
            (text, number, useInt, truth, type) = (obj.text, obj.number, obj.useInt, obj.truth, obj.type);
            foreach (var child in list) if (child is not null) Joined(child, "0");
            Changed();
        }
    }

    public void AbsorbArray(T obj) { lock (xlock) children?.AddRange(obj.list); }

    public void Merge(T obj) => MergeRecur(Self, obj);

    public static void MergeRecur(T left, T right)
    {
        if (left.IsNull) { left.Absorb(right); return; }
        if (left.type == Type.OBJECT && right.type == Type.OBJECT)
            for (var i = 0; i < right.Count; i++)
            {
                var (name, child) = (right.names[i], right[i]);
                if (child is null) continue;
                if (!left.HasField(name)) left.AddField(name, child);
                else if (child.isContainer) MergeRecur(left[name], child);
                else left.SetField(name, child);
            }
        else if (left.IsArray && right.IsArray && right.Count <= left.Count)
            for (var i = 0; i < right.Count; i++)
            {
                if (left[i] is null || right[i] is null || left[i].type != right[i].type) continue;
                if (right[i].isContainer) MergeRecur(left[i], right[i]);
                else left[i] = right[i];
            }
    }

    public bool Equals(T obj) => obj is null || obj.IsNull ? IsNull : ToString() == obj.ToString();

    public static bool operator ==(TreeNode<T> a, TreeNode<T> b) => b is null ? a is null || a.IsNull : ReferenceEquals(a, b);
    public static bool operator !=(TreeNode<T> a, TreeNode<T> b) => !(a == b);
    public static bool operator ==(TreeNode<T> a, object b) => b is null ? a is null || a.IsNull : ReferenceEquals(a, b);
    public static bool operator !=(TreeNode<T> a, object b) => !(a == b);
    public static implicit operator bool(TreeNode<T> node) => node != null;
    public override bool Equals(object obj) => obj is null ? IsNull : !IsNull && Equals((T)obj);
    public override int GetHashCode() => ToString().GetHashCode();

    public Dictionary<string, string> ToDictionary()
    {
        if (type != Type.OBJECT) return null;
        var result = new Dictionary<string, string>();
        for (var i = 0; i < Count; i++)
            if (children[i] is { type: Type.STRING or Type.NUMBER or Type.BOOL } child)
                result.Add(names[i], child.IsString ? child.text : child.IsBool ? child.truth.ToString() : child.ToString());
        return result;
    }

    public void Bake()
    {
        if (type == Type.BAKED) return;
        str = ToString();
        type = Type.BAKED;
    }

    public string Print(bool pretty = false)
    {
        var builder = new StringBuilder();
        Stringify(0, builder, pretty);
        return builder.ToString();
    }

    public override string ToString() => Print();
    public string ToString(bool pretty) => Print(pretty);

    public void Stringify(int depth, StringBuilder builder, bool pretty = false)
    {
        if (depth > MAX_DEPTH) return;
        switch (type)
        {
            case Type.NULL: builder.Append("null"); break;
            case Type.STRING: builder.Append('"').Append(text).Append('"'); break;
            case Type.NUMBER: builder.Append(CultureInfo.InvariantCulture, $"{number}"); break;
            case Type.BOOL: builder.Append(truth ? "true" : "false"); break;
            case Type.BAKED: builder.Append(text); break;
            default: StringifyChildren(depth, builder, pretty); break;
        }
    }

    private void StringifyChildren(int depth, StringBuilder builder, bool pretty)
    {
        var written = false;
        builder.Append(IsArray ? '[' : '{');
        for (var i = 0; i < children.Count; i++)
        {
            if (children[i] is null || IsArray && children[i].IsNull) continue;
            if (written) builder.Append(',');
            if (pretty) builder.Append('\n').Append('\t', depth + 1);
            if (!IsArray) builder.Append('"').Append(names[i]).Append("\":");
            children[i].Stringify(depth + 1, builder, pretty);
            written = true;
        }
        if (pretty && written) builder.Append('\n').Append('\t', depth);
        builder.Append(IsArray ? ']' : '}');
    }

    /// <summary>Prints in steps, one a frame: empty items while the work goes on, then the text.</summary>
    public IEnumerator<string> PrintAsync(bool pretty = false) { yield return Print(pretty); }
    public IEnumerator<string> StringifyAsync(int depth, StringBuilder builder, bool pretty = false) { Stringify(depth, builder, pretty); yield break; }
    public IEnumerator<string> BakeAsync() { Bake(); yield break; }

    protected void Read(string source, int maxDepth, bool storeExcessLevels, bool strict)
    {
        var s = source?.Trim(WHITESPACE) ?? "";
        number = Mask(0);
        if (s == "" || strict && s[0] is not ('[' or '{') || s.Equals("null", StringComparison.OrdinalIgnoreCase)) return;
        if (s.Equals("true", StringComparison.OrdinalIgnoreCase)) BecomeBool(true);
        else if (s.Equals("false", StringComparison.OrdinalIgnoreCase)) BecomeBool(false);
        else if (s is INFINITY or NEGINFINITY or NaN) BecomeNumber(0, false);
        else if (s[0] == '"') (type, text) = (Type.STRING, s.Length < 2 ? "" : s[1..^1]);
        else if (s[0] is '[' or '{') ReadElements(s, maxDepth, storeExcessLevels);
        else ReadNumber(s);
    }

    private void ReadNumber(string s)
    {
        if (!s.Contains('.') && long.TryParse(s, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var whole)) BecomeNumber(whole, true);
        else if (double.TryParse(s, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) && Whole(value) is var rounded && s.Contains('.')) BecomeNumber(rounded, false);
    }

    private void ReadElements(string s, int maxDepth, bool storeExcessLevels)
    {
        Become(s[0] == '[' ? Type.ARRAY : Type.OBJECT);
        var isObject = type == Type.OBJECT;
        var (start, depth, quoted, afterColon, key) = (1, 0, false, false, "");
        for (var i = 1; i < s.Length; i++)
        {
            var c = s[i];
            if (WHITESPACE.Contains(c)) continue;
            if (c == '\\') { i++; continue; }
            if (c == '"' && !quoted)
            {
                quoted = true;
                if (depth == 0 && isObject) start = i;
                continue;
            }
            if (quoted && c != '"') continue;
            if (quoted)
            {
                if (depth == 0 && isObject && !afterColon) key = s[(start + 1)..i];
                quoted = false;
            }
            if (c == ':' && isObject && depth == 0) (start, afterColon) = (i + 1, true);
            if (c is '[' or '{') depth++;
            if (c is ']' or '}') depth--;
            if (depth >= 0 && (c != ',' || depth != 0)) continue;
            var element = s[start..i].Trim(WHITESPACE);
            (start, afterColon) = (i + 1, false);
            if (element == "" || maxDepth == -1 && !storeExcessLevels) continue;
            children.Add(maxDepth == -1 ? CreateBakedObject(element) : FromText(element, maxDepth < -1 ? -2 : maxDepth - 1));
            names?.Add(key);
        }
    }

    protected abstract T FromText(string text, int maxDepth);

    public byte[] toBinary() => Encoding.UTF8.GetBytes(ToString());
}
