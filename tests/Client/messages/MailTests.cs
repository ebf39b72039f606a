using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class MailTests : InterruptedGame
{
    private static XSONObject Prize(string id, int gems, long time) => XSONObject.obj.With(
        ("umid", id), ("msgType", "SoloMission"), ("rank", "1"), ("timeStamp", time), ("rewardClaimed", false), ("rewards", XSONObject.obj.With(("gem", gems))));

    /// <summary>A player shouldn't have to read his mail to learn that he has won a city.</summary>
    [Fact]
    public void A_city_that_the_player_has_won_is_announced_at_once()
    {
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Send(Row.Of(("msgType", "CityOccupied"), ("ucid", "af-kabul"))));
        client.Until(() => client.UI.toastMsg.currentToast.Contains(client.UI.getCityName("af-kabul")), 60);
    }

    /// <summary>In this game, red means bad news.</summary>
    [Fact]
    public void The_name_of_the_players_nation_isnt_red_when_it_has_won()
    {
        var nation = player.Text("nation");
        db["councils"]["current"]["policies"].SetField("nationMission", XSONObject.obj.With(("1", nation), (nation + "Token", "new")));
        client.Until(() => client.UI.toastMsg.currentToast.Contains(client.UI.getCountryFullName(nation)), 20);
        Assert.DoesNotContain("<color", client.UI.toastMsg.currentToast);
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.3);
        var words = client.UI.messageUI.Get<CtlMessageUI>().messageItemList[0].msgContentText;
        Assert.Contains(client.UI.getCountryFullName(nation), words.Instead);
        Assert.DoesNotContain("<color", words.Instead);
    }

    /// <summary>Here, the player has lost soldiers, but has neither won nor lost any cities, so the report doesn't mention cities.</summary>
    [Fact]
    public void What_happened_on_the_battle_map_while_the_player_was_away_is_reported_at_once()
    {
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Send(Row.Of(("msgType", "MapNews"), ("won", Row.List()), ("lost", Row.List()), ("fallen", 258))));
        client.Until(() => client.UI.toastMsg.currentToast == "While you weren’t watching – soldiers fallen: 258.", 60);
    }

    [Theory]
    [InlineData(false, "Neither you nor [1] won any points, so there is no prize.")]
    [InlineData(true, "[1] has broken up, so the war is over. Your brotherhood can look for another enemy at once.")]
    public void After_a_war_without_a_prize_the_player_reads_why(bool enemyGone, string told)
    {
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Send(Row.Of(("msgType", "BroWarTied"), ("enemy", "Elm"), ("prize", "0"), ("honor", "0"), ("enemyGone", enemyGone))));
        client.Until(() => game.getAllMessages().Count > 0, 60);
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        Assert.Equal(told.Replace("[1]", client.UI.getGreenText("Elm")), client.UI.ctlMessageUI.messageItemList[0].msgContentText.Value);
    }

    [Theory, InlineData(true, " The soldiers have gone home."), InlineData(false, "")]
    public void After_a_war_on_the_battle_map_only_a_player_who_still_had_soldiers_there_reads_that_they_have_gone_home(bool hasSurvivors, string news)
    {
        var letter = Row.Of(("msgType", "RoundEnded"), ("rank", "9"));
        if (hasSurvivors) letter.AddField("survivors", 1);
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Send(letter));
        client.Until(() => game.getAllMessages().Count > 0, 60);
        Assert.Equal("Your final place: 9." + news, client.UI.getWarEnd(game.getAllMessages()[0]));
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        Assert.Equal($"Your final place: {client.UI.getGreenText("9")}.{news}", client.UI.ctlMessageUI.messageItemList[0].msgContentText.Value);
    }

    /// <summary>The reply that brings the letter gets lost, and the machine falls asleep. When it wakes up, the game sends the same request again.</summary>
    [Fact]
    public void A_letter_arrives_even_if_the_machine_sleeps_for_days_before_the_reply_comes()
    {
        Upload();
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Send(Row.Of(("msgType", "BroJoined"))));
        wire.Reply = _ =>
        {
            server.Now += 3 * Spans.Day;
            wire.Reply = static reply => [reply];
            return [];
        };
        Upload();
        Upload();
        Assert.Contains(game.getAllMessages().list, static letter => letter.Text("msgType") == "BroJoined");
    }

    /// <summary>
    /// The game is still waiting for the reply to a heartbeat, so the server learns of the prize only from the next one. Meanwhile, the player closes his laptop,
    /// or he plays on without a network.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_prize_that_was_claimed_a_day_before_the_server_answers_again_is_paid_only_once(bool playsOn)
    {
        var (id, name, password) = (game.d.uuid, game.d.username, game.d.password);
        server.World.Do(() => server.World.Players.Find(id).Send(Row.Of(("msgType", "SoloMission"), ("rank", "1"), ("rewards", Row.Of(("gem", 180))))));
        client.Until(() => game.getAllMessages().Count > 0, 60);
        Upload();
        LoseReplies(0);
        game.tellSoon();
        client.Until(() => game.r.cmds.Count > 0, 10);
        client.UI.claimMail(game.getAllMessages()[0].Text("umid"), client.Find("mainUI/quitButton"), null);
        server.Now += 25 * Spans.Hour;
        if (playsOn) game.d.serverTime = server.World.Now;
        Mend();
        Upload();
        Upload();
        client.Dispose();
        Open(name, password, device: 1);
        Assert.DoesNotContain(game.getAllMessages().list, static letter => letter.Text("msgType") == "SoloMission");
    }

    /// <summary>An old message may disappear while the list is open. A press on its row must not claim the message that takes its place.</summary>
    [Fact]
    public void A_press_claims_only_the_message_that_its_row_shows()
    {
        var mails = db["interact"]["messages"];
        mails.Add(Prize("first", 10, game.d.serverTime));
        mails.Add(Prize("second", 500, game.d.serverTime));
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(1.2);
        client.Click("messageUI/mailTab");
        var gems = player.Long("gem");
        mails.Remove(game.getMessageByUMID("first"));
        Row("first").claimRewards();
        Assert.Equal((gems, false), (player.Long("gem"), player["syncKeys"].HasField("second")));

        client.Advance(1.2);
        Row("second").claimRewards();
        Row("second").claimRewards();
        Assert.Equal((gems + 500, true, false), (player.Long("gem"), player["syncKeys"].HasField("second"), player["syncKeys"].HasField("first")));

        CtlMessageItem Row(string umid) => client.UI.ctlMessageUI.messageItemList.Find(row => row.Object.Active && row.umid == umid);
    }

    /// <summary>Right after a battle, the player needs the page of battle reports, because the guide points at the new report there.</summary>
    [Theory]
    [InlineData(60_000, "attackPage")]
    [InlineData(9 * 3_600_000, "mailPage")]
    public void The_mail_screen_opens_at_new_letters_unless_the_player_has_just_fought_a_battle(long ago, string page)
    {
        db["interact"]["messages"].Add(Prize("new", 10, game.d.serverTime));
        game.getAllAttackReports().Add(XSONObject.obj.With(("urid", "old"), ("validTimestamp", game.d.serverTime - ago)));
        client.UI.ctlNoticeSystem.newAttackReport = client.UI.ctlNoticeSystem.newMsgReceieved = true;
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        Assert.True(client.Shows("messageUI/" + page));
    }

    [Fact]
    public void A_message_without_rewards_can_be_claimed()
    {
        db["interact"]["messages"].Add(XSONObject.obj.With(("umid", "empty"), ("msgType", "BroJoined"), ("timeStamp", game.d.serverTime), ("rewardClaimed", false)));
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        client.Click("messageUI/mailTab");
        client.Advance(0.1);
        var row = client.UI.ctlMessageUI.messageItemList[0];
        Assert.True(row.claimButton.Active);
        row.claimRewards();
        Assert.Equal((true, false), (game.getMessageByUMID("empty").Flag("rewardClaimed"), row.claimButton.Active));
    }

    /// <summary>His treasuries are full, so he is asked first. Meanwhile, the world is restored from a backup copy, and the game logs in again.</summary>
    [Fact]
    public void A_prize_is_paid_only_once_even_if_the_game_logs_in_again_while_the_player_is_asked()
    {
        var id = game.d.uuid;
        server.World.Do(() => server.World.Players.Find(id).Send(Row.Of(("msgType", "SoloMission"), ("rank", "1"), ("rewards", Row.Of(("money", 40_000), ("gem", 7))))));
        client.Until(() => game.getAllMessages().Count > 0, 60);
        Upload();
        player["money"].SetField("curPoints", player.Long("money", "maxPoints"));
        var (gems, letter) = (player.Long("gem"), game.getMessageByIndex(0).Text("umid"));
        client.UI.claimMail(letter, client.UI.root, null);
        Assert.True(client.Shows("roomUI"));
        LogInAgain();
        client.UI.ctlRoomUI.confirm();
        client.UI.claimMail(letter, client.UI.root, null);
        client.UI.ctlRoomUI.confirm();
        Assert.Equal(gems + 7, player.Long("gem"));
    }

    [Fact]
    public void After_looking_at_a_chest_that_came_with_a_letter_the_player_is_back_in_his_mail()
    {
        var prize = Prize("box", 0, game.d.serverTime);
        prize["rewards"].SetField("chest", 1);
        db["interact"]["messages"].Add(prize);
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        client.Click("messageUI/mailTab");
        client.Advance(0.5);
        var row = client.UI.ctlMessageUI.messageItemList[0];
        row.claimRewards();
        client.Advance(0.1);
        client.Click(row.checkButton.ScreenPoint());
        Assert.True(client.Shows("inventoryUI/playerItemUI"));
        client.Click("inventoryUI/closeButton");
        Assert.True(client.Shows("messageUI"));
    }

    /// <summary>The mark for new mail disappears at once, because the player is already looking at the list.</summary>
    [Fact]
    public void Mail_that_arrives_while_the_list_is_open_appears_in_it()
    {
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        client.Click("messageUI/mailTab");
        client.Advance(0.1);
        db["interact"]["messages"].Add(Prize("news", 10, game.d.serverTime));
        client.UI.ctlNoticeSystem.newMsgReceieved = true;
        client.Advance(0.1);
        var first = client.UI.ctlMessageUI.messageItemList[0];
        Assert.Equal((true, "news", false), (first.Object.Active, first.umid, client.UI.ctlNoticeSystem.newMsgReceieved));
    }

    [Fact]
    public void When_the_mail_is_opened_again_the_list_begins_with_the_newest_letter()
    {
        for (var letter = 0; letter < 12; letter++) db["interact"]["messages"].Add(Prize($"{letter}", 10, game.d.serverTime));
        var list = client.UI.ctlMessageUI.messageItemList[0].Object.GetInParents<ScrollView>();
        Open();
        list.VerticalPosition = 0;
        Assert.Equal(0, list.VerticalPosition);
        client.Click("messageUI/closeButton");
        Open();
        Assert.Equal(1, list.VerticalPosition);

        void Open()
        {
            client.UI.setPopupUI(client.UI.messageUI, "");
            client.Advance(0.5);
            client.Click("messageUI/mailTab");
            client.Advance(0.1);
        }
    }

    /// <summary>
    /// For example, the message about the end of a war is sent only when somebody looks at the war, but it carries the time at which the war ended.
    /// </summary>
    [Fact]
    public void A_message_that_arrives_late_is_sorted_by_its_own_time()
    {
        foreach (var (id, hours) in new[] { ("oldest", 9), ("newest", 1), ("late", 5) })
            db["interact"]["messages"].Add(Prize(id, 10, game.d.serverTime - hours * 3_600_000L));
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        client.Click("messageUI/mailTab");
        client.Advance(1.2);
        Assert.Equal(["newest", "late", "oldest"], client.UI.ctlMessageUI.messageItemList.Where(row => row.Object.Active).Select(row => row.umid));
    }

    [Fact]
    public void Messages_that_are_too_old_are_gone_at_the_next_start()
    {
        foreach (var id in new[] { "old", "prize" }) db["interact"]["messages"].Add(Prize(id, 400, game.d.serverTime));
        foreach (var field in new[] { "rewards", "rewardClaimed" }) game.getMessageByUMID("old").RemoveField(field);
        game.syncLocalDB();
        Return(after: 7 * 86_400_000L);
        Assert.Null(game.getMessageByUMID("old"));
        // A prize waits until the player claims it.
        Assert.NotNull(game.getMessageByUMID("prize"));
    }

    /// <summary>The mailbox holds fifty letters. A prize mustn't make room for letters that only tell something.</summary>
    [Fact]
    public void A_prize_outlasts_fifty_later_letters_on_this_device_and_on_the_next_one()
    {
        Upload();
        var (id, name, password) = (game.d.uuid, game.d.username, game.d.password);
        Send(Row.Of(("msgType", "SoloMission"), ("rank", "1"), ("rewards", Row.Of(("gem", 180)))));
        for (var letter = 0; letter < 50; letter++) Send(Row.Of(("msgType", "CityLost"), ("ucid", "af-kabul")));
        client.Until(() => game.getAllMessages().Count >= 50, 90);
        Assert.True(HasPrize());
        Upload();
        client.Dispose();
        Open(name, password, device: 1);
        Assert.True(HasPrize());

        void Send(BSONObject letter) => server.World.Do(() => server.World.Players.Find(id).Send(letter));
        bool HasPrize() => game.getAllMessages().list.Any(static letter => letter.Text("msgType") == "SoloMission");
    }

    /// <summary>The player never claims anything. His next device has the same letters, and no prize is lost or paid twice.</summary>
    /// <param name="isKilled">Whether the first device ends before it can upload what it has paid out.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void In_a_mailbox_full_of_prizes_the_oldest_are_paid_out_so_that_news_finds_room(bool isKilled)
    {
        Upload();
        var (id, name, password, gems) = (game.d.uuid, game.d.username, game.d.password, player.Long("gem"));
        server.World.Do(() =>
        {
            for (var prize = 0; prize < 60; prize++) server.World.Players.Find(id).Send(Row.Of(("msgType", "SoloMission"), ("rank", "1"), ("rewards", Row.Of(("gem", 1)))));
            foreach (var type in new[] { "BroJoined", "CityTooLate", "PromoteToOfficer" }) server.World.Players.Find(id).Send(Row.Of(("msgType", type), ("ucid", "af-kabul")));
        });
        client.Until(() => game.getAllMessages().Count > 0, 90);
        AssertMail();
        AssertTold();
        if (isKilled) client.Until(() => server.World.Do(() => server.World.Players.Find(id)["interact"]["messages"].Count == 50), 30);
        else Upload();
        client.Dispose();
        Open(name, password, device: 1);
        if (isKilled)
        {
            AssertTold();
            Upload();
        }
        AssertMail();

        void AssertTold() => Assert.Single(client.UI.toastMsg.toastQueue, static toast => toast["msg"].str == "Prizes from old letters\n+13 Gems");

        void AssertMail()
        {
            var letters = game.getAllMessages().list.ToLookup(static letter => letter.Text("msgType") == "SoloMission");
            Assert.Equal((47, 3, gems + 13), (letters[true].Count(), letters[false].Count(), player.Long("gem")));
        }
    }

    /// <summary>
    /// The player deletes a letter just before another one arrives. The server doesn't know that yet, so it pays out the oldest prize to make room. He begins to log
    /// in on another device, but then goes on here.
    /// </summary>
    [Fact]
    public void A_prize_from_a_full_mailbox_is_paid_only_once_even_if_its_letter_is_still_here()
    {
        Upload();
        var id = game.d.uuid;
        Send(Row.Of(("msgType", "SoloMission"), ("rank", "1"), ("rewards", Row.Of(("gem", 5)))), 50);
        client.Until(() => game.getAllMessages().Count == 50, 90);
        Upload();
        var (first, second) = (game.getMessageByIndex(0).Text("umid"), game.getMessageByIndex(1).Text("umid"));
        Send(Row.Of(("msgType", "BroJoined")), 1);
        wire.Reply = reply =>
        {
            wire.Reply = static reply => [reply];
            lock (Database.gate) game.deleteMessageByUMID(second);
            return [reply];
        };
        Upload();
        Upload();
        var other = new Device(server.Port) { Name = game.d.username, Password = game.d.password };
        other.ShakeHands();
        other.LogIn();
        var gems = player.Long("gem");
        KillAndStart();
        Upload();
        client.UI.claimMail(first, client.UI.root, null);
        Assert.Equal(gems + 5, player.Long("gem"));

        void Send(BSONObject letter, int copies) => server.World.Do(() =>
        {
            for (; copies > 0; copies--) server.World.Players.Find(id).Send(letter.Copy());
        });
    }

    /// <summary>Two places have paid while the player was away, but his treasuries are almost full.</summary>
    [Fact]
    public void What_places_on_the_battle_map_have_earned_is_reported_once_with_what_found_no_room()
    {
        Upload();
        player["money"].SetField("curPoints", player.Long("money", "maxPoints") - 1000);
        Upload();
        server.World.Do(() =>
        {
            foreach (var yield in new[] { Row.Of(("money", 700), ("gem", 4)), Row.Of(("money", 700), ("material", 20)) })
                server.World.Players.Find(game.d.uuid).Send(Row.Of(("hide", 1), ("fromPlaces", true), ("rewards", yield)));
        });
        client.Until(() => client.UI.toastMsg.toastQueue.Count > 0, 60);
        Assert.Equal(["Income from the battle map\n+1,000 Gold, +4 Gems, +20 Material", "Income from the battle map\nNo room for more: Gold"], client.UI.toastMsg.toastQueue.Select(static toast => toast["msg"].str));
    }
}
