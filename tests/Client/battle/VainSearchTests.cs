/*
 * Searches for an opponent while the server is down and again when it is back, and checks that
 * only the second search costs sand. The first has to end with the TryLater message and without a
 * wait overlay.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class VainSearchTests : PlayedGame
{
    [Fact]
    public void A_player_who_searches_for_an_opponent_while_the_server_is_down_pays_nothing_and_can_go_on()
    {
        Grow(palace: 2, barrack: 2, soldiers: 100);
        player["timeSand"].Set(("curPoints", 1000), ("maxPoints", 1000));
        client.Click("mainUI/battleButtonInner");
        server.Restart(() =>
        {
            client.Click("battleEntranceUI/matchTile");
            client.Until(() => client.Shows("toaster") && client.Text("toaster/toasterText") == game.lng.getText("TryLater"), 20);
            Assert.Equal((1000, false), (player.Long("timeSand", "curPoints"), client.UI.waiting));
        });
        // The failed attempt must be completely over before the tile is pressed again.
        client.Until(() => !game.rematching, 30);
        Assert.False(client.Shows("battleUI"));
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.Shows("battleUI/tsAttackButton"), 30);
        Assert.Equal(1000 - game.getMatchTS(), player.Long("timeSand", "curPoints"));
    }
}
