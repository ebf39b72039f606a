using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// How long the record of a city may be when a device uploads it, in characters. The limits are calculated from the length of a new city's record. That
/// record already has an entry for each row of the tables, so it grows mainly because the numbers get longer. After thirty days of play, no part is longer
/// than two thirds of its limit.
/// </summary>
internal static class RecordRoom
{
    /// <summary>A time that has as many digits as the current time.</summary>
    private const long Late = 2_000_000_000_000;

    /// <summary>
    /// How many payments, rewards and losses a record's "syncKeys" may list, each by its key. This is enough for twelve hours of play without a pause. Older
    /// keys are settled and needn't be listed.
    /// </summary>
    private const int MostKeys = 3000;

    /// <summary>How many characters are allowed for each key, each building and each prize, and for all orders in "playerInfo" together.</summary>
    private const int Key = 55, Building = 350, Prize = 60, Orders = 60_000;

    /// <summary>
    /// How many keys "syncKeys" may list for each minute since the city was founded. Nobody needs more, and a newcomer's record stays short.
    /// </summary>
    private const int KeysAMinute = 10;

    private static readonly Lazy<Dictionary<string, int>> rooms = new(() =>
    {
        var (fresh, limits) = (PlayerDatabase.Fresh(Late), Tables.Of("Buildings").Must("Palace").Must("lv" + GameTables.PalaceLevels));
        return fresh.keys.ToDictionary(static section => section, section => 2000 + fresh.Must(section).Print().Length * 3 / 2 + section switch
        {
            "playerInfo" => Orders + new PlayerDefaults(Late).Player.Print().Length,
            "buildings" => Building * Tables.Of("Buildings").keys.Sum(type => (int)(limits["max" + type]?.n ?? 1)),
            "bet" => Prize * SyncServices.MostWaiting,
            _ => 0,
        });
    });

    public static long Of(Player player, string section) => rooms.Value[section] + (section == "playerInfo" ? Key * Keys(player) : 0);

    /// <summary>The newest of the given keys, each with its time, up to the limit for this player.</summary>
    public static BSONObject Newest(Player player, BSONObject keys) => keys.Count <= Keys(player) ? keys
        : Row.Each(keys.keys.OrderByDescending(key => keys.Long(key)).Take((int)Keys(player)), key => keys[key]);

    /// <summary>How many keys this player's "syncKeys" may list.</summary>
    public static long Keys(Player player) => Math.Clamp(100 + KeysAMinute * player.Age / Minute, 100, MostKeys);
}
