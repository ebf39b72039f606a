using Quorvel.Client;
using Xunit;

namespace Quorvel.Tests;

/// <summary>Soldiers who have left the camp, and what becomes of them.</summary>
[Collection(ClientTrees.Name)]
public sealed class SoldiersAwayTests : IDisposable
{
    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;

    public SoldiersAwayTests() => player = server.Guest();

    [Theory]
    [InlineData("\"tsCost\":3,\"gem\":2,", "ServiceUploadCityBattleDetails3", "\"ucid\":\"nowhere\",\"units\":{\"navy\":{\"own\":5}}")]
    [InlineData("", "ServiceRTSOperation", "\"cmd\":\"rtsDeploy\",\"uaid\":\"nowhere\",\"marchData\":{\"sourceCity\":\"camp\",\"units\":{\"navy\":{\"own\":5}}}")]
    public void A_refused_order_sends_the_soldiers_home_at_once(string way, string service, string order)
    {
        player.Beat("\"units\":{\"navy\":{\"own\":8,\"unitPhase\":1}}");
        player.Ask("ServiceUploadSyncData", $"\"syncKey\":\"k\",\"reduceData\":{{{way}\"units\":{{\"navy\":{{\"own\":5}}}}}}");
        Assert.Equal("failed", player.Ask(service, order)["request"].str);
        // When it is sent again, there is nobody left who could go.
        player.Ask(service, order);

        var home = Assert.Single(player.Beat("\"gem\":1")["playerUpdate"]["messages"].list)["reduceData"];
        Assert.Equal(-5, home["units"]["navy"]["own"].n);
        Assert.Equal(way != "", home["tsCost"]?.n == -3 && home["gem"]?.n == -2);
    }

    public void Dispose() => server.Dispose();
}
