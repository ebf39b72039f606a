using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>Whatever a device claims, a member can't give more than he could have earned, or have more borrowed soldiers than he was lent.</summary>
[Collection(ClientTrees.Name)]
public sealed class GiftsAndLoansTests : IDisposable
{
    private const string Full = "\"money\":{\"curPoints\":2000000000,\"maxPoints\":50000}";

    /// <summary>Ten soldiers borrowed from a new brotherhood.</summary>
    private const string Ten = """{"unitType":"lightInfantry","own":10,"unitPhase":1,"atk":50,"health":138,"atkSpeed":100,"atkAccuracy":50}""";

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device device;
    private int beats;

    public GiftsAndLoansTests() => device = server.Guest();

    public void Dispose() => server.Dispose();

    /// <summary>However full a device claims its stores to be, a gift counts for no more than the city could have earned.</summary>
    [Theory]
    [InlineData("a returned gift")]
    [InlineData("refunded orders")]
    [InlineData("time sand")]
    [InlineData("items")]
    public void One_gift_doesnt_lift_a_brotherhood_to_the_top_of_the_world(string claim)
    {
        var gift = "\"resource\":{\"money\":2000000000}";
        switch (claim)
        {
            case "a returned gift":
                device.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{{gift},\"syncKey\":\"first\"}}");
                var key = device.Beat("\"gem\":1")["playerUpdate"]["messages"].list.First(static message => message["reduceData"]?["resource"] is not null)["syncKey"].str;
                Beat($"\"syncKeys\":{{\"{key}\":1}},{Full}");
                break;
            case "refunded orders":
                for (var round = 0; round < 15; round++)
                {
                    Beat($"{Full},\"orders\":{{\"o{round}\":{{\"command\":\"any\",\"takes\":{{\"resource\":{{\"money\":2000000000}}}}}}}}");
                    Beat($"{Full},\"orders\":{{}}");
                }
                break;
            case "time sand":
                device.Ask("ServiceUpdateTimesand", "\"newTime\":2000000000");
                gift = "\"resource\":{\"timeSand\":2000000000}";
                break;
            default:
                Age(30);
                Beat($"\"items\":{{{Things("{\"count\":10000}")}}}");
                gift = $"\"item\":{{{Things("10000")}}}";
                break;
        }
        var oak = device.Found("Oak");
        device.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{{gift},\"syncKey\":\"second\"}}");
        Assert.InRange(Brotherhood(oak)["lv"].n, 1, 15);
        Assert.InRange(Points(), 0, 500);

        static string Things(string each) => string.Join(',', Enumerable.Range(1, 40).Select(number => $"\"item{number}\":{each}"));
    }

    /// <summary>A city that is thirty days old holds up to about 1,350 scrolls and 2,500 items.</summary>
    [Fact]
    public void A_player_who_has_saved_for_a_month_can_give_everything_at_once()
    {
        Age(30);
        Beat($"\"buildings\":{{\"palaceLv\":10}},\"items\":{{{Each("item", "{\"count\":50,\"getCount\":0}")}}},\"scrolls\":{{{Each("scroll", "{\"power\":0,\"lv1Count\":27}")}}}");
        var oak = device.Found("Oak");
        device.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{\"item\":{{{Each("item", "50")}}},\"scroll\":{{{Each("scroll", "27")}}},\"syncKey\":\"all\"}}");
        Assert.Equal((2500, 1350), (Brotherhood(oak)["items"].list.Sum(static item => item["count"].n), Brotherhood(oak)["scrolls"].list.Sum(static scroll => scroll["lv1Count"].n)));

        static string Each(string kind, string value) => string.Join(',', Enumerable.Range(1, 50).Select(number => $"\"{kind}{number}\":{value}"));
    }

    /// <summary>All members' devices get the brotherhood's record.</summary>
    [Fact]
    public void Nobody_can_give_things_that_dont_exist_or_have_names_of_his_own()
    {
        var oak = device.Found("Oak");
        Beat("\"items\":{\"item1\":{\"itemName\":\"Long\",\"count\":5},\"odd\":{\"itemName\":\"Odd\",\"count\":5}},\"scrolls\":{\"odd\":{\"lv1Count\":5}}");
        device.Ask("ServiceBrotherhoodDonation2", "\"donationInfo\":{\"item\":{\"item1\":1,\"odd\":1},\"scroll\":{\"odd\":1},\"syncKey\":\"odd\"}");
        var (items, scrolls) = (Brotherhood(oak)["items"], Brotherhood(oak)["scrolls"]);
        Assert.Equal((1, 1, GameTables.Items[0], 0), (items.Count, items["item1"]["count"].n, items["item1"]["itemName"].str, scrolls.Count));
    }

    /// <summary>The smaller a player's store, the smaller the gift that earns him a mission point.</summary>
    [Fact]
    public void A_device_that_understates_the_size_of_its_store_wins_no_mission()
    {
        Age(30);
        device.Found("Oak");
        Beat("\"buildings\":{\"palaceLv\":10}");
        for (var gift = 0; gift < 20; gift++)
        {
            Beat("\"money\":{\"curPoints\":23000000,\"maxPoints\":1}");
            device.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{\"resource\":{{\"money\":23000000}},\"syncKey\":\"s{gift}\"}}");
        }
        Assert.InRange(Points(), 20, 700);
    }

    /// <summary>A client without orders adds borrowed soldiers to the camp at once, so it may upload them before the server receives the request.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Nobody_has_more_or_stronger_borrowed_soldiers_than_he_was_lent(bool tellsFirst)
    {
        var oak = FoundWithRoom();
        Tell("""{"unitType":"lightInfantry","own":1000000,"unitPhase":5,"atk":1000000,"health":1000000}""");
        Assert.Equal(0, Lent["own"].n);
        if (tellsFirst) Tell(Ten, "\"loan\":1");
        Assert.Equal("success", Borrow("loan", 10));
        if (!tellsFirst) Tell(Ten, "\"loan\":1");
        Assert.Equal((10, 50), (Lent["own"].n, Lent["atk"].n));

        Tell("""{"unitType":"lightInfantry","own":1000,"unitPhase":1,"atk":1000000,"health":1000000}""");
        var lender = Brotherhood(oak)["units"]["lightInfantry"];
        Assert.Equal((10, lender["atk"].n, lender["health"].n), (Lent["own"].n, Lent["atk"].n, Lent["health"].n));
        Tell("""{"unitType":"navy","own":10,"atk":50}""");
        Assert.Equal(0, Lent["own"].n);
    }

    /// <summary>Here, the game is closed before the reply arrives. By the time it asks again, the brotherhood's soldiers have become stronger.</summary>
    [Fact]
    public void A_loan_that_is_confirmed_late_includes_upgrades_made_in_the_meantime()
    {
        var oak = FoundWithRoom();
        Beat("\"orders\":{\"loan\":{\"command\":\"brotherhoodBorrowUnits\",\"takes\":{}}}");
        Assert.Equal("success", Borrow("loan", 10));
        server.Change("brotherhoods", oak, static tree => tree["units"]["lightInfantry"].SetField("atk", 70));
        Assert.Equal("success", Borrow("loan", 10));
        Tell(Ten.Replace("50", "70"));
        Assert.Equal((10, 70), (Lent["own"].n, Lent["atk"].n));
    }

    /// <summary>All borrowed soldiers have fallen, and the member asks for new ones. Before the server gets that order, he is sent away.</summary>
    [Fact]
    public void Fallen_soldiers_dont_return_to_the_brotherhood_because_the_member_has_just_ordered_others()
    {
        var president = server.Guest();
        var oak = BorrowTen(president);
        server.Attack(device.Uuid);
        Tell("{}");
        Beat("\"orders\":{\"next\":{\"command\":\"brotherhoodBorrowUnits\",\"takes\":{}}}");
        president.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"memberID\":\"{device.Uuid}\"");
        Assert.Equal(10, Brotherhood(oak)["units"]["lightInfantry"]["own"].n);
    }

    /// <summary>After each loan, the member's device claims that all borrowed soldiers have fallen, although there was no battle.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void One_member_cant_empty_the_brotherhoods_barracks(bool leaves)
    {
        var president = server.Guest();
        var oak = president.Found("Oak");
        server.Change("brotherhoods", oak, static tree => tree["units"]["lightInfantry"].SetField("own", 1000));
        Join();
        Beat("\"maxPopulation\":100");
        for (var loan = 0; loan < 5; loan++)
        {
            Borrow($"loan{loan}", 20);
            Tell("{}");
            if (!leaves) continue;
            device.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
            Join();
        }
        Assert.Equal(leaves ? 1000 : 980, Brotherhood(oak)["units"]["lightInfantry"]["own"].n);
        if (leaves) return;
        server.Fight(device, server.Guest().Uuid);
        Assert.Equal("success", Borrow("after", 20));

        void Join()
        {
            device.Apply(oak);
            president.Accept(device.Uuid);
        }
    }

    /// <summary>A device deducts the soldiers who have fallen in an attack only when the battle's time is over. Here, its player leaves before that.</summary>
    [Fact]
    public void Borrowed_soldiers_who_have_fallen_dont_return_to_a_brotherhood_that_the_borrower_leaves_at_once()
    {
        var (oak, strong) = (BorrowTen(server.Guest()), server.Guest());
        server.Arm(strong, "\"units\":{\"heavyInfantry\":{\"own\":400,\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        var fallen = server.Fight(device, strong.Uuid)["broUnitsLost"][0].n;
        Assert.InRange(fallen, 1, 10);
        device.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        Assert.Equal(20 - fallen, Brotherhood(oak)["units"]["lightInfantry"]["own"].n);
    }

    private BSONObject Lent => server.World.Do(() => server.World.Players.Find(device.Uuid)["units"]["broArmy"].Copy());

    /// <summary>The player joins a brotherhood that the president founds, and borrows ten of its twenty soldiers. Returns the brotherhood's id.</summary>
    private string BorrowTen(Device president)
    {
        var oak = president.Found("Oak");
        device.Apply(oak);
        president.Accept(device.Uuid);
        Beat("\"maxPopulation\":100");
        Borrow("loan", 10);
        Tell(Ten, "\"loan\":1");
        return oak;
    }

    private string FoundWithRoom()
    {
        Beat("\"maxPopulation\":100");
        return device.Found("Oak");
    }

    private void Tell(string lent, string keys = "") => Beat($"\"syncKeys\":{{{keys}}},\"units\":{{\"lightInfantry\":{{\"own\":100,\"unitPhase\":1,\"atk\":50,\"health\":138}},\"broArmy\":{lent}}}");

    /// <summary>Returns "success", or the reason for a refusal.</summary>
    private string Borrow(string key, int amount) =>
        device.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"borrowUnits\",\"unitType\":\"lightInfantry\",\"amount\":{amount},\"syncKey\":\"{key}\"") is var reply && reply["failReason"]?.str is { } reason ? reason : reply["request"].str;

    private void Beat(string data) => device.Beat($"\"gem\":{++beats},{data}");

    private void Age(int days) => server.World.Do(() =>
    {
        var player = server.World.Players.Find(device.Uuid);
        player["playerInfo"].SetField("createTime", server.Now.Value - days * 24 * 3_600_000L);
        player.Keep("playerInfo");
    });

    private long Points() => server.World.Do(() => server.World.Missions.Points("player", device.Uuid));

    private BSONObject Brotherhood(string ubid) => server.World.Do(() => server.World.Store.Find("brotherhoods", ubid).Copy());
}
