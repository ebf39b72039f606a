using BenchmarkDotNet.Attributes;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Requests about other players, on a server with 10,000 accounts. Target: less than 5 ms from sending a request to receiving the reply.
/// The last benchmark also includes the start of the server.
/// </summary>
public class PlayersBench
{
    private const int Accounts = 10_000;

    private TestServer server;
    private Device device;
    private string offered = "";

    [GlobalSetup]
    public void SetUp()
    {
        Log.Sink = static (_, _) => { };
        server = new TestServer();
        device = server.Guest();
        Population.Add(server, device, Accounts);
        // After a restart, the server has no accounts in memory.
        server.Restart();
    }

    [GlobalCleanup]
    public void CleanUp() => server.Dispose();

    [Benchmark]
    public void Find_opponents()
    {
        var players = device.Ask("ServiceRandomMatch", $"\"winRate\":65,\"playerUnlockList\":[{offered}]")["oppPlayers"];
        offered = string.Join(',', players.keys.Where(id => id != "validUntil").Select(id => $"\"{id}\""));
        if (players.Count < 9) throw new InvalidOperationException("Too few opponents");
    }

    [Benchmark]
    public void Show_the_best()
    {
        if (device.Ask("ServiceGetRank")["playerRank"].Count != 100) throw new InvalidOperationException("The list is too short");
    }

    [Benchmark]
    public void Start_the_server_and_find_opponents()
    {
        server.Restart();
        Find_opponents();
    }
}
