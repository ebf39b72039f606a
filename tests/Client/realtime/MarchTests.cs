using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Marches on the battle map, and the form where the player chooses soldiers for them.</summary>
[Collection(ClientTrees.Name)]
public sealed class MarchTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public MarchTests()
    {
        // Heartbeats are off, because the server doesn't know this city.
        game.heartbeatInterval = float.MaxValue;
        // Replies that are still being handled would delay the replies that the tests make up.
        client.Until(() => client.Game.r.isIdle && Gear.allDone, 60);
        client.LoadCity();
        client.Game.r = new SilentLink { i = client.Game };
        client.Game.r.init();
    }

    private DataEngine game => client.Game;
    private RTSMap map => client.UI.rtsMap;
    private SilentLink link => (SilentLink)game.r;

    public void Dispose() => client.Dispose();

    [Theory]
    [InlineData(0, 0, 300, 300, 45, 175.46f, 124.54f)]
    [InlineData(300, 300, 0, 0, 225, 124.54f, 175.46f)]
    [InlineData(0, 0, 300, 0, 0, 150, -36)]
    [InlineData(0, 300, 300, 0, 315, 124.54f, 124.54f)]
    [InlineData(50, 0, 50, 200, 90, 68, 100)]
    [InlineData(50, 200, 50, 0, 270, 32, 100)]
    public void Armies_that_march_in_opposite_directions_can_pass_each_other(float fromX, float fromY, float toX, float toY, float angle, float x, float y)
    {
        var band = new SceneObject(client.Stage, "band").Add<RTSMarchContainer>();
        Assert.Equal(angle, band.setInitPoints(At(fromX, fromY), At(toX, toY)), 0.01f);
        Assert.Equal((x, y), (MathF.Round(band.Object.Position.X, 2), MathF.Round(band.Object.Position.Y, 2)));
        // The road curves to one side on the way, but it ends at the target.
        var end = Vector3.Transform(new Vector3(band.distance / 2, band.RoadAt(band.distance / 2), 0), band.Object.World);
        Assert.Equal((toX, toY), (MathF.Round(end.X, 1), MathF.Round(end.Y, 1)));
    }

    [Fact]
    public void A_strike_comes_from_the_weapon_that_has_been_ready_the_longest()
    {
        game.Arm(-1000);
        var places = game.activeArena["player"]["cities"];
        places[1].SetField("weaponAvailableUntil", game.d.serverTime - 5000);
        var strike = client.Find("bombUI").GetInChildren<RTSBombUI>();
        strike.updateUI();
        Assert.Equal($"From {game.lng.getText(places.keys[1])}", strike.weaponCity.Value);
    }

    [Fact]
    public void A_march_moves_in_each_displayed_frame_and_ends_when_it_arrives()
    {
        game.Choose(2);
        ShowMap();
        var band = client.Stage.Templates.Instantiate("RTS/MarchContainer", map.Object.Child("marches")).Get<RTSMarchContainer>();
        band.setInitPoints(At(0, 0), At(600, 0));
        var march = client.Stage.Templates.Instantiate("RTS/MarchObj", band.Object).Get<RTSMarchAnim>();
        var now = map.now;
        march.initObjs(band.distance, band.forwardAngle, "player", new XSONObject($$$"""
            {"startTime":{{{now - 30_000}}},"channelMarchEnd":{{{now + 30_000}}},"nation":"FR","units":{"Archer":{"unitType":"lightInfantry","unitPhase":1,"own":9},"Tank":{"unitType":"cavalry","unitPhase":3,"own":1}} }
            """));
        Assert.Equal((0f, "cavalry", 3, "10"), (MathF.Round(march.unitTrans.LocalPosition.X), march.targetType, march.targetPhase, march.unitImage.Number));
        var places = new HashSet<float>();
        for (var frame = 0; frame < 60; frame++)
        {
            client.Stage.Advance(1 / 60.0);
            places.Add(march.unitTrans.LocalPosition.X);
        }
        Assert.True(places.Count >= 59, $"In 60 frames, the army was in only {places.Count} positions");

        // Now the player pays to make the march arrive sooner.
        march.sourceData.SetField("channelMarchEnd", map.now + 1000);
        march.initObjs(band.distance, band.forwardAngle, "player", march.sourceData);
        Assert.True(march.unitTrans.LocalPosition.X > 270);
        client.Advance(1.1);
        Assert.True(march.Destroyed);
    }

    /// <summary>
    /// Each army is shown as a medal with the number of its soldiers. Medals that are close together are in different rows, so that each
    /// number can be read. An army that follows much later is in the first row again.
    /// </summary>
    [Fact]
    public void Armies_that_set_out_together_are_shown_in_different_rows()
    {
        game.Choose(2);
        ShowMap();
        var band = client.Stage.Templates.Instantiate("RTS/MarchContainer", map.Object.Child("marches")).Get<RTSMarchContainer>();
        band.setInitPoints(At(0, 0), At(600, 0));
        var armies = new[] { 0, 500, 900, 20_000 }.Select(later =>
        {
            var march = client.Stage.Templates.Instantiate("RTS/MarchObj", band.Object).Get<RTSMarchAnim>();
            march.initObjs(band.distance, band.forwardAngle, "bro", XSONObject.obj.With(("startTime", map.now - 30_000 + later), ("channelMarchEnd", map.now + 30_000 + later)));
            return march;
        }).ToList();
        Assert.Equal([0, 1, 2, 0], armies.Select(march => march.unitImage.Row));
        armies[1].initObjs(band.distance, band.forwardAngle, "bro", armies[1].sourceData);
        Assert.Equal(1, armies[1].unitImage.Row);
    }

    [Fact]
    public void An_order_sends_soldiers_only_from_the_place_where_the_player_last_chose_some()
    {
        game.Choose(2);
        ShowMap();
        map.setPopupUI(map.cityDeployUI);
        game.Press("cityDeployUI/normalChannelObj/deployBtn");
        var form = map.rtsLocationDeploy.channelDeployUI.Get<RTSDeployUI>();
        var (first, second) = (form.cityItemList[0], form.cityItemList[1]);
        var (some, others) = (Row(first), Row(second));

        // The slider rounds down to whole soldiers. Typed numbers are limited to the soldiers who are there, and an empty field means 0.
        foreach (var (own, slid, typed, count) in new[] { (7, 0.5f, null, 3), (120, 1f, null, 120), (120, 0f, "500", 120), (120, 0f, "-5", 0), (120, 0f, "", 0), (0, 1f, null, 0) })
        {
            some.sourceData.SetField("own", own);
            some.slider.SetSilently(-1);
            if (typed is null) some.slider.Value = slid;
            else
            {
                some.slider.Value = 1;
                some.deployCountInputField.SetSilently(typed);
                some.endInputDeployCount();
            }
            some.sliderSetDeployCount();
            Assert.Equal((count, count.ToString()), (first.newDeploy.Int("units", some.subType), some.deployCountInputField.Value));
        }

        some.sourceData.SetField("own", 120);
        first.chooseAll();
        others.slider.Value = 0.5f;
        client.Advance(0.1);
        Assert.Equal((0f, "0", 0), (some.slider.Value, some.deployCountInputField.Value, first.newDeploy["units"].Count));

        // An update of the map leaves the sliders where the player has put them.
        map.getPlayerCity(first.sourceID)["deployData"]["units"][0].SetField("own", 130);
        map.refreshUI(first.sourceID);
        Assert.Equal((130, 0.5f), (Row(first).sourceData.Int("own"), others.slider.Value));

        // A place that soldiers have just reached is added at the end of the list, so that no row moves away from the pointer.
        var (cities, rows) = (map.arenaDataPointer["player"]["cities"], form.cityItemList.Where(source => source.Object.Active).Select(source => source.sourceID).ToList());
        var arrival = cities.keys.First(id => id != map.activeLocationID && map.getPlayerCityTroops(id) is null);
        cities[arrival].SetField("deployData", cities[first.sourceID]["deployData"].deepClone());
        map.refreshUI(arrival);
        Assert.Equal([.. rows, arrival], form.cityList.Children.Where(row => row.Active).Select(row => row.Get<RTSDeploySource>().sourceID));
        Assert.Equal(0.5f, others.slider.Value);

        var chosen = second.newDeploy.Int("units", others.subType);
        second.tryDeplpy();
        var order = Assert.Single(link.Sent, sent => sent.Command == "rtsDeploy").Request;
        Assert.Equal((SampleArena.Id, second.sourceID, map.activeLocationID, "normal"), (order["uaid"].str, order["sourceCity"].str, order["targetCity"].str, order["ucid"].str));
        Assert.Equal((1, chosen), (order["units"].Count, order["units"][others.subType]["own"].n));
        Assert.False(form.Object.Active);
    }

    /// <summary>Updates can come at any time, for example because the place pays its holder or more soldiers arrive there.</summary>
    [Fact]
    public void A_typed_number_of_soldiers_stays_chosen_whatever_updates_arrive()
    {
        game.Choose(2);
        ShowMap();
        map.setPopupUI(map.cityDeployUI);
        game.Press("cityDeployUI/normalChannelObj/deployBtn");
        var source = map.rtsLocationDeploy.channelDeployUI.Get<RTSDeployUI>().cityItemList[0];
        var row = Row(source);
        row.slider.Value = 1;
        client.Click(row.deployCountInputField.Object.ScreenPoint());
        while (row.deployCountInputField.Value != "") client.Press(Key.Backspace);
        Assert.Equal((0, false), (source.newDeploy.Int("units", row.subType), source.deployBtn.Interactable));
        Reinforce();
        client.Type("5");
        Assert.Equal(("5", 5), (row.deployCountInputField.Value, source.newDeploy.Int("units", row.subType)));

        // After an update, the selected text is still selected, so typing replaces it.
        for (var click = 0; click < 2; click++) client.Click(row.deployCountInputField.Object.ScreenPoint());
        Reinforce();
        client.Type("7");
        Assert.Equal("7", row.deployCountInputField.Value);

        void Reinforce()
        {
            var soldiers = map.getPlayerCity(source.sourceID)["deployData"]["units"][0];
            soldiers.SetField("own", soldiers.Int("own") + 1);
            map.refreshUI(source.sourceID);
            client.Advance(0.1);
        }
    }

    /// <summary>
    /// The grade says how strong the place's garrison is, from 0 for none to 9 for the strongest one on the map. In this test, the strongest
    /// garrison is worth twice as much as the chosen soldiers.
    /// </summary>
    [Theory, InlineData(0, "NobodyDefends"), InlineData(2, "ClearlyStronger"), InlineData(6, "EvenlyStrong"), InlineData(9, "ClearlyWeaker")]
    public void A_player_who_chooses_soldiers_sees_whether_they_are_enough(int grade, string odds)
    {
        var arena = game.Choose(3);
        arena["cities"][map.activeLocationID].SetField("deployTotal", grade);
        ShowMap();
        map.setPopupUI(map.cityDeployUI);
        game.Press("cityDeployUI/normalChannelObj/deployBtn");
        var form = map.rtsLocationDeploy.channelDeployUI.Get<RTSDeployUI>();
        Assert.Equal(grade == 0, form.defence.odds.Value != "");
        form.cityItemList[0].chooseAll();
        arena["ctl"].SetField("strongest", 2 * form.cityItemList[0].worth);
        map.refreshUI(map.activeLocationID);
        Assert.Equal(game.lng.getText(odds), form.defence.odds.Value);
        // The form warns the player when his choice would leave no soldiers in a city that he holds.
        var own = form.cityItemList.First(source => source.Object.Active && map.getCity(source.sourceID).Text("ownerInfo", "uuid") == game.d.uuid);
        Assert.False(own.nobodyStays.Active || form.cityItemList[0].nobodyStays.Active);
        own.chooseAll();
        client.Advance(0.1);
        Assert.True(own.nobodyStays.Active);
    }

    [Fact]
    public void Only_the_camp_sends_soldiers_to_rally_points_and_it_never_sends_borrowed_ones()
    {
        game.Choose(-1);
        ShowMap();
        map.setPopupUI(map.cityDeployUI);
        game.Press("cityDeployUI/normalChannelObj/deployBtn");
        var form = map.rtsLocationDeploy.channelDeployUI.Get<RTSDeployUI>();
        Assert.Equal((true, false, false), (form.campUI.Active, form.cityUI.Active, form.rallyHint.Active));
        form.campDeploySource.chooseAll();
        Assert.Equal(Names.Units.Order(), form.campDeploySource.newDeploy["units"].keys.Order());
        var population = game.getCurrentPopulation();
        form.campDeploySource.tryDeplpy();
        Assert.Equal((0, 0), (game.d.db.Int("units", "lightInfantry", "own"), game.getCurrentPopulation()));
        Assert.True(population > 0 && game.d.db.Int("units", "broArmy", "own") > 0);
        var order = Assert.Single(game.d.db["playerInfo"]["orders"].list);
        // The order leaves out types without soldiers. The request calls soldiers by the name of their current phase, such as "Chariot".
        Assert.Equal([("lightInfantry", 240), ("heavyInfantry", 180), ("cavalry", 36)], order["takes"]["units"].keys.Select(type => (type, order["takes"]["units"].Int(type, "own"))));
        Assert.Equal(["Crossbowman", "Spearman", "Chariot"], order["request"]["units"].keys);
        Assert.Equal((0L, "camp"), (order["request"].Long("originalMarchEnd"), order["request"].Text("sourceCity")));
    }

    [Fact]
    public void The_form_keeps_the_players_choice_while_soldiers_leave_and_arrive()
    {
        var arena = game.Choose(2);
        foreach (var city in arena["cities"].list) city.SetField("battleKeys", XSONObject.obj);
        ShowMap();
        map.setPopupUI(map.cityDeployUI);
        game.Press("cityDeployUI/normalChannelObj/deployBtn");
        var form = map.rtsLocationDeploy.channelDeployUI.Get<RTSDeployUI>();
        var (first, last) = (form.cityItemList[0], form.cityItemList[1]);
        Row(last).slider.Value = 0.5f;
        var (source, other, chosen) = (last.sourceID, first.sourceID, Chosen(last));
        client.Advance(0.3);
        var knob = Row(last).slider.Object.ScreenPoint();
        // Here, all soldiers leave the place that is listed first. Then soldiers arrive there again, and also at a place that isn't listed yet.
        // The rows must not move under the pointer.
        var place = arena["player"]["cities"][other];
        var troops = place["deployData"].deepClone();
        place.SetField("deployData", XSONObject.obj);
        map.refreshUI(other);
        client.Advance(0.3);
        Assert.Equal((source, chosen, false), (last.sourceID, Chosen(last), Row(first).slider.Interactable));
        Assert.Equal((game.lng.getText("NobodyThere"), knob), (first.deployReason.words.Value, Row(last).slider.Object.ScreenPoint()));
        place.SetField("deployData", troops);
        var reached = arena["player"]["cities"].keys.First(id => id != map.activeLocationID && map.getPlayerCityTroops(id) is null);
        arena["player"]["cities"][reached].SetField("deployData", troops.deepClone());
        map.refreshUI([other, reached]);
        client.Advance(0.3);
        Assert.Equal((source, chosen, 0.5f, 0, true), (last.sourceID, Chosen(last), Row(last).slider.Value, Chosen(first), Row(first).slider.Interactable));
        Assert.Equal((reached, knob), (form.cityItemList.Last(static row => row.Object.Active).sourceID, Row(last).slider.Object.ScreenPoint()));

        // While the form is open, somebody attacks the place from which the player has chosen soldiers. Then the war ends.
        Assert.True(last.deployBtn.Interactable && !last.deployReason.Object.Active);
        arena["cities"][source].SetField("battleKeys", XSONObject.obj.With(($"e1:{game.d.uuid}", XSONObject.obj)));
        client.Advance(0.1);
        Assert.Equal((game.lng.getText("TroopsFight"), game.lng.getText("TrainWhom")), (last.deployReason.words.Value, first.deployReason.words.Value));
        arena["ctl"].SetField("until", map.now - 1);
        client.Advance(0.1);
        Assert.Equal(game.lng.getText("ArenaOver"), last.deployReason.words.Value);

        static int Chosen(RTSDeploySource troops) => troops.newDeploy.Int("units", Row(troops).subType);
    }

    /// <summary>If a march moved to a different row of the list, a player who is about to call it back could call back another one.</summary>
    [Theory, InlineData("cityDeployUI"), InlineData("cityInfoUI")]
    public void Marches_keep_their_rows_when_others_arrive_or_set_out(string screen)
    {
        var arena = game.Choose(2);
        var marches = arena["player"]["cities"][map.activeLocationID]["marchData"];
        marches.AddField("m8", marches[0].deepClone());
        ShowMap();
        var popup = client.Find(screen);
        map.setPopupUI(popup);
        client.Advance(0.3);
        var rows = popup.Get<RTSLocationDeploy>()?.marchItemList ?? popup.Get<RTSLocationInfo>().marchItemList;
        var place = rows[1].Object.ScreenPoint();
        marches.AddField("m9", marches[0].deepClone());
        marches.RemoveField("m1");
        arena["cities"][map.activeLocationID].SetField("battleKeys", arena["cities"].list.First(static city => city["battleKeys"].Count > 0)["battleKeys"].deepClone());
        map.refreshUI(map.activeLocationID);
        client.Advance(0.3);
        Assert.Equal([("m1", false), ("m8", true), ("m9", true)], rows.Where(static row => row.Object.Active).Select(static row => (row.umid, row.orders.Active)));
        Assert.Equal(place, rows[1].Object.ScreenPoint());
        map.unsetPopupUI();
        map.setPopupUI(popup);
        Assert.Equal("m8", rows[0].umid);

        // The army that fights has no time left and can't be called back, so it is no longer listed as a march.
        arena["cities"][map.activeLocationID].SetField("fight", "m8");
        map.refreshUI(map.activeLocationID);
        Assert.Equal([("m8", false), ("m9", true)], rows.Where(static row => row.Object.Active).Select(static row => (row.umid, row.orders.Active)));
        map.unsetPopupUI();
        map.setPopupUI(popup);
        Assert.Equal("m9", Assert.Single(rows, static row => row.Object.Active).umid);
    }

    [Fact]
    public void Soldiers_who_are_trained_while_the_form_is_open_can_march()
    {
        game.Choose(-1);
        ShowMap();
        map.setPopupUI(map.cityDeployUI);
        game.Press("cityDeployUI/normalChannelObj/deployBtn");
        var camp = map.rtsLocationDeploy.channelDeployUI.Get<RTSDeployUI>().campDeploySource;
        var (some, ships) = (RowOf("lightInfantry"), RowOf("navy"));
        some.slider.Value = 0.5f;
        var chosen = camp.newDeploy.Int("units", "lightInfantry");
        Assert.False(ships.slider.Interactable);
        game.d.db["units"]["navy"].SetField("own", 5);
        client.Advance(0.1);
        Assert.Equal((true, "5", chosen), (ships.slider.Interactable, ships.Get<CtlUnitInfo>().nrText.Value, camp.newDeploy.Int("units", "lightInfantry")));

        RTSDeploySlider RowOf(string type) => camp.unitItemList.First(row => row.unitType == type).Get<RTSDeploySlider>();
    }

    [Theory, InlineData("success", 1), InlineData("failed", 0)]
    public void Hurrying_a_march_costs_gems_at_once_and_a_refusal_returns_them(string answer, int paid)
    {
        game.ChooseMarch();
        var (gems, price) = (game.d.db.Long("playerInfo", "gem"), game.d.db.Int("gameSettings", "RTSControl", "accelerate1", "gem"));
        // The second order does nothing while the first is waiting for its answer.
        for (var times = 0; times < 2; times++) game.accelerateMarch(map.activeMarchID, "accelerate1");
        Assert.Equal((gems - price, 1), (game.d.db.Long("playerInfo", "gem"), game.d.db["playerInfo"]["orders"].Count));
        for (var times = 0; times < 2; times++) game.Answer("rtsAccelerate", $"\"request\":\"{answer}\",\"failReason\":\"verificationFailed\"");
        Assert.Equal(gems - paid * price, game.d.db.Long("playerInfo", "gem"));
        game.d.db["playerInfo"].SetField("gem", price - 1);
        game.accelerateMarch(map.activeMarchID, "accelerate1");
        Assert.Equal(0, game.d.db["playerInfo"]["orders"].Count);
    }

    /// <summary>Here, the server answers before the second click. So it isn't enough to ignore clicks while the game waits for an answer.</summary>
    [Fact]
    public void A_double_click_hurries_a_march_only_once()
    {
        game.ChooseMarch();
        var (gems, price) = (game.d.db.Long("playerInfo", "gem"), game.d.db.Int("gameSettings", "RTSControl", "accelerate1", "gem"));
        for (var click = 0; click < 2; click++)
        {
            map.rtsMarchAccelerate.useAccelerate("accelerate1");
            game.Answer("rtsAccelerate", "\"request\":\"success\"");
        }
        Assert.Equal(gems - price, game.d.db.Long("playerInfo", "gem"));
    }

    /// <summary>Against far stronger armies, most of the player's soldiers would fall. He should know that before he pays to enter.</summary>
    [Theory, InlineData(2, true), InlineData(1, false)]
    public void A_player_is_warned_of_far_stronger_armies_before_he_enters(int times, bool told)
    {
        game.ListArenas();
        foreach (var type in Names.Units) game.d.db["units"][type].Set(("own", type == "cavalry" ? 100 : 0), ("atk", 40), ("health", 110));
        client.UI.ctlRTSEntranceUI.arenaList[2].SetField("rivals", 100 * SoldierPrice.Of(40, 110) * times);
        client.UI.setPopupUI(client.UI.rtsEntranceUI, "");
        var row = client.UI.ctlRTSEntranceUI.list.arenaItemList[2];
        Assert.Equal(told, row.outmatched.Active);
        row.openConfirmUI();
        var form = client.UI.ctlRTSEntranceUI.rtsJoinConfirmUI;
        Assert.Equal(told ? game.lng.getText("ArmiesOutmatch") : null, form.descText.Instead);
    }

    [Fact]
    public void A_player_sees_how_long_a_war_still_lasts_before_he_pays_to_enter()
    {
        game.AskFor("Nation");
        client.UI.ctlRTSEntranceUI.joinConfirmUI.Active = true;
        Assert.Equal(("12:22:49", true), (client.Text("joinConfirmUI/timeLeft"), client.Shows("joinConfirmUI/timeLeft")));
    }

    [Fact]
    public void The_player_with_the_most_points_is_listed_first()
    {
        var arena = new XSONObject("""
            {"cities":{"a":{"points":2,"ownerInfo":{"uuid":"x"}},"b":{"points":2,"ownerInfo":{"uuid":"x"}},"c":{"points":5,"ownerInfo":{"uuid":"y"}},"d":{"points":4,"ownerInfo":{"uuid":"z"}},"e":{"points":9,"ownerInfo":{}}}}
            """);
        Assert.Equal([("y", 1, 5L), ("x", 2, 4L), ("z", 1, 4L)], Standing.Of(arena).Select(one => (one.Holder.Text("uuid"), one.Places, one.Points)));
        Assert.Empty(Standing.Of(null));
    }

    private static RTSDeploySlider Row(RTSDeploySource source) => source.unitItemList[0].Get<RTSDeploySlider>();

    private SceneObject At(float x, float y) => new(client.Stage, "place") { Position = new Vector3(x, y, 0) };

    private void ShowMap()
    {
        map.OnEnabled();
        foreach (var layer in new[] { client.UI.RTSMiddle, client.UI.RTSUI }) layer.Active = true;
        client.UI.mainUI.Active = client.UI.cityScreens.Active = false;
        client.Advance(0.1);
    }

    /// <summary>Sends nothing, and records the orders to march.</summary>
    private sealed class SilentLink : RemoteDatabaseX
    {
        public List<(string Command, BSONObject Request)> Sent { get; } = [];

        public override void update() { }
        public override void rtsDeploy(BSONObject par) => Sent.Add((nameof(rtsDeploy), par));
    }
}
