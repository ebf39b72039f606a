/*
 * Plays a brotherhood's life through the client, once against a running server and once on a
 * sample city alone. In BrotherhoodPlayedTests, guests of the server act as the other players,
 * OpenMinistry and Manage click their way to the screens, and Until lets the game run until an
 * answer shows its effect. BrotherhoodScreenTests changes the record on the device, lets a moment
 * pass and reads the screens. Both classes watch the record under "brotherhood", which is an
 * object only while the player belongs to a brotherhood.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>A guest joins a brotherhood, leaves it, founds his own, and is finally sent away from that one. The tests click as a player would.</summary>
public sealed class BrotherhoodPlayedTests : PlayedGame
{
    private UIEngine ui => client.UI;
    /// <summary>
    /// Looked up anew at each use, because joining and leaving put something else in its place. A
    /// variable kept across those steps would still show the old record.
    /// </summary>
    private XSONObject own => db["brotherhood"];

    [Fact]
    public void A_guest_joins_and_leaves_a_brotherhood_then_founds_one_and_is_sent_away()
    {
        Grow(palace: 2, barrack: 1, soldiers: 10);
        // Founding costs material, and the city built here doesn't have to earn it first.
        player["material"].Set(("curPoints", 60_000), ("maxPoints", 90_000));
        Build("ForeignMinistry");

        // Somebody has just taken the last place, so the guest is refused, and the list shows why. He can apply again when a place is free.
        OpenMinistry();
        // The list is missing or empty until the server has answered, and the pattern covers both.
        client.Until(() => ui.ctlBroJoinUI.brotherhoodData is { Count: > 0 }, 10);
        var offered = ui.ctlBroJoinUI.brotherhoodItemList[0];
        var button = offered.joinButton;
        // One place is already filled by whoever leads the brotherhood. The change is made on the
        // server alone, so the device still offers the button, and the refusal has to come from
        // the server.
        SetPlaces(offered.ubid, 1);
        client.Click(button.ScreenPoint());
        client.Until(() => offered.joinButtonTitleText.Value == game.lng.getText("BroFull"), 10);
        SetPlaces(offered.ubid, 30);
        client.Click("broJoinUI/btnRefresh");
        // This is the button found before the refresh, so the test also relies on the list keeping
        // its first row for the same brotherhood.
        client.Until(() => button.Get<Button>().Interactable, 10);

        // Computer players accept the guest at once, and he sees the brotherhood's hall.
        client.Click(button.ScreenPoint());
        // Checked right after the click, without waiting for an answer: the button must be off by
        // then, or an impatient second click would apply again.
        Assert.False(button.Get<Button>().Interactable);
        client.Until(() => client.Shows("broHallUI"), 3);
        Assert.True(own["members"].HasField(game.d.uuid) && own.Int("members", game.d.uuid, "president") == 0);

        // The guest leaves. The brotherhood's screen closes, and its record is gone.
        Manage(game.d.uuid);
        client.Click("broManageUI/quitButton");
        Assert.Equal("danger", client.Find("broConfirmUI/okButton").Get<Button>().Style);
        client.Click("broConfirmUI/okButton");
        // Both conditions are needed: the membership ends, and the client must also have stopped
        // waiting before the screens are checked.
        client.Until(() => game.getUBID() == "" && !ui.waiting, 10);
        Assert.Null(ui.activePopupUI);
        Assert.False(own.IsObject);

        // The guest founds a brotherhood. The first reply gets lost, so the game asks again, but he pays only once.
        using var wire = new Wire(server.Port);
        // The client reaches the server through the wire only after it has started again with the
        // new address. Upload comes first, so that the restart doesn't lose what the guest has
        // done so far.
        server.Server.Addresses.Game = wire.Port;
        Upload();
        KillAndStart();
        OpenMinistry();
        client.Click("broInitUI/createTab");
        client.Click("broCreateUI/BroName");
        // The typed name holds a zero-width space, an emoji, a joiner and a sign. None of them may
        // reach the server, so "Night Watch" is expected below.
        client.Type("Night\u200B Watch🤷\u200D♂");
        var material = Stock("material");
        wire.Reply = reply =>
        {
            // The handler replaces itself before it returns, so just the first reply loses its
            // end. The server has founded the brotherhood by then, but the client can't read the
            // answer and must ask again. The later replies pass whole.
            wire.Reply = static whole => [whole];
            return [reply[..^1]];
        };
        client.Click("broCreateUI/createButton");
        client.Until(() => game.getUBID() != "" && !ui.waiting, 60);
        // What is left over is the material that the city has produced while waiting, for which up
        // to 2000 is allowed. A second payment would lower the result by the whole price again.
        Assert.InRange(Stock("material") - (material - game.getBrotherhoodCreatePrice()), 0, 2000);
        Assert.Equal(("Night Watch", true), (own.Text("brotherhoodName"), game.isPresident()));

        // Somebody applies: marks lead the founder to the application, and a double click accepts it only once.
        var other = server.Guest();
        other.Apply(game.getUBID());
        // The founder does nothing here, so the news has to come with a heartbeat. At one every
        // half a minute, 60 seconds leave room for two.
        client.Until(() => ui.foreignMinistryObj.Get<ForeignMinistry>().noticeObj.Active, 60);
        OpenMinistry();
        Assert.True(client.Shows("broInfoUI/broApplicantNoticeObj"));
        client.Click("broInfoUI/applicantsTab");
        var row = client.Find("broApplicantsUI/applicantsList").Children[0].Get<CtlBroApplicantItem>();
        Assert.Equal(other.Uuid, row.applicantID);
        // The point is taken once, before the first click, because the row may be gone or belong
        // to somebody else afterwards. The second click lands on the same spot, as a real double
        // click does.
        var accept = row.acceptButton.ScreenPoint();
        client.Click(accept);
        client.Click(accept);
        client.Until(() => own["members"].HasField(other.Uuid), 60);
        // Two means the founder and one new member. An application accepted twice would show up in
        // this count.
        Assert.Equal(2, own.Int("currentMember"));
        Assert.False(ui.foreignMinistryObj.Get<ForeignMinistry>().noticeObj.Active);

        // After two promotions the new member is president, and sends the founder away.
        client.Click("broInfoUI/hallTab");
        // The first round makes the member an officer, the second makes him president. Each round
        // waits until its command is answered, so the second promotion starts from the rank that
        // the first one gave.
        for (var time = 0; time < 2; time++)
        {
            Manage(other.Uuid);
            client.Click("broManageUI/promoteButton");
            client.Click("broConfirmUI/okButton");
            client.Until(() => game.r.cmds.Count == 0, 30);
        }
        Assert.False(game.isPresident());
        // Longer than the half minute between heartbeats, so the record checked next has had time
        // to come from the server, and isn't just what the device assumed after the click.
        client.Advance(40);
        Assert.Equal((other.Name, 1), (own.Text("president"), own.Int("members", other.Uuid, "president")));
        // The new president acts straight on the server, so the founder's client has to find out
        // by itself that he was sent away.
        Assert.Equal("success", other.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"ubid\":\"{game.getUBID()}\",\"memberID\":\"{game.d.uuid}\"")["request"].str);
        client.Until(() => game.getUBID() == "" && IsTold("BroLeft"), 60);
        client.Advance(0.2);
        Assert.Null(ui.activePopupUI);
        // If he had been away, a letter would tell him.
        ReadLetter("BroLeft", "Night Watch");
        // The same button of the ministry leads to the list of brotherhoods once the player
        // belongs to none. With a brotherhood, it led to broInfoUI above.
        OpenMinistry();
        Assert.True(client.Shows("broJoinUI"));
    }

    /// <summary>The founder pays with the click that ends his typing, and nobody can change the name later.</summary>
    [Fact]
    public void A_founder_sees_where_his_brotherhoods_name_ends_while_he_types_it()
    {
        Grow(palace: 2, barrack: 1, soldiers: 10);
        Build("ForeignMinistry");
        OpenMinistry();
        client.Click("broInitUI/createTab");
        client.Click("broCreateUI/BroName");
        client.Type("The Extremely Brave Owls of the South");
        // These are 18 characters, with the spaces counted. The field is read while he is still
        // typing, so the cut must happen with the keys and not when the field loses its focus.
        Assert.Equal("The Extremely Brav", client.Find("broCreateUI/BroName").Get<InputField>().Value);
    }

    /// <summary>
    /// A brotherhood accepts the player just before he tries to found his own. Later, it sends him away just before he tries to leave.
    /// His device learns of neither in time.
    /// </summary>
    [Fact]
    public void A_player_who_tries_too_late_to_found_or_leave_a_brotherhood_sees_at_once_whether_he_belongs_to_one()
    {
        player["material"].Set(("curPoints", 60_000), ("maxPoints", 90_000));
        var leader = server.Guest();
        var elm = leader.Found("Elm");
        game.r.applyBrotherhood(Row.Of(("ubid", elm)));
        // The application must have reached the server before the leader accepts it, or there
        // would be nothing to accept.
        client.Until(() => game.r.cmds.Count == 0, 30);
        Upload();
        // No time passes for the client between this and the next line, so the player still
        // believes that he is free when he founds "Oak".
        leader.Accept(game.d.uuid);
        game.createBrotherhood("Oak", "bro1", "FR", "");
        client.Until(() => IsTold("verificationFailed"), 15);
        client.Until(() => game.getUBID() == elm, 10);
        // The refused founding costs nothing. He started with 60,000, and up to 2000 may have been
        // produced since.
        Assert.InRange(Stock("material"), 60_000, 62_000);

        ui.openBrotherhood();
        Upload();
        Manage(game.d.uuid);
        // The confirmation is opened while he is still a member. The leader sends him away before
        // he presses the button, so his request to leave comes too late.
        client.Click("broManageUI/quitButton");
        leader.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"memberID\":\"{game.d.uuid}\"");
        client.Click("broConfirmUI/okButton");
        client.Until(() => IsTold("DeedTooLate"), 10);
        client.Until(() => game.getUBID() == "" && !ui.waiting, 10);
    }

    [Fact]
    public void An_application_counts_until_it_is_declined_and_then_the_player_can_apply_again()
    {
        var leader = server.Guest();
        // The list shows the brotherhoods of the player's own nation.
        server.World.Do(() => server.World.Players.Find(leader.Uuid).Nation = game.getPlayerNation());
        var elm = leader.Found("Elm");
        Open().apply();
        client.Until(() => game.r.cmds.Count == 0, 30);
        Upload();
        // After the restart, the button can't be off because of something the old client
        // remembered on its screen. The pending application has to be known from stored data.
        KillAndStart();
        Assert.False(Open().joinButton.Get<Button>().Interactable);
        leader.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"decline\",\"applicantID\":\"{game.d.uuid}\"");
        // He is still looking at the list.
        client.Until(() => Row().joinButton.Get<Button>().Interactable && IsTold("MsgBroDeclinedTitle"), 10);
        ReadLetter("BroDeclined", "Elm");
        Assert.True(Open().joinButton.Get<Button>().Interactable);

        // Gives null until the list has arrived, so callers wait with Open first. A row that isn't
        // visible doesn't count, even if it carries the right ubid.
        CtlBroJoinItem Row() => ui.ctlBroJoinUI.brotherhoodItemList.Find(row => row.Object.ActiveInScene && row.ubid == elm);

        CtlBroJoinItem Open()
        {
            ui.openBrotherhood();
            client.Until(() => Row() is not null, 10);
            // Lets the row settle after it has appeared, so that its button shows the current
            // state when the caller reads it.
            client.Advance(0.1);
            return Row();
        }
    }

    /// <summary>Opens the mailbox, whose newest letter must be of this type and name the brotherhood.</summary>
    private void ReadLetter(string type, string brotherhood)
    {
        ui.setPopupUI(ui.messageUI, "");
        client.Advance(0.5);
        var letter = ui.ctlMessageUI.messageItemList[0];
        Assert.Equal(game.lng.getText($"Msg{type}Title"), letter.msgTitleText.Value);
        Assert.Contains(brotherhood, letter.msgContentText.Value);
    }

    /// <summary>
    /// The text is compared only while the toaster is visible, so words left over from an earlier
    /// message don't count.
    /// </summary>
    private bool IsTold(string text) => client.Shows("toaster") && client.Text("toaster/toasterText") == game.lng.getText(text);

    /// <summary>
    /// Changes the server's record and tells the client nothing. The device notices with its next
    /// request.
    /// </summary>
    private void SetPlaces(string brotherhood, int places) => server.Change("brotherhoods", brotherhood, record => record.SetField("maxMember", places));

    /// <summary>The usual heartbeats come only every half a minute. Until then, the pages would deny what a friend says he has done.</summary>
    [Fact]
    public void The_brotherhoods_pages_soon_show_who_has_applied_and_what_a_friend_has_given()
    {
        Lead();
        client.Click("broInfoUI/applicantsTab");
        var (first, second) = (server.Guest(), server.Guest());
        // Two friends apply one after the other, to show that the page keeps asking and doesn't
        // just load once when it opens. The limit of 7 seconds is far below the half minute of the
        // usual heartbeats, so those can't be relied on to pass the test.
        foreach (var friend in new[] { first, second })
        {
            Upload();
            friend.Apply(game.getUBID());
            client.Until(() => own["applicants"].HasField(friend.Uuid), 7);
        }
        game.r.acceptMember(Row.Of(("applicantID", first.Uuid)));
        client.Click("broInfoUI/hallTab");
        client.Until(() => own["members"].HasField(first.Uuid), 7);
        Upload();
        // Kept as a number, since the record itself changes with the gift.
        var before = own.Long("material");
        first.Ask("ServiceBrotherhoodDonation2", "\"donationInfo\":{\"resource\":{\"material\":1000},\"syncKey\":\"gift\"}");
        client.Until(() => own.Long("material") > before, 7);
    }

    [Fact]
    public void A_leader_who_accepts_an_applicant_too_late_reads_why_nobody_joins()
    {
        Lead();
        client.Click("broInfoUI/applicantsTab");
        var friend = server.Guest();
        friend.Apply(game.getUBID());
        Upload();
        client.Advance(0.5);
        // The leader has had time to see the application. Now the friend founds his own
        // brotherhood, while his row still stands on the leader's screen and invites the click.
        friend.Found("Elm");
        client.Click(client.Find("broApplicantsUI/applicantsList").Children[0].Get<CtlBroApplicantItem>().acceptButton.ScreenPoint());
        client.Until(() => client.Shows("toaster") && client.Text("toaster/toasterText") == game.lng.getText("BroApplicantTaken"), 5);
        client.Until(() => own.Int("currentMember") == 1, 5);
        // The leader is alone again, and the application that can't be accepted is gone too, so he
        // isn't led to try it once more.
        Assert.Equal((1, false), (own["members"].Count, own["applicants"].HasField(friend.Uuid)));
    }

    /// <summary>Founds a brotherhood, and opens its hall.</summary>
    private void Lead()
    {
        Grow(palace: 2, barrack: 1, soldiers: 10);
        player["material"].Set(("curPoints", 60_000), ("maxPoints", 90_000));
        Build("ForeignMinistry");
        game.createBrotherhood("Night Watch", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "", 60);
        OpenMinistry();
    }

    /// <summary>
    /// Closes whatever screen is open, since it would catch the click meant for the building. The
    /// first click brings up the building's buttons, the second opens the brotherhood's screens.
    /// The pauses let each of them appear, because a click hits what is at that point at that
    /// moment.
    /// </summary>
    private void OpenMinistry()
    {
        CloseScreen();
        client.Advance(1);
        client.Click(ui.foreignMinistryObj.ScreenPoint());
        client.Advance(0.3);
        client.Click("buildingPopupButtons/buttonBrotherhood");
        client.Advance(0.5);
    }

    /// <summary>
    /// Needs the open hall, and fails if the member isn't listed. The row is scrolled into view
    /// before its position is read, because a long list may hide it, and a click outside the view
    /// would miss it.
    /// </summary>
    private void Manage(string member)
    {
        client.Advance(0.5);
        var row = client.Find("broHallUI/memberList").Children.First(item => item.Get<CtlBroMemberItem>().memberID == member);
        row.GetInParents<ScrollView>().ScrollTo(row);
        client.Advance(0.5);
        client.Click(row.Get<CtlBroMemberItem>().operateButton.ScreenPoint());
        client.Advance(0.3);
    }
}

/// <summary>The screens of a brotherhood that exists only on the device: what they show, and which deeds they allow.</summary>
[Collection(ClientTrees.Name)]
public sealed class BrotherhoodScreenTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public BrotherhoodScreenTests()
    {
        // The server doesn't know the sample city's brotherhood, so the client must not ask about it.
        game.heartbeatInterval = float.MaxValue;
        // Comes after the interval is set, or a heartbeat could go out first.
        client.LoadCity();
    }

    private UIEngine ui => client.UI;
    private DataEngine game => client.Game;
    private XSONObject own => game.d.db["brotherhood"];

    public void Dispose() => client.Dispose();

    [Fact]
    public void An_open_hall_shows_each_change_and_allocates_no_memory_while_nothing_changes()
    {
        ui.openBrotherhood();
        client.Advance(1);
        var hall = client.Find("broHallUI").Get<CtlBroHallUI>();
        Assert.Equal(["Konstantin", "花子"], hall.memberItemList.Take(2).Select(row => row.memberNameText.Value));
        var info = client.Find("broInfoUI").Get<CtlBroInfoUI>();
        // These methods run again and again while the hall is open, so even a small allocation
        // would add up. The second that passes before lets the first filling of the screen, which
        // may allocate, finish.
        Assert.Equal((0, 0, 0, 0, 0), (Garbage.Of(hall.updateUI), Garbage.Of(info.updateUI), Garbage.Of(hall.OnFrame), Garbage.Of(info.OnFrame), Garbage.Of(ui.ctlNoticeSystem.OnFrame)));
        // A blank announcement counts as none, so the hint takes its place, and a war status of 7
        // shows no text.
        own.Set(("brotherhoodDesc", " "), ("warStatus", 7));
        client.Advance(0.3);
        Assert.Equal((game.lng.getText("BroAnnounceHint"), ""), (hall.broAnnouncement.Value, hall.broWarStatus.Value));
    }

    [Fact]
    public void A_press_never_accepts_or_declines_an_applicant_who_has_just_moved_under_the_pointer()
    {
        game.RankIn("president");
        ui.openBrotherhood();
        client.Click("broInfoUI/applicantsTab");
        client.Advance(1);
        var first = client.Find("broApplicantsUI").Get<CtlBroApplicantsUI>().applicantsItemList[0];
        var decline = first.declineButton.ScreenPoint();
        // Builds the record as the server might send it: the friend is put in first and the old
        // applicants follow, so he takes the first row and pushes the others down. It is a copy,
        // and the screen sees nothing of it before replaceBroData.
        var (record, newer) = (own.deepClone(), XSONObject.obj.With(("friend", own["applicants"]["a1"].deepClone())));
        foreach (var id in own["applicants"].keys) newer.AddField(id, own["applicants"][id].deepClone());
        record.SetField("applicants", newer);
        // It makes no difference whether the player's last click was a double click.
        for (var click = 0; click < 2; click++) client.Click(client.Find("broInfoUI/applicantsTab").ScreenPoint());
        game.replaceBroData(record);
        client.Until(() => first.applicantID == "friend", 1);
        // This press comes right after the row has changed hands and must do nothing. The same
        // press one second later is meant for the friend, and declines him.
        client.Click(decline);
        Assert.True(own["applicants"].HasField("friend"));
        client.Advance(1);
        client.Click(decline);
        Assert.False(own["applicants"].HasField("friend"));
    }

    [Fact]
    public void Gifts_from_other_members_appear_in_the_brotherhoods_inventory_while_it_is_open()
    {
        ui.ctlInventoryUI.mode = 1;
        ui.setPopupUI(ui.inventoryUI, "");
        client.Advance(0.5);
        // The count is raised in a copy, so the open inventory learns of it through
        // replaceBroData, as it would from the server.
        var record = own.deepClone();
        record["items"]["item40"].SetField("count", 3);
        game.replaceBroData(record);
        client.Click("inventoryUI/itemTab");
        Assert.Contains("item40", ui.ctlInventoryUI.itemElementList.Where(static cell => cell.Object.Active).Select(static cell => cell.itemIndex));
        // When the player is sent away, the brotherhood's inventory closes.
        game.leaveBrotherhood();
        client.Advance(0.1);
        Assert.Null(ui.activePopupUI);
    }

    [Theory]
    [InlineData("president", "officer", "promoteButton demoteButton kickButton")]
    [InlineData("president", "member", "promoteButton kickButton")]
    [InlineData("president", "self", "quitButton")]
    [InlineData("officer", "officer", "")]
    [InlineData("officer", "member", "kickButton")]
    [InlineData("officer", "self", "quitButton")]
    [InlineData("member", "member", "")]
    [InlineData("member", "self", "quitButton")]
    public void A_players_rank_decides_whom_he_may_promote_demote_or_send_away(string rank, string whom, string allowed)
    {
        game.RankIn(rank);
        ui.openBrotherhood();
        client.Advance(0.5);
        // In the sample city, m2 is an officer and m7 a plain member. Whatever else is asked for
        // means the player himself.
        var row = client.Find("broHallUI").Get<CtlBroHallUI>().memberItemList.Find(item => item.memberID == whom switch { "officer" => "m2", "member" => "m7", _ => game.d.uuid });
        Assert.Equal(allowed != "", row.operateButton.Active);
        if (allowed == "") return;
        row.manage();
        client.Advance(0.1);
        // The names are tested in this fixed order, so the lists in the test data must keep to it.
        Assert.Equal(allowed, string.Join(' ', ((string[])["promoteButton", "demoteButton", "kickButton", "quitButton"]).Where(name => client.Shows("broManageUI/" + name))));

        // During a war, nobody can be promoted, demoted or sent away.
        own.SetField("warStatus", 2);
        client.Advance(0.3);
        Assert.False(ui.broManageUI.Active);
        // Calling manage directly shows that the screen refuses to open at all during the war,
        // even for a player's own row, whose only button is the one for leaving.
        row.manage();
        Assert.False(ui.broManageUI.Active);
    }

    [Fact]
    public void What_a_player_writes_is_cleaned_and_cut_to_length_and_never_sent_when_empty()
    {
        game.RankIn("president");
        ui.openBrotherhood();
        client.Advance(0.5);
        client.Click("broHallUI/broAnnounceButton");
        var (form, field) = (client.Find("broAnnounceUI").Get<CtlBroAnnounceUI>(), client.Find("broAnnounceUI/announcement").Get<InputField>());
        client.Advance(0.1);
        Assert.Same(field, client.Stage.Keyboard.Focused);
        var before = own.Text("brotherhoodDesc");
        // Two backslashes, or spaces and a line break, leave nothing once cleaned. The form then
        // stays open and the old announcement stands.
        foreach (var nothing in new[] { "\\\\", "  \n" })
        {
            field.Value = nothing;
            form.OnEndEdit();
            form.doAnnounce();
            Assert.Equal((true, before), (form.Object.Active, own.Text("brotherhoodDesc")));
        }
        field.Value = new string('x', 101);
        form.OnEndEdit();
        form.doAnnounce();
        Assert.Equal((false, new string('x', 100), ""), (form.Object.Active, own.Text("brotherhoodDesc"), field.Value));

        game.leaveBrotherhood();
        client.Advance(0.3);
        // Exactly the price, so a lack of material can't be what stops the founding below.
        game.d.db["playerInfo"]["material"].SetField("curPoints", game.getBrotherhoodCreatePrice());
        ui.openBrotherhood();
        client.Advance(0.5);
        client.Click("broInitUI/createTab");
        var founding = client.Find("broCreateUI").Get<CtlBroCreateUI>();
        // None of the three may send a request: an empty name, a description with quotation marks
        // under a usable name, and a name that is empty once cleaned.
        foreach (var (name, description) in new[] { ("", ""), ("Watch", "a \"great\" one"), ("\\ ", "") })
        {
            (founding.BroNameInputField.Value, founding.BroDescInputField.Value) = (name, description);
            founding.OnEndEdit();
            client.Click("broCreateUI/createButton");
            Assert.False(ui.waiting);
        }
        founding.BroNameInputField.Value = "Keepers of the Lantern";
        founding.OnEndEdit();
        // Here the text is put into the field without typing, so OnEndEdit must cut it to 18
        // characters as well.
        Assert.Equal("Keepers of the Lan", founding.broName);
    }
}
