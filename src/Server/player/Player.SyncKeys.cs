using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The keys of changes that the player's device has sent; after a lost reply, the same change comes again.</summary>
public sealed partial class Player
{
    private const string Keys = "syncKeys";
    private const long Remembered = 7 * Day;
    private const int LongestKey = 100;

    /// <summary>A change with that key has come.</summary>
    internal bool HasDone(string syncKey) => SectionOrNull(Keys)?.HasField(syncKey) == true;

    /// <summary>The device has done what the key names, and its uploads hold that already.</summary>
    internal bool HasTold(string syncKey) => this["playerInfo"][Keys]?.HasField(syncKey) == true;

    /// <summary>Whether the change comes for the first time; from now on it doesn't.</summary>
    internal bool IsNew(string syncKey)
    {
        if (syncKey.Length is 0 or > LongestKey) return false;
        var keys = SectionOrNull(Keys) ?? BSONObject.obj;
        if (keys.HasField(syncKey)) return false;
        // Devices that take turns have each reported some of them.
        var most = 3 * RecordRoom.Keys(this);
        // An order that still stands in the record may come again at any time.
        foreach (var old in keys.keys.Where((name, at) => at <= keys.Count - most || keys.Long(name) < world.Now - Remembered && Orders.Find(this, name) is null).ToList()) keys.RemoveField(old);
        keys.AddField(syncKey, world.Now);
        Replace(Keys, keys);
        return true;
    }
}
