/*
 * Checks how the battle map behaves on the player's screen: the camera, the menus of places,
 * marches, strikes, messages and the change from one war to another. The constructor brings a
 * client into the sample arena, so a test begins with the map already open. Many tests then play
 * the server's part by editing the arena's data in place, and call refreshUI or showArena so that
 * the map takes up the change. Others press, drag, scroll or leave the map as a player would.
 * Between a step and its check, the tests advance the client's frames, since much of the result
 * appears only over time.
 */
using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// xUnit creates a new instance for each test and each row of a theory, and disposes of it
/// afterwards, so changes to the arena or the camera don't reach the next test. Tests that share a
/// collection don't run in parallel with each other.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class BattleMapTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();
    private readonly XSONObject arena;

    /// <summary>
    /// The order matters: the city is loaded first, then the arena is opened, and only then can the
    /// map be entered with its id. The arena's data is kept because the tests change that very
    /// object to simulate news. Entering takes several frames, so the constructor waits until the
    /// map is in the scene and nothing covers it any longer.
    /// </summary>
    public BattleMapTests()
    {
        // With the longest possible interval, no heartbeat falls due while a test runs.
        client.Game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        arena = client.Game.OpenArena();
        UI.Run(UI.enterRTSUI(SampleArena.Id));
        client.Until(() => UI.RTSUI.ActiveInScene && !UI.waiting && !client.Shows("waitUI"), 5);
        // A press right now would still count as meant for the overlay that has just disappeared.
        client.Advance(0.5);
    }

    public void Dispose() => client.Dispose();

    private UIEngine UI => client.UI;

    /// <summary>
    /// A size of 400 shows 800 units of the map's height. In the window of 960 x 640 pixels, one
    /// unit is thus 640 / 800 = 0.8 pixels wide, a scale on which several tests rely.
    /// </summary>
    private CtlRTSZoom Zoom => client.Find("battleGround").Get<CtlRTSZoom>();

    private RTSLocation Place(string id) => UI.rtsMap.getLocation(id).Get<RTSLocation>();

    [Fact]
    public void The_settings_and_the_map_have_the_same_places()
    {
        // Both lists are sorted, so their order doesn't matter, but a place that is missing,
        // doubled or moved on either side makes them differ. The cast to long drops fractions of a
        // position in the scene, because the settings are read as whole numbers.
        var settings = client.Game.d.db["gameSettings"]["RTSLocations"];
        Assert.Equal(
            settings.keys.Select(id => (id, settings.Long(id, "x"), settings.Long(id, "y"))).Order(),
            UI.rtsMap.cityList.Children.Select(place => (place.Get<RTSLocation>().locationID, (long)place.LocalPosition.X, (long)place.LocalPosition.Y)).Order());
        // Looks for places whose icon has no sprite. There must be none.
        Assert.DoesNotContain(settings.list, place => place.Text("icon") is var icon && client.Stage.Sprites.Find(icon) is null);
    }

    /// <summary>Something great may happen in the city while the player looks at the map. The message about it must not be in his way there.</summary>
    [Fact]
    public void A_message_about_a_great_moment_never_covers_the_menu_of_a_place()
    {
        // Both orders are tried. First the menu opens while the message is visible, and the
        // message must go. Then a message comes while the menu is open: it may appear, but its
        // upper edge has to stay within the lowest 100 pixels of the window.
        UI.celebrate("A great moment", "btnKing", "success");
        client.Until(() => UI.ctlMoment.Object.Active, 20);
        UI.rtsMap.cityMenusUI.Active = true;
        client.Advance(0.1);
        Assert.False(UI.ctlMoment.Object.Active);
        UI.celebrate("Another one", "btnKing", "success");
        client.Until(() => UI.ctlMoment.Object.Active, 20);
        Assert.True(client.Find("moment").ScreenPoint(0, 1).Y < 100);
    }

    [Fact]
    public void Dragging_and_zooming_keep_the_same_ground_under_the_pointer_and_never_show_anything_beyond_the_maps_edges()
    {
        var (from, to) = (new Vector2(300, 200), new Vector2(420, 260));
        Zoom.lookAt(new Vector2(0, 300), 500);
        // Remembers which point of the map is under the pointer before the drag. At size 500, a
        // pixel covers 1000 / 640 = 1.5625 units, so dragging by 120 pixels has to move the camera
        // by 187.5 units to keep that point under the pointer.
        var below = UI.rtsBGCamera.ScreenToWorld(new Vector3(from, 0));
        client.Stage.Pointer.Press(from);
        client.Stage.Pointer.Move(to);
        client.Advance(0.1);
        Assert.Equal(below.X, UI.rtsBGCamera.ScreenToWorld(new Vector3(to, 0)).X, 0.01);
        client.Stage.Pointer.Release(to);
        // The release at the end of a drag must not count as a press on a place.
        Assert.False(UI.rtsMap.cityMenusUI.Active);

        // One step of the wheel changes the size by 60, here from 500 to 440. The point under the
        // pointer is read from the background's camera before the step and from the middle camera
        // after it, so the check also fails if the two cameras don't zoom together.
        below = UI.rtsBGCamera.ScreenToWorld(new Vector3(to, 0));
        client.Stage.Pointer.Scroll(to, new Vector2(0, 1));
        client.Advance(0.1);
        Assert.Equal(440, Zoom.size, 0.01);
        Assert.Equal(below.Y, UI.rtsMiddleCamera.ScreenToWorld(new Vector3(to, 0)).Y, 0.01);
        // Each step of the wheel counts, even if several come in one frame.
        client.Stage.Pointer.Scroll(to, new Vector2(0, -1));
        client.Stage.Pointer.Scroll(to, new Vector2(0, -1));
        client.Advance(0.1);
        // Two steps back in one frame give 440 + 2 * 60 = 560. If only one of them counted, the
        // size would be 500.
        Assert.Equal(560, Zoom.size, 0.01);

        // The map is 4096 x 2048 units, twice as wide as high. In the first window, whose ratio is
        // 1.5, its height limits the zoom. In the second, whose ratio is 3.2, its width does: 4096
        // units across leave room for only 1280 units of height.
        foreach (var (width, height) in new[] { (960, 640), (2560, 800) })
        {
            client.Stage.View.Resize(width, height);
            // At 60 per step, twenty steps would lead from 560 to 1760, far more than the map's
            // half height of 1024. So the zoom surely reaches its limit.
            for (var step = 0; step < 20; step++)
            {
                client.Stage.Pointer.Scroll(from, new Vector2(0, -1));
                client.Advance(0.05);
            }
            // Aims far beyond the lower right corner, so that the view must be held back at the
            // edges. The tolerance of 0.1 allows for rounding.
            Zoom.lookAt(new Vector2(5000, -5000), Zoom.size);
            var (low, high) = (UI.rtsBGCamera.ScreenToWorld(default), UI.rtsBGCamera.ScreenToWorld(new Vector3(client.Stage.View.Width, client.Stage.View.Height, 0)));
            Assert.True(low.X >= -2048.1 && low.Y >= -1024.1 && high.X <= 2048.1 && high.Y <= 1024.1, $"{width}x{height}: {low} to {high}");
        }
    }

    [Fact]
    public void The_sign_above_a_place_has_room_in_every_language_for_how_long_the_place_has_been_held()
    {
        // The place is pressed first because the sign is measured while its details are open. It
        // then stays open while the languages change.
        Zoom.lookAt(new Vector2(-34, 191), 400);
        client.Click(Place("timbuktu").Object.ScreenPoint());
        foreach (var language in Names.Languages)
        {
            client.Game.lng.changeLngName(language);
            client.Advance(0.1);
            var held = Place("timbuktu").occupiedTimeText;
            // Checked before the width, because a text left over from the previous language could
            // fit although the new one doesn't.
            Assert.StartsWith(client.Game.lng.getText("HeldFor"), held.Instead);
            Assert.False(held.Overflows, $"{language}: \"{held.Instead}\" is too long");
        }
    }

    [Fact]
    public void The_menu_of_a_place_opens_when_the_place_is_pressed_and_closes_after_escape_or_a_press_on_open_ground()
    {
        Zoom.lookAt(new Vector2(-34, 191), 400);
        client.Click(Place("timbuktu").Object.ScreenPoint());
        Assert.Equal("timbuktu", UI.rtsMap.activeLocationID);
        Assert.True(client.Shows("cityMenusUI/infoBtn"));
        client.Press(Key.Escape);
        Assert.False(client.Shows("cityMenusUI"));
        client.Click(Place("timbuktu").Object.ScreenPoint());
        client.Click("cityMenusUI/infoBtn");
        Assert.True(client.Shows("cityInfoUI"));
        Assert.False(client.Shows("cityMenusUI"));
        // While a popup is open, the map can't be zoomed.
        var size = Zoom.size;
        // If this step counted, the size would fall from 400 to 340.
        client.Stage.Pointer.Scroll(new Vector2(20, 20), new Vector2(0, 1));
        client.Advance(0.1);
        Assert.Equal(size, Zoom.size);
        client.Press(Key.Escape);
        Assert.False(client.Shows("cityInfoUI"));
        client.Click(Place("timbuktu").Object.ScreenPoint());
        Assert.True(Place("timbuktu").details.ActiveInScene);
        // The point has to be free of places. With the camera at (-34, 191) and 0.8 pixels per
        // unit, it lies at x = -34 + (60 - 480) / 0.8 = -559 and y = 191 + (300 - 320) / 0.8 = 166
        // on the map.
        client.Click(new Vector2(60, 300));
        client.Advance(0.1);
        Assert.Equal((false, false), (client.Shows("cityMenusUI"), Place("timbuktu").details.ActiveInScene));
        // The menu closes when its place leaves the view.
        client.Click(Place("timbuktu").Object.ScreenPoint());
        // At size 400, the window shows 1200 units of the map's width. This view therefore begins
        // far to the right of the place, whose menu would otherwise hang over foreign ground.
        Zoom.lookAt(new Vector2(1500, 0), 400);
        client.Advance(0.1);
        Assert.False(client.Shows("cityMenusUI"));
    }

    [Fact]
    public void Even_without_a_brotherhood_the_player_sees_whose_armies_are_in_a_place()
    {
        client.Game.d.db["interact"].SetField("ubid", "");
        var armies = arena["player"]["cities"]["timbuktu"];
        UI.rtsMap.activeLocationID = "timbuktu";
        // The first pass leaves the place without soldiers of the player and expects the note that
        // nobody is here. The second puts 30 there and expects the title above the armies instead.
        // Marches are emptied in both, so only the deployed units make the difference. The popup
        // is opened anew each time, after the data has changed.
        foreach (var own in new[] { 0, 30 })
        {
            armies.SetField("marchData", XSONObject.obj);
            armies.SetField("deployData", own == 0 ? XSONObject.obj : XSONObject.obj.With(("units", XSONObject.obj.With(("lightInfantry1", XSONObject.obj.With(("unitType", "lightInfantry"), ("unitPhase", 1), ("own", own)))))));
            UI.rtsMap.setPopupUI(client.Find("cityInfoUI"));
            Assert.Equal((own > 0, own == 0), (client.Shows("cityInfoUI/broArmyTitle"), client.Shows("cityInfoUI/nobodyHere")));
            UI.rtsMap.unsetPopupUI();
            client.Advance(0.5);
        }
    }

    /// <summary>The menu must not be cut off by the window's edge, nor covered by the arena's title or the standings.</summary>
    [Theory, InlineData("istanbul", 60, 320), InlineData("istanbul", 900, 340), InlineData("istanbul", 200, 570), InlineData("istanbul", 640, 560), InlineData("kinshasa", 480, 72), InlineData("auckland", 912.8f, 340)]
    public void The_map_makes_room_for_the_menu_of_a_place_near_the_windows_edge(string id, float x, float y)
    {
        var place = Place(id).Object;
        // Puts the place at the pixel (x, y). The window's centre is (480, 320) and a unit is 0.8
        // pixels, so for x = 60 the camera looks 420 / 0.8 = 525 units to the right of the place.
        Zoom.lookAt(new Vector2(place.LocalPosition.X - (x - 480) / 0.8f, place.LocalPosition.Y - (y - 320) / 0.8f), 400);
        // Makes sure that the map's edge hasn't held the camera back, since the place would then
        // not be as near the window's edge as the case demands.
        Assert.Equal(0, Vector2.Distance(new Vector2(x, y), place.ScreenPoint()), 1.0);
        foreach (var (button, popup) in new[] { ("infoBtn", "cityInfoUI"), ("deployBtn", "cityDeployUI"), ("bombBtn", "bombUI") })
        {
            // The map may have moved in the previous round, so the place's position in the window
            // is asked for again.
            client.Click(place.ScreenPoint());
            client.Advance(1);
            var (strike, standings) = (client.Find("cityMenusUI/bombTitle").Parent, client.Find("mainButtonsUI/rtsRankUI"));
            // Screen coordinates grow to the right and upwards. The title's upper right corner
            // must be left of or below the lower left corner of the standings, and then the two
            // can't overlap.
            Assert.True(strike.ScreenPoint(1, 1).X < standings.ScreenPoint(0, 0).X || strike.ScreenPoint(1, 1).Y < standings.ScreenPoint(0, 0).Y);
            Assert.True(Place(id).details.ScreenPoint(0, 0) is { Y: >= 0 } && Place(id).details.ScreenPoint(1, 0).X <= client.Stage.View.Width);
            // Pressing the button and seeing its popup proves that nothing covers it. The popup is
            // closed again, and has half a second to go, before the next button's turn.
            client.Click($"cityMenusUI/{button}");
            Assert.True(client.Shows(popup));
            UI.rtsMap.unsetPopupUI();
            client.Advance(0.5);
        }
    }

    [Fact]
    public void The_details_of_the_chosen_place_are_drawn_in_front_of_all_armies_and_places()
    {
        Zoom.lookAt(new Vector2(-34, 191), 400);
        UI.rtsMap.activeLocationID = "timbuktu";
        UI.rtsMap.openCityMenuUI();
        client.Advance(0.5);
        var card = Place("timbuktu").details;
        // Stage.At returns what the pointer would hit. Once both the armies and the card block the
        // pointer, the answer tells which of them is in front.
        UI.rtsMap.armies.BlocksPointer = card.Get<Graphic>().BlocksPointer = true;
        Assert.Equal(card, client.Stage.At(card.ScreenPoint()));
    }

    [Fact]
    public void The_map_makes_room_for_a_menu_equally_fast_at_every_frame_rate()
    {
        var place = Place("istanbul").Object;
        // The camera looks 550 units to the right of the place. That puts the place 440 pixels
        // left of the centre, only 40 pixels from the window's edge, so the map has to move to
        // make room for the menu.
        var start = new Vector2(place.LocalPosition.X + 550, place.LocalPosition.Y);
        // Divides the same tenth of a second into the given number of frames and returns where the
        // camera is then. Each run starts from the same point, so the results can be compared.
        Vector2 After(int frames)
        {
            Zoom.lookAt(start, 400);
            Zoom.makeRoomFor(place);
            for (var frame = 0; frame < frames; frame++) client.Stage.Advance(0.1 / frames);
            return Zoom.eye;
        }

        // Three frames in 0.1 seconds are 30 per second, 24 are 240. The first check ensures that
        // the map has moved at all, because two cameras that stand still would agree as well.
        var (slow, fast) = (After(3), After(24));
        Assert.True(slow.X < start.X - 50);
        Assert.Equal(0, Vector2.Distance(slow, fast), 1.0);
    }

    [Theory]
    [InlineData("me", "", "", "placeRing", 0, 1, 0), InlineData("fellow", "own", "", "placeRing", 0, 0, 1), InlineData("stranger", "other", "", "placeRingTaken", 1, 1, 1)]
    [InlineData("", "", "", "placeRing", 1, 1, 1), InlineData("", "", "x:me", "placeRing", 1, 0, 0), InlineData("stranger", "", "x:me", "placeRingTaken", 1, 1, 1), InlineData("me", "", "x:y", "placeRing", 0, 1, 0)]
    public void The_ring_around_a_place_shows_who_holds_it_and_where_the_player_fights(string owner, string brotherhood, string battle, string ring, float red, float green, float blue)
    {
        // In the cases, "me" stands for the player's own id, both as the holder and within the key
        // of a fight. The player's places are green and those of his brotherhood blue. His fight
        // turns the ring of a place without a holder red, but a stranger's place keeps its white
        // placeRingTaken. A fight between others changes nothing.
        var city = arena["cities"]["quebec"];
        city.SetField("battleKeys", battle == "" ? XSONObject.obj : XSONObject.obj.With((battle.Replace("me", client.Game.d.uuid), XSONObject.obj)));
        city.SetField("ownerInfo", owner == "" ? XSONObject.obj : XSONObject.obj.With(("uuid", owner == "me" ? client.Game.d.uuid : owner), ("ubid", brotherhood == "own" ? client.Game.getUBID() : brotherhood), ("username", "Anna"), ("nation", "FR")));
        UI.rtsMap.refreshUI("quebec");
        var dome = Place("quebec").domeImage;
        Assert.Equal((ring, red, green, blue), (dome.SpriteName, dome.Color.Red, dome.Color.Green, dome.Color.Blue));
    }

    [Fact]
    public void Each_march_has_one_marker_which_follows_changes_of_the_arrival_time_and_disappears_with_the_march()
    {
        var own = arena["player"]["cities"].list.First(place => place["marchData"].Count > 0)["marchData"];
        var (id, march) = (own.keys[0], own[0]);
        var place = Place(march.Text("targetCity"));
        // The march is also in the list that everybody sees.
        arena["cities"][place.locationID]["marchData"].SetField(id, march.deepClone());
        UI.rtsMap.refreshUI(place.locationID);
        // The map keeps markers at the target place, under the march's id. Although the march is
        // now in both lists, it may appear only among the player's own, or two markers would cover
        // each other.
        var marker = place.playerMarchQueue[id];
        Assert.DoesNotContain(id, place.otherMarchQueue.Keys);

        // The marker was fetched before this change. So the check succeeds only if the existing
        // marker takes over the later arrival, not if a new one replaces it.
        march.SetField("channelMarchEnd", march.Long("channelMarchEnd") + 20_000);
        UI.rtsMap.refreshUI(place.locationID);
        Assert.Equal(march.Long("channelMarchEnd"), marker.startTime + marker.duration);

        // The march has to leave both lists. If it stayed in the public one, the map would still
        // have a reason to show it.
        own.RemoveField(id);
        arena["cities"][place.locationID]["marchData"].RemoveField(id);
        UI.rtsMap.refreshUI(place.locationID);
        Assert.True(marker.Destroyed);

        // Switches to a copy of the arena under another id. The bands in the places' tables must
        // be live objects, and their number must equal the children of "marches", so neither a
        // destroyed band stays in a table nor an old one in the scene.
        client.Game.rtsArenaData.SetField("other", arena.deepClone());
        client.Game.activeUAID = "other";
        UI.rtsMap.showArena();
        Assert.All(UI.rtsMap.cityList.Children, item => Assert.All(item.Get<RTSLocation>().containerTable.Values, band => Assert.False(band.Destroyed)));
        Assert.Equal(UI.rtsMap.cityList.Children.Sum(item => item.Get<RTSLocation>().containerTable.Count), UI.rtsMap.Object.Child("marches").Children.Count);
    }

    /// <summary>The player's army is on open ground, and then in front of the place to which it marches.</summary>
    [Fact]
    public void A_press_on_an_own_army_opens_its_target_unless_a_place_is_under_it()
    {
        var march = arena["player"]["cities"].list.First(place => place["marchData"].Count > 0)["marchData"][0];
        var target = Place(march.Text("targetCity"));
        client.Click(Look(target.playerMarchQueue["m1"]));
        Assert.Equal((target.locationID, true, false), (UI.rtsMap.activeLocationID, client.Shows("cityInfoUI/recallBtn"), client.Shows("cityMenusUI")));
        client.Press(Key.Escape);
        client.Advance(0.5);

        // A drag that begins on the army moves the map.
        var (medal, eye) = (Look(target.playerMarchQueue["m1"]), Zoom.eye);
        // Moving the pointer by 60 pixels at 0.8 pixels per unit should shift the camera by about
        // 75 units to the left. The check asks for more than 20, and for the popup to stay closed.
        client.Stage.Pointer.Press(medal);
        client.Stage.Pointer.Move(medal + new Vector2(60, 0));
        client.Advance(0.1);
        client.Stage.Pointer.Release(medal + new Vector2(60, 0));
        client.Advance(0.1);
        Assert.Equal((true, false), (Zoom.eye.X < eye.X - 20, client.Shows("cityInfoUI")));

        // Nothing opens for a stranger's army.
        client.Click(Look(UI.rtsMap.cityList.Children.SelectMany(static place => place.Get<RTSLocation>().otherMarchQueue.Values).First()));
        Assert.False(client.Shows("cityInfoUI"));

        // The march began 1,000 seconds ago and has 10 left, so the army has covered about 99
        // percent of its way and stands in front of its target. Now the place gets the press and
        // opens its menu.
        march.Set(("startTime", UI.rtsMap.now - 1_000_000), ("channelMarchEnd", UI.rtsMap.now + 10_000));
        UI.rtsMap.refreshUI(target.locationID);
        client.Advance(0.1);
        client.Click(Look(target.playerMarchQueue["m1"]));
        Assert.Equal((true, false), (client.Shows("cityMenusUI"), client.Shows("cityInfoUI")));

        // Shows the army in the middle of the window, and returns where its medal is.
        Vector2 Look(RTSMarchAnim army)
        {
            // The foot is where the army stands, converted from the image's own coordinates to
            // those of the map. The camera is then asked where this point appears, as the map's
            // edge may keep it from the window's centre. The medal is 26 pixels above it.
            var foot = Vector3.Transform(new Vector3(army.unitImage.Foot, 0), army.Object.World);
            Zoom.lookAt(new Vector2(foot.X, foot.Y), 400);
            client.Advance(0.1);
            var at = UI.rtsMiddleCamera.WorldToScreen(foot);
            return new Vector2(at.X, at.Y + 26);
        }
    }

    [Fact]
    public void A_strangers_march_that_has_arrived_isnt_shown_again_while_the_server_still_lists_it()
    {
        var sample = arena["player"]["cities"].list.First(city => city["marchData"].Count > 0)["marchData"][0];
        var place = Place(sample.Text("targetCity"));
        var told = arena["cities"][place.locationID]["marchData"];
        // Works on a copy, so that the new arrival time doesn't change the player's own march,
        // from which the copy is made.
        var march = sample.deepClone();
        march.SetField("channelMarchEnd", UI.rtsMap.now + 500);
        told.SetField("strangers", march);
        UI.rtsMap.refreshUI(place.locationID);
        var marker = place.otherMarchQueue["strangers"];
        client.Until(() => marker.Destroyed, 3);

        // The destroyed marker stays in the table as long as the server lists the march, and this
        // entry keeps the map from creating a second marker. It is removed only once the march is
        // gone from the list.
        UI.rtsMap.refreshUI(place.locationID);
        Assert.Same(marker, place.otherMarchQueue["strangers"]);
        told.RemoveField("strangers");
        UI.rtsMap.refreshUI(place.locationID);
        Assert.DoesNotContain("strangers", place.otherMarchQueue.Keys);
    }

    [Fact]
    public void A_strike_flies_once_and_leaves_nothing_behind()
    {
        var (camera, city) = (UI.rtsBGCamera.Object, arena["cities"]["moscow"]);
        var before = camera.LocalPosition;
        city.SetField("strike", XSONObject.obj.With(("at", UI.rtsMap.now), ("username", "Anna")));
        // The second refresh finds the same strike in the data and must not launch it again.
        // Assert.Single fails if there are two.
        UI.rtsMap.refreshUI("moscow");
        UI.rtsMap.refreshUI("moscow");
        var flight = Assert.Single(UI.rtsOverlayUI.Children, item => item.Name == "strike").Get<AnimFlight>();
        // A cubic Bézier curve weighs its four points by 1/8, 3/8, 3/8 and 1/8 at its middle. If
        // the second point is the start plus tangentPointer1 and the third is the end itself, this
        // gives the mean of start and end plus 3/8 of the tangent.
        var half = (flight.startPointer + flight.endPointer) / 2 + flight.tangentPointer1 * 3 / 8;
        Assert.Equal(0, Vector3.Distance(half, flight.bezier.GetPointAtTime(0.5f)), 0.1);
        client.Until(() => UI.rtsOverlayUI.Children.Any(item => item.Name == "missile"), 3);
        client.Until(() => UI.rtsOverlayUI.Children.Any(item => item.Name == "explosion"), 3);
        Assert.True(client.Shows("alertFrame"));
        client.Until(() => camera.LocalPosition != before, 1);
        // The explosion shakes the map. If the player moves the map meanwhile, it ends up exactly where he moved it.
        Zoom.lookAt(new Vector2(100, 100), 500);
        client.Until(() => UI.rtsOverlayUI.Children.Count == 0, 25);
        Assert.Equal(0, Vector2.Distance(new Vector2(100, 100), new Vector2(camera.LocalPosition.X, camera.LocalPosition.Y)), 0.01);
        Assert.False(client.Shows("alertFrame"));
        Assert.Equal(1, client.Stage.Clock.Scale);
    }

    [Fact]
    public void A_player_who_opens_the_map_during_a_strike_sees_it()
    {
        // The constructor has already opened the map, so the player has to leave it first. The
        // strike is entered in the data before he comes back, and the map must find it without any
        // further news.
        UI.exitRTSSignal = true;
        client.Until(() => !UI.RTSOverlay.Active && !UI.waiting, 5);
        client.Game.OpenArena()["cities"]["moscow"].SetField("strike", XSONObject.obj.With(("at", UI.rtsMap.now), ("username", "Anna")));
        UI.Run(UI.enterRTSUI(SampleArena.Id));
        client.Until(() => UI.rtsOverlayUI.Children.Any(item => item.Name == "missile"), 5);

        // If he leaves before the strike hits, the alarm ends, too.
        Assert.True(client.Shows("alertFrame"));
        UI.exitRTSSignal = true;
        client.Until(() => !UI.RTSOverlay.Active && !UI.waiting, 5);
        client.Game.OpenArena();
        UI.Run(UI.enterRTSUI(SampleArena.Id));
        client.Until(() => UI.RTSUI.Active && !UI.waiting, 5);
        client.Advance(0.1);
        Assert.False(client.Shows("alertFrame"));
    }

    [Fact]
    public void The_greatest_bomb_slows_time_down_for_a_moment()
    {
        Assert.NotNull(UI.palaceObj);
        client.Stage.Templates.Instantiate("RTS/Particles/Nova", UI.rtsOverlayUI);
        client.Until(() => client.Stage.Clock.Scale < 1, 2);
        // Time must still be slow half a second after the slowdown was noticed, but back to
        // exactly 1 within the next second.
        client.Advance(0.5);
        Assert.True(client.Stage.Clock.Scale < 1);
        client.Until(() => client.Stage.Clock.Scale == 1, 1);
    }

    [Fact]
    public void A_player_who_leaves_during_a_strike_finds_his_city_at_normal_speed()
    {
        // Leaves while time is slow, the moment at which the slowed clock and the shaking camera
        // could be carried over into the city.
        var nova = client.Stage.Templates.Instantiate("RTS/Particles/Nova", UI.rtsOverlayUI);
        client.Until(() => client.Stage.Clock.Scale < 1, 2);
        UI.exitRTSSignal = true;
        client.Until(() => !UI.RTSOverlay.Active && !UI.waiting, 5);
        Assert.Equal(1, client.Stage.Clock.Scale);
        Assert.False(UI.rtsMiddleCamera.Get<AnimCameraEffect>().isCameraShake);
        // The strike must not continue in the next war.
        Assert.True(nova.Destroyed);
    }

    [Fact]
    public void A_player_who_goes_home_from_a_quick_war_sees_how_long_it_will_go_on()
    {
        // The war ends in 30 seconds. The guide has to count down to 20 within 15 seconds, which a
        // title that is written only once wouldn't do, and must stop naming the war after its end.
        arena["ctl"].Set(("arenaType", "Match"), ("until", client.Game.d.serverTime + 30_000));
        UI.exitRTSSignal = true;
        client.Until(() => client.Text("mainUI/guideTitle") == "Quick war\n0m : 20s", 15);
        client.Until(() => !client.Text("mainUI/guideTitle").Contains("Quick war"), 25);
    }

    [Fact]
    public void A_place_burns_only_if_it_was_taken_from_somebody()
    {
        // The cases build on each other: nobody holds the place, Anna takes it from nobody, Anna's
        // record comes again unchanged, and Tom takes it from Anna. Only the last one makes the
        // place burn. In another order, the expected effects would be different.
        foreach (var (owner, effect) in new[] { ("", null), ("anna", "cityTaken"), ("anna", null), ("tom", "cityFalls") })
        {
            // Removes the effects of the previous case, which the check below would otherwise
            // find. The icon's name also begins with "city", but it has to stay. The list is
            // copied first because destroying the children changes what is being enumerated.
            foreach (var old in Place("delhi").body.Children.Where(item => item.Name.StartsWith("city") && item.Name != "cityIcon").ToList()) old.Destroy();
            // The server's update overwrites the holder's record, so the map has no older record to compare it with.
            UI.rtsMap.handleUpdate(Row.Of(("cmd", "set"), ("key", "cities.delhi.ownerInfo"), ("value", $$"""{"uuid":"{{owner}}","username":"Anna","nation":"FR","ubid":""}""")));
            UI.rtsMap.refreshUI("delhi");
            Assert.Equal(effect, Place("delhi").body.Children.FirstOrDefault(item => item.Name is "cityTaken" or "cityFalls")?.Name);
        }
    }

    [Fact]
    public void A_place_that_burns_when_the_player_leaves_doesnt_burn_in_the_next_war()
    {
        // Two conquests in a row start two fires. Both are collected, so that leaving the map has
        // to clear away each of them and not just the latest.
        var fires = new List<SceneObject>();
        foreach (var winner in new[] { "tom", "ann" })
        {
            UI.rtsMap.handleUpdate(Row.Of(("cmd", "set"), ("key", "cities.delhi.ownerInfo"), ("value", $$"""{"uuid":"{{winner}}","username":"{{winner}}","nation":"FR","ubid":""}""")));
            UI.rtsMap.refreshUI("delhi");
            fires.Add(Place("delhi").body.Children.Last(static item => item.Name == "cityFalls"));
        }
        UI.exitRTSSignal = true;
        client.Until(() => !UI.RTSMiddle.Active && !UI.waiting, 5);
        Assert.All(fires, static fire => Assert.True(fire.Destroyed));
    }

    [Fact]
    public void The_player_is_told_about_each_enemy_who_attacks_his_place()
    {
        var own = arena["cities"].keys.First(id => arena["cities"].Text(id, "ownerInfo", "uuid") == client.Game.d.uuid);
        var name = Place(own).getLocationName();
        Assert.Equal(["PlaceHeld", "PlaceAttacked"], Told("e3:me"));
        Assert.Equal(["PlaceHeld"], Told(""));
        Assert.Equal(["PlaceAttacked"], Told("e1:me", "m1"));
        // The enemy becomes a member of the player's brotherhood in the middle of the fight.
        Assert.Empty(Told("", "m1"));
        Assert.Equal(["PlaceAttacked"], Told("e2:me"));
        // A fight that the end of the war has stopped isn't reported as won or lost.
        arena["ctl"].SetField("until", 1);
        Assert.Empty(Told(""));

        // Sets the fight at the player's place, refreshes it and returns which of three messages
        // were told. It first waits until older messages are gone, so only new ones count. The
        // keys come back in the order of the array below, not in the order in which the player
        // would read them.
        IEnumerable<string> Told(string fight, string march = "")
        {
            client.Until(() => UI.toastMsg.toastQueue.Count == 0, 30);
            arena["cities"][own].SetField("fight", march);
            arena["cities"][own].SetField("battleKeys", fight == "" ? XSONObject.obj : XSONObject.obj.With((fight.Replace("me", client.Game.d.uuid), XSONObject.obj)));
            UI.rtsMap.refreshUI(own);
            client.Stage.Advance(Clock.FrameLength);
            var told = UI.toastMsg.toastQueue.ConvertAll(static toast => toast["msg"].str);
            return new[] { "PlaceHeld", "AttackFailed", "PlaceAttacked" }.Where(key => told.Contains(client.Game.lng.getText(key).Replace("[1]", name)));
        }
    }

    /// <summary>A player who was in his city during the fight can still learn how it ended, as long as his soldiers are on their way back.</summary>
    [Fact]
    public void The_player_is_told_only_once_about_a_failed_attack_and_sees_his_army_retreat()
    {
        // Three retreats with different stories: m1 is the player's failed attack with 1,200
        // fallen and 34 on their way back, m2 comes from a place that he held and lost, and m3
        // from helping to defend a friend's place. Each must lead to a message of its own.
        arena["player"]["cities"]["rallywest"].SetField("marchData", new XSONObject($$"""
            {"m1":{"umid":"m1","sourceCity":"delhi","targetCity":"rallywest","startTime":{{UI.rtsMap.now}},"channelMarchEnd":{{UI.rtsMap.now + 90_000}},"retreats":true,"fallen":1200,
            "nation":"FR","units":{"Archer":{"unitType":"lightInfantry","unitPhase":1,"own":34} } },
            "m2":{"umid":"m2","sourceCity":"delhi","targetCity":"rallywest","startTime":{{UI.rtsMap.now}},"channelMarchEnd":{{UI.rtsMap.now + 90_000}},"retreats":true,"fallen":7,"held":true,
            "nation":"FR","units":{"Archer":{"unitType":"lightInfantry","unitPhase":1,"own":5} } },
            "m3":{"umid":"m3","sourceCity":"delhi","targetCity":"rallywest","startTime":{{UI.rtsMap.now}},"channelMarchEnd":{{UI.rtsMap.now + 90_000}},"retreats":true,"fallenHelpers":8,
            "nation":"FR","units":{"Archer":{"unitType":"lightInfantry","unitPhase":1,"own":6} } } }
            """));
        var words = client.Game.lng.getText("AttackLosses").Replace("[1]", "1,200").Replace("[2]", "34");
        // Only the text before the first placeholder is compared, so the check doesn't depend on
        // the names that are filled in.
        var loss = client.Game.lng.getText("PlaceLostTo").Split('[')[0];
        // The data is the same in both rounds. The first refresh has to tell all three stories and
        // the second none of them, although the armies are still marching.
        for (var look = 0; look < 2; look++)
        {
            client.Until(() => UI.toastMsg.toastQueue.Count == 0, 30);
            UI.rtsMap.refreshUI(["delhi", "rallywest"]);
            client.Stage.Advance(Clock.FrameLength);
            Assert.Equal(look == 0, UI.toastMsg.toastQueue.Exists(toast => toast["msg"].str.EndsWith(words)));
            Assert.Equal(look == 0, UI.toastMsg.toastQueue.Exists(toast => toast["msg"].str.StartsWith(loss)));
            // The player has also helped to defend the place while a friend held it.
            Assert.Equal(look == 0, UI.toastMsg.toastQueue.Exists(static toast => toast["msg"].str.EndsWith("has beaten your soldiers.\nFallen: 8. On their way back: 6.")));
        }
        Assert.True(Place("rallywest").playerMarchQueue["m1"].unitImage.IsBeaten);
    }

    [Fact]
    public void A_player_who_guards_a_friends_place_is_told_when_it_falls()
    {
        // First Tom holds Delhi while the player fights there against Anna. Then the fight is gone
        // and Anna is the holder, from which the map has to conclude that the player's side has
        // lost. It needs both refreshes, one for each state.
        foreach (var (holder, fight) in new[] { ("tom", $"anna:{client.Game.d.uuid}"), ("anna", "") })
        {
            arena["cities"]["delhi"].Set(
                ("ownerInfo", new XSONObject($$"""{"uuid":"{{holder}}","username":"{{holder}}","nation":"FR","ubid":""}""")),
                ("battleKeys", fight == "" ? XSONObject.obj : XSONObject.obj.With((fight, XSONObject.obj))));
            UI.rtsMap.refreshUI("delhi");
        }
        client.Stage.Advance(Clock.FrameLength);
        Assert.Contains("Delhi: anna has beaten your soldiers.", UI.toastMsg.toastQueue.ConvertAll(static toast => toast["msg"].str));
    }

    [Fact]
    public void A_weapon_that_is_ready_in_one_war_isnt_announced_in_another()
    {
        var own = arena["cities"].keys.First(id => arena["cities"].Text(id, "ownerInfo", "uuid") == client.Game.d.uuid);
        // The copy for the second war is made before the weapon's time is set, so only the first
        // war has a weapon to announce.
        var next = arena.deepClone();
        // This moment comes 200 milliseconds from now, after the switch to the other war but
        // within the half second that the test waits there. An announcement still pending from the
        // first war would thus show up.
        arena["player"]["cities"][own].SetField("weaponAvailableUntil", UI.rtsMap.now + 200);
        UI.rtsMap.refreshUI(own);
        client.Game.rtsArenaData.SetField("match-2", next);
        client.Game.activeUAID = "match-2";
        UI.rtsMap.showArena();
        client.Advance(0.5);
        var told = client.Game.lng.getText("StrikeReady").Replace("[1]", Place(own).getLocationName());
        Assert.DoesNotContain(UI.toastMsg.toastQueue, toast => toast["msg"].str == told);
    }

    [Fact]
    public void The_open_menu_of_a_place_changes_with_its_holder()
    {
        Zoom.lookAt(new Vector2(-34, 191), 400);
        arena["cities"]["timbuktu"].SetField("ownerInfo", XSONObject.obj);
        client.Click(Place("timbuktu").Object.ScreenPoint());
        Assert.Equal(client.Game.lng.getText("Attack"), client.Text("cityMenusUI/deployTitle"));
        arena["cities"]["timbuktu"].SetField("ownerInfo", XSONObject.obj.With(("uuid", client.Game.d.uuid), ("username", "Anna"), ("nation", "FR")));
        // The menu stays open during this change. Its title has to follow the new holder without
        // another press on the place.
        UI.rtsMap.refreshUI("timbuktu");
        Assert.Equal(client.Game.lng.getText("Defense"), client.Text("cityMenusUI/deployTitle"));
        // Leaving the map closes the menu, so it isn't open when the player enters the next war.
        UI.exitRTSSignal = true;
        client.Until(() => !UI.RTSUI.Active && !UI.waiting, 5);
        Assert.False(UI.rtsMap.cityMenusUI.Active);
    }

    [Fact]
    public void The_open_list_of_thrones_shows_a_new_holder_at_once()
    {
        var known = client.Game.thrones;
        client.Game.initRTSDataReceieved = true;
        UI.rtsMap.setPopupUI(UI.throneInRTS);
        // When the list opens, it asks the server for the holders. Here, the player wins a throne only after the answer has come.
        client.Until(() => client.Game.thrones != known, 10);
        // The list stays open. It has to show the new holder within a tenth of a second, and to
        // hide the note that there are no positions.
        client.Game.Enthrone(UI.getPlayerName());
        client.Advance(0.1);
        Assert.Equal(UI.getPlayerName(), UI.throneInRTSCtl.positionList[0].playerNameText.Value);
        Assert.False(client.Shows("throneInRTS/noPositions"));
    }

    [Fact]
    public void A_map_on_which_nothing_moves_allocates_no_memory()
    {
        // Stops or removes what would go on changing by itself: the game's own updates, the
        // marches and the main buttons. The second that follows lets remaining work finish, so
        // that the measured frame shows only what the resting map costs.
        client.Game.Enabled = false;
        UI.rtsMap.Object.Child("marches").DestroyChildren();
        client.Find("mainButtonsUI").Active = false;
        client.Advance(1);
        Assert.Equal(0, Garbage.Of(() => client.Stage.Advance(Clock.FrameLength)));
    }
}
