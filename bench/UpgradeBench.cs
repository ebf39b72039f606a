/*
 * Times dbVersionCheck and dbFix on the database of a newly registered player. SetUp starts a
 * server in a temporary folder, registers through the game's own link and keeps the player from
 * the reply. Both are disposed when SetUp ends, so the benchmarks work on the tree in memory, and
 * each call starts from what the last one left.
 */
using BenchmarkDotNet.Attributes;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// How long the game takes at each start to bring the player's database up to date and to repair it. Target: less than 1 ms, and less than 5 ms for
/// the oldest database.
/// </summary>
[MedianColumn, MemoryDiagnoser, HideColumns("Error", "StdDev", "Job", "IterationCount", "LaunchCount", "WarmupCount")]
public class UpgradeBench
{
    private readonly DataEngine game = new();
    private string[] records;

    [GlobalSetup]
    public void SetUp()
    {
        using var folder = new TemporaryFolder();
        using var server = new GameServer(new ServerSettings { Folder = folder.Path, ReadyCities = true });
        FileIO.hashTable = new();
        new SceneObject(new Stage(), "Root") { Active = false }.Add(game);
        game.gatewayPort = server.Addresses.Game;
        game.r = new RemoteDatabaseX { i = game };
        game.u = new UIEngine { i = game };
        game.d = new Database { i = game };
        game.r.init();
        game.r.autoRegister();
        // The reply can be read only after the queue is empty, so each round waits until the link
        // is no longer busy.
        while (game.r.cmds.Count > 0)
        {
            game.r.update();
            SpinWait.SpinUntil(() => !game.r.isBusy);
        }
        game.d.db = new XSONObject(game.r.reginResultStr)["player"];
        game.sync = new Sync();
        game.sync.initSync(game);
        records = [.. new PlayerDefaults(0).Player.keys];
    }

    [Benchmark]
    public void Usual_start()
    {
        game.dbVersionCheck();
        game.dbFix();
    }

    [Benchmark]
    public void Oldest_database()
    {
        // Removing the default fields again before each upgrade gives it the same work each time.
        // The removal is part of the measured time.
        foreach (var name in records) game.d.db["playerInfo"].RemoveField(name);
        game.dbVersionCheck();
        game.dbFix();
        // Checks the last default field only, as a sign that the fields were restored.
        if (!game.d.db["playerInfo"].HasField(records[^1])) throw new InvalidOperationException("The upgrade failed");
    }
}
