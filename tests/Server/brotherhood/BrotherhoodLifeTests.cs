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
}
