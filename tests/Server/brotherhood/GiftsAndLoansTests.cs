using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>What members give to their brotherhood and borrow from it, whatever their devices say.</summary>
[Collection(ClientTrees.Name)]
public sealed class GiftsAndLoansTests : IDisposable
{
    private const string Full = "\"money\":{\"curPoints\":2000000000,\"maxPoints\":50000}";

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device device;
    private int beats;

    public GiftsAndLoansTests() => device = server.Guest();

    public void Dispose() => server.Dispose();

    /// <summary>However full the stores are that a device claims, a gift counts for no more than the city could have brought.</summary>
    [Theory]
    [InlineData("a gift that came back")]
    [InlineData("prices that came back")]
    [InlineData("time sand by itself")]
    [InlineData("things of a month")]
    public void One_gift_doesnt_make_a_brotherhood_the_first_of_the_world(string claim)
    {
        var gift = "\"resource\":{\"money\":2000000000}";
        switch (claim)
        {
            case "a gift that came back":
                device.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{{gift},\"syncKey\":\"first\"}}");
                var key = device.Beat("\"gem\":1")["playerUpdate"]["messages"].list.First(static message => message["reduceData"]?["resource"] is not null)["syncKey"].str;
                Beat($"\"syncKeys\":{{\"{key}\":1}},{Full}");
                break;
            case "prices that came back":
                for (var round = 0; round < 15; round++)
                {
                    Beat($"{Full},\"orders\":{{\"o{round}\":{{\"command\":\"any\",\"takes\":{{\"resource\":{{\"money\":2000000000}}}}}}}}");
                    Beat($"{Full},\"orders\":{{}}");
                }
                break;
            case "time sand by itself":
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

    /// <summary>A city of thirty days holds some 1,350 scrolls and 2,500 things.</summary>
    [Fact]
    public void Whoever_has_saved_for_a_month_gives_all_of_it_at_once()
    {
        Age(30);
        Beat($"\"buildings\":{{\"palaceLv\":10}},\"items\":{{{Each("item", "{\"count\":50,\"getCount\":0}")}}},\"scrolls\":{{{Each("scroll", "{\"power\":0,\"lv1Count\":27}")}}}");
        var oak = device.Found("Oak");
        device.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{\"item\":{{{Each("item", "50")}}},\"scroll\":{{{Each("scroll", "27")}}},\"syncKey\":\"all\"}}");
        Assert.Equal((2500, 1350), (Brotherhood(oak)["items"].list.Sum(static item => item["count"].n), Brotherhood(oak)["scrolls"].list.Sum(static scroll => scroll["lv1Count"].n)));

        static string Each(string kind, string value) => string.Join(',', Enumerable.Range(1, 50).Select(number => $"\"{kind}{number}\":{value}"));
    }

    /// <summary>The smaller the store, the less a point costs.</summary>
    [Fact]
    public void A_store_that_says_it_is_small_wins_no_mission()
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
