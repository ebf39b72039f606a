/*
 * Feeds redirect replies straight to the game and clicks through the dialog that follows, checking
 * the address shown and when the program quits. The flag vantorRedirect joins the two steps, so
 * the second test sets it by hand and needs no reply.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class RedirectTests
{
    [Fact]
    public void The_server_can_send_players_to_another_program()
    {
        using var client = new TestClient();
        var game = client.Game;
        game.activeGoogleInternalID = "desk";
        game.redirectCheck(null);
        // Neither entry counts: the one for desk, the id in use, has an empty target, and the
        // filled one belongs to other.
        game.redirectCheck(new XSONObject("""{"googlePlayRevControl":{"desk":{"redirect":""},"other":{"redirect":"org#other"}}}"""));
        Assert.False(game.vantorRedirect);

        game.allowLocalSync = game.enableHeartbeat = true;
        game.redirectCheck(new XSONObject("""{"googlePlayRevControl":{"desk":{"redirect":"org#example#next&x"}}}"""));
        client.Advance(0.1);
        Assert.Equal((false, false), (game.allowLocalSync, game.enableHeartbeat));
        Assert.Equal(game.lng.getText("RedirectMessage"), client.Text("vantorRedirectUI/info"));

        client.Click("vantorRedirectUI/btn");
        // Each # of the target turns into a dot and & is escaped as %26, before storePage is put
        // in front.
        Assert.Equal((true, game.storePage + "org.example.next%26x"), (client.Platform.QuitAsked, client.Platform.ShownAddress));
        Assert.Equal(1, Preferences.GetNumber("redirectPromoted"));
    }

    [Fact]
    public void The_player_can_read_the_address_if_no_browser_opens()
    {
        using var client = new TestClient();
        var game = client.Game;
        (game.storePage, game.vantorRedirectID, game.vantorRedirect) = ("no-page:", "next", true);
        client.Advance(0.1);
        client.Click("vantorRedirectUI/btn");
        Assert.Equal((false, "no-page:next"), (client.Platform.QuitAsked, client.Text("vantorRedirectUI/info")));
        client.Click("vantorRedirectUI/btn");
        Assert.True(client.Platform.QuitAsked);
    }
}
