using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class GiftTests : IDisposable
{
    private const long Day = 86_400_000;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device device;
    private int beats;

    public GiftTests()
    {
        device = server.Guest();
        server.SetNextGift(device.Uuid, 0);
    }

    public void Dispose() => server.Dispose();

    /// <summary>Receives the gifts that have come. Returns the gems and the VIP points of each, such as "60+6".</summary>
    private string Come(string upload = "")
    {
        BSONObject[] messages = device.Beat($"\"gem\":{++beats}{upload}")["playerUpdate"]["messages"] is { } sent ? [.. sent.list] : [];
        device.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[{string.Join(',', messages.Select(message => $"\"{message["umid"].str}\""))}]");
        var rewards = messages.Where(message => message.HasField("hide")).ToList();
        Assert.Equal(rewards.Select(message => message["rewards"]["gem"].n.ToString()), messages.Where(message => !message.HasField("hide")).Select(message => message["gem"].str));
        return string.Join(' ', rewards.Select(message => message["rewards"]["gem"].n + "+" + message["rewards"]["vipPoints"].n));
    }

    [Fact]
    public void Each_day_brings_a_gift_of_gems_and_every_seventh_day_brings_a_larger_one_too()
    {
        // The first gift of each kind is doubled. From then on, the VIP level adds its share.
        Assert.Equal("60+6", Come());
        Assert.Equal("", Come());
        for (var day = 2; day <= 8; day++)
        {
            server.Now += Day;
            var come = Come();
            // If the council has a policy in force, the gift grows by the policy's 50%, not by the smaller bonus of the VIP level.
            var daily = server.World.Do(() => server.World.Store.Find("council", "")["current"]["shopBuff"].n) == 50 ? "45+6" : "31+6";
            Assert.Equal(day == 7 ? daily + " 200+32" : daily, come);
        }
        var info = device.LogIn()["playerInfo"];
        Assert.Equal((server.Now + 82_800_000, true, false), (info["treasureNext"].n, info["gemPkg2Purchased"].b, info["gemPkg3Purchased"].b));
    }

    [Fact]
    public void Certain_palace_levels_bring_gifts_but_only_once()
    {
        Come();
        Assert.Equal("200+68 400+140", Come(",\"buildings\":{\"palaceLv\":7}"));
        Assert.Equal("", Come(",\"buildings\":{\"palaceLv\":7}"));
        Assert.Equal("800+360", Come(",\"buildings\":{\"palaceLv\":9}"));
    }

    [Fact]
    public void The_device_remembers_which_gifts_have_come()
    {
        var corrections = device.Beat("\"gem\":1")["playerUpdate"]["messages"].list.First(message => message.HasField("hotfix"))["hotfix"];
        var game = new GameState("""{"playerInfo":{"gemPkg1Purchased":false,"treasureNext":0}}""");
        foreach (var correction in corrections.list) game.hotfix(correction.ToXSONObject());
        Assert.Equal((true, server.Now + 82_800_000), (game.d.db.Flag("playerInfo", "gemPkg1Purchased"), game["playerInfo.treasureNext"]));
    }
}
