/*
 * Sends ships across the real-time map and checks who holds which place as the clock moves. Muster
 * gives the player ships to send, March orders them from one place to another, and Arena reads the
 * map as the player sees it. Ships must first go from the camp to a rally point, and only from
 * there to a city, so the tests call Muster and then March twice. The last test also opens the
 * real-time connection and reads the news that the server sends over it.
 */
using System.Net;
using System.Net.Sockets;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Troops on the real-time map, and the link that tells of them.</summary>
[Collection(ClientTrees.Name)]
public sealed class ServerArenaTests : IDisposable
{
    private const long Minute = 60_000;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;
    private readonly string free, held;

    public ServerArenaTests()
    {
        player = server.Guest();
        // Computer players stay at home.
        player.Ask("ServiceRTSOperation", "\"cmd\":\"getAvailableArenaList\"");
        server.World.Do(() => server.World.Store.Find("arenas", "world").SetField("nextRaid", long.MaxValue));
        var cities = player.Ask("ServiceRTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"world\"")["activeArenaData"]["cities"];
        // Rally points are left out because the tests use them as a stop on the way. The money
        // bonus matters, because a test later expects money from this place.
        free = cities.keys.First(id => cities[id]["buffType"].str == "money" && !cities[id]["ownerInfo"].HasField("uuid") && !id.Contains("rally"));
        held = cities.keys.First(id => cities[id]["ownerInfo"].HasField("uuid"));
    }

    [Fact]
    public void Troops_march_no_further_than_the_camp_sent_them()
    {
        Muster(5);
        Assert.Equal("failed", March("camp", "rallywest", 6)["request"].str);
        // There are enough ships, but the camp doesn't reach a city directly. The same five ships
        // may go to the rally point, and then the camp is empty, so even one more is refused.
        Assert.Equal("failed", March("camp", free, 5)["request"].str);
        Assert.Equal("success", March("camp", "rallywest", 5)["request"].str);
        Assert.Equal("failed", March("camp", "rallywest", 1)["request"].str);
        Assert.Equal("failed", March("rallywest", free, 6)["request"].str);
        // The ships can leave the rally point without any wait. Two of the five go, which leaves
        // three there, and their march takes 100 seconds.
        var march = March("rallywest", free, 2)["callbackMarchData"];
        Assert.Equal(100_000, march["channelMarchEnd"].n - march["startTime"].n);
        Assert.Equal(3, Arena()["player"]["cities"]["rallywest"]["deployData"]["units"]["Galley"]["own"].n);
    }

    [Fact]
    public void A_free_place_is_taken_and_yields()
    {
        Muster(5);
        March("camp", "rallywest", 5);
        March("rallywest", free, 5);
        Assert.Equal(1, Arena()["player"]["cities"][free]["marchData"].Count);
        // Two minutes are more than the march of 100 seconds, so the ships have arrived and count
        // as deployed, no longer as marching.
        server.Now += 2 * Minute;
        var arena = Arena();
        Assert.Equal(player.Uuid, arena["cities"][free]["ownerInfo"]["uuid"].str);
        Assert.Equal((0, 5), (arena["player"]["cities"][free]["marchData"].Count, arena["player"]["cities"][free]["deployData"]["units"]["Galley"]["own"].n));

        server.Now += Minute;
        Arena();
        Assert.Contains(player.Beat("")["playerUpdate"]["messages"].list, message => message["rewards"]["money"]?.n > 0);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(5000, true)]
    public void A_held_place_is_fought_for(int ships, bool won)
    {
        Muster(ships);
        March("camp", "rallywest", ships);
        March("rallywest", held, ships);
        // This is just the length of the march, so the battle has begun but isn't over yet. One
        // minute later its key is gone, and the place belongs to whoever won.
        server.Now += 100_000;
        Assert.Contains(Arena()["cities"][held]["battleKeys"].keys, key => key.StartsWith(player.Uuid));
        server.Now += Minute;
        var arena = Arena();
        Assert.Equal(won, arena["cities"][held]["ownerInfo"]["uuid"].str == player.Uuid);
        Assert.DoesNotContain(arena["cities"][held]["battleKeys"].keys, key => key.StartsWith(player.Uuid));
    }

    [Fact]
    public void The_link_tells_of_changes_but_not_of_the_own_order()
    {
        player.Ask("ServiceInitRTSSession", "\"sessionKey\":\"x\"");
        using var client = new TcpClient();
        client.Connect(IPAddress.Loopback, server.Server.Addresses.RealTime);
        var stream = client.GetStream();
        stream.ReadTimeout = 30_000;
        // The first part names the player and stays outside the seal. The second is sealed with
        // his key, as are the answers that Next opens.
        stream.Write(Frame.Join(new BSONObject($"{{\"c\":\"valor\",\"v\":\"1\",\"u\":\"{player.Uuid}\"}}"), Frame.Seal(new BSONObject("{\"ServiceName\":\"InitRTSSessionPhase2\"}"), player.Key)));
        Assert.Equal("success", Next()["request"].str);

        Muster(5);
        March("camp", "rallywest", 5);
        // Setting the clock forward makes the test server send the map's news. The player knows
        // his own deployment from the answer to his order, so the news leaves it out.
        server.Now += 2 * Minute;
        var news = Next();
        Assert.Equal(("MapUpdates", "world"), (news["ServiceName"].str, news["uaid"].str));
        var keys = news["updates"].list.Select(update => update["key"].str).ToList();
        Assert.Contains("ctl.version", keys);
        Assert.DoesNotContain("player.cities.rallywest.deployData", keys);

        BSONObject Next() => Frame.Open(Frame.Split(Wire.Read(stream).Result.AsSpan(Frame.LengthSize)).Secret, player.Key);
    }

    public void Dispose() => server.Dispose();

    private BSONObject Arena() => player.Ask("ServiceRTSOperation", "\"cmd\":\"getRTSArenaStandardData\",\"uaid\":\"world\"")["activeArenaData"];

    /// <summary>So many ships leave the camp, which has no others.</summary>
    private void Muster(int ships)
    {
        // The heartbeat reports the ships, and the upload then takes the same number away from the
        // camp for use on the map. After Muster(5), five ships can march and a sixth can't.
        var units = $"\"units\":{{\"navy\":{{\"own\":{ships}}}}}";
        player.Beat(units);
        player.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{Guid.NewGuid()}\",\"reduceData\":{{{units}}}");
    }

    /// <summary>
    /// Returns the whole answer, so that a test can check a refusal as well as the march itself.
    /// The spaces between the last braces keep those of the JSON apart from the pair that ends the
    /// inserted number.
    /// </summary>
    private BSONObject March(string source, string target, int ships) => player.Ask("ServiceRTSOperation", $$"""
        "cmd":"rtsDeploy","marchData":{"uaid":"world","sourceCity":"{{source}}","targetCity":"{{target}}","ucid":"normal",
        "units":{"Galley":{"unitType":"navy","unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50,"own":{{ships}} } } }
        """);
}
