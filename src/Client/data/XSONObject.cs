using System.Globalization;
using System.Text;

namespace Quorvel.Client;

/// <summary>A node of the player's world: its numbers are masked in memory, and its changes mark the database part it lies in.</summary>
public sealed partial class XSONObject : TreeNode<XSONObject>
{
    public delegate void AddXSONContents(XSONObject self);

    public bool svr { get; private set; }

    /// <summary>The dotted path below the database's root; the root's owner sets it to "$".</summary>
    public string path { get; set; } = "";

    public bool isString => IsString;

    public XSONObject() { }
    public XSONObject(Type t) => Become(t);
    public XSONObject(bool b) => BecomeBool(b);
    public XSONObject(double d) => BecomeNumber(Whole(d), false);
    public XSONObject(float f) => BecomeNumber(Whole(f), false);
    public XSONObject(int i) => BecomeNumber(i, true);
    public XSONObject(long l) => BecomeNumber(l, true);
    public XSONObject(Dictionary<string, string> dic) => BecomeFields(dic, CreateStringObject);
    public XSONObject(Dictionary<string, XSONObject> dic) => BecomeFields(dic, node => node);
    public XSONObject(AddXSONContents content) => content(this);
    public XSONObject(XSONObject[] objs) => BecomeArray(objs);
    public XSONObject(string str) => Read(str, -2, false, false);
    public XSONObject(string str, long sKey) { svrkey = sKey; svr = true; Read(str, -2, false, false); }

    public XSONObject Create(float val) => Number(Whole(val), false);
    public XSONObject Create(double val) => Number(Whole(val), false);
    public XSONObject Create(int val) => Number(val, true);
    public XSONObject Create(long val) => Number(val, true);
    public static XSONObject Create(AddXSONContents content) => new(content);

    public static XSONObject Create(string val, bool svr, int maxDepth = -2, bool storeExcessLevels = false, bool strict = false)
    {
        var node = new XSONObject { svr = svr };
        node.Read(val, maxDepth, storeExcessLevels, strict);
        return node;
    }

    public void Add(AddXSONContents content) => Add(Create(content));
    public void AddField(string name, AddXSONContents content) => AddField(name, Create(content));

    public void Remove(XSONObject obj)
    {
        if (obj is null || !IsArray) return;
        lock (xlock) { RemoveFirst(child => !obj.IsNull && obj.Equals(child)); Changed(); }
    }

    public void Remove(string str) => Remove(CreateStringObject(str));

    public XSONObject Copy() => deepClone();
    public XSONObject deepClone() => new(ToBSONObject().ToString()) { path = path };
    public BSONObject ToBSONObject() => new(Create(ToString(), svr).ToString());
    public static XSONObject binaryToObject(byte[] binaryData) => Create(Encoding.UTF8.GetString(binaryData), false);

    public static string RemoveDiacritics(string text) =>
        string.Concat(text.Normalize(NormalizationForm.FormD).Where(c => CharUnicodeInfo.GetUnicodeCategory(c) != UnicodeCategory.NonSpacingMark))
            .Normalize(NormalizationForm.FormC);

    protected override void Changed() => setWritable(path, false);
    protected override void Joined(XSONObject child, string name) => child.path = path + "." + name;
    protected override XSONObject Number(long value, bool whole) { var node = new XSONObject { svr = svr }; node.BecomeNumber(value, whole); return node; }
    protected override XSONObject FromText(string text, int maxDepth) => Create(text, svr, maxDepth);
}
