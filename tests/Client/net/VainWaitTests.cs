using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The player asks for something for which he has to wait, but the server is down.</summary>
public sealed class VainWaitTests : PlayedGame
{
    [Theory]
    [InlineData("an opponent")]
    [InlineData("the expedition")]
    [InlineData("a war on a battle map")]
    [InlineData("a new brotherhood")]
    public void He_can_soon_go_on_and_has_paid_nothing_and_when_the_server_is_back_he_can_ask_again(string what)
    {
        Grow(palace: 5, barrack: 2, soldiers: 100);
        foreach (var store in Names.Resources) player[store].Set(("curPoints", 100_000), ("maxPoints", 100_000));
        OpenList();
        var war = client.UI.ctlRTSEntranceUI.arenaList.list.First(static arena => arena.Text("arenaType") == "Match").Text("uaid");
        client.UI.setPopupUI(client.UI.battleEntranceUI, "");
        client.Until(() => game.r.isIdle, 30);
        // The city goes on earning.
        game.enableFrameUpdate = false;
        var before = Stores();

        server.Restart(() =>
        {
            Ask();
            client.Advance(0.1);
            Assert.True(client.Shows("waitUI"));
            client.Until(() => !client.Shows("waitUI"), 10);
            client.Advance(0.1);
            Assert.Equal(before, Stores());
        });
        client.Until(() => game.r.isIdle, 30);
        client.Advance(2);
        Assert.Equal((before, client.UI.battleEntranceUI, ""), (Stores(), client.UI.activePopupUI, game.getUBID()));

        Ask();
        client.Until(() => what switch
        {
            "an opponent" => client.Shows("battleUI"),
            "the expedition" => client.Shows("expeditionUI"),
            "a war on a battle map" => client.UI.RTSUI.Active,
            _ => game.getUBID() != "",
        }, 30);

        string Stores() => string.Join(' ', Names.Resources.Select(Stock));

        void Ask()
        {
            switch (what)
            {
                case "an opponent":
                    client.Click("battleEntranceUI/matchTile");
                    break;
                case "the expedition":
                    client.Click("battleEntranceUI/expeditionTile");
                    break;
                case "a war on a battle map":
                    game.joinArena(war, "Match");
                    break;
                default:
                    client.UI.waiting = true;
                    game.createBrotherhood("Oak", "bro1", "FR", "");
                    break;
            }
        }
    }
}
