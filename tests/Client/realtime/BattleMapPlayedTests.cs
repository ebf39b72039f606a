using System.Net;
using System.Net.Sockets;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The player enters battle maps, fights there and returns to his city, on the game's own server.</summary>
public sealed class BattleMapPlayedTests : PlayedGame
{
    [Fact]
    public void A_player_enters_the_map_from_the_battle_screen_and_can_use_his_city_again_when_he_returns()
    {
        Grow(palace: 3, barrack: 2, soldiers: 200);
        OpenList();
        var match = Array.FindIndex([.. client.UI.ctlRTSEntranceUI.arenaList.list], arena => arena.Text("arenaType") == "Match");
        Assert.Equal("Join battle", client.Find($"rtsEntranceUI/arenaList/openArena{match}/enterBtn").GetInChildren<Text>().Instead);
        client.Click($"rtsEntranceUI/arenaList/openArena{match}/enterBtn");
        client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, 30);
        Assert.Equal((36, false, false), (game.activeArena["cities"].Count, client.Shows("rtsEntranceUI"), client.UI.cityScreens.Active));

        // The map shows the marches of others.
        var version = game.activeArena["ctl"].Long("version");
        client.Until(() => game.activeArena["ctl"].Long("version") > version + 3 && game.activeArena["cities"].list.Any(city => city["marchData"].Count > 0), 120);
        Assert.InRange(client.UI.rtsMap.now, server.Now.Value - 500, server.Now.Value + 500);

        // After the connection is lost, the map is soon up to date again.
        game.rtsX.commandFailed();
        client.Advance(20);
        Assert.True(game.rtsX.isConnected);
        version = game.activeArena["ctl"].Long("version");
        client.Until(() => game.activeArena["ctl"].Long("version") > version, 60);

        client.Click("mainButtonsUI/quitArena");
        client.Until(() => !client.UI.RTSBG.Active && !client.UI.waiting, 10);
        Assert.Equal((null, true), (game.activeUAID, client.UI.allowPopup));
        client.Advance(0.5);
        client.Click("mainUI/shopButton");
        Assert.True(client.Shows("shopBuildingUI"));
        CloseScreen();

        // A player who is already in a war can return to it without having to confirm anything, even after the game was killed.
        KillAndStart();
        OpenList();
        Assert.True(client.UI.ctlRTSEntranceUI.playerArenas.Count == 1);
        client.Click("rtsEntranceUI/arenaList/openArena0/enterBtn");
        client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, 30);
    }

    [Fact]
    public void A_player_follows_his_friend_into_the_war_although_a_stranger_has_begun_another()
    {
        Grow(palace: 3, barrack: 2, soldiers: 10);
        var (friend, stranger) = (server.Guest(), server.Guest());
        var oak = friend.Found("Oak");
        game.r.applyBrotherhood(Row.Of(("ubid", oak)));
        client.Until(() => game.r.cmds.Count == 0, 30);
        friend.Accept(game.d.uuid);
        client.Until(() => game.getUBID() == oak, 60);
        // The stranger is so strong that he gets a war of his own.
        foreach (var (device, ships) in new[] { (friend, 40), (stranger, 4000) })
            server.Arm(device, $"\"units\":{{\"navy\":{{\"own\":{ships},\"unitPhase\":1,\"atk\":100,\"health\":276}}}}");
        var wars = new[] { friend, stranger }.Select(static device => device.Ask("ServiceRTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"match-1\"")["activeArenaData"]["ctl"]["uaid"].str).ToList();
        Assert.Equal(["match-1", "match-2"], wars);

        OpenList();
        client.Until(() => client.Find("rtsEntranceUI/arenaList/openArena0/worldDesc").Get<Text>().Instead?.Contains(friend.Name) == true, 15);
        client.Click("rtsEntranceUI/arenaList/openArena0/enterBtn");
        client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, 30);
        Assert.Equal("match-1", game.activeUAID);
    }

    /// <summary>
    /// If news of the war comes right after the answer that lets the player in, his device has to ask for the map again. Here, the second answer comes at
    /// different moments between two frames.
    /// </summary>
    [Fact]
    public void A_player_gets_into_a_war_in_which_something_happens_just_then()
    {
        EnterMatch();
        var war = game.activeUAID;
        for (var attempt = 0; attempt < 5; attempt++)
        {
            client.UI.exitRTSSignal = true;
            client.Until(() => !client.UI.RTSBG.Active && !client.UI.waiting, 10);
            (client.UI.enterRTSUAID, client.UI.enterRTSSignal) = (war, true);
            client.Advance(1 + Clock.FixedLength, Clock.FixedLength);
            Assert.True(client.UI.RTSUI.Active);
        }
    }

    [Fact]
    public void A_player_who_is_logged_in_again_while_the_map_opens_waits_for_his_city()
    {
        EnterMatch();
        var war = game.activeUAID;
        client.UI.exitRTSSignal = true;
        client.Until(() => !client.UI.RTSBG.Active && !client.UI.waiting, 10);
        (client.UI.enterRTSUAID, client.UI.enterRTSSignal) = (war, true);
        client.Until(() => client.UI.RTSMiddle.Active, 10);
        game.needReLogin = true;
        client.Until(() => !client.UI.initFinished, 10);
        client.Until(() => !client.UI.waiting, 60);
        Assert.True(client.UI.initFinished);
        client.Advance(1);
        Assert.Equal((false, true), (client.UI.RTSUI.Active, client.Shows("mainUI")));
    }

    [Fact]
    public void Escape_leads_from_the_map_back_to_the_city()
    {
        EnterMatch();
        client.Advance(0.5);
        client.Press(Key.Escape);
        client.Until(() => client.Shows("mainUI"), 10);
    }

    /// <summary>If a router lets only the first of the server's ports through, the map stands still. The player must learn why.</summary>
    [Fact]
    public void While_a_map_gets_no_news_a_sign_says_that_the_server_doesnt_answer()
    {
        EnterMatch();
        var port = game.r.rtsServerPort;
        Reconnect(port);
        for (var second = 0; second < 30; second++)
        {
            client.Advance(1);
            Assert.False(client.Shows("cutOffUI"));
        }

        // The router refuses connections to the port, or accepts them although it finds nobody to whom it could lead them.
        using var router = new TcpListener(IPAddress.Loopback, 0);
        router.Start();
        _ = Refuse();
        foreach (var closed in new[] { 1, ((IPEndPoint)router.LocalEndpoint).Port })
        {
            Reconnect(closed);
            client.Until(() => client.Shows("cutOffUI"), 20);
            Assert.Equal(game.lng.getText("ServerSilent"), client.Text("cutOffUI/cutOffText"));
            client.Advance(60);
            Assert.True(client.Shows("cutOffUI"));
            Reconnect(port);
            client.Until(() => !client.Shows("cutOffUI"), 30);
        }

        async Task Refuse()
        {
            while (true) (await router.AcceptTcpClientAsync()).Dispose();
        }

        void Reconnect(int to)
        {
            server.Server.Addresses.RealTime = game.r.rtsServerPort = to;
            game.rtsX.commandFailed();
        }
    }

    [Fact]
    public void A_player_whose_soldiers_have_all_fallen_on_the_map_no_longer_reads_that_they_are_away()
    {
        const string Rally = "rallywest";
        EnterMatch();
        var match = game.activeUAID;
        var counts = Row.Each(Names.Units, type => new BSONObject(db.Int("units", type, "own"))).ToXSONObject();
        Assert.True(game.deployTroops("camp", Rally, "normal", db["units"], counts));
        client.Until(() => game.countSoldiersAway() > 0, 30);
        client.Click("mainButtonsUI/quitArena");
        client.Until(() => !client.UI.RTSBG.Active && !client.UI.waiting, 10);
        Attack("All your soldiers are away");
        server.World.Do(() =>
        {
            var round = server.World.Store.Find("rounds", match).Copy();
            round["places"][Rally]["troops"].RemoveField(game.d.uuid);
            server.World.Store.Keep("rounds", match, round);
        });
        client.Advance(60);
        Attack("Train some soldiers first.");

        void Attack(string answer)
        {
            client.Advance(0.5);
            client.Click("mainUI/battleButtonInner");
            client.Advance(2);
            client.Click("battleEntranceUI/matchTile");
            client.Until(() => client.UI.toastMsg.currentToast == answer, 10);
            CloseScreen();
        }
    }

    /// <summary>
    /// When the player claims his prize, he is taken home and gets it there. Neither the letter about the war, nor a restart, nor a different device
    /// pays it out again.
    /// </summary>
    [Fact]
    public void The_winner_sees_his_victory_on_the_map_and_gets_his_prize_once()
    {
        EnterMatch();
        ConquerAll();
        client.Until(() => client.Shows("warEndUI"), 25);
        Assert.True(client.Shows("mainButtonsUI/goHome"));

        Assert.Equal("Victory", client.Text("warEndUI/title"));
        var gems = player.Int("gem");
        client.Click("warEndUI/claimButton");
        client.Until(() => player.Int("gem") == gems + 30 && !client.UI.waiting, 10);
        Assert.False(client.UI.RTSBG.Active);
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.5);
        client.UI.ctlMessageUI.messageItemList[0].claimRewards();
        Assert.Equal(gems + 30, player.Int("gem"));
        Upload();
        KillAndStart();
        Assert.Equal(gems + 30, player.Int("gem"));
        KillAndStart(device: 1);
        Assert.Equal(gems + 30, player.Int("gem"));
    }

    /// <summary>
    /// Each device shows the player his victory once, unless he has already claimed his prize. When he has claimed it,
    /// the guide leads him to the next war until he has seen the list of wars.
    /// </summary>
    [Fact]
    public void A_player_who_was_away_when_he_won_sees_his_victory_when_he_comes_back()
    {
        EnterMatch();
        ConquerAll();
        Upload();
        KillAndStart(after: 60_000);
        client.Until(() => client.Shows("warEndUI"), 30);
        // If the player closes the window without claiming his prize, it waits in the mail.
        client.Click("warEndUI/closeButton");
        client.Advance(0.5);
        Assert.True(client.Shows("mainUI/msgButtonNoticeObj"));
        Upload();
        KillAndStart();
        client.Advance(5);
        Assert.Equal((false, true), (client.Shows("warEndUI"), client.Shows("mainUI/msgButtonNoticeObj")));
        KillAndStart(device: 1);
        client.Until(() => client.Shows("warEndUI"), 30);
        Assert.Equal(("1", "33"), (client.Text("warEndUI/standings/rankNr"), client.Text("warEndUI/standings/cityOccupied")));

        var gems = player.Int("gem");
        client.Click("warEndUI/claimButton");
        client.Until(() => player.Int("gem") == gems + 30, 5);
        Upload();
        client.Until(() => client.UI.ctlNormal.proposal == "nextWar", 10);
        // Here, the player could pay for any war, but the armies in all except the quick war are far stronger than his. So the guide leads him to
        // the quick war. It is free, so no window asks him to confirm a price.
        db["battles"].SetField("gloryMedals", 100_000);
        foreach (var store in new[] { "money", "material", "civilizationRes" }) player[store].Set(("curPoints", 100_000_000), ("maxPoints", 200_000_000));
        foreach (var arena in client.UI.ctlRTSEntranceUI.arenaList.list.Where(static arena => arena.Text("arenaType") != "Match")) arena.SetField("rivals", 1_000_000_000_000);
        client.Click("mainUI/guideUI");
        Assert.Equal((true, false), (client.Shows("rtsEntranceUI"), client.UI.ctlRTSEntranceUI.joinConfirmUI.Active));
        CloseScreen();
        Assert.NotEqual("nextWar", client.UI.ctlNormal.proposal);
        KillAndStart();
        client.Advance(5);
        Assert.Equal((gems + 30, false), (player.Int("gem"), client.Shows("warEndUI")));
    }

    [Fact]
    public void The_barracks_show_which_soldiers_are_on_a_battle_map()
    {
        EnterMatch();
        var army = Names.Units.Sum(game.getUnitOwnedByType);
        var map = client.UI.rtsMap;
        (map.activeLocationID, map.activeDeployChannelID) = (db.At("gameSettings", "RTSLocations").keys.First(UIEngine.isRallyPoint), "normal");
        map.setPopupUI(map.cityDeployUI);
        var form = map.rtsLocationDeploy.channelDeployUI;
        form.Active = true;
        form.Get<RTSDeployUI>().campDeploySource.chooseAll();
        form.Get<RTSDeployUI>().campDeploySource.tryDeplpy();
        client.Until(() => !game.hasArmy() && player["orders"].Count == 0 && game.r.cmds.Count == 0, 60);
        client.UI.exitRTSSignal = true;
        client.Until(() => client.UI.cityScreens.Active && !client.Shows("waitUI") && !client.UI.RTSBG.Active, 30);

        client.UI.setPopupUI(client.Find("barrackTrainUI"), "");
        client.Until(() => client.Shows("barrackTrainUI/away"), 10);
        Assert.Equal(army, game.countSoldiersAway());
        Assert.Contains(army.ToString(), client.Text("barrackTrainUI/away"));
        client.Click("barrackTrainUI/infoTab");
        client.Advance(0.5);
        Assert.Equal(("Quick war", "Battle Map"), (client.Text("barrackTrainUI/distantArmies/place"), client.Text("barrackTrainUI/distantArmies/duty")));

        // The war ends while the player is looking at this list.
        server.Now += 40 * 60_000;
        client.Until(() => game.hasArmy(), 120);
        client.Until(() => !client.Shows("barrackTrainUI/distantArmies"), 5);
        Assert.Equal((army, 0), (Names.Units.Sum(game.getUnitOwnedByType), game.countSoldiersAway()));
    }

    [Fact]
    public void A_march_takes_as_long_as_the_form_for_choosing_soldiers_says()
    {
        EnterMatch();
        var (map, player) = (client.UI.rtsMap, game.activeArena["player"]["cities"]);
        var form = map.rtsLocationDeploy.channelDeployUI.Get<RTSDeployUI>();
        Choose("rallywest").campDeploySource.chooseAll();
        form.campDeploySource.tryDeplpy();
        client.Until(() => player["rallywest"]["deployData"].Count > 0 && game.r.cmds.Count == 0, 60);
        Choose("london").cityItemList[0].chooseAll();
        var told = (form.cityItemList[0].marchTimeText.Value, map.getMarchTime("rallywest", "london"));
        form.cityItemList[0].tryDeplpy();
        client.Until(() => player["london"]["marchData"].Count > 0, 60);
        var march = player["london"]["marchData"][0];
        var time = march.Long("channelMarchEnd") - march.Long("startTime");
        Assert.Equal((client.UI.getMarchText(time), time), told);

        RTSDeployUI Choose(string place)
        {
            (map.activeLocationID, map.activeDeployChannelID) = (place, "normal");
            map.setPopupUI(map.cityDeployUI);
            form.Object.Active = true;
            return form;
        }
    }

    /// <summary>As soon as the device knows that the player is a member, the map shows him the other members as friends.</summary>
    [Fact]
    public void A_player_on_the_map_learns_within_seconds_that_a_brotherhood_has_accepted_him()
    {
        EnterMatch();
        var leader = server.Guest();
        var brotherhood = leader.Found("Oak");
        game.r.applyBrotherhood(Row.Of(("ubid", brotherhood)));
        client.Until(() => game.r.cmds.Count == 0, 30);
        Upload();
        game.d.timer = 0;
        leader.Accept(game.d.uuid);
        client.Until(() => game.getUBID() == brotherhood, 12);
    }

    [Fact]
    public void A_player_who_closes_the_game_during_a_quick_war_is_led_back_to_the_war()
    {
        EnterMatch();
        Upload();
        KillAndStart();
        client.Until(() => client.UI.ctlNormal.proposal == "quickWar", 10);
        // Without barracks, there is nothing that he could do in the war.
        var barracks = game.d.db.Int("buildings", "barrackLv");
        game.d.db["buildings"].SetField("barrackLv", 0);
        Assert.NotEqual("quickWar", client.UI.ctlNormal.proposal);
        game.d.db["buildings"].SetField("barrackLv", barracks);
        client.Click("mainUI/guideUI");
        client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, 30);
    }

    [Fact]
    public void A_player_who_enters_the_nations_arena_with_a_double_click_pays_only_once()
    {
        player["civilizationRes"].Set(("curPoints", 900), ("maxPoints", 1000));
        Grow(palace: 3, barrack: 2, soldiers: 200);
        OpenList();
        var nation = client.UI.ctlRTSEntranceUI.arenaList.list.First(arena => arena.Text("arenaType") == "Nation");
        var (terms, money, before) = (new ArenaTerms(game, "Nation"), Stock("material"), Served());
        Assert.True(terms is { isMet: true, isFree: false });
        game.joinArena(nation.Text("uaid"), "Nation");
        game.joinArena(nation.Text("uaid"), "Nation");
        client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, 30);
        client.Until(() => game.r.cmds.Count == 0, 30);
        Assert.Equal((money - terms.resource, before - terms.resource), (Stock("material"), Served()));

        long Served() => server.World.Do(() => server.World.Players.Find(game.d.uuid)["playerInfo"]["material"]["curPoints"].n);
    }

    [Fact]
    public void The_holder_of_a_place_can_type_his_note_without_clicking_the_field_first()
    {
        EnterMatch();
        ConquerAll();
        game.activeArena["cities"]["rome"].SetField("ownerInfo", XSONObject.obj.With(("uuid", game.d.uuid)));
        client.UI.rtsMap.activeLocationID = "rome";
        client.UI.rtsMap.rtsLocationMenus.infoPopup();
        client.Advance(0.5);
        client.Click("cityInfoUI/memoBtn");
        client.Advance(0.1);
        client.Type("Hold this city!");
        client.Click("rtsMemoUI/announceButton");
        client.Until(() => game.activeArena["cities"]["rome"].Text("memo") == "Hold this city!", 10);
    }

    /// <summary>The weaker of two friends has begun a quick war. Its computer players are no match for the stronger one, so he can't join it.</summary>
    /// <param name="isListed">Whether the stronger friend's list already says so when he presses the button.</param>
    [Theory, InlineData(true), InlineData(false)]
    public void Whoever_is_too_strong_for_a_friends_war_reads_why_he_is_in_a_new_one_and_the_friend_can_follow_him(bool isListed)
    {
        Grow(palace: 3, barrack: 2, soldiers: 200);
        OpenList();
        var list = client.UI.ctlRTSEntranceUI.list.arenaItemList;
        var friend = server.Guest();
        var begun = list.First(static row => row.arenaType == "Match").uaid;
        Assert.Equal(begun, Join(begun));
        if (isListed) client.Until(() => list.Exists(row => row.worldDescText.Instead == game.lng.getText("MatchTooEasy")), 12);
        client.Click($"rtsEntranceUI/arenaList/openArena{list.FindIndex(static row => row.arenaType == "Match")}/enterBtn");
        client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, 30);
        Assert.Equal(!isListed, client.UI.toastMsg.toastQueue.Any(toast => toast["msg"].str == game.lng.getText("DifferentWar")));
        Assert.NotEqual(begun, game.activeUAID);
        Assert.Equal(game.activeUAID, Join(game.activeUAID));

        string Join(string id) => friend.Ask("ServiceRTSOperation", $"\"cmd\":\"joinArena\",\"uaid\":\"{id}\"")["activeArenaData"]["ctl"]["uaid"].str;
    }

    [Fact]
    public void A_player_who_cant_enter_a_war_reads_what_he_can_do()
    {
        Grow(palace: 3, barrack: 2, soldiers: 200);
        OpenList();
        game.joinArena("Nation-7", "Match");
        client.Until(() => client.UI.toastMsg.toastQueue.Any(toast => toast["msg"].str == game.lng.getText("ArenaRefused")), 30);
        Assert.False(client.UI.waiting);
    }

    /// <summary>Gives the player all cities of the map, and lets the war end in 20 seconds.</summary>
    private void ConquerAll()
    {
        server.World.Do(() =>
        {
            var round = server.World.Store.Find("rounds", game.activeUAID).Copy();
            foreach (var place in round["places"].keys.Where(static place => !place.Contains("rally"))) round["places"][place].Set(("holder", game.d.uuid), ("troops", BSONObject.obj));
            server.World.Store.Keep("rounds", game.activeUAID, round.Set(("nextMove", long.MaxValue), ("until", server.Now.Value + 20_000)));
        });
        game.activeArena["ctl"].SetField("until", server.Now.Value + 20_000);
    }
}
