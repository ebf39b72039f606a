/*
 * Checks the council's missions, prizes, policies and elections on a test server whose clock the
 * tests move by hand. A test sets server.Now, lets a device send a heartbeat, often through
 * Policies, and compares the council's record, the points or the letters in the reply with what is
 * due at that hour. Many states are written straight into the world with server.Change or
 * Missions.Add, so they need not be earned by play, while Fight and Claim go through the services
 * that a device calls.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The council's missions, policies and elections, whether a computer player or a person presides.</summary>
[Collection(ClientTrees.Name)]
public sealed class MissionRunTests : IDisposable
{
    private const long Hour = 3_600_000, Day = 24 * Hour;

    private readonly TestServer server = new() { Now = TestTime.Now };
    private readonly Device player;
    /// <summary>
    /// Goes up before each heartbeat that reports it as gems, so no two of those heartbeats carry
    /// the same number.
    /// </summary>
    private int beats;

    public MissionRunTests() => player = server.Guest();

    public void Dispose() => server.Dispose();

    /// <summary>
    /// Reading this has a side effect: the player sends a heartbeat first, so the record that is
    /// read afterwards matches the clock as the test has just set it. Tests that want only this
    /// effect write _ = Policies. The result is a copy, so one from before a leap of the clock can
    /// be compared with a later one.
    /// </summary>
    private BSONObject Policies
    {
        get
        {
            player.Beat($"\"gem\":{++beats}");
            return server.World.Do(() => server.World.Store.Find("council", "")["current"]["policies"].Copy());
        }
    }

    /// <summary>Otherwise, nobody on the server would get anything from the policies until the next election.</summary>
    [Fact]
    public void Policies_come_into_force_even_if_the_president_only_starts_missions()
    {
        var (president, start) = (server.Guest(), server.Now.Value);
        var brotherhood = president.Found("Oak");
        Assert.Equal(0, Policies["policy16"]["status"].n);
        server.Change("council", "", council => council["current"]["brotherhoods"][0].SetField("ubid", brotherhood));
        for (var day = 1; day <= 6; day++)
        {
            // Steps of 25 hours put each start more than a day after the one before. The sixth is
            // at hour 150, still ahead of the election at hour 168.
            server.Now = start + day * (Day + Hour);
            Assert.Equal("success", president.Ask("ServiceCouncilActivatePolicy", "\"policyID\":\"policy4\"")["request"].str);
        }
        server.Now = start + 7 * Day - Hour;
        Assert.Equal(1, Policies["policy16"]["status"].n);
    }

    /// <summary>
    /// The first starts are at hours 0, 24 and 48, and each mission returns after 72 hours. At hour
    /// 76, for example, policy4 runs, because 76 / 24 % 3 is 0, and the whole-number divisions give
    /// run 1 + 76 / 72 = 2 for it, (76 + 48) / 72 = 1 for policy14 and (76 + 24) / 72 = 1 for
    /// policy8.
    /// </summary>
    [Fact]
    public void The_missions_take_turns_day_by_day_and_an_election_doesnt_restart_the_numbering_of_their_runs()
    {
        var start = server.Now.Value;
        string[] turn = ["policy4", "policy14", "policy8"];
        for (var hour = 1; hour < 24 * 16; hour += 5)
        {
            server.Now = start + hour * Hour;
            var policies = Policies;
            var running = turn.Where(id => policies[id]["status"].n == 1 && policies[id]["funcEnd"].n >= server.Now && policies[id]["funcStart"].n <= server.Now);
            Assert.Equal([turn[hour / 24 % 3]], running);
            Assert.Equal([1 + hour / 72, (hour + 48) / 72, (hour + 24) / 72], turn.Select(id => (int)policies[id]["funcNum"].n));
        }
        // The last sample is at hour 381, after the elections on days 7 and 14 but before the one
        // on day 21.
        Assert.Equal(2, server.World.Do(() => server.World.Store.Find("council", "")["history"].Count));
    }

    /// <summary>
    /// Fifty years hold 18,250 / 7, or about 2,607, terms. The sum of forgotten and the length of
    /// the history may be 60 at most, so the server can't have gone through them one by one, and
    /// yet the next election must be due within a week.
    /// </summary>
    [Fact]
    public void When_the_clock_leaps_by_decades_nobody_waits_for_all_the_elections_since_then()
    {
        server.Now += 50 * 365 * Day;
        Assert.NotNull(Policies);
        var council = server.World.Do(() => server.World.Store.Find("council", ""));
        Assert.InRange(council["forgotten"].n + council["history"].Count, 20, 60);
        Assert.InRange(council["nextElection"].n, server.Now.Value, server.Now.Value + 7 * Day);
    }

    /// <summary>
    /// In each run, the test adds the points straight to the ranking, reads the places at the very
    /// end and collects the letter 2 ms later. The prize starts at 30 gems, grows by 15 with each
    /// run and stops at three times 30: 30, 45, 60, 75, 90, 90.
    /// </summary>
    [Fact]
    public void An_hour_of_battles_earns_the_prize_for_fourth_to_tenth_place()
    {
        const int Points = 230;
        for (var run = 1; run <= 6; run++)
        {
            while (Policies["policy4"]["funcNum"].n < run) server.Now += 6 * Hour;
            server.World.Do(() => server.World.Missions.Add("player", player.Uuid, Points));
            server.Now = Policies["policy4"]["funcEnd"].n;
            var ranks = player.Ask("ServiceGetMissionRanks")["missionPlayerRank"].list.ToList();
            // If the player weren't in the ranking, FindIndex would return -1 and the place would
            // be 0, which the range check rejects, too.
            var place = 1 + ranks.FindIndex(entry => entry["username"].str == player.Name);
            Assert.InRange(place, 4, 10);
            // A list of players never names their cities.
            Assert.DoesNotContain(ranks, static entry => entry.HasField("occupied"));
            Assert.Equal(ranks.Select(entry => entry["score"].n).OrderDescending(), ranks.Select(entry => entry["score"].n));
            server.Now += 2;
            var messages = player.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"];
            var prize = Assert.Single(messages.list, message => message["msgType"].str == "SoloMission");
            Assert.Equal(($"{place}", (long)(30 * Math.Min(Math.Max(1, (run + 1) / 2.0), 3))), (prize["rank"].str, prize["rewards"]["gem"].n));
            // An unconfirmed letter would still be there after the next run, and Assert.Single
            // would then find two.
            player.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[\"{prize["umid"].str}\"]");
        }
    }

    /// <summary>Members who have joined since the mission began get nothing, but the founder of a new brotherhood does.</summary>
    [Fact]
    public void Each_member_of_the_best_brotherhood_gets_the_whole_sum_that_the_letter_names()
    {
        var (brotherhood, member, late, founder) = (player.Found("Oak"), server.Guest(), server.Guest(), server.Guest());
        member.Apply(brotherhood);
        player.Accept(member.Uuid);
        // In an older world, the records of earlier members don't say when they joined.
        server.Change("brotherhoods", brotherhood, record => record["members"][member.Uuid].RemoveField("joined"));
        while (Policies["policy8"]["funcNum"].n < 1) server.Now += 6 * Hour;
        server.World.Do(() => server.World.Missions.Add("brotherhood", brotherhood, 1_000_000));
        // One minute before the end, the run is still under way while Elm is founded and the late
        // member joins Oak. The step of 60,002 ms below then leads to 2 ms past funcEnd.
        server.Now = Policies["policy8"]["funcEnd"].n - 60_000;
        var young = founder.Found("Elm");
        server.World.Do(() => server.World.Missions.Add("brotherhood", young, 500_000));
        late.Apply(brotherhood);
        player.Accept(late.Uuid);
        server.Now += 60_002;
        foreach (var device in new[] { player, member })
        {
            var letter = Assert.Single(device.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list, static message => message["msgType"]?.str == "BroMission");
            // Both members expect the full 500,000 of money and of material, not half of it each.
            Assert.Equal(("1", "500,000", 500_000, 500_000), (letter["rank"].str, letter["moneyRewards"].str, letter["rewards"]["money"].n, letter["rewards"]["material"].n));
        }
        Assert.Contains(founder.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list, static message => message["msgType"]?.str == "BroMission");
        Assert.DoesNotContain(late.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list, static message => message["msgType"]?.str == "BroMission");
    }

    /// <summary>
    /// Just before the end, the leader of the best brotherhood expels its other member, who then founds another one that wins a prize, too. The leader may also
    /// leave, and then his brotherhood no longer exists.
    /// </summary>
    [Theory, InlineData(false, "3"), InlineData(true, "2")]
    public void Whoever_has_left_the_best_brotherhood_during_the_mission_gets_its_prize_and_no_other(bool leaderLeaves, string lastRank)
    {
        // With 1,000,000, 700,000 and 500,000 points, the rival comes third behind Oak and Ash. If
        // the leader quits as well, the rival's letter says second, but those of the leader and of
        // the expelled player say first in both cases.
        var (leader, rival) = (server.Guest(), server.Guest());
        var (best, last) = (leader.Found("Oak"), rival.Found("Elm"));
        player.Apply(best);
        leader.Accept(player.Uuid);
        while (Policies["policy8"]["funcNum"].n < 1) server.Now += 6 * Hour;
        leader.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"memberID\":\"{player.Uuid}\"");
        // The server forgets guests who have no brotherhood and have never sent a heartbeat.
        leader.Beat($"\"gem\":{++beats}");
        if (leaderLeaves) leader.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        // The array is built before the first round of the loop, so the player founds Ash only
        // after he was expelled. The points, too, come after these moves, even for a brotherhood
        // whose leader has already left.
        foreach (var (brotherhood, points) in new[] { (best, 1_000_000), (player.Found("Ash"), 700_000), (last, 500_000) })
            server.World.Do(() => server.World.Missions.Add("brotherhood", brotherhood, points));
        server.Now = Policies["policy8"]["funcEnd"].n + 2;
        foreach (var (device, rank) in new[] { (player, "1"), (leader, "1"), (rival, lastRank) })
            Assert.Equal(rank, Assert.Single(device.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list, static message => message["msgType"]?.str == "BroMission")["rank"].str);
    }

    /// <summary>
    /// Each leader is alone in his brotherhood, so it ends when he quits in the middle of the run.
    /// The points, 1,000,000 / 1 and 1,000,000 / 2, were added before that, and both leaders must
    /// still get their letters.
    /// </summary>
    [Fact]
    public void Members_gain_nothing_by_breaking_up_their_brotherhood_before_the_mission_ends()
    {
        var leaders = new[] { (player, "Oak", "1"), (server.Guest(), "Elm", "2") };
        var brotherhoods = leaders.Select(static leader => leader.Item1.Found(leader.Item2)).ToList();
        while (Policies["policy8"]["funcNum"].n < 1) server.Now += 6 * Hour;
        foreach (var (at, brotherhood) in brotherhoods.Index()) server.World.Do(() => server.World.Missions.Add("brotherhood", brotherhood, 1_000_000 / (at + 1)));
        foreach (var (leader, _, _) in leaders)
        {
            leader.Beat($"\"gem\":{++beats}");
            leader.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        }
        server.Now = Policies["policy8"]["funcEnd"].n + 2;
        foreach (var (leader, _, rank) in leaders)
            Assert.Equal(rank, Assert.Single(leader.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list, static message => message["msgType"]?.str == "BroMission")["rank"].str);
    }

    /// <summary>
    /// Somebody who has earned the prize alone could otherwise double it with the help of a friend or a second account. Or the friend could get it in his place.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void The_founder_gets_the_prize_even_if_he_leaves_and_whoever_joins_during_the_mission_never_does(bool isFoundedLate)
    {
        var (leader, late) = (server.Guest(), server.Guest());
        // A brotherhood that is founded late has to wait for the loop below, so its founder's
        // membership is younger than the run, just like that of the other guest. Only the founder
        // may get the letter nevertheless.
        var brotherhood = isFoundedLate ? "" : leader.Found("Oak");
        while (Policies["policy8"]["funcNum"].n < 1) server.Now += 6 * Hour;
        if (isFoundedLate) brotherhood = leader.Found("Oak");
        server.World.Do(() => server.World.Missions.Add("brotherhood", brotherhood, 1_000_000));
        leader.Beat($"\"gem\":{++beats}");
        late.Apply(brotherhood);
        leader.Accept(late.Uuid);
        leader.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        server.Now = Policies["policy8"]["funcEnd"].n + 2;
        Assert.Equal([true, false], new[] { leader, late }.Select(device => device.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list.Any(static message => message["msgType"]?.str == "BroMission")));
    }

    /// <summary>The letters about these prizes come from the player's device, which uploads the last one with each heartbeat.</summary>
    [Fact]
    public void All_unclaimed_prizes_of_a_successful_nation_wait_for_the_players_next_device()
    {
        // Each heartbeat carries one prize with its own umid, so the server must collect them
        // rather than keep just the last.
        for (var run = 1; run <= 8; run++)
        {
            server.Now += 3 * Day;
            player.Beat($"\"nationPrize\":{{\"umid\":\"{run}\",\"msgType\":\"NationMission\",\"timeStamp\":{server.Now},\"rewardClaimed\":false,\"rewards\":{{\"gem\":20}}}}");
        }
        Assert.Equal(8, player.LogIn()["interact"]["messages"].Count);
    }

    /// <summary>
    /// The record may grow during the first hundred prizes, but after the second hundred it must
    /// not be longer than it was after the first. The numbers 1001 to 1200 all have four digits, so
    /// the ids themselves don't change the length.
    /// </summary>
    [Fact]
    public void A_device_cant_make_its_players_record_longer_with_prizes_that_it_has_invented()
    {
        server.Now += 100 * Day;
        var lengths = new List<int>();
        for (var prize = 1; prize <= 200; prize++)
        {
            player.Beat($"\"nationPrize\":{{\"umid\":\"{1000 + prize}\",\"msgType\":\"NationMission\",\"timeStamp\":{server.Now},\"rewardClaimed\":false,\"rewards\":{{\"gem\":20}}}}");
            lengths.Add(new[] { "interact", "mail" }.Sum(section => server.World.Do(() => server.World.Players.Find(player.Uuid)[section].Print().Length)));
        }
        Assert.InRange(lengths[^1], 0, lengths[99]);
    }

    /// <summary>An honest device reports each battle at once, so it never claims points for one from an earlier run.</summary>
    [Fact]
    public void Battles_count_only_for_the_run_in_which_they_were_fought()
    {
        // This heartbeat brings the council up to date before the battles; the one after the leap
        // of three days does so for the next run.
        _ = Policies;
        Fight(30);
        server.Now += 3 * Day;
        _ = Policies;
        Assert.Equal(0, Claim("battle", "pve", 30));
        Fight(1);
        // Here, the brotherhoods' mission begins just after this battle, so only the players' mission counts it.
        server.Change("council", "", council => council["current"]["policies"]["policy8"].Set(("status", 1), ("funcNum", 9), ("funcStart", server.Now.Value + 1), ("funcEnd", server.Now.Value + Day)));
        server.Now += 1000;
        // This claim names the exact time of the battle, 1 ms before policy8 starts. The second
        // one leaves the total at 5, because the single battle has already been paid for.
        Assert.Equal(5, Claim("battle", "pve", 1, ago: 1000));
        Assert.Equal(5, Claim("battle", "pve", 1));
    }

    /// <summary>The server counts a battle when it is fought, but the device claims the points for it ten seconds later.</summary>
    [Fact]
    public void The_log_doesnt_accuse_a_player_of_a_battle_during_which_the_mission_began()
    {
        using var log = new LogLines();
        _ = Policies;
        Fight(1);
        server.Change("council", "", council => council["current"]["policies"]["policy4"].Set(("funcNum", 9), ("funcStart", server.Now.Value + 1)));
        server.Now += 10_000;
        // Tuple items are evaluated from left to right, so the log is read after the claim. The
        // first claim earns nothing, but it has a battle behind it and is forgiven; the second has
        // none left, and the log names the player.
        Assert.Equal((0, false), (Claim("battle", "pve", 1), IsAccused()));
        Assert.Equal((0, true), (Claim("battle", "pve", 1), IsAccused()));

        bool IsAccused() => log.Infos.Any(line => line.Contains(player.Name));
    }

    /// <summary>
    /// Moves the clock before each battle, not after it, so on return server.Now is the time of the
    /// last battle. Callers rely on this when they let a mission start 1 ms later.
    /// </summary>
    private void Fight(int battles)
    {
        for (var battle = 0; battle < battles; battle++)
        {
            server.Now += 10_000;
            Assert.Equal("success", player.Ask("ServiceBattle", "\"mode\":\"campaign\",\"defenderID\":\"ai\",\"defenderRaw\":{}")["request"].str);
        }
    }

    /// <summary>A game that was killed may claim points for bets that it had no time to report.</summary>
    [Fact]
    public void A_few_unreported_bets_earn_points_but_not_in_every_run()
    {
        // Twenty bets that the server never saw bring 40 points, two for each, but only once: the
        // allowance isn't renewed when the next run begins.
        foreach (var points in new[] { 40, 0, 0 })
        {
            _ = Policies;
            Assert.Equal(points, Claim("bet", "gem", 20));
            server.Now += 3 * Day;
        }
    }

    /// <summary>Reports deeds of the player, and returns all his points in the current run.</summary>
    private long Claim(string deed, string kind, int times, long ago = 0)
    {
        // The points are read from the server's ranking, not from the reply. They are a total, so
        // a claim that adds nothing returns the same sum as the one before it.
        player.Ask("ServiceUploadMissionPoints", $"\"missionPoints\":{{\"deed\":\"{deed}\",\"kind\":\"{kind}\",\"times\":{times},\"playerMission\":1,\"brotherhoodMission\":1,\"time\":{server.Now - ago}}}");
        return server.World.Do(() => server.World.Missions.Points("player", player.Uuid));
    }

    /// <summary>
    /// Policies numbered up to reached must be in force. At hour 25 these are policy2 and policy6
    /// of the five that are checked; at hour 169, one hour after the election, none of the five is.
    /// Here, funcNum doesn't count runs but stays at 10, whether the policy is in force or not.
    /// </summary>
    [Fact]
    public void In_each_term_of_the_council_the_policies_come_into_force_one_by_one()
    {
        var start = server.Now.Value;
        foreach (var (hours, reached) in new[] { (1, 3), (25, 6), (45, 9), (55, 10), (75, 12), (105, 16), (167, 16), (169, 1), (169 + 75, 10), (169 + 95, 12) })
        {
            server.Now = start + hours * Hour;
            var policies = Policies;
            foreach (var (number, percent) in new[] { (2, 10), (6, 10), (10, 10), (12, 10), (16, 10) })
                Assert.Equal((number <= reached, percent), (policies["policy" + number]["status"].n == 1, (int)policies["policy" + number]["funcNum"].n));
        }
    }

    /// <summary>
    /// The steps add up to hours 0, 1, 21, 23 and 44. Tributes count at hours 0 and 23, so a full
    /// 24 hours between them isn't needed, but 21 hours are too few. Five requests from two givers
    /// raise the respect by 2, and the repeated ones still report success.
    /// </summary>
    [Fact]
    public void Each_players_tribute_counts_once_a_day()
    {
        var other = server.Guest();
        foreach (var (hours, counted) in new[] { (0, 2), (1, 0), (20, 0), (2, 2), (21, 0) })
        {
            server.Now += hours * Hour;
            var before = Respect();
            foreach (var giver in new[] { player, player, other, player, other }) Assert.Equal("success", giver.Ask("ServiceCouncilDonateRespect", "\"count\":1")["request"].str);
            Assert.Equal(before + counted, Respect());
        }

        long Respect() => server.World.Do(() => server.World.Store.Find("council", "")["current"]["respect"].n);
    }

    /// <summary>No brotherhood of computer players gives the council as much as two thousand points a day.</summary>
    [Fact]
    public void A_brotherhood_that_gives_two_thousand_points_a_day_presides_after_the_election()
    {
        var start = server.Now.Value;
        var ubid = player.Found("Oak");
        // Other brotherhoods of players have more honor, but no seat yet, so they can't give anything.
        var rivals = new[] { "Elm", "Ash", "Fir", "Yew", "Box" }.Select(name =>
        {
            var rival = server.Guest();
            server.World.Do(() => server.World.Players.Find(rival.Uuid).Honor = 1000);
            return rival.Found(name);
        }).ToList();
        // Only a brotherhood with a seat can give, so Oak starts from the last one and must rise
        // to the first.
        server.Change("council", "", council => council["current"]["brotherhoods"].list[^1].SetField("ubid", ubid));
        for (var day = 1; day <= 6; day++)
        {
            server.Now = start + day * Day + Hour;
            _ = Policies;
            server.Change("brotherhoods", ubid, brotherhood => brotherhood.SetField("civilizationRes", 2000));
            var council = player.Ask("ServiceCouncilDonateCiv", "\"count\":2000")["councils"]["current"];
            Assert.Equal(75 + 80 * day, council["respect"].n);
            Assert.InRange(council["civPoints"].n, 4000 + 9500 * day, 4000 + 10_000 * day);
        }
        server.Now = start + 7 * Day + Hour;
        // The council's policies are now up to the player, so a letter tells him that he presides.
        Assert.Single(player.Beat("\"gem\":0")["playerUpdate"]["messages"].list, message => message["msgType"]?.str == "CouncilLed");
        var seats = server.World.Do(() => server.World.Store.Find("council", "")["current"]["brotherhoods"].list.Select(static seat => seat["ubid"].str).ToList());
        // Assert.Subset takes the larger set first, so this checks that all five rivals have won
        // seats by their honor.
        Assert.Equal((ubid, 10), (seats[0], seats.Distinct().Count()));
        Assert.Subset(seats.ToHashSet(), rivals.ToHashSet());
    }

    /// <summary>The president decides on policies. Missions that he forgets begin by themselves three days after their last start.</summary>
    [Fact]
    public void A_president_who_is_a_player_chooses_the_policies()
    {
        var ubid = player.Found("Oak");
        server.Change("council", "", council =>
        {
            council["current"]["brotherhoods"][0].SetField("ubid", ubid);
            council["current"].Set(("civPoints", 20_000), ("respect", 0));
        });
        server.Now += Day + Hour;
        Assert.Equal("verificationFailed", player.Ask("ServiceCouncilActivatePolicy", "\"policyID\":\"policy5\"")["failReason"].str);
        Assert.Equal("success", player.Ask("ServiceCouncilActivatePolicy", "\"policyID\":\"policy4\"")["request"].str);
        Assert.Equal("verificationFailed", player.Ask("ServiceCouncilActivatePolicy", "\"policyID\":\"policy4\"")["failReason"].str);
        var policies = Policies;
        // policy4 had its first run at the start, and the president's order makes it 2. policy14
        // began by itself at hour 24, and the refused orders leave no trace.
        Assert.Equal((2, 1, 0), (policies["policy4"]["funcNum"].n, policies["policy14"]["funcNum"].n, policies["policy5"]["status"].n));
        // The order came at hour 25, so the next start is due at hour 97. At hour 96 the number is
        // still 2, although without the order a run would have begun at hour 72.
        server.Now += 3 * Day - Hour;
        Assert.Equal(2, Policies["policy4"]["funcNum"].n);
        server.Now += Hour;
        Assert.Equal(3, Policies["policy4"]["funcNum"].n);
    }

    /// <summary>A new council may have no policy in force for hours. In that time, the shop's bonus depends on a mission that is still running.</summary>
    [Fact]
    public void The_shops_bonus_stays_while_a_mission_of_the_previous_council_is_still_running()
    {
        var (ubid, start) = (player.Found("Oak"), server.Now.Value);
        _ = Policies;
        server.Change("council", "", council => council["current"]["brotherhoods"][0].SetField("ubid", ubid));
        // Three hours before the election, policy8 can still be started by the old council and
        // will outlast it.
        server.Now = start + 7 * Day - 3 * Hour;
        _ = Policies;
        server.Change("council", "", council =>
        {
            council["current"].SetField("civPoints", 20_000);
            council["current"]["policies"]["policy7"].SetField("status", 1);
            // Puts off the new council's first policy until nine hours after the election, so
            // policy1 is still off when the test looks after one hour.
            council.SetField("nextPolicy", start + 7 * Day + 9 * Hour);
        });
        Assert.Equal("success", player.Ask("ServiceCouncilActivatePolicy", "\"policyID\":\"policy8\"")["request"].str);
        server.Now = start + 7 * Day + Hour;
        Assert.Equal((1, 0), (Policies["policy8"]["status"].n, Policies["policy1"]["status"].n));
        Assert.Equal(50, server.World.Do(() => server.World.Store.Find("council", "")["current"]["shopBuff"].n));
    }

    /// <summary>
    /// Missions return every three days and 365 / 3 is about 121.7, so policy4 must have gained 121
    /// or 122 runs, although no heartbeat came in all that time.
    /// </summary>
    [Fact]
    public void A_world_that_nobody_visited_for_a_year_catches_up()
    {
        var before = Policies;
        server.Now += 365 * Day;
        var policies = Policies;
        Assert.InRange(policies["policy4"]["funcNum"].n - before["policy4"]["funcNum"].n, 121, 122);
        Assert.True(policies["nationMission"]["1"].str.Length > 0);
        Assert.Equal(3, policies["nationMission"].keys.Count(name => name.EndsWith("Token")));
    }
}
