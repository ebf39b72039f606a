using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class ServerOrderTests : IDisposable
{
    private const long Minute = 60_000;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device device;

    public ServerOrderTests() => device = server.Guest();

    public void Dispose() => server.Dispose();

    private BSONObject Protect(string key) => device.Ask("ServiceProtect", $"\"syncKey\":\"{key}\",\"mode\":\"start\",\"addHours\":2");

    private void Upload(string key, long at) =>
        device.Beat($$$"""
            "orders":{"{{{key}}}":{"command":"protectStart","request":{"addHours":2,"syncKey":"{{{key}}}"},"takes":{"resource":{"timeSand":7200}},"at":{{{at}}}}}
            """);

    [Fact]
    public void An_order_counts_once_however_late_it_comes_again()
    {
        Upload("shield", server.Now.Value);
        var until = Protect("shield")["protectUntil"].n;
        Assert.Equal(server.Now + 120 * Minute, until);
        // The device was killed before it read the answer, and its player comes back after a month.
        server.Now += 31 * 24 * 60 * Minute;
        for (var times = 0; times < 2; times++)
        {
            device.LogIn();
            device.Ask("ServiceUploadSyncData", $"\"syncKey\":\"other{times}\",\"reduceData\":{{\"gem\":1}}");
            var again = Protect("shield");
            Assert.Equal(("success", until), (again["request"].str, again["protectUntil"].n));
        }
    }

    [Fact]
    public void A_shield_that_was_ordered_long_ago_isn_t_raised_any_more()
    {
        Upload("old", server.Now.Value - 6 * Minute);
        Assert.Equal("verificationFailed", Protect("old")["failReason"].str);
        Upload("new", server.Now.Value - 4 * Minute);
        Assert.Equal("success", Protect("new")["request"].str);
    }

    [Fact]
    public void What_an_order_has_taken_is_no_more_than_a_store_holds()
    {
        device.Beat("""
            "orders":{"much":{"command":"donateToBrotherhood","takes":{"resource":{"money":9000000000000}}}}
            """);
        Assert.InRange(server.World.Do(() => server.World.Players.Find(device.Uuid)["playerInfo"]["orders"]["much"]["takes"]["resource"]["money"].n), 0, 100_000_000);
    }

    /// <summary>A no gives it back: nothing comes home besides. A yes counts what the order has taken, whatever else is asked for.</summary>
    [Theory, InlineData(false, "failed", 0), InlineData(true, "success", 500)]
    public void An_ordered_gift_counts_as_it_was_taken_or_not_at_all(bool isMember, string answer, long given)
    {
        if (isMember) device.Found("Oak");
        device.Beat("""
            "money":{"curPoints":1000,"maxPoints":9000},"orders":{"g":{"command":"donateToBrotherhood","takes":{"resource":{"money":500},"broCoin":-5}}}
            """);
        for (var times = 0; times < 2; times++)
            Assert.Equal(answer, device.Ask("ServiceBrotherhoodDonation2", "\"syncKey\":\"g\",\"donationInfo\":{\"resource\":{\"money\":9000},\"syncKey\":\"g\"}")["request"].str);
        var (left, funds) = server.World.Do(() => server.World.Players.Find(device.Uuid) is var own
            ? (own["playerInfo"]["money"]["curPoints"].n, server.World.Store.Find("brotherhoods", own["interact"]["ubid"].str)?["money"].n ?? 0) : default);
        Assert.Equal((1000, given), (left, funds));
        Assert.DoesNotContain(device.Beat("\"gem\":1")["playerUpdate"]["messages"]?.list ?? [], static message => message.HasField("reduceData"));
    }

    /// <summary>The store has filled up meanwhile.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void A_way_that_is_paid_back_finds_room_in_a_full_store(bool isRefused)
    {
        var most = Store("maxPoints");
        device.Beat($$$"""
            "timeSand":{"curPoints":{{{most}}},"maxPoints":{{{most}}}},"orders":{{{(isRefused ? """{"way":{"command":"worldWarMarch","takes":{"tsCost":54}}}""" : "{}")}}}
            """);
        if (!isRefused) server.World.Do(() => server.World.Players.Find(device.Uuid).Send(Row.Of(("hide", 1), ("syncKey", "back"), ("reduceData", Row.Of(("tsCost", -54))))));
        device.Beat($$$"""
            "timeSand":{"curPoints":{{{most + 54}}},"maxPoints":{{{most}}}},"orders":{},"syncKeys":{"back":1}
            """);
        Assert.Equal(most + 54, Store("curPoints"));
        // Nobody is paid back twice.
        device.Beat($$$"""
            "timeSand":{"curPoints":{{{most + 108}}},"maxPoints":{{{most}}}},"orders":{}
            """);
        Assert.Equal(most + 54, Store("curPoints"));

        long Store(string field) => server.World.Do(() => server.World.Players.Find(device.Uuid)["playerInfo"]["timeSand"][field].n);
    }

    [Fact]
    public void Only_the_device_that_the_player_is_on_orders()
    {
        var other = new Device(server.Port) { Uuid = device.Uuid, Name = device.Name, Password = device.Password };
        other.ShakeHands();
        other.LogIn();
        Assert.Equal("multiLogin", Protect("late")["failReason"].str);
    }
}
