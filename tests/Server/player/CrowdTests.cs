using System.Text.RegularExpressions;
using Quorvel.Client;

namespace Quorvel.Tests;

public class CrowdTests
{
    [Fact]
    public void Opponents_of_like_strength_differ_in_name_and_their_level_tells_of_their_army()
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
}
