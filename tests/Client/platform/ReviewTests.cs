/*
 * Plays as a guest against a test server and checks when the game asks for a review and what it
 * gives for one. Allow replaces the review settings that the server has sent, and the tests then
 * click through the screen or ask isReviewAllowed, which returns the mode, or 0 if he may not be
 * asked. Leaving for the store and coming back is played by calls of OnFocus.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The game's own server never allows reviews, so most tests change the settings that it has sent.</summary>
[Collection(ClientTrees.Name)]
public sealed class ReviewTests : IDisposable
{
    /// <summary>
    /// Eighteen hours in milliseconds: 18 × 3,600,000.
    /// </summary>
    private const long Pause = 64_800_000;

    private readonly TestServer server = new();
    private readonly TestClient client;

    public ReviewTests()
    {
        client = new TestClient(server: server);
        client.PlayAsGuest();
        player["notice"].Set(("n24Finished", true), ("n33bFinished", true));
        // No pause is running at the start, so it can't hide the question.
        player.SetField("storeReviewNextNotice", 0L);
    }

    private DataEngine game => client.Game;
    private XSONObject player => game.d.db["playerInfo"];

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
    }

    private void Allow(int mode, string version = "1.0.0") =>
        game.d.db["gameSettings"].SetField("googlePlayRevControl", new XSONObject($$"""{"":{"versions":["0.9","{{version}}"],"mode":{{mode}} } }"""));

    [Fact]
    public void The_games_own_server_asks_nobody_for_a_review()
    {
        client.Click("mainUI/btnGuide/(Button)");
        Assert.Equal((true, false), (client.Shows("guideUI/otherPage"), client.Shows("reviewStartUI")));
    }

    [Fact]
    public void A_player_who_returns_from_the_app_store_is_rewarded_once_if_the_stores_page_had_opened()
    {
        Allow(2);
        var gems = player.Long("gem");
        client.Click("mainUI/btnGuide/(Button)");
        client.Click("reviewStartUI/okButton");
        client.Click("reviewStartUI/phase2Ok");
        // He comes back, but no store page had opened, so there is no reward.
        game.OnFocus(true);
        Assert.Equal((gems, false), (player.Long("gem"), client.Shows("reviewStartUI")));

        // With an ID the store's page can open, and now the return counts.
        game.activeGoogleID = "quorvel";
        client.Click("mainUI/btnGuide/(Button)");
        client.Click("reviewStartUI/okButton");
        client.Click("reviewStartUI/phase2Ok");
        Assert.EndsWith("quorvel", client.Platform.ShownAddress);
        game.OnFocus(false);
        Assert.Equal(gems, player.Long("gem"));
        game.OnFocus(true);
        // The second return must give nothing: the gems rise by 20, not by 40.
        game.OnFocus(true);
        Assert.Equal((gems + 20, true, 10), (player.Long("gem"), client.Shows("rewardUI"), game.reviewRewards.Count));
        Assert.Equal(["gem", "sceptre", "sceptre", "sceptre", "sceptre", "sceptre"], game.reviewRewards.list.Take(6).Select(reward => reward["type"].str));
        Assert.Equal(0, game.isReviewAllowed());
    }

    [Fact]
    public void After_four_refusals_the_player_is_never_asked_again()
    {
        for (var refusal = 1; refusal <= 4; refusal++)
        {
            Allow(3);
            Assert.Equal(3, game.isReviewAllowed());
            client.UI.reviewStartUI.Active = true;
            client.Advance(0.1);
            // Here, the settings don't say what the reward is worth, so the text must not promise a value of $0.
            Assert.DoesNotContain("$0", client.Text("reviewStartUI/infoLable"));
            client.Click("reviewStartUI/noButton");
            var next = player.Long("storeReviewNextNotice");
            // Allows a minute either way, as the server's time may move on during the clicks.
            Assert.InRange(next - game.d.serverTime, Pause - 60_000, Pause + 60_000);
            // This 0 comes from the pause. The next line ends the pause, so the 0 after the loop
            // can only come from the four refusals.
            Assert.Equal(0, game.isReviewAllowed());
            player.SetField("storeReviewNextNotice", 0L);
        }
        Assert.Equal(0, game.isReviewAllowed());
        // One refusal fewer, and he may be asked again, which shows that the limit is exactly
        // four.
        player.SetField("storeReviewDeclined", 3);
        Assert.Equal(3, game.isReviewAllowed());
        // The game asks only if the settings list its version, which they no longer do.
        Allow(3, "1.1");
        Assert.Equal(0, game.isReviewAllowed());
    }
}
