/*
 * Gives the inherited tree its ways to make, copy, convert and compare nodes. Constructors end in
 * Become for a single value, Fill for a collection or TreeParser.Read for text, and the Create
 * methods build on the same paths. A node can leave this form as an XSONObject, or as bytes that
 * binaryToObject reads back.
 */
using System.Runtime.CompilerServices;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A tree node that, unlike an <see cref="XSONObject"/>, doesn't mask its numbers in memory. Requests, replies, chat messages, local records and the
/// server's records consist of such nodes.
/// </summary>
public sealed class BSONObject : TreeNode<BSONObject>
{
    public delegate void AddBSONContents(BSONObject self);

    public BSONObject() { }
    public BSONObject(Type t) => Become(t);
    public BSONObject(bool b) => Become(Slot.Of(b));
    public BSONObject(double d) => Become(NumberSlot(d));
    public BSONObject(float f) => Become(NumberSlot(f));
    /// <summary>
    /// The priority makes this overload win whenever the argument converts implicitly to long, so a
    /// type that also converts to double or float isn't ambiguous. A fraction such as 0.5 doesn't
    /// convert and takes one of the other two.
    /// </summary>
    [OverloadResolutionPriority(1)] public BSONObject(long l) => Become(NumberSlot(l));
    public BSONObject(Dictionary<string, string> dic) => Fill(dic, Slot.Of);
    public BSONObject(Dictionary<string, BSONObject> dic) => Fill(dic, Slot.Of);
    /// <summary>
    /// The callback runs inside the constructor and fills this very node, which is still empty
    /// then.
    /// </summary>
    public BSONObject(AddBSONContents content) => content(this);
    public BSONObject(BSONObject[] objs) => Fill(objs);
    public BSONObject(string str) => TreeParser.Read(this, str, Key);
    public BSONObject(ReadOnlySpan<char> text) => TreeParser.Read(this, text, Key);

    public static BSONObject Create(float val) => new(val);
    public static BSONObject Create(double val) => new(val);
    public static BSONObject Create(long val) => new(val);
    public static BSONObject Create(AddBSONContents content) => new(content);

    public static BSONObject Create(string val, int maxDepth = -2, bool storeExcessLevels = false, bool strict = false)
    {
        var node = new BSONObject();
        TreeParser.Read(node, val, node.Key, maxDepth, storeExcessLevels, strict);
        return node;
    }

    public void Add(AddBSONContents content) => Add(Create(content));
    public void AddField(string name, AddBSONContents content) => AddField(name, Create(content));

    public BSONObject deepClone() => Copy();
    public XSONObject ToXSONObject() => TreeCopier.Copy(this, new XSONObject());

    public byte[] toBinary() => TreeBinary.Write(this);
    public static BSONObject binaryToObject(byte[] binaryData) => TreeBinary.Read<BSONObject>(binaryData, out _);

    /// <summary>
    /// Null equals a node whose IsNull is true. An object of another type, such as a string, makes
    /// the cast throw, which is logged and gives false.
    /// </summary>
    public override bool Equals(object? obj)
    {
        try
        {
            return obj is null ? IsNull : !IsNull && Equals((BSONObject)obj);
        }
        catch (Exception e)
        {
            Log.Error($" BSON EQUALS 错误 obj {(obj is XSONObject tree ? tree.ToLogString() : obj)} 比较对象 {ToLogString()}");
            // Environment.StackTrace also shows who called Equals; the exception's own trace would
            // end at this method.
            Log.Error($" BSON EQUALS 错误 {e.Message} StackTrace {Environment.StackTrace}");
            return false;
        }
    }

    public override int GetHashCode() => base.GetHashCode();
}
