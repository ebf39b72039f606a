using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Nobody is alone for long: a player joins a brotherhood of computer players, who greet him.</summary>
[Collection(ClientTrees.Name)]
public sealed class CompanyPlayedTests
{
    [Fact]
    public void A_player_who_joins_a_brotherhood_is_greeted_within_two_minutes()
    {
        using var folder = new TemporaryFolder();
        using var server = new TestServer { Now = TestTime.Now };
        using var client = new TestClient(server: server, data: folder.Path);
        client.PlayAsGuest();
        var (game, start) = (client.Game, server.Now);
        game.brotherhoodGetList();
        client.Until(() => game.u.ctlBroJoinUI.brotherhoodData is { Count: > 1 }, 10);
        game.r.applyBrotherhood(Row.Of(("ubid", game.u.ctlBroJoinUI.brotherhoodData.list[^1].Text("ubid"))));
        client.Until(() => game.getBroMemberCount() > 6, 60);
        Assert.False(game.isPresident());
        Assert.NotEqual(game.lng.getText("BroApplicationSent"), game.u.toastMsg.currentToast);
        // Once he has joined, the greeting is sent within 15 seconds of game time. It then takes a moment of real time to arrive.
        client.Advance(15);
        Assert.True(SpinWait.SpinUntil(() =>
        {
            client.Advance(0.05);
            return game.getBroChatMessages().Count > 0;
        }, Device.Patience));
        Assert.Contains(game.getBroChatMessages()[0]["SenderID"].str, game.getBrotherhoodMemberList().Select(member => member.Text("memberID")));
        Assert.InRange(server.Now.Value - start.Value, 0, 120_000);
    }
}
