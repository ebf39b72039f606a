using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>Whom a search finds.</summary>
[Collection(ClientTrees.Name)]
public sealed class OpponentListTests : IDisposable
{
    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;

    public OpponentListTests() => player = server.Guest();

    public void Dispose() => server.Dispose();

    /// <summary>Whatever honor says; the strongest of all finds his match, too.</summary>
    [Theory, InlineData(1, 6, 0), InlineData(2, 60, 900), InlineData(8, 1500, 0), InlineData(20, 30_000, 4000)]
    public void Each_list_holds_somebody_weaker_somebody_alike_and_somebody_stronger(int barrack, long places, long honor)
    {
        server.Arm(player, $"\"units\":{Troops.Make(barrack, places).Print()}");
        server.World.Do(() => server.World.Players.Find(player.Uuid).Honor = honor);
        for (var search = 0; search < 3; search++)
        {
            var shares = Search().list.Select(opponent => Worth(opponent["units"]) / Worth(Troops.Make(barrack, places))).Order().ToList();
            Assert.True(shares[1] < 0.35 && shares[7] > 1.15 && shares.Count(share => share is > 0.78 and < 1.22) >= 2, string.Join(' ', shares));
        }
    }

    [Fact]
    public void Who_was_passed_over_comes_last_but_not_never()
    {
        server.Arm(player, $"\"units\":{Troops.Make(12, 4000).Print()}");
        var first = Search().keys.ToHashSet();
        var second = Search().keys.ToHashSet();
        Assert.False(first.Overlaps(second));
        // Nobody else can be attacked any more.
        server.World.Do(() =>
        {
            foreach (var other in server.World.Players.Computers().Where(id => !first.Contains(id) && !second.Contains(id)).Select(server.World.Players.Find))
            {
                other["battles"].SetField("protectUntil", long.MaxValue);
                other.Keep("battles");
            }
        });
        Assert.Subset(first, Search().keys.ToHashSet());
    }

    private BSONObject Search()
    {
        var found = player.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"];
        found.RemoveField("validUntil");
        return found;
    }

    private static double Worth(BSONObject units) => Names.Units.Sum(type => units[type]["own"].n * units[type]["price"].n);
}
