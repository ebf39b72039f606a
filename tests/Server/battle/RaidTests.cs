/*
 * Checks when computer players raid a city, who may raid it, and how its owner hears of it. Each
 * test prepares a player inside World.Do, moves the server's clock by hand, and then sends a
 * heartbeat, whose reply lists the new battles. Two of the tests write the time of the next raid
 * into the "raid" row themselves, while the third lets it follow from the newcomer's own attack.
 * The test framework creates a new object for each test, so no test sees another's server or
 * clock.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Computer players also attack players who are away.</summary>
[Collection(ClientTrees.Name)]
public sealed class RaidTests : IDisposable
{
    /// <summary>
    /// In milliseconds, like the server's clock.
    /// </summary>
    private const long Hour = 3_600_000;

    private readonly TestServer server = new(now: 1_900_000_000_000);

    public void Dispose() => server.Dispose();

    [Fact]
    public void A_player_who_comes_back_learns_at_what_time_he_was_attacked()
    {
        var player = server.Guest();
        server.Arm(player, "\"units\":{\"lightInfantry\":{\"own\":100,\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        // Must be read before the clock moves. The raid is due at 1,900,003,600,000, but the
        // heartbeat comes at 1,900,021,600,000, so a report dated by the heartbeat would fail the
        // last check.
        var due = server.Now!.Value + Hour;
        server.World.Do(() =>
        {
            var record = server.World.Players.Find(player.Uuid);
            record["battles"].SetField("protectUntil", 0);
            record["buildings"].SetField("palaceLv", 2);
            server.World.Store.Keep("raid", player.Uuid, Row.Of(("next", due)));
        });
        server.Now += 6 * Hour;
        var report = Assert.Single(player.Beat("\"gem\":1")["playerUpdate"]["newBattles"].list);
        Assert.Equal(due, report["validTimestamp"].n);
    }

    [Fact]
    public void Nobody_is_attacked_by_a_member_of_his_own_brotherhood()
    {
        var (player, beats) = (server.Guest(), 0);
        // Single also fails if the heartbeat reports no raid or several.
        var first = Raiders().Single();
        server.World.Do(() =>
        {
            foreach (var member in (string[])[player.Uuid, first]) server.World.Players.Find(member)["interact"].SetField("ubid", "oak");
        });
        Assert.NotEqual(first, Raiders().Single());
        // If the avenger named in the row is a fellow member, nobody else takes his place, and the
        // raid doesn't happen.
        Assert.Empty(Raiders(avenger: first));

        IEnumerable<string> Raiders(string avenger = "")
        {
            // Each call restores the army, lifts the protection and makes a raid due at once, so
            // the result doesn't depend on what the previous raid left behind.
            server.Arm(player, "\"units\":{\"lightInfantry\":{\"own\":100,\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50}}");
            server.World.Do(() =>
            {
                var record = server.World.Players.Find(player.Uuid);
                record["battles"].SetField("protectUntil", 0);
                record["buildings"].SetField("palaceLv", 2);
                server.World.Store.Keep("raid", player.Uuid, Row.Of(("next", server.Now!.Value), ("avenger", avenger)));
            });
            return player.Beat($"\"gem\":{++beats}")["playerUpdate"]["newBattles"].list.Select(static report => report["attackerPlayerInfo"]["uuid"].str);
        }
    }

    /// <summary>The first attack on a newcomer should come while he is playing, cost him only a few soldiers, and let him take revenge at once.</summary>
    [Fact]
    public void The_first_opponent_whom_a_newcomer_attacks_strikes_back_in_vain()
    {
        var (player, beats) = (server.Guest(), 0);
        server.Arm(player, "\"units\":{\"lightInfantry\":{\"own\":100,\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        server.World.Do(() =>
        {
            var record = server.World.Players.Find(player.Uuid);
            record["playerInfo"].SetField("createTime", server.Now!.Value);
            record["buildings"].Set(("palaceLv", 2), ("barrackLv", 2));
        });
        // Nobody raids the newcomer before he has attacked somebody.
        Assert.Empty(Beat());
        var other = player.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys[0];
        server.Fight(player, other, "normal");

        server.Now += Hour / 2;
        var report = Assert.Single(Beat());
        // Zero stars mean that the attacker won nothing, although he is the one whom the newcomer
        // had attacked.
        Assert.Equal((other, 0, true), (report["attackerPlayerInfo"]["uuid"].str, report["stars"].n, report["canRevenge"].b));
        // The newcomer can take revenge even if somebody else has just beaten his attacker.
        server.Fight(server.Guest(), other, "normal");
        Assert.True(player.Ask("ServiceTargetMatch", $"\"targetUUID\":\"{other}\",\"urid\":\"{report["urid"].str}\",\"isRevenge\":true")["targetPlayer"]["isPlayerAttackable"].b);
        // An hour after the newcomer's attack, no second raid has followed.
        server.Now += Hour / 2;
        Assert.Empty(Beat());

        List<BSONObject> Beat() => [.. player.Beat($"\"gem\":{++beats}")["playerUpdate"]["newBattles"].list];
    }
}
