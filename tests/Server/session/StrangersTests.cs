using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Who only begins, and how much of him the world keeps.</summary>
[Collection(ClientTrees.Name)]
public sealed class StrangersTests : IDisposable
{
    private const long Minute = 60_000, Day = 1440 * Minute;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly int before;

    public StrangersTests() => before = Count("session");

    public void Dispose() => server.Dispose();

    [Fact]
    public void Sessions_in_which_nobody_logs_in_make_room_for_others()
    {
        var (early, first) = (new Device(server.Port), server.Guest());
        early.ShakeHands();
        Parallel.For(0, 1100, _ => new Device(server.Port).ShakeHands());
        Assert.InRange(Count("session"), 900, 1005);
        Assert.Equal("success", first.Beat("")["request"].str);
        Assert.Equal("error", early.Ask("ServiceTunnelTest")["c"]?.str);
    }

    [Fact]
    public void Of_an_account_that_starts_all_day_long_only_the_newest_sessions_stay()
    {
        var player = server.Guest();
        for (var start = 0; start < 60; start++)
        {
            player.ShakeHands();
            player.LogIn();
        }
        Assert.Equal((50, true), (Count("session") - before, Count("reply") < 60));
        Assert.InRange(server.World.Do(() => server.World.Store.Ids("reply").Sum(id => server.World.Store.Find("reply", id).Print().Length)), 0, 50_000);
    }

    [Fact]
    public void An_address_makes_accounts_for_a_school_but_not_without_end_and_unused_ones_go()
    {
        var before = Count("account");
        var device = new Device(server.Port);
        device.ShakeHands();
        Assert.Equal(500, Enumerable.Range(0, 510).AsParallel().WithDegreeOfParallelism(30).Count(Register));
        Assert.Equal(before + 500, Count("account"));
        server.Now += 2 * Minute;
        Assert.Equal((true, false), (Register(1000), Register(1001)));

        server.Now += 4 * Day;
        var guest = server.Guest();
        for (var look = 0; look < 60; look++)
        {
            guest.Beat($"\"gem\":{look}");
            server.Now += Minute;
        }
        Assert.InRange(Count("account"), before + 1, before + 2);
        Assert.Equal((Count("account"), 0), (Count("name"), Count("newcomer") - 1));
        Assert.All(["starts", "mail", "reports"], kind => Assert.InRange(Count(kind), 1, 3));
        Assert.Equal("success", guest.Ask("ServiceGetRank")["request"].str);

        bool Register(int number) =>
            device.Ask("ServiceAutoRegister", $"\"permKey\":\"{string.Concat($"{number:D16}".Select(static digit => (char)(digit + 17)))}\",\"memKey\":77,\"clientLng\":\"FR\"")["request"].str == "success";
    }

    private int Count(string kind) => server.World.Do(() => server.World.Store.Ids(kind).Count);
}
