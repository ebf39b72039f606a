/*
 * Climbs and falls on the arena's list through requests from a guest's device, and checks the
 * ranks that the server reports. Offer asks for opponents, Win beats one and returns the next
 * offer, and Passed moves the clock and collects the letters about lost places. Order reads the
 * list straight from the world, to check what the device is told. The clock moves only when a test
 * moves it, so the order of looking, waiting and collecting decides each result.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The list of the arena: which opponents it offers, who takes whose place, and who falls behind.</summary>
public sealed class ArenaListTests : IDisposable
{
    /// <summary>
    /// Eight hours in milliseconds. An offer stays valid for this long, and a player who stays away
    /// for this long is passed.
    /// </summary>
    private const long Shift = 8 * 3_600_000;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device device;
    private int beats;

    public ArenaListTests() => device = server.Guest();

    public void Dispose() => server.Dispose();

    /// <summary>
    /// The best player comes first and the index counts from zero, so rank r stands at index r - 1.
    /// </summary>
    private List<string> Order => server.World.Do(() => server.World.Arena.Best(int.MaxValue));

    private BSONObject Offer() => device.Ask("ServiceArenaMatch")["oppPlayers"];

    private static string Places(BSONObject offer) => offer["arenaRank"].n + ": " + string.Join(' ', offer["matchData"].list.Select(opponent => opponent["arenaRank"].n));

    /// <summary>Lets the player beat the opponent. For this one battle, the player gets a huge army.</summary>
    /// <returns>The opponents whom the arena offers him next.</returns>
    private BSONObject Win(string opponent)
    {
        Arm(1_000_000);
        server.Rest(device);
        // This asks for the battle directly, because server.Fight would first record the opponent
        // as offered. Here he must really have been offered, or the answer holds no new offer.
        var offer = device.Ask("ServiceBattle", $"\"mode\":\"arena\",\"defenderID\":\"{opponent}\"")["oppPlayers"];
        Arm(0);
        return offer;

        void Arm(int ships) => server.World.Do(() => server.World.Players.Find(device.Uuid).Replace("units", new BSONObject(
            $$$"""{"navy":{"own":{{{ships}}},"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}}""")));
    }

    [Fact]
    public void The_winner_gets_the_losers_current_place()
    {
        var offer = Offer();
        var last = offer["arenaSize"].n;
        // If the list has 1000 places, the newcomer is last and this reads "1000: 700 800 880 940
        // 980".
        Assert.Equal($"{last}: {Math.Round(0.7 * last)} {Math.Round(0.8 * last)} {Math.Round(0.88 * last)} {Math.Round(0.94 * last)} {Math.Round(0.98 * last)}", Places(offer));
        Assert.Equal(server.Now + Shift, offer["validUntil"].n);

        // An opponent who wasn't offered can't be attacked, and merely claiming a victory moves nobody.
        device.Ask("ServiceUploadArenaBattleFinale", $"\"battleFinale\":{{\"urid\":\"u\",\"mode\":\"arena\",\"stars\":1,\"oppID\":\"{offer["matchData"].keys[0]}\"}}");
        Assert.Null(Win(Order[0]));
        var (best, place) = (offer["matchData"].keys[0], offer["matchData"][0]["arenaRank"].n);
        Assert.Equal(place, Win(best)["arenaRank"].n);
        // The place counts from one and the index from zero, so the loser is now directly behind
        // the winner: for place 700, he is at index 700, which is rank 701.
        Assert.Equal(best, Order[(int)place]);
        // The same opponent is now lower on the list than the player. Beating him again changes nothing.
        Assert.Equal(place, Win(best)["arenaRank"].n);
    }

    [Fact]
    public void Whoever_asks_again_is_offered_different_opponents_with_similar_ranks()
    {
        var (first, second) = (Offer(), Offer());
        Assert.Empty(first["matchData"].keys.Intersect(second["matchData"].keys));
        // In place of an opponent with rank 700, the second offer may hold one with a rank from
        // 595 to 700.
        Assert.All(first["matchData"].list.Zip(second["matchData"].list), pair => Assert.InRange(pair.Second["arenaRank"].n, 0.85 * pair.First["arenaRank"].n, pair.First["arenaRank"].n));
    }

    [Fact]
    public void Two_players_who_keep_passing_each_other_move_nobody_else()
    {
        // The list is read before either guest asks for opponents, so it holds neither of them
        // yet.
        var (rival, others) = (server.Guest(), Order);
        foreach (var each in new[] { device, rival }) each.Ask("ServiceArenaMatch");
        for (var fight = 0; fight < 100; fight++)
        {
            var (winner, loser) = fight % 2 == 0 ? (rival, device) : (device, rival);
            foreach (var (each, ships) in new[] { (winner, 1_000_000), (loser, 0) })
                server.Arm(each, $"\"units\":{{\"navy\":{{\"own\":{ships},\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}}}");
            server.Fight(winner, loser.Uuid);
            Assert.Equal([.. others, winner.Uuid, loser.Uuid], Order);
        }
        var order = Order;
        server.Restart();
        Assert.Equal(order, Order);
    }

    [Fact]
    public void A_player_near_the_top_is_offered_the_players_directly_above_him()
    {
        // The first opponent offered has the best rank, so beating him is the quickest way up.
        // From rank 10 the offer is 5 to 9, from rank 4 only 1 to 3.
        for (var offer = Offer(); offer["arenaRank"].n > 1; offer = Win(offer["matchData"].keys[0]))
            if (offer["arenaRank"].n <= 10)
                Assert.Equal(Enumerable.Range(1, (int)offer["arenaRank"].n - 1).TakeLast(5).Select(place => (long)place), offer["matchData"].list.Select(opponent => opponent["arenaRank"].n));
        Assert.Equal("1: ", Places(Offer()));
    }

    [Fact]
    public void Stronger_players_pass_whoever_stays_away()
    {
        while (Offer() is var offer && offer["arenaRank"].n > 20) Win(offer["matchData"].keys[0]);
        var place = Offer()["arenaRank"].n;
        // The wait began with the Offer above, and the heartbeats in Passed don't begin it again,
        // so this call and the next add up to exactly one shift. Three players pass in each shift:
        // from place 15 he falls to 18, and two shifts later to 24, with six names in one letter.
        Assert.Empty(Passed(Shift - 1000));
        Assert.Equal($"{place + 3}", Passed(1000).Single()["rank"].str);
        var news = Passed(2 * Shift).Single();
        Assert.Equal($"{place + 9}", news["rank"].str);
        Assert.Equal(6, news["names"].str.Split(", ").Length);
        Assert.Equal(place + 9, Offer()["arenaRank"].n);
    }

    /// <summary>A player who looks at the arena or opens his city is playing: the time until others pass him begins again.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void Nobody_is_passed_while_he_plays(bool looksAtArena)
    {
        while (Offer() is var offer && offer["arenaRank"].n > 20) Win(offer["matchData"].keys[0]);
        // If the player did nothing now, the next call would end one second after a full shift and
        // find a letter.
        server.Now += Shift - 1000;
        if (looksAtArena) Offer();
        else Open();
        Assert.Empty(Passed(2000));
        Assert.Single(Passed(Shift));
    }

    [Fact]
    public void Whoever_was_beaten_by_another_player_reads_about_it_when_he_comes_back()
    {
        var rival = server.Guest();
        Offer();
        rival.Ask("ServiceArenaMatch");
        server.Arm(rival, "\"units\":{\"navy\":{\"own\":1000000,\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        server.Fight(rival, device.Uuid);
        // A plain heartbeat doesn't bring the letter. It comes once the city has been opened
        // again, and only one time.
        Assert.Empty(Passed(60_000));
        server.Now += 60_000;
        Open();
        var letter = Assert.Single(Passed(0));
        Assert.Equal((rival.Name, $"{Order.Count}"), (letter["names"].str, letter["rank"].str));
        Open();
        Assert.Empty(Passed(0));
    }

    /// <summary>
    /// The session field sets this heartbeat apart from those in Passed, which don't count as
    /// playing.
    /// </summary>
    private void Open() => device.Ask("ServiceHeartbeat", $"\"playerData\":{{}},\"brotherhoodData\":{{}},\"heartbeatInitSession\":\"{device.Session}\"");

    private List<BSONObject> Passed(long away)
    {
        server.Now += away;
        var messages = device.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"] is { } sent ? sent.list.ToList() : [];
        // Messages of other kinds are confirmed too, so that a later call sees only what has come
        // since.
        device.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[{string.Join(',', messages.Select(message => $"\"{message["umid"].str}\""))}]");
        return [.. messages.Where(message => message["msgType"]?.str == "ArenaPassed")];
    }
}
