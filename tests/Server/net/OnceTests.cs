using System.Diagnostics;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Tests the real link with the real server. Whatever happens to the connection between them, each command counts once.</summary>
[Collection(ClientTrees.Name)]
public sealed class OnceTests : IDisposable
{
    private readonly TestServer server = new();
    private readonly int port;
    private readonly Wire wire;
    private readonly LinkedClient client;

    public OnceTests()
    {
        var guest = server.Guest();
        port = server.Port;
        wire = new Wire(port);
        server.Server.Addresses.Game = wire.Port;
        client = new LinkedClient(wire.Port);
        (client.Game.d.uuid, client.Game.d.password) = (guest.Uuid, guest.Password);
        // Each command adds a point to a mission, and the tests count these points. So the mission must not end meanwhile.
        server.Credit(guest.Uuid, "gold", 10_000);
        server.Change("council", "", council => council["current"]["policies"]["policy4"].Set(("status", 1), ("funcEnd", long.MaxValue)));
        Answered();
        server.World.Do(() => server.World.Players.Find(guest.Uuid).Session = client.Link.sessionID);
    }

    public void Dispose()
    {
        wire.Dispose();
        server.Dispose();
        FileIO.key = null;
        FileIO.svrkey = 0;
    }

    private long Points => server.World.Do(() => server.World.Missions.Points("player", client.Game.d.uuid));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_command_counts_once_wherever_its_reply_is_cut_off(bool byForce)
    {
        var (cut, length) = (0, int.MaxValue);
        wire.Resets = byForce;
        for (; cut < length; cut++)
        {
            wire.Reply = reply =>
            {
                length = reply.Length;
                wire.Reply = whole => [whole];
                return [reply[..cut]];
            };
            client.Link.failedTimes = 0;
            AddPoint();
            Answered();
            Assert.Equal(cut + 1, Points);
        }
        Assert.InRange(length, 100, 1000);
    }

    [Fact]
    public async Task A_command_that_is_repeated_while_the_server_hangs_counts_only_once()
    {
        using var goesOn = new ManualResetEventSlim();
        var standstill = StandStill(goesOn);
        try
        {
            AddPoint();
            AddPoint();
            for (var before = wire.Requests; wire.Requests < before + 3;)
            {
                var sent = wire.Requests;
                client.Step();
                Device.Until(() => wire.Requests > sent);
                client.Step(RemoteDatabaseX.LongestExchange - 1);
                Assert.False(client.Link.isBusy);
            }
        }
        finally
        {
            goesOn.Set();
        }
        await standstill;
        Answered();
        Assert.Equal((2, 0), (Points, client.Link.failedTimes));
    }

    /// <summary>If the server answered thousands of requests whose clients have given up, it would have no time for anybody else.</summary>
    [Fact]
    public async Task The_server_skips_a_request_whose_client_has_given_up_and_carries_it_out_when_it_comes_again()
    {
        server.Patience = TimeSpan.FromSeconds(0.5);
        server.Server.Addresses.Game = port;
        server.Restart();
        server.Server.Addresses.Game = wire.Port;
        using var goesOn = new ManualResetEventSlim();
        var standstill = StandStill(goesOn);
        var sent = wire.Requests;
        AddPoint();
        client.Step();
        Device.Until(() => wire.Requests > sent);
        // The test waits longer than the server's patience, because on a busy machine the request may reach the server a little later.
        var waited = Stopwatch.StartNew();
        Device.Until(() => waited.Elapsed > 2 * server.Patience);
        goesOn.Set();
        await standstill;
        // The server answers these handshakes only after it has reached the old request.
        for (var times = 0; times < 3; times++) new Device(port).ShakeHands();
        Assert.Equal((0, true), (Points, client.Link.isBusy));

        client.Step(RemoteDatabaseX.LongestExchange);
        Answered();
        Assert.Equal(1, Points);
    }

    [Fact]
    public void A_restarted_server_knows_a_command_that_it_carried_out_but_didnt_answer()
    {
        wire.Reply = _ =>
        {
            wire.Reply = reply => [reply];
            server.Server.Addresses.Game = port;
            server.Restart();
            server.Server.Addresses.Game = wire.Port;
            return [];
        };
        AddPoint();
        AddPoint();
        Answered();
        Assert.Equal((2, 1), (Points, client.Link.failedTimes));
    }

    [Fact]
    public void A_recorded_command_that_somebody_sends_again_is_refused_if_a_later_one_has_been_answered()
    {
        var recorded = new List<byte[]>();
        wire.Request = recorded.Add;
        AddPoint();
        AddPoint();
        Answered();

        var device = new Device(port);
        for (var times = 0; times < 3; times++)
        {
            Assert.Equal("error", Frame.Split(device.Exchange(recorded[0])).Naked["c"].str);
            Assert.Equal("bluebird", Frame.Split(device.Exchange(recorded[1])).Naked["c"].str);
        }
        Assert.Equal(2, Points);
    }

    private void AddPoint() => client.Link.uploadMissionPoints(new BSONObject("""{"deed":"bet","kind":"gold","times":1,"playerMission":1}"""));

    private void Answered() => client.Until(() => client.Link.cmds.Count == 0);

    private Task StandStill(ManualResetEventSlim goesOn)
    {
        var stands = new TaskCompletionSource();
        var standstill = Task.Run(() => server.World.Do(() =>
        {
            stands.SetResult();
            goesOn.Wait();
        }));
        stands.Task.Wait();
        return standstill;
    }
}
