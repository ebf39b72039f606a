using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Fills a server's world with copies of a guest's account. Each has its own palace, honor and soldiers, and about half of them have barracks.
/// </summary>
static class Population
{
    private static readonly string[] sections = ["account", "playerInfo", "battles", "buildings", "interact", "units", "strategies", "buff"];

    public static List<string> Add(TestServer server, Device guest, int accounts)
    {
        var random = new Random(3);
        var ids = Ids(accounts);
        // The accounts are added a thousand at a time, because the store keeps everything in memory until the work in World.Do ends.
        foreach (var some in ids.Chunk(1000))
            server.World.Do(() =>
            {
                foreach (var id in some) Add(server.World.Store, guest.Uuid, id, random);
            });
        return ids;
    }

    public static List<string> Ids(int accounts) => [.. Enumerable.Range(0, accounts).Select(static number => $"{number:00000000}-bench")];

    private static void Add(Store store, string guest, string id, Random random)
    {
        foreach (var section in sections) store.Keep(section, id, store.Find(section, guest).Copy());
        var palace = random.Next(1, 12);
        store.Find("account", id).SetField("username", "Player " + id[..8]);
        store.Find("battles", id).SetField("gloryMedals", palace * random.Next(400));
        store.Find("buildings", id).SetField("palaceLv", palace);
        store.Find("buildings", id).SetField("barrackLv", random.Next(2) * palace);
        store.Keep("units", id, Troops.Make(palace, random.Next(10, 1000) * palace));
    }
}
