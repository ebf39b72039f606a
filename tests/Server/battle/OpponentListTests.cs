using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The opponents that a player's search finds.</summary>
[Collection(ClientTrees.Name)]
public sealed class OpponentListTests : IDisposable
{
    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;

    public OpponentListTests() => player = server.Guest();

    public void Dispose() => server.Dispose();

    /// <summary>Whatever a player's honor is, and even if he is the strongest of all, he can choose between easy and hard opponents.</summary>
    [Theory, InlineData(1, 6, 0), InlineData(2, 60, 900), InlineData(8, 1500, 0), InlineData(20, 30_000, 4000)]
    public void Each_list_holds_weaker_equal_and_stronger_opponents(int barrack, long places, long honor)
    {
        server.Arm(player, $"\"units\":{Troops.Make(barrack, places).Print()}");
        server.World.Do(() => server.World.Players.Find(player.Uuid).Honor = honor);
        for (var search = 0; search < 3; search++)
        {
            var shares = Search().list.Select(opponent => Worth(opponent["units"]) / Worth(Troops.Make(barrack, places))).Order().ToList();
            Assert.True(shares[1] < 0.35 && shares[7] > 1.15 && shares.Count(share => share is > 0.78 and < 1.22) >= 2, string.Join(' ', shares));
        }
    }

    /// <summary>A search brings new opponents into the world, but none of them ranks ahead of the player.</summary>
    [Theory, InlineData(0), InlineData(900)]
    public void A_search_doesnt_change_the_players_rank(long honor)
    {
        var placeOf = () => server.World.Do(() => server.World.Players.PlaceOf(server.World.Players.Find(player.Uuid)));
        server.World.Do(() => server.World.Players.Find(player.Uuid).Honor = honor);
        var (place, computers) = (placeOf(), server.World.Do(() => server.World.Players.Computers().Count));
        for (var search = 0; search < 4; search++) Search();
        Assert.NotEqual(computers, server.World.Do(() => server.World.Players.Computers().Count));
        Assert.Equal(place, placeOf());
    }

    /// <summary>If all opponents had the same amount of loot, the player with the largest army wouldn't have to think about whom to attack.</summary>
    [Theory, InlineData(8, 1500), InlineData(21, 60_000)]
    public void The_stronger_an_opponent_the_more_there_is_to_take_from_him(int barrack, long places)
    {
        server.Arm(player, $"\"units\":{Troops.Make(barrack, places).Print()}");
        var found = Enumerable.Range(0, 6).SelectMany(_ => Search().list).OrderBy(opponent => Worth(opponent["units"])).Select(static opponent => opponent["playerInfo"]["money"]["curPoints"].n).ToList();
        Assert.True(found[^12..].Average() > 1.5 * found[..12].Average(), string.Join(' ', found));
    }

    /// <summary>Even a player with the largest army of all sees new opponents first, and only then those he has already passed over.</summary>
    [Theory, InlineData(12, 4000), InlineData(21, 60_000)]
    public void Opponents_who_were_passed_over_come_last_but_do_come_again(int barrack, long places)
    {
        server.Arm(player, $"\"units\":{Troops.Make(barrack, places).Print()}");
        var searches = new List<HashSet<string>>();
        for (; searches.Count < 3; server.Now += 1000) searches.Add([.. Search().keys]);
        var known = searches.SelectMany(static found => found).ToHashSet();
        Assert.Equal(searches.Sum(static found => found.Count), known.Count);
        // From now on, only opponents whom these searches have found can be attacked.
        server.World.Do(() =>
        {
            foreach (var other in server.World.Players.Computers().Where(id => !known.Contains(id)).Select(server.World.Players.Find))
            {
                other["battles"].SetField("protectUntil", long.MaxValue);
                other.Keep("battles");
            }
        });
        Assert.Subset(searches[0], Search().keys.ToHashSet());
    }

    /// <summary>When hundreds play at once, almost every computer player of their strength has just been attacked.</summary>
    [Fact]
    public void Battles_bring_no_more_computer_players_into_a_crowded_world()
    {
        CrowdTheWorld();
        Fight(10);
        var computers = server.World.Do(() => server.World.Players.Computers().Count);
        Fight(10);
        Assert.Equal(computers, server.World.Do(() => server.World.Players.Computers().Count));

        void Fight(int times)
        {
            for (; times > 0; times--, server.Now += 4 * 60_000) Assert.NotNull(server.Fight(player, server.Weakest(player), "normal"));
        }
    }

    /// <summary>When all computer players of his strength have been attacked, he is the only one left.</summary>
    [Fact]
    public void Whoever_was_attacked_is_left_in_peace_even_in_a_crowded_world()
    {
        CrowdTheWorld();
        var victim = server.Guest();
        foreach (var device in new[] { player, victim }) server.Arm(device, $"\"units\":{Troops.Make(8, 1500).Print()}");
        Assert.Contains(victim.Uuid, Search().keys);
        Assert.NotNull(server.Fight(player, victim.Uuid, "normal"));
        server.Arm(victim, $"\"units\":{Troops.Make(8, 1500).Print()}");
        server.World.Do(() => server.World.Store.Run("UPDATE playerRows SET openFrom = NULL WHERE computer"));
        Assert.DoesNotContain(victim.Uuid, Search().keys);
    }

    private void CrowdTheWorld() => server.World.Do(() => server.World.Store.Run("""
        WITH RECURSIVE crowd(number) AS (SELECT 1 UNION ALL SELECT number + 1 FROM crowd WHERE number < 1300)
        INSERT INTO playerRows(id, name, nation, brotherhood, honor, palace, computer) SELECT 'crowd' || number, '', 'FR', '', 0, 1, 1 FROM crowd
        """));

    /// <summary>A strong player mustn't be able to get weak opponents by sending his soldiers away.</summary>
    [Fact]
    public void A_player_of_great_honor_finds_no_newcomers_even_if_his_army_is_tiny()
    {
        var newcomer = server.Guest();
        foreach (var device in new[] { player, newcomer }) server.Arm(device, $"\"units\":{Troops.Make(1, 6).Print()}");
        server.World.Do(() =>
        {
            var city = server.World.Players.Find(newcomer.Uuid);
            city["buildings"].SetField("barrackLv", 1);
            city.Keep("buildings");
        });
        Assert.Contains(newcomer.Uuid, Search().keys);
        server.Now += 3_600_000;
        server.World.Do(() => server.World.Players.Find(player.Uuid).Honor = 2000);
        Assert.DoesNotContain(newcomer.Uuid, Search().keys);
    }

    /// <summary>
    /// Nobody can escape attacks by emptying his camps: soldiers who are away count, too, and a player without any soldiers is matched like a newcomer.
    /// </summary>
    [Theory, InlineData(100, 100), InlineData(100, 98), InlineData(0, 0), InlineData(100, 100, true)]
    public void A_player_with_few_or_no_soldiers_at_home_is_still_found_by_his_equals(int soldiers, int away, bool inCity = false)
    {
        var equal = server.Guest();
        server.Arm(player, $"\"units\":{(soldiers == 0 ? Troops.Make(1, 6) : Infantry(soldiers)).Print()}");
        server.Arm(equal, $"\"units\":{Infantry(soldiers).Print()}");
        server.World.Do(() =>
        {
            var city = server.World.Players.Find(equal.Uuid);
            city["buildings"].SetField("barrackLv", 1);
            city.Keep("buildings");
        });
        if (inCity)
        {
            server.Arm(equal, $"\"units\":{Infantry(soldiers - away).Print()}");
            server.World.Do(() => server.World.Store.Keep("siege", "Paris", new BSONObject($"{{\"helpers\":[],\"armies\":[{{\"id\":\"{equal.Uuid}\",\"units\":{{\"lightInfantry\":{{\"own\":{away}}}}}}}]}}")));
        }
        else if (away > 0) equal.Ask("ServiceUploadSyncData", $"\"syncKey\":\"k\",\"reduceData\":{{\"units\":{{\"lightInfantry\":{{\"own\":{away}}}}}}}");
        Assert.Contains(equal.Uuid, Search().keys);

        static BSONObject Infantry(int own)
        {
            var units = Troops.Make(1, 100);
            units["lightInfantry"].SetField("own", own);
            return units;
        }
    }

    /// <summary>Here, members with much honor but small armies meet a strong brotherhood. Even so, some of the opponents are weak enough to beat.</summary>
    [Fact]
    public void A_brotherhood_war_also_has_weaker_equal_and_stronger_opponents()
    {
        var army = Troops.Make(2, 100);
        var oak = player.Found("Oak");
        foreach (var member in new[] { player, server.Guest(), server.Guest(), server.Guest() })
        {
            server.Arm(member, $"\"units\":{army.Print()}");
            server.World.Do(() => server.World.Players.Find(member.Uuid).Honor = 3000);
            if (member == player) continue;
            member.Apply(oak);
            Assert.Equal("success", player.Accept(member.Uuid)["request"].str);
        }
        player.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += 60_000;
        player.Beat("\"gem\":1");
        var shares = Found("ServiceBrotherhoodRandomMemberMatch", "\"memberRank\":1,\"memberCount\":4").list.Select(opponent => Worth(opponent["units"]) / Worth(army)).Order().ToList();
        Assert.True(shares is [< 0.4, > 0.65 and < 1.5, > 1 and < 4], string.Join(' ', shares));
    }

    private BSONObject Search() => Found("ServiceRandomMatch", "\"winRate\":65");

    private BSONObject Found(string service, string query)
    {
        var found = player.Ask(service, query)["oppPlayers"];
        found.RemoveField("validUntil");
        return found;
    }

    private static double Worth(BSONObject units) => Names.Units.Sum(type => units[type]["own"].n * units[type]["price"].n);
}
