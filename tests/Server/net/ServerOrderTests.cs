using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// An order is a command that costs something. The device takes the price at once and uploads the order in the player's record, then it sends the command.
/// </summary>
public sealed class ServerOrderTests : IDisposable
{
    private const long Minute = 60_000;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device device;
    private int beats;

    public ServerOrderTests() => device = server.Guest();

    public void Dispose() => server.Dispose();

    private BSONObject Protect(string key) => device.Ask("ServiceProtect", $"\"syncKey\":\"{key}\",\"mode\":\"start\",\"addHours\":2");

    private void Upload(string key, long at) =>
        device.Beat($$$"""
            "orders":{"{{{key}}}":{"command":"protectStart","request":{"addHours":2,"syncKey":"{{{key}}}"},"takes":{"resource":{"timeSand":7200}},"at":{{{at}}}}}
            """);

    [Fact]
    public void An_order_counts_only_once_no_matter_how_late_it_is_repeated()
    {
        Upload("shield", server.Now.Value);
        var until = Protect("shield")["protectUntil"].n;
        Assert.Equal(server.Now + 120 * Minute, until);
        // The game was killed before it read the answer, and the player comes back after a month.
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
    public void An_order_for_a_shield_expires_after_five_minutes()
    {
        Upload("old", server.Now.Value - 6 * Minute);
        Assert.Equal("verificationFailed", Protect("old")["failReason"].str);
        Upload("new", server.Now.Value - 4 * Minute);
        Assert.Equal("success", Protect("new")["request"].str);
    }

    [Fact]
    public void An_order_cant_claim_to_have_taken_more_than_a_store_can_hold()
    {
        device.Beat("""
            "orders":{"much":{"command":"donateToBrotherhood","takes":{"resource":{"money":9000000000000}}}}
            """);
        Assert.InRange(server.World.Do(() => server.World.Players.Find(device.Uuid)["playerInfo"]["orders"]["much"]["takes"]["resource"]["money"].n), 0, 100_000_000);
    }

    /// <summary>An order says what the device has paid for it. The server refuses the order if any of these amounts is too low.</summary>
    [Theory]
    [InlineData("ServiceProtect", "\"mode\":\"start\",\"addHours\":2", """{"resource":{"timeSand":7200} }""")]
    [InlineData("ServiceRTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"FR-1\"", """{"resource":{"money":2000,"material":2000,"civilizationRes":200} }""")]
    [InlineData("ServiceRTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"World-1\"", """{"honor":20}""")]
    [InlineData("ServiceBrotherhoodRegister", "\"brotherhoodName\":\"Oak\",\"brotherhoodIcon\":\"bro1\"", """{"resource":{"material":20000} }""")]
    [InlineData("ServiceRTSOperation", "\"cmd\":\"accelerate\",\"uaid\":\"match-1\",\"umid\":\"march\",\"key\":\"accelerate2\"", """{"gem":5}""")]
    public void Nothing_can_be_had_below_its_price(string service, string request, string price)
    {
        Grow(4);
        device.Ask("ServiceRTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"match-1\"");
        server.World.Do(() =>
        {
            server.World.Players.Find(device.Uuid).Honor = 100;
            var match = server.World.Store.Find("rounds", "match-1").Copy();
            match["marches"].SetField("march", Row.Of(("number", 1), ("owner", device.Uuid), ("source", "rallywest"), ("target", "sydney"), ("soldiers", Row.Of(("navy", 1))),
                ("begin", server.Now.Value), ("end", server.Now.Value + 10 * Minute), ("channel", ""), ("retreats", false), ("there", false)));
            server.World.Store.Keep("rounds", "match-1", match);
        });
        var (number, whole) = (0, new BSONObject(price));
        foreach (var part in Parts(whole))
        {
            var less = whole.Copy();
            foreach (var same in Parts(less).Where(same => same.Name == part.Name)) same.Tree.SetField(same.Name, same.Tree[same.Name].n - 1);
            Assert.Equal("verificationFailed", Order(less)["failReason"]?.str);
        }
        Assert.Equal("success", Order(whole)["request"].str);

        BSONObject Order(BSONObject takes)
        {
            device.Beat($"\"orders\":{{\"o{++number}\":{{\"command\":\"any\",\"request\":{{}},\"takes\":{takes.Print()},\"at\":{server.Now}}}}}");
            return device.Ask(service, $"\"syncKey\":\"o{number}\",{request}");
        }

        static IEnumerable<(BSONObject Tree, string Name)> Parts(BSONObject tree) =>
            tree.keys.ToList().SelectMany(name => tree[name].IsObject ? Parts(tree[name]) : [(tree, name)]);
    }

    /// <summary>
    /// The price rises with the level of the player's barracks. Here, they have just been upgraded. If that happened on another device, the device that gives
    /// the order may not know the new price yet. After a few minutes, all of the player's devices know it.
    /// </summary>
    [Theory, InlineData(0, "success"), InlineData(12, "failed")]
    public void An_order_at_the_old_price_is_accepted_only_for_a_few_minutes(int minutes, string answer)
    {
        Grow(4);
        for (var end = server.Now + minutes * Minute; server.Now < end; server.Now += 3 * Minute) device.Beat(City(5, ""));
        device.Beat(City(5, $$$"""
            "entry":{"command":"joinRTSArena","request":{},"takes":{"resource":{"money":2000,"material":2000,"civilizationRes":200} },"at":{{{server.Now}}} }
            """));
        server.Restart();
        Assert.Equal(answer, device.Ask("ServiceRTSOperation", "\"syncKey\":\"entry\",\"cmd\":\"joinArena\",\"uaid\":\"FR-1\"")["request"].str);
    }

    /// <summary>If the player's list of wars is old, he asks for a round that has ended, and gets a seat in the next one.</summary>
    [Theory, InlineData("FR-1"), InlineData("FR-2")]
    public void Nobody_pays_for_a_second_seat_in_the_same_war(string again)
    {
        Grow(4);
        device.Ask("ServiceRTSOperation", "\"cmd\":\"getAvailableArenaList\"");
        server.Now += 3 * 24 * 60 * Minute;
        device.Ask("ServiceRTSOperation", "\"cmd\":\"getAvailableArenaList\"");
        server.Now += 11 * Minute;
        Assert.Equal(("success", "failed"), (Enter("first", "FR-1"), Enter("second", again)));

        string Enter(string key, string war)
        {
            device.Beat(City(4, $$$"""
                "{{{key}}}":{"command":"joinRTSArena","request":{},"takes":{"resource":{"money":2000,"material":2000,"civilizationRes":200} },"at":{{{server.Now}}} }
                """));
            return device.Ask("ServiceRTSOperation", $"\"syncKey\":\"{key}\",\"cmd\":\"joinArena\",\"uaid\":\"{war}\"")["request"].str;
        }
    }

    private string City(int barrack, string orders) => $$$"""
        "buildings":{"barrackLv":{{{barrack}}},"palaceLv":3},"gem":{{{100 + ++beats}}},"money":{"curPoints":9000,"maxPoints":50000},"material":{"curPoints":9000},"civilizationRes":{"curPoints":900},
        "orders":{{{{orders}}}}
        """;

    /// <summary>Upgrades the city's barracks to the given level, and lets some time pass.</summary>
    private void Grow(int barrack)
    {
        for (var times = 0; times < 3; times++)
        {
            device.Beat(City(barrack, ""));
            server.Now += 6 * Minute;
        }
    }

    /// <summary>
    /// From a member, the brotherhood gets exactly what the order took from his store, no matter what the request claims. Anybody else is refused. The
    /// device of a refused player puts the donation back into his store, so the server must not refund it as well.
    /// </summary>
    [Theory, InlineData(false, "failed", 0), InlineData(true, "success", 500)]
    public void A_brotherhood_gets_exactly_what_a_member_has_paid_and_nothing_from_anybody_else(bool isMember, string answer, long given)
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

    /// <summary>
    /// A client without orders deducts a donation before it sends the request. If it has already uploaded what is left in the store, that upload contains
    /// the donation's key. A donation can be larger than the store's limit, because stores can be overfull.
    /// </summary>
    [Theory, InlineData(false, 500), InlineData(true, 500), InlineData(true, 15_000)]
    public void A_donation_without_an_order_is_deducted_only_once(bool isUploaded, int money)
    {
        var oak = device.Found("Oak");
        device.Beat(isUploaded ? City(500, 0, "\"g\":1") : City(money + 500, 3, ""));
        device.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{\"resource\":{{\"money\":{money}}},\"scroll\":{{\"scroll18\":3}},\"syncKey\":\"g\"}}");
        var (own, funds) = server.World.Do(() => (server.World.Players.Find(device.Uuid), server.World.Store.Find("brotherhoods", oak)));
        Assert.Equal((500, 0), (own["playerInfo"]["money"]["curPoints"].n, own["scrolls"]["scroll18"]["lv1Count"].n));
        Assert.Equal((money, 3), (funds["money"].n, funds["scrolls"]["scroll18"]["lv1Count"].n));

        static string City(int money, int scrolls, string keys) =>
            $"\"money\":{{\"curPoints\":{money},\"maxPoints\":9000}},\"scrolls\":{{\"scroll18\":{{\"power\":0,\"lv1Count\":{scrolls}}}}},\"syncKeys\":{{{keys}}}";
    }

    /// <summary>Here, the player's store has filled up again since he paid for the march.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void The_price_of_a_march_is_refunded_even_if_the_store_is_full(bool isRefused)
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
        // Nothing is refunded twice.
        device.Beat($$$"""
            "timeSand":{"curPoints":{{{most + 108}}},"maxPoints":{{{most}}}},"orders":{}
            """);
        Assert.Equal(most + 54, Store("curPoints"));

        long Store(string field) => server.World.Do(() => server.World.Players.Find(device.Uuid)["playerInfo"]["timeSand"][field].n);
    }

    [Fact]
    public void Only_the_device_that_logged_in_last_can_give_orders()
    {
        var other = new Device(server.Port) { Uuid = device.Uuid, Name = device.Name, Password = device.Password };
        other.ShakeHands();
        other.LogIn();
        Assert.Equal("multiLogin", Protect("late")["failReason"].str);
    }
}
