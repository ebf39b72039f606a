/*
 * Checks that a heartbeat's effects arrive exactly once on the device and on the server, even if a
 * message is damaged or the server restarts. Anna plays as a guest, and her traffic passes through
 * a Wire that can cut or change it. The test trains soldiers on the device and files a battle
 * report on the server, spoils one exchange, and then compares both sides.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The client sends heartbeats to the game's own server, over real connections.</summary>
[Collection(ClientTrees.Name)]
public sealed class OnlineTests : IDisposable
{
    private readonly TestServer server = new();
    private readonly int port;
    private readonly Wire wire;
    private readonly TestClient anna;
    private readonly string uuid;

    public OnlineTests()
    {
        anna = new TestClient(server: server);
        anna.PlayAsGuest();
        uuid = anna.Game.d.uuid;
        port = server.Port;
        wire = new Wire(port);
        // The server's own address names the wire too, so that a client which goes by that address
        // doesn't get round it.
        anna.Game.r.xioServerPort = server.Server.Addresses.Game = wire.Port;
        anna.Until(() => anna.Game.r.cmds.Count == 0, 60);
    }

    public void Dispose()
    {
        anna.Dispose();
        wire.Dispose();
        server.Dispose();
    }

    [Theory]
    [InlineData("reply lost")]
    [InlineData("reply cut")]
    [InlineData("reply doubled")]
    [InlineData("reply damaged")]
    [InlineData("request cut")]
    [InlineData("server killed")]
    public void A_heartbeat_is_applied_once_no_matter_what_happens_on_its_way(string fault)
    {
        // The five soldiers trained here and the two lost in the report leave 3, and the money
        // falls by 100. A report applied twice would leave 1 soldier and take 200.
        Train(5);
        server.World.Do(() => server.World.Players.Find(uuid).Report(new BSONObject(
            "{\"urid\":\"r1\",\"handled\":false,\"mode\":\"normal\",\"oppLootMoney\":100,\"oppLootMaterial\":0,\"oppLootCivRes\":0,\"defenderUnitsLost\":{\"cavalry\":2}}")));
        var money = Money;
        var failed = anna.Game.r.failedTimes;
        if (fault == "request cut") wire.RequestBytes = 200;
        wire.Reply = reply =>
        {
            // Replaces itself first, so only one reply is spoiled and the retry gets through.
            wire.Reply = whole => [whole];
            // The server has already answered when it is restarted, and that answer is then
            // dropped by the last case below.
            if (fault == "server killed") Restart();
            return fault switch
            {
                "reply cut" => [reply[..(reply.Length / 2)]],
                "reply doubled" => [[.. reply, .. reply]],
                "reply damaged" => [[.. reply[..^20], (byte)(reply[^20] ^ 1), .. reply[^19..]]],
                _ => [],
            };
        };

        anna.Until(() => anna.Game.sync.allowHeartbeat, 60);
        anna.Game.d.timer = 200;
        if (fault == "request cut")
        {
            // The cut request hasn't used up the fault in wire.Reply. If that stayed, it would
            // swallow the reply to the retry and cause a second failure.
            anna.Until(() => anna.Game.r.failedTimes > failed, 60);
            (wire.RequestBytes, wire.Reply) = (int.MaxValue, reply => [reply]);
        }
        anna.Until(() => Money != money, 60);
        // One more exchange brings the device's state to the server, and would show a report that
        // is applied again.
        Heartbeat();

        // A doubled reply still contains a whole one, so it must not count as a failure; the other
        // faults cost exactly one.
        Assert.Equal(fault == "reply doubled" ? failed : failed + 1, anna.Game.r.failedTimes);
        Assert.Equal(money - 100, Money);
        Assert.Equal(3, anna.Game.d.db["units"]["cavalry"]["own"].GetNumber());
        Assert.Equal((3, money - 100), (Stored("units", "cavalry", "own"), Stored("playerInfo", "money", "curPoints")));
    }

    private long Money => anna.Game.d.db["playerInfo"]["money"]["curPoints"].GetNumber();

    private long Stored(string section, string name, string field) => server.World.Do(() => server.World.Players.Find(uuid)[section][name][field].n);

    private void Train(int soldiers)
    {
        // Both steps happen under one lock, so code that takes the same gate can't see the new
        // soldiers before setUnits has run.
        lock (Database.gate)
        {
            anna.Game.d.db["units"]["cavalry"]["own"].IncNumber(soldiers);
            anna.Game.sync.setUnits();
        }
    }

    private void Heartbeat()
    {
        anna.Until(() => anna.Game.sync.allowHeartbeat, 60);
        anna.Game.d.timer = 200;
        anna.Until(() => !anna.Game.sync.allowHeartbeat, 60);
        anna.Until(() => anna.Game.sync.allowHeartbeat, 60);
    }

    private void Restart()
    {
        // The server comes up on its real port, since the wire already occupies the other one;
        // afterwards its address names the wire again.
        server.Server.Addresses.Game = port;
        server.Restart();
        server.Server.Addresses.Game = wire.Port;
    }
}
