using BenchmarkDotNet.Attributes;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Measures the round trip of each request that clients make about the world's 3,000 cities. Targets: all cities arrive within
/// 20 ms, even when the server first has to catch up on a whole night; the cities that can be attacked now, which clients request every 20 s,
/// arrive within a few ms.
/// </summary>
public class CitiesBench
{
    private const long Night = 8 * 3_600_000;

    private TestServer server;
    private Device device;
    private string open;

    [GlobalSetup]
    public void SetUp()
    {
        Log.Sink = static (_, _) => { };
        server = new TestServer(now: 1_900_000_000_000);
        device = server.Guest();
        open = string.Join(',', CityPlace.All.Values.Where(city => city.IsOpen(server.Now!.Value)).Select(city => $"\"{city.Id}\""));
    }

    [GlobalCleanup]
    public void CleanUp() => server.Dispose();

    [Benchmark]
    public int Show_all() => Ask("ServiceGetCitiesData", "\"NearbyUCIDList\":[]");

    [Benchmark]
    public int Show_the_open_ones() => Ask("ServiceGetCitiesDataByIDs", $"\"requestedCitiesID\":[{open}]");

    [Benchmark]
    public int Show_all_in_the_morning()
    {
        server.Now += Night;
        return Show_all();
    }

    private int Ask(string service, string query) => device.Exchange(device.Request(service, $"\"query\":{{{query}}}")).Length;
}
