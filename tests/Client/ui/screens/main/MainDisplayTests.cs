/*
 * Checks that the main display follows the player's database, the shop button and a held pointer.
 * xUnit creates a new instance for each test, so every test has its own client in the city and
 * disposes of it afterwards. Tests change data or input first and then advance the clock, so that
 * the display can catch up before it is read.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class MainDisplayTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public void Dispose() => client.Dispose();

    [Fact]
    public void The_display_follows_the_players_database()
    {
        var player = client.Game.d.db["playerInfo"];
        // Written straight into the live record, without any call to the display, which must pick
        // it up by itself.
        player["money"].SetField("curPoints", 48250);
        client.Advance(0.2);
        Assert.Equal(("48,250", player["username"].str), (client.Text("mainUI/moneyNumber"), client.Text("mainUI/playerName")));
        Assert.True(client.Shows("mainUI/bindContainer"));

        player.SetField("isAuto", false);
        client.Advance(0.1);
        Assert.False(client.Shows("mainUI/bindContainer"));
    }

    [Fact]
    public void The_shop_takes_the_place_of_the_main_buttons()
    {
        client.Click("mainUI/shopButton");
        Assert.Equal((true, false), (client.Shows("shopBuildingUI"), client.Shows("mainUI/shopButton")));
        client.Press(Key.Escape);
        Assert.Equal((false, true), (client.Shows("shopBuildingUI"), client.Shows("mainUI/shopButton")));
    }

    [Fact]
    public void A_counter_shows_more_while_it_is_held_unless_a_popup_is_open()
    {
        var middle = client.Find("mainUI/materialNumber").ScreenPoint();
        client.Stage.Pointer.Press(middle);
        client.Advance(0.1);
        Assert.Equal((true, client.UI.getCurrentMaterialDetail()), (client.Shows("mainUI/materialDetail"), client.Text("mainUI/materialDetail/resourceNumber")));
        // Without this release, the second press below would not be a new one.
        client.Stage.Pointer.Release(middle);
        client.Advance(0.1);
        Assert.False(client.Shows("mainUI/materialDetail"));

        // The same press at the same point must now have no effect, because the popup hides the
        // main buttons.
        client.UI.setPopupUI(client.UI.infoPopup, "");
        client.Advance(0.1);
        Assert.False(client.Shows("mainUI/uiButtons"));
        client.Stage.Pointer.Press(middle);
        client.Advance(0.1);
        Assert.False(client.Shows("mainUI/materialDetail"));
    }
}
