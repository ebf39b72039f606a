/*
 * Sends a redirect to a game in play, restarts it and checks that the earlier gem value survives
 * while the redirect flag is gone.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class RedirectPlayedTests : PlayedGame
{
    [Fact]
    public void A_player_loses_nothing_when_the_server_redirects_him_to_another_program()
    {
        player.SetField("gem", 777);
        game.redirectCheck(new XSONObject("""{"googlePlayRevControl":{"":{"redirect":"next"}}}"""));
        client.Advance(1);
        KillAndStart();
        Assert.Equal((777, false), (player.Long("gem"), game.vantorRedirect));
    }
}
