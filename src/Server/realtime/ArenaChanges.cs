using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What has to be told to a device that knows an arena's earlier state.</summary>
internal static class ArenaChanges
{
    /// <summary>These are told whole: devices replace them, and keep all 64 bits of the times in them.</summary>
    private static readonly HashSet<string> whole = ["ownerInfo", "battleKeys", "marchData", "deployData", "marchChannels"];

    /// <summary>Records {"cmd", "key", "value"}: the key leads through both trees, which hold the same places.</summary>
    public static BSONObject Between(BSONObject before, BSONObject after)
    {
        var changes = BSONObject.arr;
        Compare(before, after, "", changes);
        return changes;
    }

    private static void Compare(BSONObject before, BSONObject after, string path, BSONObject changes)
    {
        foreach (var name in after.keys)
        {
            var (old, now) = (before[name], after[name]);
            if (now.IsObject && old is not null && !whole.Contains(name)) Compare(old, now, path + name + ".", changes);
            else if (old is null || old.Print() != now.Print())
                changes.Add(Row.Of(("cmd", "set"), ("key", path + name)).With(("value", now.isContainer ? BSONObject.StringObject(now.Print().Replace("\"", "\\\"")) : now)));
        }
    }
}
