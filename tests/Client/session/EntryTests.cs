/*
 * Runs clients against a TestServer and checks that a city survives restarts, lost connections,
 * damaged files and refused log-ins. Play starts a client on a device's folder, runs the test's
 * steps and closes it properly; Start alone gives a client that a test can drop without closing
 * it, as if it were killed. Clients that are started one after another with the same device name
 * share their files, so they act as restarts of one installation. Progress is measured in cavalry:
 * Train adds some on the client, Army reads the client's number and Stored the server's. Helpers
 * such as LoseAccount and Forbid bring about the failures.
 */
using System.Net;
using System.Net.Sockets;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// Players enter and leave their cities on the game's own server. Whatever happens, a player gets back into his city or is told why he can't.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class EntryTests : IDisposable
{
    /// <summary>
    /// The limit for the waits on a client. The waits for background work and for closing use
    /// Device.Patience instead.
    /// </summary>
    private const double Patience = 60;

    /// <summary>
    /// Holds one folder for each device name, such as "player", with that device's key file beside
    /// it, such as "player.key". xUnit creates the class anew for each test, so no files or server
    /// records pass from one test to the next.
    /// </summary>
    private readonly TemporaryFolder folder = new();
    private readonly TestServer server = new();

    public void Dispose()
    {
        server.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void A_guest_can_return_to_his_city_and_then_register_a_name_and_chat()
    {
        var uuid = PlayOnce(soldiers: 5);
        // Play has closed the client by now, and closing it must have brought the soldiers to the
        // server.
        Assert.Equal(5, Stored(uuid));

        using var anna = Start();
        Assert.Equal((uuid, 5), (EnterCity(anna), Army(anna)));
        anna.Game.bindAccount("anna", "better", "", "DE", 1, 2);
        // The name changes only some time after the call, so the test has to wait for it before it
        // checks what others see.
        anna.Until(() => anna.Game.d.username == "anna", Patience);
        Train(anna, 2);
        anna.Game.d.timer = 9999;
        // Training changes only the client at first. The 2 new soldiers join the 5 of the first
        // run, so the server must reach 7.
        anna.Until(() => Stored(uuid) == 7, Patience);

        using var ben = new ChatPlayer(server.Server);
        // The condition about the client is worked out first and handed to Hears, so the other
        // player is called at each check of the wait, too.
        anna.Until(() => ben.Hears(anna.Game.a.isConnected && anna.Game.a.msgSendQueue.IsEmpty), Patience);
        ben.Say("hi");
        anna.Until(() => ben.Hears(anna.Game.a.worldMsgReceived.Count > 0), Patience);
        anna.Game.a.addMsg(new BSONObject("{\"Type\":\"Cmd\",\"Cmd\":\"Pub\",\"GID\":\"World\",\"Channel\":\"World\",\"Content\":\"hello\"}"));
        // The earlier "hi" takes the first place in the list, so "hello" is at index 1 and the
        // wait needs more than one message. The sender's name must be the registered one, not the
        // guest's.
        anna.Until(() => ben.Hears(ben.Chat.worldMsgReceived.Count > 1), Patience);
        Assert.Equal(("hello", "anna"), (ben.Chat.worldMsgReceived[1]["Content"].str, ben.Chat.worldMsgReceived[1]["SenderName"].str));
    }

    [Fact]
    public void What_a_player_does_while_the_server_is_down_is_uploaded_when_he_next_starts_the_game()
    {
        var uuid = "";
        // This uses Start instead of Play, because the client has to be closed inside Restart,
        // while the server is down. Play would close it only after the server is back.
        using (var client = Start())
        {
            client.PlayAsGuest();
            uuid = client.Game.d.uuid;
            server.Restart(() =>
            {
                Train(client, 5);
                Assert.True(client.Stage.Finish(Device.Patience));
            });
        }
        // This proves that the soldiers exist only in the device's files, so the later 5 can't
        // come from an upload made before the closing.
        Assert.Equal(0, Stored(uuid));
        // If another program has locked one of the city's files, the city isn't replaced by the server's older copy.
        using (new FileStream(Path.Combine(folder.Path, "player", "un.bytes"), FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        using (var client = Start())
            client.Until(() => client.Shows("maintenanceUI"), Patience);
        Play(client =>
        {
            Assert.Equal((uuid, 5), (EnterCity(client), Army(client)));
            // The soldiers must be on the server as soon as the city is open, without any further
            // wait.
            Assert.Equal(5, Stored(uuid));
        });
    }

    [Fact]
    public void A_city_in_which_the_player_does_nothing_loses_no_income_when_the_program_is_killed()
    {
        // Fixes the server's time at a known start, so that the test can move it forward itself.
        server.Now = SyncedGame.Start;
        Play(client =>
        {
            client.PlayAsGuest();
            client.Game.d.db["buildings"].SetField("2", new XSONObject("""{"type":"Bank","lv":9,"upgrading":false,"upgradeUntil":0,"x":160,"y":0,"printing":false,"harvestTime":0,"harvestMoney":0}"""));
            // These totals have to agree with the bank that was just added: one bank, of level 9,
            // among two buildings.
            client.Game.d.db["buildings"].Set(("buildingCount", 2), ("bankNr", 1), ("bankLv", 9));
            client.Game.sync.setBuilding();
            client.Game.syncLocalDB();
        });
        // Open returns the money and the time as they were before the 50 seconds pass, so the
        // income of those seconds must show up in the next run.
        var (known, since) = Open(50);
        // The program is closed for 7 seconds, which the limits below treat as time that needn't
        // bring any income.
        server.Now += 7_000;
        var (found, now) = Open(0);
        long minute = 0;
        Play(client =>
        {
            EnterCity(client);
            minute = client.Game.d.db.Long("Buildings", "Bank", "lv9", "auto");
        });
        // Allow a difference of a few seconds, because a bank pays its income only every three seconds.
        Assert.InRange(found - known, minute * (now - since - 7_000) / 60_000, minute * (now - since + 4_000) / 60_000);

        (long Money, long Time) Open(double seconds)
        {
            // The client is disposed without Stage.Finish, which stands for a program that is
            // killed and gets no chance to store anything at the end.
            using var client = Start();
            EnterCity(client);
            // Let the city finish its first uploads.
            if (seconds > 0) client.Advance(5);
            // The values are read before the clock moves on, so they describe the start of the
            // period and not its end.
            var state = (client.Game.d.db.Long("playerInfo", "money", "curPoints"), client.Game.d.serverTime);
            client.Advance(seconds);
            return state;
        }
    }

    [Fact]
    public void The_game_continues_after_a_restart_of_the_server() => Play(client =>
    {
        client.PlayAsGuest();
        // Restart runs the given steps while the server is down, and brings it back afterwards.
        server.Restart(() =>
        {
            Train(client, 5);
            client.Game.d.timer = 9999;
            // At least one attempt must have failed before the server returns. Otherwise the
            // upload could simply succeed late, and the test would prove nothing about recovery.
            client.Until(() => client.Game.r.failedTimes > 0, Patience);
        });
        client.Until(() => Stored(client.Game.d.uuid) == 5, Patience);
    });

    [Fact]
    public void The_last_deeds_reach_the_server_even_if_the_connection_fails_while_the_player_quits_the_game()
    {
        using var client = Start();
        client.PlayAsGuest();
        // Waits until nothing is left to send, so that the failure below concerns the new soldiers
        // and not the first uploads of the city.
        client.Until(() => client.Game.sync.allowHeartbeat && client.Game.r.cmds.Count == 0, Patience);
        server.Restart(() =>
        {
            Train(client, 5);
            // Quitting begins while the server is down, so it can't complete before the connection
            // is back.
            client.Game.Run(client.Game.quitGame());
            client.Until(() => client.Game.r.failedTimes > 0, Patience);
            // The city keeps running until the connection is back.
            Train(client, 2);
        });
        client.Until(() => client.Platform.QuitAsked, Patience);
        // The 5 soldiers from before quitting and the 2 from the time of waiting must both have
        // arrived.
        Assert.Equal(7, Stored(client.Game.d.uuid));
    }

    [Fact]
    public void The_last_deeds_reach_a_server_that_has_only_just_come_back()
    {
        using var client = Start();
        client.PlayAsGuest();
        client.Until(() => client.Game.r.isIdle, Patience);
        server.Restart(() =>
        {
            Train(client, 5);
            // The client has to notice the failure first. The quitting below then starts from a
            // broken connection, although the server itself is running again.
            client.Until(() => client.Shows("cutOffUI"), Patience);
        });
        client.Game.Run(client.Game.quitGame());
        client.Until(() => client.Platform.QuitAsked, Patience);
        Assert.Equal(5, Stored(client.Game.d.uuid));
    }

    /// <summary>Otherwise he would be told that it is still running.</summary>
    [Fact]
    public void A_player_whose_game_suddenly_gets_no_more_answers_can_close_it_and_open_it_again_at_once()
    {
        using var client = Start();
        client.PlayAsGuest();
        client.Until(() => client.Game.r.isIdle, Patience);
        // Port 0 lets the system choose a free port. The listener never accepts or answers, but
        // the system still completes the connection, so the client sees a server that is connected
        // and silent, not one that refuses.
        using var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        // The chosen port is known only after Start, so this line can't come before it.
        client.Game.r.xioServerPort = ((IPEndPoint)silent.LocalEndpoint).Port;
        Train(client, 5);
        var since = client.Stage.Clock.Seconds;
        client.Game.Run(client.Game.quitGame());
        while (!client.Platform.QuitAsked)
        {
            // Goes forward a single frame at a time and lets the background work catch up after
            // each. If the game's clock ran ahead of that work, the limit of 4 seconds would
            // measure the speed of the machine and not the patience of the game.
            client.Stage.Advance(Engine.Clock.FrameLength);
            Assert.True(SpinWait.SpinUntil(() => Gear.allDone, Device.Patience));
            Assert.InRange(client.Stage.Clock.Seconds - since, 0, 4);
        }
    }

    /// <summary>
    /// The whole run of the client lies inside Restart, so it never meets a running server.
    /// </summary>
    [Fact]
    public void A_player_who_waits_for_a_silent_server_is_told_the_reason() => server.Restart(() =>
    {
        using var client = Start();
        client.Until(() => client.Shows("waitUI") && client.Text("waitUI/notice") == client.Game.lng.getText("ServerSilent"), Patience);
    });

    [Fact]
    public void While_the_server_is_down_the_player_sees_how_many_attempts_are_left() => Play(client =>
    {
        client.PlayAsGuest();
        client.Until(() => client.Game.r.cmds.Count == 0, Patience);
        // The number is the count of attempts that the warning must show, and is also used as the
        // number of soldiers to train. The second outage goes on to 11, so it continues the count
        // of the first one.
        foreach (var left in new[] { 13, 11 })
        {
            server.Restart(() =>
            {
                Train(client, left);
                client.Game.d.timer = 9999;
                client.Until(() => client.Shows("cutOffUI"), Patience);
                Assert.Equal(client.Game.lng.getText("ServerCutOff").Replace("[1]", $"{left}"), client.Text("cutOffUI/cutOffText"));
            });
            // The first reply hides the warning, but doesn't reset the number of attempts.
            client.Until(() => !client.Shows("cutOffUI"), Patience);
        }
        // Neither outage may have used up the attempts, which would have closed the game with a
        // message.
        Assert.False(client.Shows("maintenanceUI"));

        // No way leads to this address, just as if the player were offline. Then the number of attempts has no limit.
        client.Until(() => client.Game.r.isIdle, Patience);
        client.Game.r.xioServerAddr = "255.255.255.255";
        client.Game.d.timer = 9999;
        client.Until(() => client.Shows("cutOffUI"), Patience);
        // Without a limit there is no number to show, so the warning gives the reason instead.
        Assert.Equal(client.Game.lng.getText("ServerSilent"), client.Text("cutOffUI/cutOffText"));
    });

    [Fact]
    public void Two_accounts_share_a_device()
    {
        var ben = "";
        // The second account is made on another device, so this one knows nothing of it until the
        // log-in below.
        Play(client => ben = Register(client, "ben"), "bens");
        using var client = Start();
        var anna = Register(client, "anna");
        // Adds the other account to this device while the first one's city is open. That leads
        // back to the start screen, now with two rows.
        client.Game.r.loginTest(new BSONObject("{\"username\":\"ben\",\"password\":\"secret\"}"));
        Assert.Equal(ben, Choose("ben"));
        // Asks for the start screen again, so that the way back to the first account is tested,
        // too.
        client.Game.needRestart = true;
        Assert.Equal(anna, Choose("anna"));

        string Choose(string name)
        {
            client.Until(() => client.Shows("startUI/accountRow1"), Patience);
            // The test relies on no order of the rows: if the first doesn't hold the name, the
            // second must.
            client.Click(client.Text("startUI/accountRow0/username") == name ? "startUI/accountRow0" : "startUI/accountRow1");
            return EnterCity(client);
        }
    }

    /// <summary>Some clients cut passwords to 18 letters, so a player may have registered with a shorter password than the one that he had typed.</summary>
    [Fact]
    public void A_player_whose_password_was_cut_when_he_registered_can_still_log_in_with_the_full_one()
    {
        const string Typed = "a password of 20 let";
        // The text has 20 characters, and [..18] leaves "a password of 20 l". Both accounts get
        // this cut password, one by registering and the other by naming a guest.
        var (device, guest) = (new Device(server.Port) { Password = Typed[..18] }, server.Guest());
        device.ShakeHands();
        device.Ask("ServiceRegister", "\"username\":\"anna\",\"nation\":\"DE\",\"invitationCode\":\"\",\"permKey\":\"ABCDEFGHIJKLMNOP\",\"memKey\":7");
        guest.Ask("ServiceBindAccount", $"\"username\":\"ben\",\"password\":\"{Typed[..18]}\",\"nation\":\"DE\",\"invitationCode\":\"\",\"longitude\":1,\"latitude\":2");
        using var client = Start();
        LogIn(client, "anna", Typed);
        EnterCity(client);
        // The client must keep the password that the server has accepted, not the one that was
        // typed, because later log-ins use the kept one.
        Assert.Equal(("anna", Typed[..18]), (client.Game.d.username, client.Game.d.password));

        // The second half goes through the form for switching accounts inside the game, which must
        // accept the full password just as the start screen's form does.
        client.Click("mainUI/btnGuide/(Button)");
        client.Click("guideUI/switchAccountBtn");
        Fill(client, "switchLoginUI/userNameObj", "ben");
        Fill(client, "switchLoginUI/passwordObj", Typed);
        client.Click("switchLoginUI/loginBtn");
        client.Until(() => client.Shows("startUI/accountRow1"), Patience);
    }

    /// <summary>Some keyboards type "ế" as two characters, or Arabic digits, which nobody sees in a password. Older clients sent both as they were typed.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_player_who_has_registered_with_one_keyboard_can_log_in_with_another(bool withOlderClient)
    {
        const string Name = "Hu\u00EA\u0301 hoa", Password = "سلام١٢٣";
        var id = "";
        if (withOlderClient)
        {
            var device = new Device(server.Port) { Password = Password };
            device.ShakeHands();
            id = device.Ask("ServiceRegister", $"\"username\":\"{Name}\",\"nation\":\"DE\",\"invitationCode\":\"\",\"permKey\":\"ABCDEFGHIJKLMNOP\",\"memKey\":7")["player"]["playerInfo"]["uuid"].str;
        }
        else Play(client => id = Register(client, Name, Password));
        // Another device has no stored account, so the player really has to type his name and
        // password.
        using var other = Start("other");
        // After an older client, the very same characters must still work, since the server got
        // them unchanged. After the present client, the other spelling must lead to the same
        // account.
        LogIn(other, withOlderClient ? Name : "Hu\u1EBF hoa", withOlderClient ? Password : "سلام123");
        Assert.Equal(id, EnterCity(other));
    }

    [Fact]
    public void A_new_guest_never_replaces_another_account()
    {
        using var client = Start();
        var anna = Register(client, "anna");
        var guest = server.Guest();
        client.Game.r.loginTest(Row.Of(("username", guest.Name), ("password", guest.Password)));
        client.Until(() => client.Shows("startUI/accountRow1"), Patience);
        // The account gets a new password on the server, so the one that this device has stored is
        // refused when its row is clicked.
        guest.Ask("ServiceBindAccount", "\"username\":\"ben\",\"password\":\"new\",\"nation\":\"DE\",\"invitationCode\":\"\",\"longitude\":1,\"latitude\":2");
        client.Click("startUI/accountRow1");
        client.Until(() => client.Shows("lockedUI"), Patience);
        client.Click("startUI/newGuest");

        var stranger = EnterCity(client);
        var accounts = new BSONObject(Engine.Preferences.GetText("localAccounts"));
        Assert.Equal([anna, guest.Uuid, stranger], accounts.keys);
        // The first account keeps the device's own folder, and each later one gets a folder named
        // after its id. So a new guest can't write over the files of the refused account.
        Assert.Equal([FileIO.FirstAccount, guest.Uuid, stranger], accounts.list.Select(account => account["prefix"].str));
        // Only the account that this device has made for a new guest carries the mark.
        Assert.Equal([false, false, true], accounts.list.Select(account => account.HasField("isAuto")));
        // Path.Combine skips an empty part, so the first account's file is looked for directly in
        // the device's folder.
        foreach (var (id, place) in new[] { (anna, ""), (guest.Uuid, guest.Uuid), (stranger, stranger) })
            Assert.Contains(id, File.ReadAllText(Path.Combine(folder.Path, "player", place, "auth.db")));
        // Files are written in the background, so the test waits for that work before it looks for
        // one.
        client.Until(() => Nucleus.isIdle, Patience);
        Assert.True(File.Exists(Path.Combine(folder.Path, "player", stranger, "pi.bytes")));
    }

    [Fact]
    public void A_player_without_the_key_file_is_told_what_helps_and_continues_when_the_file_is_back()
    {
        // The city must exist before the key disappears, and the program must be closed, so that
        // the next start is the one that misses the file.
        var uuid = PlayOnce();
        var key = Path.Combine(folder.Path, "player.key");
        File.Move(key, key + ".away");
        using var client = Start();
        client.Until(() => client.Shows("lockedUI"), Patience);
        Assert.Contains("player.key", client.Text("lockedUI/whatHelps"));
        Assert.True(client.Shows("startUI/trialChoice"));

        client.Click("startUI/loginChoice");
        Assert.False(client.Shows("lockedUI"));
        // Make new keys, as every registration does, even one that the server refuses.
        client.Game.r.generatePermAESKey();
        // File.Move throws if the target exists, so this line also checks that the new keys
        // haven't been written in place of the missing file.
        File.Move(key + ".away", key);
        client.Advance(10);
        // The form must stay open although the city could be opened again by now, so that the
        // player isn't interrupted while he types.
        Assert.True(client.Shows("loginUI"));
        client.Press(Engine.Key.Escape);
        // Once the form is closed, the old city opens by itself; no log-in or registration by hand
        // has led to it.
        Assert.Equal((uuid, false), (EnterCity(client), client.Game.reginResult));
    }

    [Fact]
    public void A_player_whose_game_cant_write_its_files_is_told_what_helps()
    {
        // A folder with the name of one of the game's files keeps the game from writing that file.
        Directory.CreateDirectory(Path.Combine(folder.Path, "player", "citiesHash.bytes"));
        using var client = Start();
        client.Until(() => client.Shows("maintenanceUI"), Patience);
        // The message shows the path with forward slashes on every system, so the expected one is
        // changed in the same way.
        Assert.Equal(client.Game.lng.getText("FolderClosed").Replace("[1]", Path.Combine(folder.Path, "player").Replace('\\', '/')), client.Text("maintenanceUI/info"));
    }

    [Fact]
    public void A_device_with_old_data_gets_the_new_data()
    {
        var uuid = "";
        Play(client => uuid = Register(client, "anna"));
        // The second device logs in to the same account and adds 7 soldiers, so the files of the
        // first device are now older than the server's data.
        Play(client =>
        {
            LogIn(client, "anna", "secret");
            Assert.Equal(uuid, EnterCity(client));
            Train(client, 7);
        }, "another");
        Play(client =>
        {
            Assert.Equal((uuid, 7), (EnterCity(client), Army(client)));
            // The lists of cities are made only once, although the device has logged in again while it was waiting to make them.
            Device.Until(() => Gear.allDone);
            var near = client.Game.d.db["citiesCache"]["nearby"];
            client.Advance(1);
            // Compares the objects and not their contents, so a list that was made again with the
            // same cities would fail, too.
            Assert.Same(near, client.Game.d.db["citiesCache"]["nearby"]);
        });
    }

    [Fact]
    public void A_player_whose_data_is_fetched_again_while_he_plays_gets_his_new_VIP_level() => Play(client =>
    {
        client.PlayAsGuest();
        var uuid = client.Game.d.uuid;
        Assert.Equal(1, client.Game.getVIPLevel());
        // Changes the record inside World.Do, as the other tests do with the server's data, and
        // Keep is told which part has changed.
        server.World.Do(() =>
        {
            var player = server.World.Players.Find(uuid);
            player["playerInfo"]["vip"].SetField("currentPoints", 1_000_000);
            player.Keep("playerInfo");
        });
        client.UI.setPopupUI(client.UI.inventoryUI, "");
        client.Game.needReLogin = true;
        // Waits until the old city is closed. initFinished is still true from the first log-in, so
        // EnterCity would otherwise return at once and check the old state.
        client.Until(() => !client.UI.initFinished, Patience);
        Assert.DoesNotContain(client.UI.buildingUIRoot.Children, item => item.Get<Building>().b);
        EnterCity(client);
        Assert.False(client.Shows("inventoryUI"));
        Assert.Contains(client.UI.buildingUIRoot.Children, item => item.Get<Building>().b);
        Assert.Equal(10, client.Game.getVIPLevel());
    });

    /// <summary>
    /// Each case spoils one file after the game has been closed: an empty text leaves a file
    /// without contents, and null deletes it.
    /// </summary>
    [Theory]
    [InlineData("un.bytes", "")]
    [InlineData("pi.bytes", "bm9pc2U=")]
    [InlineData("citiesHash.bytes", "noise")]
    [InlineData("auth.db", "{\"uuid\":")]
    [InlineData("auth.db", null)]
    public void A_damaged_or_missing_file_causes_no_loss(string file, string? content)
    {
        var uuid = PlayOnce(soldiers: 5);
        if (content is null) File.Delete(Path.Combine(folder.Path, "player", file));
        else folder.Write("player/" + file, content);
        // The server still has the city, so the player must get back the same id and all 5
        // soldiers whichever file is spoiled.
        Play(client => Assert.Equal((uuid, 5), (EnterCity(client), Army(client))));
        // Otherwise, another lost file would make the city unreachable later.
        Assert.Contains(uuid, folder.Read("player/auth.db"));
    }

    [Fact]
    public void After_the_password_has_changed_elsewhere_the_player_has_to_log_in()
    {
        var uuid = PlayOnce();
        // Makes a second device with the same account and the same key. Its stored password is
        // outdated as soon as the first device registers a name and password.
        Copy("player", "another");
        Play(client =>
        {
            EnterCity(client);
            client.Game.bindAccount("anna", "secret", "", "DE", 1, 2);
            client.Until(() => client.Game.d.username == "anna", Patience);
        });
        Play(client =>
        {
            client.Until(() => client.Shows("startUI/loginChoice"), Patience);
            Assert.Equal(client.Game.lng.getText("AccountRefused"), client.Text("lockedUI/whatHelps"));
            LogIn(client, "anna", "wrong");
            // The answer to the wrong password has to arrive first; only then does the open form
            // show that the player may try again.
            client.Until(() => !client.UI.waiting, Patience);
            Assert.True(client.Shows("loginUI"));
            LogIn(client, "anna", "secret");
            Assert.Equal(uuid, EnterCity(client));
        }, "another");
    }

    [Fact]
    public void In_a_new_world_the_player_can_start_a_new_city_and_the_old_account_stays_listed()
    {
        var uuid = PlayOnce();
        using var other = new TestServer();
        // The client gets the files of the first world but a server that has never heard of its
        // account.
        using var client = new TestClient(server: other, data: Path.Combine(folder.Path, "player"));
        client.PlayAsGuest();
        Assert.NotEqual(uuid, EnterCity(client));
        // The old city may still exist on its own server, so its account must not leave the list.
        Assert.Contains(uuid, Engine.Preferences.GetText("localAccounts"));
    }

    [Fact]
    public void A_player_who_has_visited_another_server_finds_his_city_again()
    {
        var home = PlayOnce();
        using var friends = new TestServer();
        using (var client = new TestClient(server: friends, data: Path.Combine(folder.Path, "player")))
        {
            client.Until(() => client.Shows("lockedUI"), Patience);
            Assert.Equal(client.Game.lng.getText("AccountRefused"), client.Text("lockedUI/whatHelps"));
            client.PlayAsGuest();
            Assert.NotEqual(home, EnterCity(client));
        }
        // Back on the first server, the list holds two cities, and only the older one is known
        // there.
        Play(client =>
        {
            client.Until(() => client.Shows("startUI/accountRow1"), Patience);
            // Chooses the city of the other server first. Its refusal must not keep the player
            // from opening the other row.
            client.Click("startUI/accountRow1");
            client.Until(() => client.Shows("lockedUI"), Patience);
            client.Click("startUI/accountRow0");
            Assert.Equal(home, EnterCity(client));
        });
    }

    [Fact]
    public void A_guests_new_name_is_shown_in_his_brotherhood_only_after_the_server_has_accepted_it() => Play(client =>
    {
        client.PlayAsGuest();
        // Takes the name on the server beforehand, so that the first attempt below is refused.
        RegisterElsewhere("anna");
        var (game, uuid, guest) = (client.Game, client.Game.d.uuid, client.Game.d.username);
        game.createBrotherhood("Oak", "bro1", "FR", "");
        client.Until(() => client.Text("toaster/toasterText") == game.lng.getText("BroCreated"), Patience);
        // The message about the new brotherhood must be gone before the next one is read, or the
        // test could take it for the answer to the registration.
        client.Until(() => !client.Shows("toaster/toasterText"), Patience);

        client.Click("mainUI/btnBind");
        // The form fills in a nation only after it has opened, so a nation that isn't empty shows
        // that the form is ready.
        client.Until(() => client.Text("registerUI/nationName") != "", Patience);
        Bind("anna");
        // After the refusal the brotherhood still shows the guest's old name, and the form stays
        // open for another try.
        Assert.Equal((game.lng.getText("usernameTaken"), guest, true), (client.Text("toaster/toasterText"), Member(), client.Shows("registerUI")));
        client.Find("registerUI").Get<CtlRegisterUI>().setChosenNationIcon("DE");
        Bind("ben");
        Assert.Equal(("ben", "ben", "ben"), (Member(), game.d.db["brotherhood"]["president"].str, game.d.username));
        Assert.True(client.Shows("mainUI") && !client.Shows("startUI"));
        // The brotherhood was created with FR. Choosing DE while registering must change it on the
        // client and in the server's store.
        Assert.Equal(("DE", "DE"), (game.d.db["brotherhood"]["brotherhoodNation"].str, server.World.Do(() => server.World.Store.Find("brotherhoods", game.getUBID())["brotherhoodNation"].str)));

        string Member() => game.d.db["brotherhood"]["members"][uuid]["memberName"].str;

        void Bind(string name)
        {
            Fill(client, "registerUI/userNameObj", name);
            Fill(client, "registerUI/passwordObj", "secret");
            client.Click("registerUI/registerBtn");
            client.Until(() => !client.UI.waiting, Patience);
            // The game gets a little more time after the answer, so that messages and windows have
            // changed before the test looks at them.
            client.Advance(0.3);
        }

        void RegisterElsewhere(string name)
        {
            var device = new Device(server.Port);
            device.ShakeHands();
            device.Ask("ServiceRegister", $$"""
                "username":"{{name}}","password":"secret","nation":"DE","invitationCode":"","longitude":1,"latitude":2,"heartbeatInitSession":"{{device.Session}}","permKey":"QWERTYUIOPASDFGH","memKey":7
                """);
        }
    });

    [Fact]
    public void The_form_for_a_guests_name_suggests_his_citys_nation_and_closes_when_his_account_is_refused() => Play(client =>
    {
        client.Until(() => client.Shows("startUI/registerChoice"), Patience);
        client.Click("startUI/registerChoice");
        // Before there is a city, the form can only go by the device's language, which Start sets
        // to en-GB.
        client.Until(() => client.Text("registerUI/nationName") == "United Kingdom", Patience);
        client.Press(Engine.Key.Escape);
        client.PlayAsGuest();
        client.Click("mainUI/btnBind");
        client.Until(() => client.Shows("registerUI"), Patience);
        // Now the form must follow the guest's city, whose nation differs from the one suggested
        // by the device's language.
        Assert.Equal("United States", client.Text("registerUI/nationName"));

        Fill(client, "registerUI/userNameObj", "anna");
        Fill(client, "registerUI/passwordObj", "secret");
        client.Click("registerUI/registerBtn");
        client.Until(() => client.Shows("mainUI") && client.Game.d.username == "anna", Patience);
        LoseAccount(client);
        client.Until(() => client.Shows("startUI/trialChoice"), Patience);
        client.Advance(0.3);
        // The form had been opened in the city and must not lie over the start screen.
        Assert.False(client.Shows("registerUI"));
    });

    /// <summary>The player has changed his password on another device.</summary>
    [Fact]
    public void If_the_game_cant_log_in_again_by_itself_the_start_screen_names_the_city_until_its_player_logs_in()
    {
        using var client = Start();
        Register(client, "anna");
        LoseAccount(client);
        client.Until(() => client.Shows("startUI/loginChoice"), Patience);
        // The start screen must name the account concerned, because the player can't see his city
        // any more.
        Assert.Equal(("anna", client.Game.lng.getText("AccountRefused")), (client.Text("lockedUI/accountName"), client.Text("lockedUI/whatHelps")));
        LogIn(client, "anna", "wrong");
        client.Until(() => client.Shows("toaster"), Patience);
        Assert.Equal(client.Game.lng.getText("authenticationFailed"), client.Text("toaster/toasterText"));
        LogIn(client, "anna", "secret");
        EnterCity(client);
    }

    [Fact]
    public void A_device_whose_clock_was_ahead_still_gets_what_was_done_on_another_device()
    {
        // Uses Start and not Play, so that no proper closing follows the changed time below.
        using (var client = Start())
        {
            Register(client, "anna");
            Train(client, 5);
            client.Game.d.timer = 9999;
            client.Until(() => Stored(client.Game.d.uuid) == 5, Patience);
            // Sets the stored time an hour ahead (3,600,000 ms), so this device's data looks newer
            // than anything that is done elsewhere soon afterwards.
            client.Game.d.db["playerInfo"].SetField("lastServerTime", client.Game.d.serverTime + 3_600_000);
            client.Game.syncLocalDB();
            // The changed time has to reach the files before the client is dropped, or the next
            // run wouldn't find it.
            client.Until(() => Nucleus.isIdle, Patience);
        }
        Play(client =>
        {
            LogIn(client, "anna", "secret");
            EnterCity(client);
            Train(client, 2);
        }, "another");
        Play(client =>
        {
            EnterCity(client);
            // The 2 soldiers from the other device must be added to the 5 known here, although the
            // time stored here is later.
            Assert.Equal(7, Army(client));
        });
    }

    [Fact]
    public void A_log_in_on_another_device_ends_the_game_here_with_a_message()
    {
        using var client = Start();
        client.PlayAsGuest();
        // Takes over the name, password and id of the running client, so the server sees the same
        // player log in twice.
        var device = new Device(server.Port) { Name = client.Game.d.username, Password = client.Game.d.password, Uuid = client.Game.d.uuid };
        device.ShakeHands();
        device.LogIn();
        client.Game.d.timer = 9999;
        client.Until(() => client.Shows("maintenanceUI"), Patience);
        Assert.Equal(client.Game.lng.getText("multiLogin"), client.Game.r.maintenanceMsg);
    }

    [Fact]
    public void A_failure_just_before_the_city_opens_leads_back_to_the_start_screen()
    {
        using var client = Start();
        var display = client.UI.ctlNormal;
        // Without this object, opening the city fails on the client after the server has already
        // accepted the guest. It is kept in a variable so that the second attempt can succeed.
        client.UI.ctlNormal = null;
        client.Until(() => client.Shows("startUI/trialChoice"), Patience);
        client.Click("startUI/trialChoice");
        client.Until(() => client.Shows("startUI/trialChoice") && client.Shows("toaster"), Patience);
        Assert.Equal(client.Game.lng.getText("unknownError"), client.Text("toaster/toasterText"));
        // The loops of the half-opened game must have stopped, or they would go on working on a
        // city that isn't there.
        Assert.False(client.Game.enableFrameUpdate || client.Game.enableHeartbeat);

        client.UI.ctlNormal = display;
        client.Click("startUI/trialChoice");
        EnterCity(client);
    }

    /// <summary>The server's disk is already full when the game is started, or becomes full just after the game has reached the server.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_player_who_comes_back_while_the_server_cant_save_anything_sees_his_city_on_the_start_screen_and_can_try_again(bool reached)
    {
        var uuid = PlayOnce();
        if (!reached) Forbid(writing: true);
        using var client = Start();
        // The session must start even if the server couldn't save anything from the beginning, so
        // both cases pass this point. The pattern also simply fails to match while r is null.
        client.Until(() => client.Game.r is { sessionStarted: true }, Patience);
        // Matters only when the game has reached the server first; in the other case it repeats
        // what is already set.
        Forbid(writing: true);
        client.Until(() => client.Shows("startUI/accountRow0") && client.Shows("toaster"), Patience);
        Assert.Equal(client.Game.lng.getText("serviceUnavailable"), client.Text("toaster/toasterText"));
        Forbid(writing: false);
        client.Click("startUI/accountRow0");
        Assert.Equal(uuid, EnterCity(client));
    }

    /// <summary>A guest doesn't know his password, so without the list he could only begin another city.</summary>
    [Fact]
    public void A_player_who_is_logged_in_again_while_the_server_cant_save_anything_sees_his_city_on_the_start_screen_and_can_try_again()
    {
        using var client = Start();
        client.PlayAsGuest();
        var uuid = client.Game.d.uuid;
        // Opens a window first, so that the return to the start screen is tested with something
        // lying over the city.
        client.UI.setPopupUI(client.Find("shopEntranceUI"), "");
        Forbid(writing: true);
        client.Game.needReLogin = true;
        client.Until(() => client.Shows("startUI/accountRow0"), Patience);
        Forbid(writing: false);
        client.Click("startUI/accountRow0");
        Assert.Equal(uuid, EnterCity(client));
    }

    /// <summary>The player is logged in again in vain, chooses his other city, and closes the game at once, which stores everything that has changed.</summary>
    [Fact]
    public void Nothing_of_one_city_remains_when_the_player_opens_another()
    {
        var ben = "";
        Play(client => ben = Register(client, "ben"), "bens");
        using var client = Start();
        Register(client, "anna");
        client.Game.r.loginTest(Row.Of(("username", "ben"), ("password", "secret")));
        client.Until(() => client.Shows("startUI/accountRow1"), Patience);
        client.Click("startUI/accountRow0");
        EnterCity(client);
        // The rankings belong to the first city and arrive late. Without waiting for them there
        // would be nothing that could be left over.
        client.Until(() => client.Game.rankData is not null, Patience);
        Forbid(writing: true);
        client.Game.needReLogin = true;
        client.Until(() => client.Shows("startUI/accountRow1") && client.Shows("toaster"), Patience);
        Assert.Equal(client.Game.lng.getText("serviceUnavailable"), client.Text("toaster/toasterText"));
        client.Click("startUI/accountRow1");
        // Stores everything that counts as changed. If data of the first city were still in
        // memory, it would now land in the second city's folder.
        client.Game.d.writeChanges();
        Assert.Null(client.Game.rankData);
        // Only the account's own file may be there, since the second city itself has not been
        // loaded.
        Assert.Equal(["auth.db"], Directory.GetFiles(Path.Combine(folder.Path, "player", ben)).Select(Path.GetFileName));
    }

    /// <summary>Works like a full disk, except that the server can't even replace records with shorter ones.</summary>
    private void Forbid(bool writing) => server.World.Do(() => server.World.Store.Run($"PRAGMA query_only = {writing}"));

    [Fact]
    public void A_player_whose_first_heartbeat_is_refused_can_try_again()
    {
        using var client = Start();
        client.Until(() => client.Shows("startUI/trialChoice"), Patience);
        // The handler is replaced only after the start screen is there and before the log-in
        // begins, so it receives the first answer.
        client.Game.r.socketCallbackHandler = new RefusingServer { i = client.Game };
        client.Click("startUI/trialChoice");
        client.Until(() => client.Shows("startUI/accountRow0") && client.Shows("toaster"), Patience);
        Assert.Equal(client.Game.lng.getText("serviceUnavailable"), client.Text("toaster/toasterText"));
        // The handler refuses only once, so the second attempt gets the server's real answer.
        client.Click("startUI/accountRow0");
        EnterCity(client);
    }

    /// <summary>A folder in the place of the account file keeps the game from writing that file, as another program can.</summary>
    [Fact]
    public void A_player_whose_account_cant_be_stored_while_he_is_logged_in_again_comes_back_to_his_city()
    {
        using var client = Start();
        client.PlayAsGuest();
        // Keeps the present Game object, because the test later recognises the restart by the fact
        // that client.Game is another one.
        var (game, uuid, file) = (client.Game, client.Game.d.uuid, Path.Combine(client.Platform.DataFolder, "auth.db"));
        File.Delete(file);
        Directory.CreateDirectory(file);
        game.needReLogin = true;
        // The folder stays until the game has stopped its updates, so the attempt to store the
        // account surely meets it. Removing it lets the next attempt succeed.
        client.Until(() => !game.enableRUpdate, Patience);
        Directory.Delete(file);
        client.Until(() => client.Game != game, Patience);
        Assert.Equal(uuid, EnterCity(client));
    }

    /// <summary>An open window must not stay over the start screen.</summary>
    [Fact]
    public void A_player_whose_city_cant_open_after_he_is_logged_in_again_comes_back_to_it()
    {
        using var client = Start();
        client.PlayAsGuest();
        var (game, uuid) = (client.Game, client.Game.d.uuid);
        client.UI.setPopupUI(client.UI.inventoryUI, "");
        // The handler is set on the present game only. The city must open in the Game object that
        // replaces it.
        game.r.socketCallbackHandler = new DamagingServer { i = game };
        game.needReLogin = true;
        client.Until(() => client.Game != game, Patience);
        Assert.Equal(uuid, EnterCity(client));
        Assert.False(client.Shows("inventoryUI"));
    }

    /// <summary>Together with the answer to the first heartbeat, a part of the player's database disappears.</summary>
    private sealed class DamagingServer : SocketCallbackHandler
    {
        public override void heartbeatInitSucceeded(BSONObject result)
        {
            // The part is removed before the base method runs, so that the normal opening of the
            // city meets the damaged database.
            i.d.db.RemoveField("Buildings");
            base.heartbeatInitSucceeded(result);
        }
    }

    /// <summary>Turns the server's answer to the first heartbeat into a refusal.</summary>
    private sealed class RefusingServer : SocketCallbackHandler
    {
        private bool refused;

        public override void heartbeatInitSucceeded(BSONObject result)
        {
            // Overwrites the result before the base method sees it, so the game treats it like a
            // refusal from the server. The flag lets all later answers pass unchanged.
            if (!refused) result.Set(("request", "failed"), ("failReason", "serviceUnavailable"));
            refused = true;
            base.heartbeatInitSucceeded(result);
        }
    }

    /// <summary>Runs the program once, and closes it as the window's close button does.</summary>
    private void Play(Action<TestClient> run, string device = "player")
    {
        using var client = Start(device);
        run(client);
        // Finish must succeed within the limit, so each run also checks that the game can be
        // closed. It comes after the test's steps and before the client is disposed.
        Assert.True(client.Stage.Finish(Device.Patience));
    }

    /// <summary>Plays once as a new guest, and returns his id.</summary>
    private string PlayOnce(int soldiers = 0)
    {
        var uuid = "";
        Play(client =>
        {
            client.PlayAsGuest();
            uuid = client.Game.d.uuid;
            // With 0 soldiers the city stays as the server made it, which is enough for tests that
            // only need an account.
            if (soldiers > 0) Train(client, soldiers);
        });
        return uuid;
    }

    /// <summary>
    /// The device name chooses the folder: the same name continues with the files of the last run,
    /// and a new one acts as a fresh device.
    /// </summary>
    private TestClient Start(string device = "player") => new("en-GB", server: server, data: Path.Combine(folder.Path, device));

    /// <summary>Waits for the city, and returns the id of the player in it.</summary>
    private static string EnterCity(TestClient client)
    {
        // initFinished stays true while a city is open. After asking for a new log-in, a test has
        // to wait for the change first, or this returns the old city's player.
        client.Until(() => client.UI.initFinished, Patience);
        Assert.False(client.UI.waiting || client.Shows("startUI"));
        return client.Game.d.uuid;
    }

    private static string Register(TestClient client, string name, string password = "secret")
    {
        client.Until(() => client.Shows("startUI/registerChoice"), Patience);
        client.Click("startUI/registerChoice");
        client.Until(() => client.Text("registerUI/nationName") != "", Patience);
        Fill(client, "registerUI/userNameObj", name);
        Fill(client, "registerUI/passwordObj", password);
        client.Click("registerUI/registerBtn");
        return EnterCity(client);
    }

    private static void LogIn(TestClient client, string name, string password)
    {
        // Accepts a form that is already open, as it is after a wrong password. It doesn't wait
        // for the answer, so that callers can also test refusals.
        client.Until(() => client.Shows("startUI/loginChoice") || client.Shows("loginUI"), Patience);
        if (!client.Shows("loginUI")) client.Click("startUI/loginChoice");
        Fill(client, "loginUI/userNameObj", name);
        Fill(client, "loginUI/passwordObj", password);
        client.Click("loginUI/loginBtn");
    }

    /// <summary>Lets the game log in again with a password that the server refuses, as if the player had changed it on another device.</summary>
    private static void LoseAccount(TestClient client)
    {
        var database = client.Game.d;
        // Every copy that the client could log in with gets the outdated password: the player's
        // record, the open database, the account file and the list of accounts. If one were left
        // out, the game might still find the right password.
        database.db["playerInfo"].SetField("password", database.password = "outdated");
        database.writeAuthToFile();
        database.setDefaultAccount(database.uuid, database.username, database.password);
        client.Game.needReLogin = true;
    }

    private static void Fill(TestClient client, string field, string text)
    {
        // Empties the field first, because typing adds to the text that is already there, such as
        // a refused name. The click then directs the keys to this field.
        client.Find(field).Get<Engine.InputField>().Value = "";
        client.Click(field);
        client.Type(text);
    }

    private static void Train(TestClient client, int soldiers)
    {
        // Adds to the present number and doesn't replace it, so training 5 and then 2 gives 7.
        // setUnits tells the game about the change; the server gets it later.
        client.Game.d.db["units"]["cavalry"]["own"].IncNumber(soldiers);
        client.Game.sync.setUnits();
    }

    private static long Army(TestClient client) => client.Game.d.db["units"]["cavalry"]["own"].GetNumber();

    /// <summary>
    /// Reads the server's own record inside World.Do, so it shows what has really arrived, whatever
    /// the client believes.
    /// </summary>
    private long Stored(string uuid) => server.World.Do(() => server.World.Players.Find(uuid)["units"]["cavalry"]["own"].n);

    private void Copy(string from, string to)
    {
        Directory.CreateDirectory(Path.Combine(folder.Path, to));
        // Copies only the files directly in the folder, not those of further accounts in folders
        // below it. File.Copy throws if a file exists, so the target must be a new device.
        foreach (var file in Directory.GetFiles(Path.Combine(folder.Path, from))) File.Copy(file, Path.Combine(folder.Path, to, Path.GetFileName(file)));
        // The key lies beside the folder and not in it. Without it the copied account couldn't be
        // opened.
        File.Copy(Path.Combine(folder.Path, from + ".key"), Path.Combine(folder.Path, to + ".key"));
    }
}
