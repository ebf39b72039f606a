/*
 * Plays through translating one quote and requires the reward of 10 gems to arrive exactly once,
 * although the player never clicks the reward button. The game ends either through quitGame or by
 * being killed outright.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class TranslationPlayedTests : PlayedGame
{
    [Theory]
    [InlineData(false, 0)]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void A_player_who_has_helped_to_translate_is_paid_once_even_if_the_game_ends_before_he_claims_his_reward(bool closesWindow, int device)
    {
        game.getTranslationListSucceeded(new BSONObject("""{"request":"success","keyList":["Quote1"]}"""));
        client.Advance(0.1);
        client.Click("translationUI/translationInput");
        client.Type("Victory");
        client.Click("translationUI/nextButton");
        Upload();
        Assert.True(client.Shows("translationUI/rewardButton"));
        var gems = player.Long("gem");

        if (closesWindow)
        {
            game.Run(game.quitGame());
            client.Until(() => client.Platform.QuitAsked, 30);
        }
        KillAndStart(device: device);
        Assert.Equal(10, player.Long("gem") - gems);
        Upload();
        // The first start has already paid, and that was uploaded. A second payment on the other
        // device would raise the difference to 20.
        KillAndStart(device: 1 - device);
        Assert.Equal(10, player.Long("gem") - gems);
    }
}
