/*
 * Checks which opponents the server offers for an expedition: how strong they are, how long they
 * stay the same and who is left out. The tests change the player's record by heartbeat or directly
 * in the world, before or between calls of Offer, and then compare the offers or weigh the armies
 * with Value.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

public sealed class ExpeditionTests : IDisposable
{
    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device device;

    public ExpeditionTests() => device = server.Guest();

    public void Dispose() => server.Dispose();

    private BSONObject Offer() => device.Ask("ServiceGetExpeditionMatch", "\"nation\":\"FR\"")["oppPlayers"];

    private static long Value(BSONObject units) => Names.Units.Sum(name => units[name]["own"].n * SoldierPrice.Of((int)units[name]["atk"].n, (int)units[name]["health"].n));

    [Fact]
    public void The_ten_opponents_are_worth_5_to_50_percent_of_an_army_that_fills_the_players_camps()
    {
        var soldiers = GameTables.Soldiers(8, 300).ToDictionary(soldier => soldier.Type, soldier => soldier.Unit);
        var units = Row.Each(Names.Units, name => Row.Of(("own", soldiers[name].Own), ("atk", soldiers[name].Atk), ("health", soldiers[name].Health)));
        // Here, the player's soldiers fill only half of his camps.
        var places = 2 * Names.Units.Sum(name => units[name]["own"].n * GameTables.Population(name));
        server.Arm(device, $"\"units\":{units}");
        server.World.Do(() => server.World.Players.Find(device.Uuid)["playerInfo"].SetField("maxPopulation", places));
        var opponents = Offer();
        Assert.Equal(10, opponents.Count);
        // Full camps would be worth 2 * Value(units). Each place in the list adds 5 percent of
        // that, with a leeway of 3 points: the first opponent may have 2 to 8 percent, the tenth
        // 47 to 53.
        foreach (var (at, opponent) in opponents.list.Index())
            Assert.InRange(Value(opponent["units"]) / (2.0 * Value(units)), 0.05 * (at + 1) - 0.03, 0.05 * (at + 1) + 0.03);
    }

    [Fact]
    public void The_opponents_stay_the_same_until_the_expedition_is_over()
    {
        var first = Offer();
        Assert.All(first.list, opponent => Assert.Contains(opponent["units"].list, unit => unit["own"].n > 0));
        Assert.Equal(first.ToString(), Offer().ToString());
        // While a run is reported, even 2,000 more honor leaves the offer as it is. The later
        // heartbeat has no run, which ends the expedition.
        device.Beat($"\"expedition\":{{\"nextAvailable\":{server.Now + 1000},\"run\":{{\"fights\":[]}}}}");
        server.World.Do(() => server.World.Players.Find(device.Uuid).Honor += 2000);
        Assert.Equal(first.ToString(), Offer().ToString());
        device.Beat($"\"expedition\":{{\"nextAvailable\":{server.Now + 1000}}}");
        Assert.NotEqual(first.ToString(), Offer().ToString());
    }

    [Fact]
    public void Nobody_fights_members_of_his_own_brotherhood()
    {
        var friends = Offer().keys;
        server.World.Do(() =>
        {
            foreach (var member in friends.Append(device.Uuid)) server.World.Players.Find(member)["interact"].SetField("ubid", "oak");
            // Otherwise the stored offer would come back unchanged, with the very players who have
            // just become friends.
            server.World.Store.Remove("expedition", device.Uuid);
        });
        Assert.Empty(Offer().keys.Intersect(friends));
    }
}
