using System.Text.RegularExpressions;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

public class CrowdTests
{
    [Fact]
    public void Opponents_have_different_names_and_stronger_ones_have_higher_levels()
    {
        using var server = new TestServer();
        var player = server.Guest();
        var found = player.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"];
        found.RemoveField("validUntil");
        Assert.True(found.Count > 5);
        Assert.InRange(found.list.Select(other => Regex.Match(other["playerInfo"]["username"].str, "[A-Z][a-z]+$").Value).Distinct().Count(), found.Count - 1, found.Count);

        var arena = player.Ask("ServiceArenaMatch", "")["oppPlayers"]["matchData"].list.Concat(found.list).OrderBy(Worth).ToList();
        Assert.Equal(arena.Select(Level).Order(), arena.Select(Level));
        Assert.True(Level(arena[^1]) > Level(arena[0]));

        static long Worth(BSONObject other) => Names.Units.Sum(type => other["units"][type]["own"].n * other["units"][type]["price"].n);
        static long Level(BSONObject other) => (long)Math.Sqrt(other["playerInfo"]["prestige"].n / 200.0);
    }

    /// <summary>
    /// If all computer players had much less honor than the best player, he couldn't win honor from anybody. So their honor grows along with his, but only
    /// if their palaces have reached the level of his.
    /// </summary>
    [Fact]
    public void Strong_computer_players_have_nearly_as_much_honor_as_the_best_player()
    {
        using var server = new TestServer(now: 1_900_000_000_000);
        var player = server.Guest();
        server.World.Do(() =>
        {
            var best = server.World.Players.Find(player.Uuid);
            best.Honor = 6000;
            best["buildings"].SetField("palaceLv", 8);
            best.Keep("buildings");
            best["playerInfo"].SetField("createTime", server.Now!.Value - 100 * 86_400_000L);
            best.Keep("playerInfo");
        });
        // With each heartbeat, only some of the computer players catch up.
        for (var beat = 0; beat < 120; beat++)
        {
            player.Beat($"\"gem\":{beat}");
            if (beat % 8 == 0) server.Now += 86_400_000;
        }
        var honors = server.World.Do(() => server.World.Players.Computers().Select(server.World.Players.Find).ToLookup(static other => other.PalaceLevel >= 8, static other => other.Honor));
        Assert.InRange(honors[true].Average(), 4800, 6000);
        Assert.InRange(honors[false].Max(), 2000, 3000);
    }

    /// <summary>If the armies of computer players grew without a limit, they would be stronger than any player's after half a year.</summary>
    [Fact]
    public void Armies_of_computer_players_grow_until_their_camps_are_full()
    {
        using var server = new TestServer(now: 1_900_000_000_000);
        var player = server.Guest();
        var (strongest, weaker) = server.World.Do(() => (server.World.Players.Computers()[0], server.World.Players.Computers()[100]));
        var full = (long)GameTables.Places(2 * GameTables.PalaceLevels);
        server.World.Do(() => server.World.Players.Find(strongest).Replace("units", Troops.Make(2 * GameTables.PalaceLevels, full)));
        var before = Places(weaker);
        for (var beat = 0; beat < 30; beat++)
        {
            player.Beat($"\"gem\":{beat}");
            if (beat % 5 == 0) server.Now += 86_400_000;
        }
        Assert.InRange(Places(strongest), full * 0.98, full * 1.01);
        Assert.InRange(Places(weaker), before * 1.02, before * 1.06);

        double Places(string id) => server.World.Do(() => Names.Units.Sum(type => server.World.Players.Find(id)["units"][type]["own"].n * GameTables.Population(type)));
    }
}
