using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>What the council does while a computer player presides.</summary>
[Collection(ClientTrees.Name)]
public sealed class MissionRunTests : IDisposable
{
    private const long Hour = 3_600_000, Day = 24 * Hour;

    private readonly TestServer server = new() { Now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() };
    private readonly Device player;
    private int beats;

    public MissionRunTests() => player = server.Guest();

    public void Dispose() => server.Dispose();

    private BSONObject Policies
    {
        get
        {
            player.Beat($"\"gem\":{++beats}");
            return server.World.Do(() => server.World.Store.Find("council", "")["current"]["policies"].Copy());
        }
    }

    [Fact]
    public void One_mission_runs_each_day_in_turn_and_no_election_sets_its_number_back()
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
        Assert.Equal(2, server.World.Do(() => (int)server.World.Store.Find("council", "")["history"].Count));
    }

    [Fact]
    public void An_hour_of_fights_brings_a_place_from_four_to_ten_and_what_the_list_shows()
    {
        const int Points = 230;
        for (var run = 1; run <= 6; run++)
        {
            while (Policies["policy4"]["funcNum"].n < run) server.Now += 6 * Hour;
            player.Ask("ServiceUploadMissionPoints", $"\"missionPoints\":{{\"points\":{Points},\"playerMission\":1}}");
            server.Now = Policies["policy4"]["funcEnd"].n;
            var ranks = player.Ask("ServiceGetMissionRanks")["missionPlayerRank"].list.ToList();
            var place = 1 + ranks.FindIndex(entry => entry["username"].str == player.Name);
            Assert.InRange(place, 4, 10);
            Assert.Equal(ranks.Select(entry => entry["score"].n).OrderDescending(), ranks.Select(entry => entry["score"].n));
            server.Now += 2;
            var messages = player.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"];
            var prize = Assert.Single(messages.list, message => message["msgType"].str == "SoloMission");
            Assert.Equal(($"{place}", (long)(30 * Math.Min(Math.Max(1, (run + 1) / 2.0), 3))), (prize["rank"].str, prize["rewards"]["gem"].n));
            player.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[\"{prize["umid"].str}\"]");
        }
    }

    /// <summary>He decides on policies; missions that he forgets begin three days after their last start.</summary>
    [Fact]
    public void A_president_who_plays_is_left_to_decide()
    {
        var ubid = player.Ask("ServiceBrotherhoodRegister", "\"brotherhoodName\":\"Oak\",\"brotherhoodIcon\":\"bro1\",\"brotherhoodNation\":\"FR\",\"brotherhoodDesc\":\"d\"")["brotherhoodData"]["ubid"].str;
        server.World.Do(() =>
        {
            var council = server.World.Store.Find("council", "");
            council["current"]["brotherhoods"][0].SetField("ubid", ubid);
            council["current"].SetField("civPoints", 20_000);
            server.World.Store.Keep("council", "", council);
        });
        server.Now += Day + Hour;
        Assert.Equal("verificationFailed", player.Ask("ServiceCouncilActivatePolicy", "\"policyID\":\"policy5\"")["failReason"].str);
        Assert.Equal("success", player.Ask("ServiceCouncilActivatePolicy", "\"policyID\":\"policy4\"")["request"].str);
        Assert.Equal("verificationFailed", player.Ask("ServiceCouncilActivatePolicy", "\"policyID\":\"policy4\"")["failReason"].str);
        var policies = Policies;
        Assert.Equal((2, 1, 0), (policies["policy4"]["funcNum"].n, policies["policy14"]["funcNum"].n, policies["policy5"]["status"].n));
        server.Now += 3 * Day - Hour;
        Assert.Equal(2, Policies["policy4"]["funcNum"].n);
        server.Now += Hour;
        Assert.Equal(3, Policies["policy4"]["funcNum"].n);
    }

    [Fact]
    public void A_world_that_nobody_visited_for_a_year_makes_it_up()
    {
        var before = Policies;
        server.Now += 365 * Day;
        var (started, policies) = (System.Diagnostics.Stopwatch.StartNew(), Policies);
        Assert.True(started.Elapsed < TimeSpan.FromSeconds(10), $"It takes {started.Elapsed}");
        Assert.InRange(policies["policy4"]["funcNum"].n - before["policy4"]["funcNum"].n, 121, 122);
        Assert.True(policies["nationMission"]["1"].str.Length > 0);
        Assert.Equal(3, policies["nationMission"].keys.Count(name => name.EndsWith("Token")));
    }
}
