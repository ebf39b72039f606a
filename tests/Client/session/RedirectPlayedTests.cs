using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class RedirectPlayedTests : PlayedGame
{
    [Fact]
    public void A_player_who_is_sent_to_another_program_loses_nothing()
    {
        player.SetField("gem", 777);
        game.redirectCheck(new XSONObject("""{"googlePlayRevControl":{"":{"redirect":"next"}}}"""));
        client.Advance(1);
        KillAndStart();
        Assert.Equal((777, false), (player.Long("gem"), game.vantorRedirect));
    }
}
