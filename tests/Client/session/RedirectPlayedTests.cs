using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class RedirectPlayedTests : PlayedGame
{
    [Fact]
    public void Whoever_is_sent_to_another_program_keeps_what_he_had()
    {
        player.SetField("gem", 777);
        game.redirectCheck(new XSONObject("""{"googlePlayRevControl":{"":{"redirect":"next"}}}"""));
        client.Advance(1);
        KillAndStart();
        Assert.Equal((777, false), (player.Long("gem"), game.vantorRedirect));
    }
}
