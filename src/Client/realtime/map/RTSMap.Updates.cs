using System.Text;
using System.Text.Json;

namespace Quorvel.Client;

/// <summary>
/// Applies the server's updates to the active arena's data. An update has the form {"cmd", "key", "value"}. The key is a path through the tree, with
/// dots between the names. A value is a text, a number or a boolean. Trees are sent as JSON text, with a backslash before each quotation mark.
/// </summary>
public partial class RTSMap
{
    public virtual void handleUpdates(BSONObject updates)
    {
        foreach (var update in updates.list) handleUpdate(update);
    }

    public virtual void handleUpdate(BSONObject update)
    {
        try
        {
            xDebug.Log($"更新命令 {update.ToLogString()}");
            var (names, value) = (update["key"].str.Split('.'), update["value"]);
            switch (update["cmd"]?.str)
            {
                // A text that a player has written must not be read as JSON, even if it looks like it.
                case "set" when names[^1] == "memo" && value is { IsString: true }:
                    find(names[..^1])?.SetField("memo", value.str);
                    break;
                case "set":
                    set(names, value);
                    break;
                case "arrayAdd" when find(names) is { } list:
                    addArrayValue(list, value);
                    break;
                case "remove" when find(names) is { } node:
                    node.RemoveField(value.str);
                    break;
            }
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
    }

    public virtual XSONObject getObjByKey(XSONObject parent, string key)
    {
        if (parent is null) xDebug.LogError("parentOj =null @getObjByKey");
        else if (parent.HasField(key)) return parent[key];
        else xDebug.Log("key 不存在 " + key + " @getObjByKey");
        return null;
    }

    public virtual void setObjValue(XSONObject target, string key, BSONObject value)
    {
        if (read(value, "setObjValue") is { } node) target.SetField(key, node);
    }

    /// <summary>Replaces what a node contains. The node stays the same object, so that everything that refers to it sees the new value.</summary>
    public virtual void replaceObjValue(XSONObject target, BSONObject value)
    {
        if (read(value, "replaceObjValue") is not { } node) return;
        target.Clear();
        target.Absorb(node);
    }

    public virtual void addArrayValue(XSONObject target, BSONObject value)
    {
        if (read(value, "setObjValue") is { } node) target.Add(node);
    }

    /// <summary>
    /// Sets the value at a path. Nothing changes if the tree lacks the path's first name, or if the path has only one name. If the tree lacks a later
    /// name, the value is stored under that name, and the rest of the path is ignored.
    /// </summary>
    private void set(string[] names, BSONObject value)
    {
        var node = getObjByKey(arenaDataPointer, names[0]);
        for (var at = 1; at < names.Length && node is not null; at++)
        {
            if (!node.HasField(names[at]))
            {
                setObjValue(node, names[at], value);
                return;
            }
            node = node[names[at]];
        }
        if (node is not null && names.Length > 1) replaceObjValue(node, value);
    }

    private XSONObject find(string[] names)
    {
        var node = arenaDataPointer;
        foreach (var name in names)
            if ((node = getObjByKey(node, name)) is null) break;
        return node;
    }

    /// <summary>Turns an update's value into a node of the arena's tree. Returns null for values that an update can't have.</summary>
    private static XSONObject read(BSONObject value, string operation)
    {
        if (value is { isContainer: true }) xDebug.LogError("对象类型不匹配 @" + operation);
        if (value is null or { IsNull: true } or { isContainer: true }) return null;
        if (value.IsString && value.str is ['{' or '[', ..] && value.str.Replace("\\\"", "\"") is var text && isJson(text)) return new XSONObject(text);
        return value.ToXSONObject();
    }

    /// <summary>Whether a text is valid JSON. A text that a player has typed can begin like JSON without being JSON.</summary>
    private static bool isJson(string text)
    {
        try
        {
            var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(text));
            while (reader.Read()) { }
            return true;
        }
        catch (JsonException)
        {
            return false;
        }
    }
}
