/*
 * Checks the world war screen by changing the game's own records and then reading what the rows,
 * buttons and messages show. The constructor loads a city and the world, opens the screen once,
 * waits until all loading is over, and only then loads the war. The tests overwrite fields such as
 * "pu2" (the time at which a city opens) or "ownerList3" (its holders), and reopen the screen,
 * press a control or fill a row directly. Time passes only when a test advances the client, so a
 * change becomes visible after an Advance, an Until or a direct call.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The lists of the world's cities, as seen by a player who lives in Paris and belongs to a brotherhood.</summary>
[Collection(ClientTrees.Name)]
public sealed class WorldWarScreenTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public WorldWarScreenTests()
    {
        // No heartbeat is sent: the server knows nothing about the city and the war that are loaded here, so its answer would overwrite them.
        game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        client.LoadWorld();
        // Switches off the explanations that scroll across the screen, because one test checks that nothing is drawn.
        player["helpDisable"].Set(("NationWarHelp1", true), ("NationWarHelp2", true));
        // The world's cities have to be there before the screen opens for the first time, because
        // its lists are made from them.
        client.Until(() => game.initCitiesDataReceieved && !game.citiesDataHandling, 60);
        Open();
        // Waits for the end of everything the first opening has started. Otherwise, late data
        // could replace the war that is loaded below.
        client.Until(() => !ui.waiting && game.r.isIdle && Gear.allDone && !screen.initDataReceieved, 60);
        ui.ctlNoticeUI.finishActiveNotice();
        player.Set(("tutorialFinished", false));
        game.LoadWar();
    }

    private UIEngine ui => client.UI;
    private DataEngine game => client.Game;
    /// <summary>
    /// Looked up anew at each use, like the other shortcuts here, so a test never holds on to an
    /// object that the game has replaced.
    /// </summary>
    private XSONObject player => game.d.db["playerInfo"];
    private XSONObject lists => game.d.db["citiesCache"];
    private CtlWorldWarUI screen => ui.ctlWorldWarUI;
    /// <summary>
    /// The top row of the list. Rows are reused for different cities, so a test can make this one
    /// show any city by calling its show method, whatever the list contains.
    /// </summary>
    private CtlWorldWarCityItem first => screen.citiesItemList[0];

    public void Dispose() => client.Dispose();

    private void Open()
    {
        // The constructor has already opened the screen, so it is closed first. That way a test
        // gets a real opening, in which the screen takes over lists that were changed in the
        // meantime.
        ui.unsetPopupUI();
        ui.setPopupUI(ui.worldWarUI, "");
        client.Advance(0.1);
    }

    /// <summary>
    /// Returns the newest message on the screen. The short advance lets a message that was just
    /// caused reach the queue. If the queue is empty, the index fails, and so does the test.
    /// </summary>
    private string Said()
    {
        client.Advance(0.05);
        return ui.toastMsg.toastQueue[^1]["msg"].str;
    }

    /// <summary>
    /// Builds a list in the form in which the game stores its cities, with the ids in the given
    /// order.
    /// </summary>
    private static XSONObject List(IEnumerable<string> ids)
    {
        var list = XSONObject.arr;
        foreach (var id in ids) list.Add(id);
        return list;
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(20, 1)]
    [InlineData(21, 2)]
    [InlineData(130, 7)]
    public void Each_page_shows_up_to_twenty_cities(int count, int pages)
    {
        // 130 cities need 130 / 20 = 6.5, so seven pages; 21 already need a second one.
        lists.SetField("major", List(game.cityData.keys.Take(count)));
        Open();
        client.Click("worldWarUI/worldTab");
        Assert.Equal((pages, Math.Min(count, 20)), (screen.cityPageItemList.Count(button => button.Object.Active), Shown()));
        if (pages < 2) return;
        screen.cityPageItemList[pages - 1].OnPointerDown(null);
        // The last page holds the rest: for 130 cities 129 % 20 + 1 = 10, for 21 cities 1.
        // Subtracting 1 first makes a full last page count as 20 and not as 0.
        Assert.Equal((count - 1) % 20 + 1, Shown());

        // Unused rows and page buttons are hidden, not removed, so only active ones count.
        int Shown() => screen.citiesItemList.Count(row => row.Object.Active);
    }

    [Fact]
    public void Open_cities_come_first_and_the_list_ends_before_the_first_city_whose_record_hasnt_arrived()
    {
        string[] ids = [.. game.cityData.keys.Take(6)];
        // Milliseconds from now until each city opens. The second, fourth and last are open, since
        // 0 already counts as open in this order.
        long[] opens = [1, 0, 1, -5000, 0, 0];
        for (var at = 0; at < ids.Length; at++) game.cityXSON[ids[at]].SetField("pu2", game.d.serverTime + opens[at]);
        // The fifth city has no record, so the list ends before it, and the sixth is left out even
        // though it is open.
        game.cityXSON.RemoveField(ids[4]);
        screen.reSortArrayDS(List(ids));
        // Within the open and the closed cities, the given order stays: the city that opened 5
        // seconds ago doesn't pass the one that opens right now.
        Assert.Equal([ids[1], ids[3], ids[0], ids[2]], screen.activeDS);
        // A missing list must empty the rows' source instead of leaving the previous cities in it.
        screen.reSortArrayDS(null);
        Assert.Empty(screen.activeDS);
    }

    /// <summary>The city in this test can be attacked for one hour.</summary>
    /// <param name="sinceOpening">Milliseconds.</param>
    /// <param name="shown">
    /// What the row shows. If it has a button for the fight: the button's title, with "!" if it can be pressed, and with "place" if the row
    /// also shows the player's place in the fight. If it has a button for loot: "loot" and the number of chests left, or "loot pause" if none
    /// can be opened yet.
    /// </param>
    [Theory]
    [InlineData(false, 0, 0, "Waiting")]
    [InlineData(false, 1, 0, "BtnAttack! place")]
    [InlineData(false, 3_600_000, 0, "BtnAttack! place")]
    [InlineData(false, 3_600_001, 0, "Waiting")]
    [InlineData(true, 0, 0, "Waiting")]
    [InlineData(true, 1, 3, "Defense! place")]
    [InlineData(true, 3_600_001, 3, "Waiting")]
    [InlineData(true, 0, 3, "loot 3")]
    [InlineData(true, 0, 3, "loot pause", 5000)]
    public void A_city_says_what_can_be_done_there_now(bool own, long sinceOpening, int loot, string shown, long pause = 0)
    {
        // Only a city with a window of exactly one hour fits the limits in the data: at 3,600,000
        // ms it can still be attacked, one millisecond later it can't. The time is read once, so
        // that the opening and the loot's countdown refer to the same moment.
        var (id, now) = (lists["nearby"][game.getLocationKey()].list.Select(city => city.str).First(city => game.getCityAttackWindowMilli(city, game.cityData.Int(city, "st")) == 3_600_000), game.d.serverTime);
        game.cityXSON[id].SetField("pu2", now - sinceOpening);
        game.cityXSON[id].SetField("ownerList3", List([own ? game.d.uuid : "somebody"]));
        // With a pause of 5000, the next chest is due in five seconds, so the loot button shows
        // but can't be pressed.
        player["king"]["occupiedCitiesData"].SetField(id, XSONObject.obj.With(("lootLeft", loot), ("countdown", now + pause)));
        first.show(id, "nearby");

        var loots = first.lootButton.Object.Active;
        // A row offers either loot or a fight. The data expects loot only at 0 ms since the
        // opening: chests that are left don't show during the fight, nor after the window has
        // passed.
        Assert.NotEqual(loots, first.deployButton.Object.Active);
        // Translates the button's text back into its key. If the row offers loot, the title
        // doesn't matter, and "|| loots" lets First succeed with any key.
        var title = new[] { "Waiting", "BtnAttack", "Defense" }.First(key => game.lng.getText(key) == first.deployButtonTitle.Value || loots);
        var seen = loots ? "loot " + (first.lootButton.Interactable ? first.lootButtonChanceLeft.Value : "pause") : title + (first.deployButton.Interactable ? "!" : "");
        Assert.Equal(shown, seen + (first.currentRankContainer.Active ? " place" : ""));
        // Once the window is over, the stored opening lies in the past and there is nothing to
        // count down to, so the row shows dashes instead of a negative time.
        if (sinceOpening > 3_600_000) Assert.Equal("--:--:--", first.deployButtonCountdown.Value);
    }

    /// <summary>Among many open cities, the player has to find the one that needs his help.</summary>
    [Fact]
    public void An_open_city_is_gold_only_if_it_is_the_players_own_and_was_attacked()
    {
        var id = lists["occupied"][0].str;
        var city = game.cityXSON[id];
        var holder = XSONObject.obj.With(("nation", "DE"), ("username", "Großmütterchen Ilse"), ("brotherhood", new XSONObject("""{"brotherhoodName":"Keepers of the Lantern","brotherhoodIcon":"bro2"}""")));
        city.SetField("ownerInfo3", holder);
        // Only the first case has both conditions, a city of the player's and an attack on it.
        // Each of the others lacks one of them and has to stay plain.
        foreach (var (holds, fights, gold) in new[] { (true, true, true), (true, false, false), (false, true, false) })
        {
            // A city counts as attacked as soon as its "battleScore" has an entry.
            city.SetField("battleScore", new XSONObject(fights ? """{"rival":{"score":9}}""" : "{}"));
            city.SetField("ownerList3", List([holds ? game.d.uuid : "somebody"]));
            first.show(id, "nearby");
            Assert.Equal((gold ? "primary" : "steel", gold ? "noteReady" : "note"), (first.deployButton.Style, first.Get<Button>().Style));
            // The row always shows the city's flag. It shows the holder's flag only if that is a different one. Here, the player and the city are
            // from the same nation.
            Assert.Equal(!holds, first.ownerNation.Object.Active);
        }
        // In the last case the city belonged to somebody else, and the row names the brotherhood
        // from the holder's record.
        Assert.Equal(("Keepers of the Lantern", "Keepers of the Lantern"), (first.ownerBroName.Value, first.ownerBroIcon.Get<Tip>().Words));
    }

    /// <summary>If the rows moved, the player could aim at one city and attack another.</summary>
    [Fact]
    public void Own_cities_keep_their_rows_when_one_is_lost_and_another_won()
    {
        Open();
        client.Click("worldWarUI/occupiedTab");
        var before = Shown();
        var won = lists["nearby"][game.getLocationKey()].list.Select(static city => city.str).First(city => !before.Contains(city));
        // The first city is lost, and the new one takes its place at the head of the list. With
        // cities A, B, C and the new city D, the list is now D, B, C.
        lists.SetField("occupied", List([won, .. before.Skip(1)]));
        // Makes the open screen take over the changed list without a press on a tab.
        screen.dyPointerUpdate = true;
        client.Advance(0.3);
        // The rows show A, B, C, D: the lost city keeps its row, and the new one is added at the
        // end.
        Assert.Equal([.. before, won], Shown());
        // A press on the tab builds the list anew, and only then may the lost city disappear.
        client.Click("worldWarUI/occupiedTab");
        Assert.DoesNotContain(before[0], Shown());

        List<string> Shown() => [.. screen.citiesItemList.Where(static row => row.Object.Active).Select(static row => row.ucid)];
    }

    [Fact]
    public void There_are_at_most_ten_favorites_and_a_removed_one_leaves_the_list_at_once()
    {
        Open();
        client.Click("worldWarUI/nearbyTab");
        // The eleventh press is one too many: it must add nothing and explain why.
        foreach (var row in screen.citiesItemList.Take(11)) row.changeFavStatus();
        Assert.Equal((10, game.lng.getText("FavHint")), (lists["favList"].Count, Said()));

        client.Click("worldWarUI/favoriateTab");
        client.Advance(1);
        // The id is noted before the click, because the row will show another city as soon as this
        // one is gone.
        var gone = first.ucid;
        // A double click removes only one favorite.
        client.Click("worldWarUI/citiesContainer/(Button)/favButton");
        // The second click lands on the same spot, where the next favorite may have moved up. Nine
        // remaining rows prove that it wasn't removed as well.
        client.Click(client.Stage.Pointer.Event.PressPosition);
        Assert.Equal(9, screen.citiesItemList.Count(row => row.Object.Active));
        Assert.DoesNotContain(screen.citiesItemList, row => row.Object.Active && row.ucid == gone);
    }

    [Fact]
    public void A_press_on_a_city_says_why_the_player_cant_attack_it()
    {
        Open();
        client.Click("worldWarUI/nearbyTab");
        var row = screen.citiesItemList.Last(row => row.cityOwnStatus == 0);
        game.cityXSON[row.ucid].SetField("pu2", game.d.serverTime + 60_000);
        // Each case has just one obstacle, a closed city or a missing brotherhood, so the message
        // can only come from that one.
        foreach (var (open, member, reason) in new[] { (false, true, "AttackTimeMissed"), (true, false, "AllianceMemberOnly") })
        {
            game.cityXSON[row.ucid].SetField("pu2", game.d.serverTime + (open ? -60_000 : 60_000));
            game.d.db["interact"].SetField("ubid", member ? "b1" : "");
            row.Get<BtnWWOpenPreDeployUI>().OnPointerDown(null);
            Assert.Equal(game.lng.getText(reason), Said());
        }
    }

    [Fact]
    public void Whoever_has_spent_his_time_sand_on_marches_can_watch_the_fight_but_send_nobody()
    {
        Open();
        client.Click("worldWarUI/nearbyTab");
        var row = screen.citiesItemList.Last(row => row.cityOwnStatus == 0);
        player["timeSand"].SetField("curPoints", 0);
        // On the server, the city is closed.
        game.enableRUpdate = false;
        // The city has been open for a minute and the player gets a brotherhood, so the lack of
        // time sand is the only thing that stops him. Updates had to be off before this, because
        // the server's record would close the city during the next second.
        game.cityXSON[row.ucid].SetField("pu2", game.d.serverTime - 60_000);
        game.d.db["interact"].SetField("ubid", "b1");
        row.Get<BtnWWOpenPreDeployUI>().OnPointerDown(null);
        client.Advance(1);
        // The screen for watching the fight opens all the same; only the next step, the choice of
        // soldiers, is refused.
        Assert.True(client.Shows("wwPreDeployUI/deployReason"));
        client.Click("wwPreDeployUI/deployButton");
        Assert.Equal((game.lng.getText("DeployPlayerTSHint"), false), (Said(), client.Shows("wwDeployUI")));
    }

    /// <summary>
    /// A name is found from the start of any of its words: "germ" begins Germany, and "janeiro" is
    /// the last word of Rio de Janeiro. "ngb" finds nothing, although it is in the middle of
    /// Bengbu. Accents don't have to be typed, and a city leads to the whole list of its nation.
    /// </summary>
    [Theory]
    [InlineData("germ", "DE")]
    [InlineData("munich", "DE")]
    [InlineData("zurich", "CH")]
    [InlineData("xian", "CN")]
    [InlineData("sanliurfa", "TR")]
    [InlineData("janeiro", "BR")]
    [InlineData("da foz", "PT")]
    [InlineData("foz", "PT")]
    // The letters "usa" are also in Busan, and "gb" in Bengbu.
    [InlineData("usa", "US")]
    [InlineData("gb", "UK")]
    [InlineData("ngb", "")]
    [InlineData("atlantis", "")]
    [InlineData("'", "")]
    public void A_city_or_a_nation_is_found_by_its_name(string typed, string nation)
    {
        Open();
        client.Click("worldWarUI/searchTab");
        client.Click("worldWarUI/searchButton");
        client.Click("worldWarUI/nationInputObj");
        client.Type(typed);
        client.Click("worldWarUI/searchButton");
        // After a search without a result the window stays open, so the player can correct what he
        // typed. A successful one closes it and shows the nation's cities.
        Assert.Equal(nation == "", client.Shows("worldWarUI/searchNationUI"));
        if (nation != "") Assert.Equal(("nation", nation), (screen.activeMode, first.countryAB));
    }

    [Fact]
    public void A_nation_is_found_by_its_code()
    {
        Open();
        client.Click("worldWarUI/searchTab");
        client.Click("worldWarUI/searchButton");
        // A search with nothing typed must leave the window open.
        Assert.True(client.Shows("worldWarUI/searchNationUI"));
        client.Click("worldWarUI/nationInputObj");
        client.Type("de");
        client.Click("worldWarUI/searchButton");
        Assert.False(client.Shows("worldWarUI/searchNationUI"));
        // The list must hold all of the nation's major cities, not just those that fit on the
        // first page.
        Assert.Equal(("nation", "DE", game.getCountryMajorCitiesIDCount("DE")), (screen.activeMode, first.countryAB, screen.activeDS.Count));

        // The next search starts empty.
        client.Click("worldWarUI/searchTab");
        client.Click("worldWarUI/searchButton");
        Assert.Equal(("", true), (screen.searchNationUI.Get<CtlWWSearchNationUI>().nationInputField.Value, client.Shows("worldWarUI/searchNationUI")));
    }

    [Fact]
    public void The_player_opens_the_chests_of_all_his_cities_one_after_another()
    {
        var held = player["king"]["occupiedCitiesData"];
        var ready = lists["nearby"][game.getLocationKey()].list.Select(city => city.str).Take(4).ToList();
        foreach (var city in ready)
        {
            // Two chests per city, with a countdown that ended long ago, so one can be opened at
            // once.
            held.SetField(city, XSONObject.obj.With(("lootLeft", 2), ("countdown", 0)));
            game.cityXSON[city].SetField("pu2", game.d.serverTime + 600_000);
        }
        // The last of these cities is open for attacks, so it can't be looted now.
        game.cityXSON[ready[3]].SetField("pu2", game.d.serverTime - 1);
        // Opens a chest in the first city directly. The reward window then leads on to the others
        // with its button.
        game.occupiedCityLoot(ready[0]);
        for (var next = 0; next < 2; next++)
        {
            client.Advance(0.5);
            client.Click("rewardUI/nextButton");
        }
        // One chest is gone from each of the three closed cities. The fourth city still has both,
        // and since no other can be looted, the button for the next one is gone.
        Assert.Equal([1, 1, 1, 2], ready.Select(game.getOccupiedCityLootLeft));
        Assert.False(ui.ctlRewardUI.nextButton.Active);
    }

    [Theory]
    [InlineData("nearbyTab")]
    [InlineData("playerRankWay")]
    public void Windows_over_the_lists_close_when_another_list_opens(string way)
    {
        Open();
        client.Click("worldWarUI/searchTab");
        // Shown directly, without a press on a city, so that the conditions for an attack play no
        // part here.
        ui.wwPreDeployUI.Active = true;
        client.Click("worldWarUI/" + way);
        Assert.False(client.Shows("worldWarUI/searchNationUI") || client.Shows("wwPreDeployUI"));
    }

    [Fact]
    public void The_rankings_are_kept_up_to_date_and_lead_to_a_brotherhoods_cities()
    {
        Open();
        client.Click("worldWarUI/playerRankWay");
        Assert.Equal(("1", "4812000"), (screen.playerRankItemList[0].RankText.Value, screen.playerRankItemList[0].PointsText.Value));
        Assert.Equal("rowReady", screen.playerRankItemList[3].row.Style);
        // The ranking is replaced while its page is open. The page has to notice that by itself,
        // hide the rows it no longer needs, and show a score of 0 as a number.
        game.wwPlayerRankArray = new XSONObject("""[{"nation":"DE","username":"Alone","score":0}]""");
        client.Advance(1.5);
        Assert.Equal((1, "Alone", "0"), (screen.playerRankItemList.Count(row => row.Object.Active), screen.playerRankItemList[0].playerName, screen.playerRankItemList[0].PointsText.Value));

        client.Click("worldWarUI/broRankWay");
        client.Click("worldWarUI/occupiedButton");
        // The click hits the first row's button, so the page must bear the name of the first
        // brotherhood.
        Assert.Equal(screen.brotherhoodRankItemList[0].BroNameText.Value, screen.ctlWWBroOccupied.title.Value);
        Assert.Equal(20, screen.ctlWWBroOccupied.citiesItemList.Count(row => row.Object.Active));
        Assert.Equal(lists["nearby"][game.getLocationKey()][0].str, screen.ctlWWBroOccupied.citiesItemList[0].ucid);
    }

    [Fact]
    public void Escape_leads_from_another_page_back_to_the_cities_and_only_then_closes_the_screen()
    {
        Open();
        client.Click("worldWarUI/nationWarWay");
        client.Press(Key.Escape);
        // Lets the screen handle the first key press before the second one comes.
        client.Advance(0.1);
        Assert.True(client.Shows("worldWarUI/citiesPage"));
        client.Press(Key.Escape);
        client.Advance(0.1);
        Assert.False(client.Shows("worldWarUI"));
    }

    [Fact]
    public void The_world_war_screen_covers_the_players_city_and_shortens_the_pause_between_requests_for_cities()
    {
        Open();
        Assert.Equal((30, true), (game.turtleTickMax, ui.buildingUI.Covered));
        ui.unsetPopupUI();
        client.Advance(0.1);
        // Both effects must end with the screen, or the game would go on asking at the faster pace
        // and the city would stay covered.
        Assert.Equal((200, false), (game.turtleTickMax, ui.buildingUI.Covered));
    }

    [Fact]
    public void Between_two_changes_of_a_countdown_nothing_is_drawn_and_no_garbage_is_left()
    {
        // A player who holds no cities sees no countdown to his next loot, which would change every second.
        game.LoadWar(0);
        // That is about eleven hours ahead, so no city opens during the test and changes its row.
        foreach (var id in game.cityXSON.keys) game.cityXSON[id].SetField("pu2", game.d.serverTime + 40_000_000);
        Open();
        // Puts off the screen's own regular update, which would otherwise redraw the lists.
        screen.nextUpdateTime = long.MaxValue;
        client.Click("worldWarUI/nearbyTab");
        client.Until(() => ui.toastMsg.toastQueue.Count == 0 && !ui.ctlMoment.Object.Active, 60);
        client.Advance(7);
        // Draws whatever is still due, so that the count below starts from a finished picture.
        client.Picture().Dispose();
        var drawn = 0;
        for (var frame = 0; frame < 45; frame++)
        {
            client.Advance(Clock.FrameLength);
            if (!client.Stage.NeedsDrawing) continue;
            drawn++;
            // Drawing settles the request. Without it, the same change would be counted again in
            // the following frames.
            client.Picture().Dispose();
        }
        // A countdown may change during these 45 frames, so a few drawings are allowed, but not
        // one per frame.
        Assert.InRange(drawn, 0, 2);
        var open = screen;
        Assert.Equal(0, Garbage.Of(() =>
        {
            // Repeats the steps many times, so that something created only now and then is
            // noticed, too.
            for (var step = 0; step < 100; step++)
            {
                open.OnFixedStep();
                foreach (var row in open.citiesItemList) row.OnFixedStep();
                foreach (var row in open.playerRankItemList) row.OnFrame();
                foreach (var row in open.brotherhoodRankItemList) row.OnFrame();
            }
        }));
    }
}
