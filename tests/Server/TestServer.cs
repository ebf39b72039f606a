using System.Collections.Concurrent;
using System.Net;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>A local server with a folder of its own. Making computer players and a key takes time, so each test gets a copy of a ready-made world.</summary>
public sealed class TestServer : IDisposable
{
    /// <summary>
    /// The ready-made worlds, one for each time at which a test's clock starts. A world from an earlier time would first have to catch up.
    /// </summary>
    private static readonly ConcurrentDictionary<long, Lazy<TemporaryFolder>> settled = new();

    private readonly TemporaryFolder folder = new();
    private readonly string chosen;
    private readonly bool tutorial;

    /// <summary>Whether the server makes backup copies from its next start on. The first heartbeat after that start makes the first copy.</summary>
    public bool MakesCopies { get; set; }

    /// <summary>How long a request may wait before the server drops it. A new value applies from the server's next start on.</summary>
    public TimeSpan Patience { get; set; } = Device.Patience;

    /// <summary>The address to listen on. A new value applies from the server's next start on.</summary>
    public IPAddress Listen { get; set; } = IPAddress.Loopback;

    /// <summary>The host to which the server sends its players; null for the one that they have reached. A new value applies from the server's next start on.</summary>
    public string PublicHost { get; set; }

    /// <summary>The host at which games that are started from now on look for the server.</summary>
    public string Host { get; set; } = "127.0.0.1";

    private const long BetweenNews = 100;
    private long? now;
    private long nextNews;
    private bool runs;

    /// <summary>
    /// The server's time if a test has set it, or null for the time that all tests share. Moving it forward also makes the battle maps send their news and the
    /// computer players speak.
    /// </summary>
    public long? Now
    {
        get => now;
        set
        {
            now = value;
            if (!runs || value < nextNews) return;
            nextNews = (value ?? 0) + BetweenNews;
            Server.TellNews();
        }
    }

    /// <summary>
    /// Starts in a folder of its own or in the given one, where it continues the world of an earlier server if there is one. New players have
    /// finished the tutorial, unless the test is about the tutorial.
    /// </summary>
    public TestServer(string folder = null, bool tutorial = false, long? now = null, bool copies = false)
    {
        (chosen, this.tutorial, MakesCopies, Now) = (folder, tutorial, copies, now);
        Directory.CreateDirectory(Folder);
        if (!Directory.EnumerateFiles(Folder).Any())
        {
            var ready = settled.GetOrAdd(now ?? 0, _ => new(() => Settle(now))).Value;
            foreach (var file in Directory.GetFiles(ready.Path)) File.Copy(file, Path.Combine(Folder, Path.GetFileName(file)));
        }
        Server = Start(0);
        runs = true;
    }

    public GameServer Server { get; private set; }
    public World World => Server.World;
    public string Folder => chosen ?? folder.Path;
    public int Port => Server.Addresses.Game;

    /// <summary>Whether the folder is on a small disk of its own, which can really be filled. Otherwise, a full disk is simulated.</summary>
    public bool HasOwnDisk { get; init; }

    public bool DiskIsFull
    {
        set
        {
            if (!HasOwnDisk)
            {
                // Removed records have left free space in the file. That space is filled first. Small changes may still fit into records that stay, but a log-in
                // never does, because it brings along a ballast of its own.
                World.Do(() => World.Store.Run("CREATE TABLE IF NOT EXISTS ballast (bytes); DROP TRIGGER IF EXISTS full;" + (value ? """
                    INSERT INTO ballast SELECT zeroblob(freelist_count * page_size) FROM pragma_freelist_count, pragma_page_size;
                    CREATE TRIGGER full BEFORE INSERT ON trees WHEN NEW.kind = 'starts' BEGIN INSERT INTO ballast VALUES (zeroblob(1000000)); END
                    """ : "DELETE FROM ballast")));
                World.Do(() => World.Store.Run($"PRAGMA max_page_count = {(value ? 1 : int.MaxValue)}"));
            }
            else if (value) Fill(Ballast);
            else File.Delete(Ballast);
        }
    }

    private string Ballast => Path.Combine(Folder, "ballast");

    public void Restart() => Restart(static () => { });

    /// <summary>Restarts the server with the same folder and port, and calls the given action while it is down.</summary>
    public void Restart(Action meanwhile)
    {
        var port = Port;
        runs = false;
        Server.Dispose();
        meanwhile();
        Server = SamePort.Start(() => Start(port));
        runs = true;
    }

    /// <summary>
    /// Gives this world a key of its own. Without this, it has the same key as all other copies of the ready-made world.
    /// </summary>
    public void TakeNewKey()
    {
        World.Do(() => World.Store.Remove("setting", "rsa"));
        Restart();
    }

    /// <summary>Registers a new guest. His city is old enough for every palace level, and he gets no daily gifts.</summary>
    public Device Guest()
    {
        var device = new Device(Port);
        device.Register();
        SetNextGift(device.Uuid, long.MaxValue);
        Ripen(device.Uuid);
        return device;
    }

    /// <summary>Gives the player these "units", even if his camps have no space for them.</summary>
    public void Arm(Device device, string units) =>
        World.Do(() => World.Players.Find(device.Uuid).Replace("units", new BSONObject($"{{{units}}}")["units"]));

    /// <summary>Fights a battle at once. The opponent counts as offered to the player, and the player's last battle counts as over.</summary>
    public BSONObject Fight(Device attacker, string defender, string mode = "arena", string more = "\"isBroRevenge\":false")
    {
        World.Do(() =>
        {
            Rest(attacker);
            if (mode == "arena") World.Store.Keep("arenaOffer", attacker.Uuid, Row.Of(("opponents", Row.List(defender)), ("seen", World.Now)));
            else World.Store.Keep("offer", attacker.Uuid, Row.Of((mode + defender, long.MaxValue)));
        });
        return attacker.Ask("ServiceBattle", $"\"mode\":\"{mode}\",\"defenderID\":\"{defender}\",{more}")["battleFinale"];
    }

    /// <summary>
    /// Records an attack on the player, in which he lost nothing. After that, the server believes his device if it reports that borrowed soldiers have fallen.
    /// </summary>
    public void Attack(string uuid) => Attack(World, uuid);

    public static void Attack(World world, string uuid) => world.Do(() => world.Players.Find(uuid).Report(Row.Of(("urid", Guid.NewGuid().ToString()), ("mode", "arena"), ("stars", 0), ("attackerName", "Anna"))));

    /// <summary>Searches for opponents, and returns the one whose army is worth the least.</summary>
    public string Weakest(Device attacker)
    {
        var offered = attacker.Ask("ServiceRandomMatch", "\"winRate\":65,\"gloryMedals\":0")["oppPlayers"];
        return offered.keys.Where(id => offered[id].HasField("units")).MinBy(id => Troops.Value(offered[id]["units"]));
    }

    /// <summary>Makes the player's last battle count as over.</summary>
    public void Rest(Device player) => World.Do(() => World.Store.Find("account", player.Uuid).RemoveField("nextBattle"));

    /// <summary>Gives the player a reason for revenge on an opponent, and returns what the server then shows him about that opponent.</summary>
    public BSONObject Revenge(Device player, string on)
    {
        var attack = Guid.NewGuid().ToString();
        World.Do(() => World.Players.Find(player.Uuid).Report(Row.Of(("urid", attack), ("mode", "normal"), ("canRevenge", true), ("attackerPlayerInfo", Row.Of(("uuid", on))))));
        return player.Ask("ServiceTargetMatch", $"\"targetUUID\":\"{on}\",\"urid\":\"{attack}\"")["targetPlayer"];
    }

    public void Change(string kind, string id, Action<BSONObject> change) => World.Do(() =>
    {
        var record = World.Store.Find(kind, id);
        change(record);
        World.Store.Keep(kind, id, record);
    });

    /// <summary>Makes the city old enough for every level of the palace.</summary>
    public void Ripen(string uuid) => World.Do(() =>
    {
        var player = World.Players.Find(uuid);
        player["playerInfo"].SetField("createTime", 0);
        player.Keep("playerInfo");
    });

    /// <summary>Notes that the player has done something the given number of times, and that no mission has counted it yet.</summary>
    public void Credit(string uuid, string deed, int times) => World.Do(() => World.Store.Keep("deeds", uuid, Row.Of((deed, times))));

    public void SetNextGift(string uuid, long time) => World.Do(() => World.Players.Find(uuid)["playerInfo"].SetField("treasureNext", time));

    public void Dispose()
    {
        Server.Dispose();
        folder.Dispose();
    }

    private GameServer Start(int port) => new(new ServerSettings
    {
        Folder = Folder, GamePort = port, Clock = () => Now ?? TestTime.Now, ReadyCities = !tutorial, MakesCopies = MakesCopies, Patience = Patience,
        Listen = Listen, PublicHost = PublicHost,
    });

    private static void Fill(string path)
    {
        using var file = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        try
        {
            for (var block = new byte[4096]; ;) file.Write(block);
        }
        catch (IOException)
        {
        }
    }

    private static TemporaryFolder Settle(long? now)
    {
        var folder = Afterwards.Ending(new TemporaryFolder());
        using var server = new GameServer(new ServerSettings { Folder = folder.Path, Clock = () => now ?? TestTime.Now });
        var device = new Device(server.Addresses.Game);
        device.Register();
        device.Beat("");
        return folder;
    }
}
