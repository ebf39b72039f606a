/*
 * Plays the city screen in a client whose time the tests move on themselves, and checks where the
 * camera, the buildings and their buttons end up. Each test calls Enter first, then buys, drags,
 * scrolls or edits the game's data, and calls Advance where the view needs time to settle.
 * Positions on the land count from its middle, with the edges near 840 and 480. ScreenPoint gives
 * pixels counted from the lower left corner of the window, and its arguments are fractions of the
 * item's width and height, so 1, 1 is the item's upper right corner.
 */
using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Which part of the land is in view, and how the view moves.</summary>
public sealed class CityViewTests : CityByMouse
{
    [Fact]
    public void A_building_that_is_being_placed_stays_in_view_when_the_window_becomes_smaller()
    {
        Enter();
        client.Stage.View.Resize(1920, 1080);
        client.Advance(0.1);
        // The window is wide at first, so that the bank can stand at 700, 300. The smaller one has
        // just 480 by 320 pixels on each side of its middle, so the view has to adapt during the
        // second that follows.
        Buy("Bank", 700, 300);
        client.Stage.View.Resize(960, 640);
        client.Advance(1);
        Assert.Null(client.Find(Yes).OutOfReach);
    }

    [Fact]
    public void Even_when_zoomed_out_the_status_column_doesnt_cover_the_Yes_button_of_a_new_building()
    {
        Enter();
        for (var step = 0; step < 4; step++) client.Stage.Pointer.Scroll(new Vector2(480, 320), new Vector2(0, -1));
        client.Advance(1);
        Buy("Bank", 420, 420);
        client.Advance(1);
        // Compares the lower right corner of Yes with the left edge of the shield. The lower limit
        // of 0 also catches a button that was pushed out on the left.
        Assert.InRange(client.Find(Yes).ScreenPoint(1, 0).X, 0, client.Find("mainUI/shieldUI").ScreenPoint(0, 0).X);
    }

    /// <summary>The ministry of a player in a brotherhood has eight buttons, more than any other building.</summary>
    [Theory, InlineData(960), InlineData(1280)]
    public void Nothing_covers_a_buildings_buttons(int width)
    {
        Enter();
        client.Stage.View.Resize(width, 640);
        var ministry = Buy("ForeignMinistry", 0, 0);
        client.Click(Yes);
        client.Advance(1);
        client.Game.enableHeartbeat = false;
        client.Game.d.db["interact"].SetField("ubid", "oak");
        foreach (var x in new[] { -400, -200, 0, 150, 300, 400 })
            foreach (var y in new[] { 0, 120, 200 })
            {
                // One ministry is moved through all 18 places instead of buying one for each. It
                // has to be moved before its buttons are opened, since they are placed for the
                // building's position.
                ministry.Position = new Vector3(x, y, 0);
                client.UI.setPopupButtons(ministry.Name);
                client.UI.activeBuildingObj = ministry;
                client.Advance(0.5);
                var buttons = client.Find("buildingPopupButtons/allButtons").Children.Where(static button => button.ActiveInScene).ToList();
                // The hidden buttons are children too and were filtered out above. The count
                // matters because Assert.All passes on an empty list, so without it a menu that
                // failed to open would look fine.
                Assert.Equal(8, buttons.Count);
                Assert.All(buttons, button => Assert.True(button.OutOfReach is null, $"{button.Name} of a building at {x}, {y}: {button.OutOfReach}"));
                // A newcomer's status column in the upper right corner isn't complete yet, but the buttons must leave space for all of it.
                var corner = new Vector2(client.Stage.View.Width, client.Stage.View.Height) - CtlBackLayer.Column;
                // A button may extend beyond the corner's X or its Y, but not both: only the
                // rectangle to the right of and above that point belongs to the column. The
                // pattern always matches and just gives the point a name for the message.
                Assert.All(buttons, button => Assert.False(button.ScreenPoint(1, 1) is var end && end.X > corner.X && end.Y > corner.Y, $"{button.Name} of a building at {x}, {y} ends at {end}"));
                client.UI.unsetPopupButtons(true);
            }
    }

    /// <summary>The view can't move beyond the land's edge, so a building in the corner is the hardest to bring into view.</summary>
    [Theory]
    [InlineData(960, 640)]
    [InlineData(1920, 1080)]
    [InlineData(1280, 1024)]
    [InlineData(1600, 700)]
    public void Even_at_the_lands_upper_right_corner_a_new_building_is_visible_and_its_Yes_and_No_buttons_can_be_pressed(int width, int height)
    {
        Enter();
        client.Stage.View.Resize(width, height);
        // The scrolls add up, as the client is entered once: one step in, one step back, one step
        // out.
        foreach (var scroll in new[] { 1, -1, -1 })
        {
            client.Stage.Pointer.Scroll(new Vector2(480, 320), new Vector2(0, scroll));
            client.Advance(1);
            var bank = Buy("Bank", 0, 0);
            // The point 9999, 9999 is far outside, so keepOnLand moves it to the nearest place
            // where the whole bank fits, which is the upper right corner. The bank was bought in
            // the middle, hence the explicit call that brings it into view again.
            bank.Position = client.UI.ctlBackLayer.keepOnLand(new Vector3(9999, 9999, 0), bank.Size);
            bank.Get<CtlBuildingAnimation>().bringIntoView();
            client.Advance(1.5);
            // Position is the middle of the bank, so half its size leads to its upper right
            // corner. Adding the column's size turns "not under the column" into a comparison with
            // the window: one direction with enough space is sufficient, and one pixel is left for
            // rounding.
            var corner = client.UI.buildingCamera.WorldToScreen(bank.Position + new Vector3(bank.Size / 2, 0)) + new Vector3(CtlBackLayer.Column, 0);
            Assert.True(corner.X < client.Stage.View.Width + 1 || corner.Y < client.Stage.View.Height + 1, $"{corner}");
            foreach (var isAway in new[] { true, false })
            {
                // The buttons must be in reach both while a battle is running, for another 60,000
                // on the server's clock, and after it has ended. The second pass resets both
                // fields, so the next scroll step starts without a battle.
                client.Game.d.db["battles"].Set(("matchBattling", isAway), ("matchBattlingUntil", isAway ? client.Game.d.serverTime + 60_000 : 0));
                client.Advance(0.3);
                Assert.Equal((null, null), (client.Find(Yes).OutOfReach, client.Find(No).OutOfReach));
                Assert.InRange(client.Find(Yes).ScreenPoint(1, 1).X, 0, client.Stage.View.Width);
                // The upper edge of Yes must stay below the lower edge of the quit button.
                Assert.InRange(client.Find(Yes).ScreenPoint(1, 1).Y, 0, client.Find("mainUI/quitButton").ScreenPoint(0, 0).Y);
            }
            client.Click(No);
        }
    }

    [Theory]
    [InlineData(820, 60)]
    [InlineData(-820, -60)]
    [InlineData(60, 470)]
    [InlineData(300, -470)]
    public void A_camp_bought_at_the_lands_edge_appears_entirely_on_the_land_and_is_still_there_after_a_restart(float x, float y)
    {
        Enter(folder.Path);
        // Puts the camera over the place of purchase first. At 820 the middle of the camp is just
        // 20 from the edge at 840, and at 470 just 10 from the edge at 480.
        client.UI.buildingCamera.Object.LocalPosition = client.UI.buildingCamera.Object.LocalPosition with { X = x, Y = y };
        var camp = Buy("Camp", x, y);
        var place = camp.Position;
        // A place that is already entirely on the land comes back unchanged, so equality proves
        // that the camp was moved inwards far enough.
        Assert.Equal(place, client.UI.ctlBackLayer.keepOnLand(place, camp.Size));
        client.Find(Yes).Get<BtnYes>().OnPointerDown(null);
        client.Advance(1);
        // When the view moves down as far as it can, all of the camp is above the main buttons.
        client.UI.cityCamera.Bring(new Vector2(place.X, -480), new Vector2(place.X, -480));
        client.Advance(2);
        Assert.True(camp.ScreenPoint(0.5f, 0).Y > 90);
        // The second client starts from the same folder, so the camp can only come from what the
        // first one saved there. The place is a copied value and outlives the first client.
        client.Dispose();
        Enter(folder.Path);
        Assert.Equal(place, client.Find("BuildingUICanvas/2").Position);
    }

    [Fact]
    public void A_large_city_is_entirely_in_view_at_first_and_shows_full_names_only_where_they_fit_or_under_the_pointer()
    {
        Enter();
        var buildings = client.Game.d.db["buildings"];
        Assert.Equal(1, client.UI.buildingCamera.Zoom);
        // Whole-number division puts ids 2 to 13 into pairs: 6 and 7 both get 3 * 90 - 360 = -90,
        // the even one at 200 and the odd one at -200. Ids 14 and 15 stand in the middle row at
        // 370 and 480, which is 110 apart instead of 90.
        for (var id = 2; id <= 15; id++)
            buildings.SetField(id.ToString(), new XSONObject($$"""{"lv":{{id}},"type":"Camp","upgrading":false,"upgradeUntil":0,"x":{{(id >= 14 ? id * 110 - 1170 : id / 2 * 90 - 360)}},"y":{{(id >= 14 ? 0 : id % 2 == 0 ? 200 : -200)}},"z":0}"""));
        buildings.SetField("buildingCount", 15);
        // The buildings were written straight into the data, so the scene has to be set up again
        // to show them.
        client.UI.Run(client.UI.initScene());
        client.Until(() => client.UI.sceneLoaded, 5);
        client.Advance(0.5);
        foreach (var building in client.UI.buildingUIRoot.Children) Assert.True(client.UI.isInView(building.Position), building.Name);

        var camp = client.Find("BuildingUICanvas/7");
        var name = camp.Get<CtlBuildingAnimation>().buildingNameText;
        Assert.Equal("7", name.Instead);
        // Buildings 14 and 15 are so close together that only the first one's full name fits.
        string[] neighbours = ["14", "15"];
        Assert.Equal(["Camp Lv. 14", "15"], neighbours.Select(id => client.Find("BuildingUICanvas/" + id).Get<CtlBuildingAnimation>().buildingNameText.Instead));
        client.Stage.Pointer.Move(camp.ScreenPoint(0.5f, 0.4f));
        client.Advance(0.1);
        Assert.Equal("Camp Lv. 7", name.Instead);
    }

    [Fact]
    public void The_player_can_drag_and_zoom_the_land_but_never_see_beyond_its_edge()
    {
        Enter();
        var (palace, camera) = (client.Find(Palace), client.UI.buildingCamera);
        Drag(palace, new Vector2(-100, 50));
        Assert.Equal(Vector3.Zero, palace.Position);
        // The camera moves against the drag: pulling the land 100 to the left takes it to the
        // right. The range leaves space for the land to glide on afterwards.
        Assert.InRange(camera.Object.Position.X, 90, 260);
        Assert.False(client.Shows("buildingPopupButtons"));

        // Forty steps are far more than the range from 0.5 to 2 needs, so each pass ends at a
        // limit, and the last one crosses from the closest view to the widest.
        foreach (var steps in new[] { -40, 40, -40 })
        {
            client.Stage.Pointer.Scroll(new Vector2(900, 600), new Vector2(0, steps));
            client.Advance(1.5);
            Assert.InRange(camera.Zoom, 0.5f, 2);
            var (low, high) = (camera.ScreenToWorld(Vector3.Zero), camera.ScreenToWorld(new Vector3(camera.PixelWidth, camera.PixelHeight, 0)));
            // Converts two opposite corners of the window to places on the land. They may exceed
            // its edges by 1 at most, which allows for rounding.
            Assert.True(low.X >= -841 && low.Y >= -481 && high.X <= 841 && high.Y <= 481, $"{low} to {high}");
        }
    }

    [Fact]
    public void Pinches_zoom_the_city_one_after_another_and_leave_the_building_below_them_alone()
    {
        Enter();
        var (pointer, palace, camera) = (client.Stage.Pointer, client.Find(Palace).ScreenPoint(0.5f, 0.4f), client.UI.buildingCamera);
        pointer.Press(palace, 1);
        pointer.Press(palace + new Vector2(100, 0), 2);
        pointer.Move(palace + new Vector2(200, 0), 2);
        client.Advance(2);
        // The fingers' distance doubled from 100 to 200, and the zoom grew from 1 to 1.41, the
        // square root of 2.
        Assert.Equal(1.41f, camera.Zoom, 0.01f);
        // The first finger is lifted, and put down again next to the second one.
        pointer.Release(palace, 1);
        pointer.Press(palace + new Vector2(150, 0), 1);
        // The fingers are now 50 and then 60 apart. If the first pinch's 200 still counted, the
        // city would shrink abruptly; the zoom must stay where it was.
        pointer.Move(palace + new Vector2(140, 0), 1);
        client.Advance(2);
        pointer.Release(palace + new Vector2(140, 0), 1);
        pointer.Release(palace + new Vector2(200, 0), 2);
        client.Advance(1);
        Assert.Equal(1.41f, camera.Zoom, 0.01f);
        Assert.False(client.Shows("temp") || client.Shows("buildingPopupButtons"));
    }

    [Fact]
    public void After_a_flick_the_land_glides_equally_far_with_any_mouse_or_monitor_unless_a_press_stops_it()
    {
        Enter();
        var (stage, eye, ground) = (client.Stage, client.UI.buildingCamera.Object, new Vector2(600, 120));
        // Puts the camera back to the middle before a throw, so that the distances start from 0
        // and can be compared.
        Vector2 Prepare()
        {
            eye.LocalPosition = eye.LocalPosition with { X = 0 };
            return ground;
        }

        Flick.GlidesAlike(stage, 109, -Vector2.UnitX, Prepare, () => eye.LocalPosition.X);

        Flick.Throw(stage, Prepare(), -Vector2.UnitX);
        client.Advance(0.1);
        stage.Pointer.Press(ground);
        // Read right after the press, while the land would still be gliding. Any later movement,
        // even a small one, breaks the exact comparison below.
        var caught = eye.LocalPosition.X;
        client.Advance(0.5);
        stage.Pointer.Release(ground);
        Assert.Equal(caught, eye.LocalPosition.X);
    }

    [Fact]
    public void A_new_building_comes_into_view_together_with_Yes_and_No()
    {
        Enter();
        foreach (var (x, y) in new[] { (470, 60), (-470, 200), (330, 300), (0, -310) })
        {
            var building = Buy("Bank", x, y);
            client.Advance(1.5);
            foreach (var item in new[] { building, client.Find(Yes), client.Find(No) })
            {
                var (low, high) = (item.ScreenPoint(0, 0), item.ScreenPoint(1, 1));
                // The upper limit is 590 rather than the window's full height, which keeps the top
                // of the screen free.
                Assert.True(low.X >= 0 && low.Y >= 0 && high.X <= 960 && high.Y <= 590, $"{item.Name} is at {low} to {high}");
            }
            // Cancels this purchase, so that the next pass finds the buttons of its own building.
            client.Click(No);
        }
    }

    /// <summary>If the view didn't return, the names of the lower buildings would stay hidden behind the main buttons.</summary>
    [Theory]
    [InlineData(Yes)]
    [InlineData(No)]
    public void The_view_returns_after_a_press_on_Yes_or_No(string answer)
    {
        Enter();
        var before = client.UI.buildingCamera.Object.Position;
        Buy("Bank", -300, 170);
        client.Advance(1.5);
        // Without this check the test would also pass if the view had never moved.
        Assert.NotEqual(before, client.UI.buildingCamera.Object.Position);
        client.Click(answer);
        client.Advance(1.5);
        Assert.Equal(before, client.UI.buildingCamera.Object.Position);
    }

    [Fact]
    public void The_view_zooms_out_by_itself_when_the_city_outgrows_it()
    {
        Enter();
        Buy("Bank", -150, -230);
        client.Click(Yes);
        client.Advance(2);
        // One divided by the square root of 2 is 0.707, so the view zooms out from 1 by as much as
        // doubling the fingers' distance zooms in.
        Assert.InRange(client.UI.buildingCamera.Zoom, 0.70f, 0.71f);
        var name = client.Find("BuildingUICanvas/2").Get<CtlBuildingAnimation>().namePanel;
        Assert.True(name.ScreenPoint(0, 0).Y > client.Find("mainUI/btnMsg").ScreenPoint(0, 1).Y);
    }
}
