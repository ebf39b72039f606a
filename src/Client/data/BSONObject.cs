using System.Text;

namespace Quorvel.Client;

/// <summary>A node with plain numbers: requests, replies, chat messages, local records and all trees of the server.</summary>
public sealed class BSONObject : TreeNode<BSONObject>
{
    public delegate void AddBSONContents(BSONObject self);

    public BSONObject() { }
    public BSONObject(Type t) => Become(t);
    public BSONObject(bool b) => BecomeBool(b);
    public BSONObject(double d) => BecomeNumber(Whole(d), false);
    public BSONObject(float f) => BecomeNumber(Whole(f), false);
    public BSONObject(int i) => BecomeNumber(i, true);
    public BSONObject(long l) => BecomeNumber(l, true);
    public BSONObject(Dictionary<string, string> dic) => BecomeFields(dic, CreateStringObject);
    public BSONObject(Dictionary<string, BSONObject> dic) => BecomeFields(dic, node => node);
    public BSONObject(AddBSONContents content) => content(this);
    public BSONObject(BSONObject[] objs) => BecomeArray(objs);
    public BSONObject(string str) => Read(str, -2, false, false);

    public static BSONObject Create(float val) => new(val);
    public static BSONObject Create(double val) => new(val);
    public static BSONObject Create(int val) => new(val);
    public static BSONObject Create(long val) => new(val);
    public static BSONObject Create(AddBSONContents content) => new(content);

    public static BSONObject Create(string val, int maxDepth = -2, bool storeExcessLevels = false, bool strict = false)
    {
        var node = new BSONObject();
        node.Read(val, maxDepth, storeExcessLevels, strict);
        return node;
    }

    public void Add(AddBSONContents content) => Add(Create(content));
    public void AddField(string name, AddBSONContents content) => AddField(name, Create(content));

    public BSONObject Copy() => new(ToString());
    public BSONObject deepClone() => new(ToString());
    public XSONObject ToXSONObject() => new(ToString());
    public static BSONObject binaryToObject(byte[] binaryData) => new(Encoding.UTF8.GetString(binaryData));

    protected override BSONObject Number(long value, bool whole) { var node = new BSONObject(); node.BecomeNumber(value, whole); return node; }
    protected override BSONObject FromText(string text, int maxDepth) => Create(text, maxDepth);
}
