using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Remembers, for each server's address, the key that the server showed when a player last logged in there from this device.</summary>
internal static class KnownServers
{
    /// <summary>Stands for the program's own server, which has no address.</summary>
    public const string Own = "own";

    private const string Preference = "servers";

    /// <summary>The key of the server at an address; empty if nobody on this device has played there.</summary>
    public static string KeyAt(string place) => All.Text(place);

    /// <summary>The latest address of a server with one of these keys, or null.</summary>
    public static string PlaceOf(string keys)
    {
        var all = All;
        return all.keys.LastOrDefault(place => keys.Contains(all[place].str));
    }

    /// <summary>Stores the address and the key of the server that has just let the player in, as the newest entry.</summary>
    public static void Note(string place, string key)
    {
        var all = All;
        if (all.keys.LastOrDefault() == place && all.Text(place) == key) return;
        all.RemoveField(place);
        Preferences.Set(Preference, all.Set((place, key)).ToString());
    }

    private static BSONObject All => new BSONObject(Preferences.GetText(Preference)) is { IsObject: true } known ? known : BSONObject.obj;
}
