using System.Diagnostics;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Brotherhoods live: they have members, take in others, give, spend and go to war, whoever looks.</summary>
[Collection(ClientTrees.Name)]
public sealed class BrotherhoodLifeTests : IDisposable
{
    private const long Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;
    private readonly LogLines log = new();
    private int beats;

    public BrotherhoodLifeTests() => player = server.Guest();

    public void Dispose()
    {
        server.Dispose();
        log.Dispose();
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void Each_nation_has_brotherhoods_to_join_as_soon_as_somebody_looks()
    {
        List("FR");
        var watch = Stopwatch.StartNew();
        var brotherhoods = List("SE");
        watch.Stop();
        Assert.InRange(brotherhoods.Count, 2, 3);
        Assert.All(brotherhoods.list, own => Assert.InRange(own["currentMember"].n, 6, 15));
        Assert.InRange(watch.ElapsedMilliseconds, 0, 500);
        // They are the same ones for everybody.
        Assert.Equal(brotherhoods.ToString(), List("SE").ToString());
        Assert.All(brotherhoods.list, own => Assert.InRange(Whole(own["ubid"].str)["barrack"]["currentPopulation"].n, 10, 100_000));
    }

    private BSONObject List(string nation) => player.Ask("ServiceBrotherhoodGetList", $"\"nation\":\"{nation}\"")["brotherhoodData"];

    private BSONObject Whole(string id) => server.World.Do(() => server.World.Store.Find("brotherhoods", id).Copy());

    private BSONObject Beat() => player.Beat($"\"gem\":{++beats}");

    private string Found(string name = "Oak") =>
        player.Ask("ServiceBrotherhoodRegister", $"\"brotherhoodName\":\"{name}\",\"brotherhoodIcon\":\"bro1\",\"brotherhoodDesc\":\"d\"")["brotherhoodData"]["ubid"].str;

    [Fact]
    public void A_founder_soon_has_company()
    {
        var id = Found();
        Beat();
        server.Now += 33 * Second;
        Beat();
        var first = Assert.Single(Whole(id)["applicants"].keys);
        server.Now += 20 * Minute;
        Beat();
        var applicants = Whole(id)["applicants"].keys.ToList();
        Assert.Equal(5, applicants.Count);
        player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"decline\",\"applicantID\":\"{first}\"");
        foreach (var applicant in applicants.Skip(1)) player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"accept\",\"applicantID\":\"{applicant}\"");
        server.Now += 20 * Day;
        Beat();
        var own = Whole(id);
        Assert.DoesNotContain(first, own["applicants"].keys);
        Assert.Equal((5, 15), (own["members"].Count, own["members"].Count - 1 + own["applicants"].Count));
        // The new members have given in the meantime, and nobody has spent it.
        Assert.True(own["money"].n > 100_000 && own["barrackLv"].n == 1 && own["lv"].n > 2);
    }

    [Fact]
    public void Scratch_times()
    {
        var text = "";
        foreach (var nation in new[] { "FR", "SE", "NO", "IT", "PL", "CZ", "DE", "JP", "CN", "EG" })
        {
            var watch = Stopwatch.StartNew();
            var n = List(nation).Count;
            text += $"{nation} {n} {watch.Elapsed.TotalMilliseconds:0.0}\n";
            watch.Restart();
            List(nation);
            text += $"   again {watch.Elapsed.TotalMilliseconds:0.0}\n";
        }
        foreach (var own in List("SE").list.Concat(List("DE").list).Concat(List("EG").list)) text += own + "\n" + string.Join(" ", new[] { "lv", "totalContribution", "barrackLv", "money" }.Select(f => f + " " + Whole(own["ubid"].str)[f].n)) + " " + Whole(own["ubid"].str)["barrack"] + "\n";
        File.WriteAllText("/tmp/life-times.txt", text);
    }

    /// <summary>Equal brotherhoods: what one player does with his three battles decides most wars.</summary>
    [Fact]
    public void Three_won_battles_decide_most_wars()
    {
        const int Wars = 50;
        var id = Found();
        for (var minute = 0; minute < 20; minute += 4, server.Now += 4 * Minute) Beat();
        foreach (var applicant in Whole(id)["applicants"].keys.ToList()) player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"accept\",\"applicantID\":\"{applicant}\"");
        var (fought, stayed) = (0, 0);
        var watch = Stopwatch.StartNew();
        for (var war = 0; war < Wars; war++)
        {
            if (Win(fights: true)) fought++;
            if (Win(fights: false)) stayed++;
        }
        File.WriteAllText("/tmp/life-wars.txt", $"{fought} {stayed} {watch.Elapsed} {Whole(id)["members"].Count}");
        Assert.InRange(fought, Wars * 60 / 100, Wars);
        Assert.InRange(stayed, 0, Wars * 40 / 100);

        bool Win(bool fights)
        {
            server.World.Do(() => server.World.Players.Find(player.Uuid).Honor = 100);
            Assert.Equal(1, player.Ask("ServiceBrotherhoodRandomMatch")["brotherhood"]["warStatus"].n);
            server.Now += Minute;
            player.Beat($"\"gem\":{++beats},{Army}");
            Assert.Equal(2, Whole(id)["warStatus"].n);
            for (var battle = 0; fights && battle < 3; battle++)
            {
                var enemy = player.Ask("ServiceBrotherhoodRandomMemberMatch", "\"memberRank\":1,\"memberCount\":1")["oppPlayers"].keys[0];
                Assert.InRange(player.Ask("ServiceBattle", $"\"mode\":\"broWar\",\"defenderID\":\"{enemy}\"")["battleFinale"]["stars"].n, 1, 3);
            }
            var o = Whole(id)["oppBro"];
            server.Now += Day;
            Beat();
            var r = Whole(id);
            File.AppendAllText("/tmp/life-each.txt", $"{fights} {r["warReports"].list[^1]["warResult"].n} own {r["proPoints"].n} enemy {r["oppBro"]["proPoints"].n} members {o["members"].Count} honor {o["gloryMedals"].n} own {r["gloryMedals"].n} {r["members"].Count}\n");
            return Whole(id)["warReports"].list[^1]["warResult"].n == 1;
        }
    }

    private const string Army = """
        "units":{"navy":{"own":20000,"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
        """;
}
