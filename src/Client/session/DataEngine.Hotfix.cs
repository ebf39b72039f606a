namespace Quorvel.Client;

/// <summary>The server's corrections of single values in the player database, which also contains the game's settings.</summary>
public partial class DataEngine
{
    /// <summary>Applies the corrections that came with the game's settings.</summary>
    public virtual void checkHotfix()
    {
        var hotfixs = d.db["gameSettings"]["hotfix"];
        xDebug.LogError($"checkHotfix 热更新命令 {hotfixs?.ToLogString()}");
        xDebug.LogError("hotfixs.Count " + hotfixs?.Count);
        if (hotfixs != null)
            foreach (var command in hotfixs.list)
                hotfix(command);
        XSONObject.setAllWritable();
    }

    /// <summary>Replaces the value at the dotted path "key" with "value".</summary>
    public virtual void hotfix(XSONObject command) => guard(() =>
    {
        xDebug.LogError($"热更新命令 {command.ToLogString()}");
        var (key, value) = (command["key"].str, command["value"]);
        if (key == "Buildings.Palace.lv10.maxTimeSand" && d.db["buildings"]["palaceLv"].GetNumber() == 10)
            player["timeSand"]["maxPoints"].SetNumber(value.GetNumber());
        if (command["cmd"].str != "dbHotfix") return;

        var target = d.db;
        foreach (var name in key.Split('.'))
            if ((target = getObjByKey(target, name)) is null)
                return;
        replaceObjValue(target, value);
        xDebug.LogError($" db hotfix 替换完毕{target.ToLogString()}");
    });

    /// <summary>Replaces the node's content with the value, which may be of a different type. Objects and arrays must be sent as JSON text.</summary>
    public virtual void replaceObjValue(XSONObject target, XSONObject value)
    {
        if (value.isContainer)
        {
            xDebug.LogError("对象类型不匹配 @replaceObjValue");
            return;
        }
        if (value.IsString && value.str is ['{' or '[', ..])
        {
            var text = value.str.Replace("\\\"", "\"");
            value = new XSONObject(text);
            if (allowDebug) xDebug.Log($"replaceObjValue 收到字符串 {text} 对象 {value.ToLogString()}");
        }
        target.Clear();
        target.Absorb(value);
    }

    public virtual XSONObject getObjByKey(XSONObject parent, string key)
    {
        if (parent is null) xDebug.LogError("parentOj =null @getObjByKey");
        else if (parent[key] is { } child) return child;
        else xDebug.LogError("key 不存在 " + key + " @getObjByKey");
        return null;
    }
}
