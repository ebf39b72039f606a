using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The keys of changes that the player's device has sent. When a reply gets lost, the device sends the change again, and the server recognizes its key.
/// </summary>
public sealed partial class Player
{
    private const string Keys = "syncKeys";
    private const long Remembered = 7 * Day;
    private const int LongestKey = 100;

    /// <summary>Whether a change with this key has arrived before.</summary>
    internal bool HasDone(string syncKey) => SectionOrNull(Keys)?.HasField(syncKey) == true;

    /// <summary>Whether the record that the device has uploaded already contains the change with this key.</summary>
    internal bool HasTold(string syncKey) => this["playerInfo"][Keys]?.HasField(syncKey) == true;

    /// <summary>Remembers the key of a change. Returns false if the key was already known or isn't valid.</summary>
    internal bool IsNew(string syncKey)
    {
        if (syncKey.Length is 0 or > LongestKey) return false;
        var keys = SectionOrNull(Keys) ?? BSONObject.obj;
        if (keys.HasField(syncKey)) return false;
        // More keys are kept than one device lists: several devices may each have reported some of them.
        var most = 3 * RecordRoom.Keys(this);
        // The device may repeat an order that is still listed in the player's record, so the order's key is kept regardless of its age.
        foreach (var old in keys.keys.Where((name, at) => at <= keys.Count - most || keys.Long(name) < world.Now - Remembered && Orders.Find(this, name) is null).ToList()) keys.RemoveField(old);
        keys.AddField(syncKey, world.Now);
        Replace(Keys, keys);
        return true;
    }
}
