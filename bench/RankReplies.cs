/*
 * Times ranking requests in two processes. The first fills a temporary folder with a large world,
 * closes that server and starts the same program again with the folder and the guest's login. The
 * second opens a server on this folder, so it begins with nothing in memory, and sends each
 * request in four rounds. Its exit code becomes that of the first process.
 */
using System.Diagnostics;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Measures the four replies that contain rankings, in a world of 50,000 accounts in which every city is held. Each reply is measured
/// right after the server has started, after something has changed, and when nothing has changed. Target: less than 10 ms each, but
/// up to 25 right after the start.
/// </summary>
static class RankReplies
{
    /// <summary>
    /// 2,000 brotherhoods of 20 take the first 40,000 people, so the last 10,000 stay without one.
    /// </summary>
    private const int Accounts = 50_000, Brotherhoods = 2_000, Members = 20, Holders = 4;

    private static readonly (string Service, string Fields)[] lists =
    [
        ("ServiceGetRank", ""), ("ServiceGetMissionRanks", ""), ("ServiceGetCitiesDataByIDs", "\"query\":{\"requestedCitiesID\":[],\"updateRank\":true}"),
        ("ServiceGetCitiesData", "\"query\":{\"NearbyUCIDList\":[]}"),
    ];

    /// <summary>
    /// The three arguments are those that Make passes to the second process. Any other number of
    /// arguments starts the whole measurement.
    /// </summary>
    public static int Run(string[] args) => args is [var folder, var id, var password] ? Ask(folder, id, password) : Make();

    private static int Make()
    {
        Log.Sink = static (_, _) => { };
        using var folder = new TemporaryFolder();
        string id, password;
        // The server must be disposed before the second process opens the same folder, so this
        // block ends before the start of that process.
        using (var server = new TestServer(folder.Path))
        {
            var guest = server.Guest();
            (id, password) = (guest.Uuid, guest.Password);
            Populate(server, guest);
        }
        using var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath, ["ranks", folder.Path, id, password]));
        process.WaitForExit();
        return process.ExitCode;
    }

    private static void Populate(TestServer server, Device guest)
    {
        // The guest's own brotherhood serves as the pattern from which the others are copied.
        guest.Found("Oak");
        var (world, store) = (server.World, server.World.Store);
        var oak = world.Do(() => world.Players.Find(guest.Uuid).Brotherhood);
        var people = Population.Add(server, guest, Accounts);
        world.Do(() =>
        {
            for (var number = 0; number < Brotherhoods; number++)
            {
                // Each brotherhood gets its own stretch of people: number 3 takes those from 60 to
                // 79. No one is in two of them.
                var (own, members) = (store.Find("brotherhoods", oak).Copy(), people.Skip(number * Members).Take(Members));
                // Each member gets a separate copy of the founder's entry, so the lists have a
                // realistic length but the entries are alike.
                own.Set(("ubid", "b" + number), ("brotherhoodName", "Brotherhood " + number), ("gloryMedals", 10 * number), ("members", Row.Each(members, _ => own["members"].list[0].Copy())));
                store.Keep("brotherhoods", "b" + number, own);
                world.Missions.Add("brotherhood", "b" + number, 1 + number);
                foreach (var member in members)
                {
                    store.Find("interact", member).SetField("ubid", "b" + number);
                    store.Keep("interact", member, store.Find("interact", member));
                }
            }
        });
        world.Do(() =>
        {
            // Counts on through both loops. Steps of 37 spread the holders: the first four are
            // people 0, 37, 74 and 111. As 37 and 50,000 have no common factor, nobody is drawn
            // again before 50,000 draws.
            var at = 0;
            foreach (var city in GeographyTables.Cities.keys)
                store.Keep("city", city, Row.Of(
                    ("lv", 1), ("occupyTime3", world.Now), ("ownerList3", Row.List(Enumerable.Range(0, Holders).Select(_ => people[at++ * 37 % Accounts]))),
                    ("ownerInfo3", Row.Of(("nation", "FR"), ("username", "somebody"))), ("battleScore", BSONObject.obj), ("battling", BSONObject.arr), ("battleHistory", BSONObject.arr)));
            foreach (var person in people) world.Missions.Add("player", person, ++at % 1000);
            world.Arena.Best(1);
        });
    }

    private static int Ask(string folder, string id, string password)
    {
        Log.Sink = static (_, _) => { };
        // The server's clock reads this variable at each call, so raising it moves the server's
        // time forward without waiting.
        long ahead = 0;
        using var server = new GameServer(new ServerSettings { Folder = folder, Clock = () => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() + ahead });
        var device = new Device(server.Addresses.Game) { Uuid = id, Password = password };
        device.ShakeHands();
        // Only a device that has opened the city gets rankings. The first check of its password takes a while, so this is done before the measurement.
        device.Ask("ServiceHeartbeat", "\"playerData\":{},\"heartbeatInitSession\":1");
        Console.WriteLine($"{Accounts} accounts, {GeographyTables.Cities.Count} cities");
        foreach (var when in new[] { "first", "after changes", "unchanged", "unchanged" })
        {
            if (when == "after changes")
            {
                ahead += 61_000;
                // On a busy server, heartbeats catch up on the war for the cities, so requests for rankings don't have to.
                device.Ask("ServiceHeartbeat", "\"playerData\":{}");
                // Keeping a city's row again, even with the same content, and raising the guest's
                // honor are the changes that this round is about.
                server.World.Do(() =>
                {
                    var (store, city) = (server.World.Store, GeographyTables.Cities.keys[0]);
                    store.Keep("city", city, store.Find("city", city));
                    server.World.Players.Find(id).Honor++;
                });
            }
            foreach (var (service, fields) in lists)
            {
                // The processor time is that of the whole process, so it includes the server's
                // work as well as the device's.
                var (start, worked) = (Stopwatch.GetTimestamp(), Environment.CpuUsage.TotalTime);
                var reply = device.Exchange(device.Request(service, fields));
                Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds,6:0.0} ms, {(Environment.CpuUsage.TotalTime - worked).TotalMilliseconds,5:0.0} ms of processor time  {when,-14} {service}, {reply.Length / 1024} KB");
                // Opened only after the times have been printed, so decoding isn't measured. A
                // refusal would come quickly and look like a good result, so it ends the run.
                if (Frame.Open(Frame.Split(reply).Secret, device.Key).Text("request") != "success") throw new InvalidOperationException("This was only a refusal");
            }
        }
        return 0;
    }
}
