using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;

namespace Quorvel.Client;

/// <summary>
/// A node of the trees that the game itself works on, such as the player database. Numbers are masked in memory. Each change to a
/// node also marks its part of the database as changed.
/// </summary>
public sealed partial class XSONObject : TreeNode<XSONObject>
{
    public delegate void AddXSONContents(XSONObject self);

    public bool isString => IsString;

    public XSONObject() { }
    public XSONObject(Type t) => Become(t);
    public XSONObject(bool b) => Become(Slot.Of(b));
    public XSONObject(double d) => Become(NumberSlot(d));
    public XSONObject(float f) => Become(NumberSlot(f));
    [OverloadResolutionPriority(1)] public XSONObject(long l) => Become(NumberSlot(l));
    public XSONObject(Dictionary<string, string> dic) => Fill(dic, Slot.Of);
    public XSONObject(Dictionary<string, XSONObject> dic) => Fill(dic, Slot.Of);
    public XSONObject(AddXSONContents content) => content(this);
    public XSONObject(XSONObject[] objs) => Fill(objs);
    public XSONObject(string str) => TreeParser.Read(this, str, Key);

    /// <summary>Sets the server's key, which all trees from the server share. Then reads a tree, and masks its numbers with that key.</summary>
    public XSONObject(string str, long sKey)
    {
        svrkey = sKey;
        server = true;
        TreeParser.Read(this, str, Key);
    }

    // The numbers of the new nodes are masked with the same key as this node's.
    public XSONObject Create(float val) => Create(NumberSlot(val));
    public XSONObject Create(double val) => Create(NumberSlot(val));
    public XSONObject Create(long val) => Create(NumberSlot(val));
    public static XSONObject Create(AddXSONContents content) => new(content);

    private XSONObject Create(in Slot number)
    {
        var node = new XSONObject { server = server };
        node.Become(number);
        return node;
    }

    public static XSONObject Create(string val, bool svr, int maxDepth = -2, bool storeExcessLevels = false, bool strict = false)
    {
        var node = new XSONObject { server = svr };
        TreeParser.Read(node, val, node.Key, maxDepth, storeExcessLevels, strict);
        return node;
    }

    public void Add(AddXSONContents content) => Add(Create(content));
    public void AddField(string name, AddXSONContents content) => AddField(name, Create(content));

    /// <summary>Appends the children of another node to this one's.</summary>
    public void AbsorbArray(XSONObject obj)
    {
        if (obj is null) return;
        XSONObject[] children = [.. obj.list];
        lock (xlock)
            foreach (var child in children)
                Append(Slot.Of(child));
    }

    /// <summary>Removes the first element that equals the given node.</summary>
    public void Remove(XSONObject obj)
    {
        if (obj is null || !IsArray) return;
        lock (xlock)
        {
            for (var i = 0; i < count && !obj.IsNull; i++)
            {
                if (slots[i].IsEmpty || !obj.Equals((XSONObject)ChildAt(i))) continue;
                RemoveAt(i);
                break;
            }
            Changed();
        }
    }

    public void Remove(string str) => Remove(CreateStringObject(str));

    /// <summary>The text of <see cref="ToBSONObject"/>, made without building that tree.</summary>
    internal TextBuffer PrintPlain() => TreePrinter.Print(this, plain: true);

    internal string ToPlainString()
    {
        using var text = PrintPlain();
        return text.ToString();
    }

    public BSONObject ToBSONObject() => TreeCopier.Copy(this, new BSONObject());
    public XSONObject deepClone() => TreeCopier.Clone(this, new XSONObject { path = path });

    public byte[] toBinary() => TreeBinary.Write(this, path);

    public static XSONObject binaryToObject(byte[] binaryData)
    {
        var node = TreeBinary.Read<XSONObject>(binaryData, out var path);
        if (node is not null) node.path = path;
        return node;
    }

    public override bool Equals(object? obj) => obj switch
    {
        null => IsNull,
        XSONObject other => !other.IsNull && !IsNull && Equals(other),
        _ => throw new InvalidCastException($"A tree can't be compared with a {obj.GetType().Name}"),
    };

    public override int GetHashCode()
    {
        using var printed = TreePrinter.Print(this);
        return string.GetHashCode(printed.Text);
    }

    public static string RemoveDiacritics(string text) =>
        string.Concat(text.Normalize(NormalizationForm.FormD).Where(c => CharUnicodeInfo.GetUnicodeCategory(c) != UnicodeCategory.NonSpacingMark))
            .Normalize(NormalizationForm.FormC);
}
