using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class HeartbeatTests : IDisposable
{
    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device device;

    public HeartbeatTests() => device = server.Guest();

    [Fact]
    public void Uploads_go_to_their_places_in_the_database()
    {
        device.Beat("""
            "money":{"curPoints":7,"maxPoints":8,"doubleUntil":0},"gem":3,"password":"stolen","withUnits":true,
            "scrolls":{"scroll1":{"lv1Count":5}},"scrollUpgrading":true,"scrollHarvestScrollID":"scroll1",
            "matchBattling":true,"interact":{"ubid":"b9","kingCoin":4},"playerItems":{"box1":2},"rtsMaxPopulation":9,
            "ENVersion":6,"buildings":{"palaceLv":2,"palaceNr":1},"resetMilitaryReduce":0,"units":[],"treasureNext":5,"councils":{"x":1},"newThemesField":7
            """);
        var player = device.LogIn();
        Assert.Equal("""{"curPoints":7,"maxPoints":8,"doubleUntil":0}""", player["playerInfo"]["money"].Print());
        Assert.Equal(3, player["playerInfo"]["gem"].n);
        Assert.Equal(device.Password, player["playerInfo"]["password"].str);
        Assert.False(player["playerInfo"].HasField("withUnits"));
        Assert.Equal(5, player["scrolls"]["scroll1"]["lv1Count"].n);
        Assert.True(player["scrolls"]["upgrading"].b);
        Assert.Equal("scroll1", player["scrolls"]["harvestScrollID"].str);
        Assert.True(player["battles"]["matchBattling"].b);
        Assert.Equal(("", 4), (player["interact"]["ubid"].str, player["interact"]["kingCoin"].n));
        Assert.Equal(2, player["playerInfo"]["items"]["box1"].n);
        Assert.Equal(9, player["playerInfo"]["rts"]["maxPopulation"].n);
        Assert.Equal(6, player["playerInfo"]["lngVersions"]["ENVersion"].n);
        Assert.Equal(2, player["buildings"]["palaceLv"].n);
        Assert.True(player["units"].HasField("navy"));
        Assert.NotEqual(5, player["playerInfo"]["treasureNext"].n);
        Assert.Equal((7, false), (player["playerInfo"]["newThemesField"].n, player["playerInfo"].HasField("councils")));
    }

    [Fact]
    public void A_report_is_sent_only_once_unless_the_very_same_heartbeat_is_repeated()
    {
        server.World.Do(() => server.World.Players.Find(device.Uuid).Report(new BSONObject("""{"urid":"r1","mode":"normal"}""")));
        var first = device.Beat("\"gem\":1");
        server.Now += 12_000;
        var again = device.Beat("\"gem\":1");
        Assert.Equal("r1", again["playerUpdate"]["newBattles"][0]["urid"].str);
        Assert.Equal(first["playerUpdate"]["newBattles"].Print(), again["playerUpdate"]["newBattles"].Print());
        Assert.Equal(server.Now, again["playerUpdate"]["serverTime"].n);
        Assert.Equal(0, device.Beat("\"gem\":2")["playerUpdate"]["newBattles"].Count);
        Assert.True(device.LogIn()["battles"]["defenseReports"][0]["handled"].b);
    }

    /// <summary>
    /// At first, the server can't store its reply, so it refuses the heartbeat. Then the reply gets lost. The next time, both happen in the opposite order: the
    /// device asks for a lost reply again, and the server can't store that it adds a new letter to it.
    /// </summary>
    [Fact]
    public void The_councils_record_is_sent_until_the_device_has_it()
    {
        Refuse(1, "reply");
        device.SendAndLeave(Heartbeat(1));
        Assert.Equal((true, false), (Answer(1).HasField("councilUpdate"), Answer(2).HasField("councilUpdate")));

        server.Change("council", "", static council => council.SetField("version", 99));
        device.SendAndLeave(Heartbeat(3));
        server.World.Do(() => server.World.Players.Find(device.Uuid).Send(new BSONObject("""{"msgType":"Gift","rewards":{"gem":5}}""")));
        Refuse(3, "mail");
        Assert.True(Answer(4).HasField("councilUpdate"));

        void Refuse(uint number, string unstored)
        {
            server.World.Do(() => server.World.Store.Run($"CREATE TRIGGER full BEFORE INSERT ON trees WHEN NEW.kind = '{unstored}' BEGIN SELECT RAISE(FAIL, 'full'); END"));
            Assert.Equal("failed", Answer(number)["request"].str);
            server.World.Do(() => server.World.Store.Run("DROP TRIGGER full"));
        }

        byte[] Heartbeat(uint number) => device.Request("ServiceHeartbeat", "\"playerData\":{}", number);
        BSONObject Answer(uint number) => Frame.Open(Frame.Split(device.Exchange(Heartbeat(number))).Secret, device.Key);
    }

    [Fact]
    public void After_a_log_in_the_reports_of_a_war_between_brotherhoods_tell_of_no_robbery()
    {
        server.World.Do(() => server.World.Players.Find(device.Uuid).Report(new BSONObject("""{"urid":"r1","mode":"broWar","oppLootMoney":500}""")));
        Assert.Equal(0, device.LogIn()["battles"]["defenseReports"][0]["oppLootMoney"].n);
    }

    [Fact]
    public void A_letter_that_waited_for_days_gets_a_date_recent_enough_for_devices_to_keep_it()
    {
        const long Day = 86_400_000;
        server.World.Do(() => server.World.Players.Find(device.Uuid).Send(new BSONObject("""{"msgType":"Gift","rewards":{"gem":5}}""")));
        server.Now += 5 * Day;
        Assert.Equal(server.Now - Day, device.Beat("\"gem\":1")["playerUpdate"]["messages"][0]["timeStamp"].n);
    }

    /// <summary>The device would delete them at once, and only the mark for new mail would remain.</summary>
    [Fact]
    public void A_brotherhoods_spoils_that_are_too_old_are_no_longer_sent()
    {
        server.World.Do(() => server.World.Players.Find(device.Uuid).Send(new BSONObject("""{"msgType":"BroCityRewards","rewards":{"timeSand":5}}""")));
        server.Now += 13 * Spans.Hour;
        Assert.False(device.Beat("\"gem\":1")["playerUpdate"]["newMsg"].b);
    }

    /// <summary>The player's machine slept before the reply came. His device belongs to the clients that don't number their requests.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_letter_isnt_too_old_if_its_heartbeat_is_repeated_days_later(bool reached)
    {
        server.World.Do(() => server.World.Players.Find(device.Uuid).Send(new BSONObject("""{"msgType":"Gift","rewards":{"gem":5}}""")));
        var heartbeat = device.Request("ServiceHeartbeat", "\"playerData\":{\"gem\":1}");
        if (reached) device.Exchange(heartbeat);
        else device.SendAndLeave(heartbeat);
        server.Now += 3 * Spans.Day;
        var update = Frame.Open(Frame.Split(device.Exchange(heartbeat)).Secret, device.Key)["playerUpdate"];
        Assert.Equal((server.Now, server.Now - Spans.Day), (update["serverTime"].n, Assert.Single(update["messages"].list)["timeStamp"].n));
    }

    [Fact]
    public void Losses_that_no_device_has_uploaded_yet_are_sent_again_to_the_next_device_that_opens_the_city()
    {
        Attack(0, 40);
        // Only 20 reports are sent. The first one of each kind also contains the losses of all older battles of that kind.
        var told = device.Beat("\"syncKeys\":{}")["playerUpdate"]["newBattles"];
        Assert.Equal((20, 40, 40), (told.Count, told.list.Sum(report => report["oppLootMoney"].n), told.list.Sum(report => report["defenderUnitsLost"]["navy"].n)));
        Assert.Equal(0, device.Beat("\"gem\":2,\"syncKeys\":{}")["playerUpdate"]["newBattles"].Count);

        // The game was killed before it could upload or even store the losses. It starts again, and later another device logs in.
        device.ShakeHands();
        Assert.Equal(20, Enter("\"gem\":3,\"syncKeys\":{}"));
        device.Beat("\"gem\":4,\"syncKeys\":{\"r39\":1}");
        Assert.All(device.LogIn()["battles"]["defenseReports"].list, report => Assert.True(report["handled"].b));
        Assert.Equal(19, Enter("\"gem\":5,\"syncKeys\":{}"));
        device.Beat($"\"gem\":6,\"syncKeys\":{{{string.Join(',', Enumerable.Range(0, 40).Select(at => $"\"r{at}\":1"))}}}");
        Assert.All(device.LogIn()["battles"]["defenseReports"].list, report => Assert.True(report["handled"].b));
        Assert.Equal(0, Enter("\"gem\":7,\"syncKeys\":{}"));

        int Enter(string data) => device.Ask("ServiceHeartbeat", $"\"playerData\":{{{data}}},\"brotherhoodData\":{{}},\"heartbeatInitSession\":\"{device.Session}\"")["playerUpdate"]["newBattles"].Count;
    }

    /// <summary>The game stored the losses of the first attack, and was killed before it could upload them. While the player was away, many more attacks followed.</summary>
    [Fact]
    public void Losses_that_the_device_has_deducted_arent_sent_again_with_those_of_later_attacks()
    {
        Attack(0, 1);
        Assert.Equal(1, device.Beat("\"syncKeys\":{}")["playerUpdate"]["newBattles"].Count);
        Attack(1, 40);
        Assert.Equal(40, device.Beat("\"syncKeys\":{\"r0\":1}")["playerUpdate"]["newBattles"].list.Sum(report => report["oppLootMoney"].n));
    }

    private void Attack(int first, int times) => server.World.Do(() =>
    {
        for (var at = first; at < first + times; at++)
            server.World.Players.Find(device.Uuid).Report(new BSONObject($$$"""{"urid":"r{{{at}}}","mode":"{{{(at % 3 == 0 ? "target" : "normal")}}}","oppLootMoney":1,"defenderUnitsLost":{"navy":1}}"""));
    });

    [Fact]
    public void A_message_is_sent_again_until_it_is_confirmed()
    {
        server.World.Do(() => server.World.Players.Find(device.Uuid).Send(new BSONObject("""{"msgType":"News","title":"t","content":"c"}""")));
        device.Beat("\"gem\":1");
        var message = device.Beat("\"gem\":2")["playerUpdate"]["messages"][0];
        device.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[\"{message["umid"].str}\"]");
        Assert.False(device.Beat("\"gem\":3")["playerUpdate"]["newMsg"].b);
    }

    /// <summary>The device gets a letter and a hidden prize, and then logs in again, so that it has neither. Only now does its late confirmation arrive.</summary>
    [Fact]
    public void A_message_isnt_lost_if_the_device_logs_in_again_before_its_confirmation_arrives()
    {
        server.World.Do(() =>
        {
            foreach (var message in new[] { """{"msgType":"News"}""", """{"hide":1,"rewards":{"gem":5}}""" }) server.World.Players.Find(device.Uuid).Send(new BSONObject(message));
        });
        var told = device.Beat("\"gem\":1")["playerUpdate"]["messages"].list.Select(static message => $"\"{message["umid"].str}\"").ToList();
        device.LogIn();
        for (var times = 0; times < 2; times++)
        {
            device.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[{string.Join(',', told)}]");
            Assert.Equal(times == 0 ? 2 : 0, device.Beat($"\"gem\":{times + 2}")["playerUpdate"]["messages"].Count);
        }
    }

    /// <summary>
    /// A hidden message can bring soldiers home. The device adds them and uploads the message's key. The key alone has to count as a confirmation, because the
    /// device forgets the key after a day: if the server sent the message again later, the soldiers would come home twice.
    /// </summary>
    [Fact]
    public void A_hidden_message_that_brings_soldiers_home_is_sent_again_until_an_upload_contains_its_key()
    {
        server.World.Do(() => server.World.Players.Find(device.Uuid).Send(new BSONObject("""{"hide":1,"syncKey":"home","reduceData":{"units":{"navy":{"own":-5}}}}""")));
        for (var gem = 1; gem < 3; gem++) Assert.Equal("home", device.Beat($"\"gem\":{gem}")["playerUpdate"]["messages"][0]["syncKey"].str);
        Assert.False(device.Beat("\"units\":{\"navy\":{\"own\":5}},\"syncKeys\":{\"home\":1}")["playerUpdate"]["newMsg"].b);
        Assert.False(device.Beat("\"syncKeys\":{}")["playerUpdate"]["newMsg"].b);
    }

    [Fact]
    public void Other_devices_get_mail_and_hidden_rewards_until_an_upload_contains_them()
    {
        server.World.Do(() =>
        {
            var player = server.World.Players.Find(device.Uuid);
            player.Send(new BSONObject("""{"msgType":"Gift","rewards":{"gem":10}}"""));
            player.Send(new BSONObject("""{"hide":1,"rewards":{"gem":7}}"""));
        });
        var messages = device.Beat("\"gem\":1")["playerUpdate"]["messages"].list.ToDictionary(message => message.HasField("hide") ? "hidden" : "mail", message => message["umid"].str);
        device.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[\"{messages["mail"]}\",\"{messages["hidden"]}\"]");
        Assert.False(device.Beat("\"gem\":2")["playerUpdate"]["newMsg"].b);

        // The game was killed before it reported what it had received.
        var mailbox = device.LogIn()["interact"]["messages"];
        Assert.Equal((1, messages["mail"], false), (mailbox.Count, mailbox[0]["umid"].str, mailbox[0]["rewardClaimed"].b));
        Assert.Equal([messages["hidden"]], device.Beat("\"gem\":3")["playerUpdate"]["messages"].list.Select(message => message["umid"].str));

        device.Beat($"\"gem\":20,\"syncKeys\":{{\"{messages["hidden"]}\":1,\"{messages["mail"]}\":1}}");
        Assert.Equal(0, device.LogIn()["interact"]["messages"].Count);
        Assert.False(device.Beat("\"gem\":21")["playerUpdate"]["newMsg"].b);
    }

    [Fact]
    public void The_account_belongs_to_the_device_that_logged_in_last()
    {
        var second = new Device(server.Port) { Uuid = device.Uuid, Password = device.Password, Name = device.Name };
        second.ShakeHands();
        second.LogIn();
        Assert.Equal("multiLogin", device.Beat("\"gem\":1")["failReason"].str);
        Assert.Equal("success", second.Beat($"\"lastServerTime\":{server.Now + 5000}")["request"].str);

        // The first device's data is out of date, so it has to fetch everything.
        Assert.Equal("""{"needResync":1}""", device.Ask("ServiceHeartbeat",
            $"\"playerData\":{{\"lastServerTime\":{server.Now + 1000}}},\"heartbeatInitSession\":\"{device.Session}\"").Print());
    }

    /// <summary>If the game's folder is copied to another computer, the city goes on in both copies of the world.</summary>
    [Fact]
    public void A_copy_of_the_city_that_has_grown_less_never_replaces_it_even_if_it_was_played_last_and_a_letter_says_so()
    {
        device.Beat($"\"prestige\":500,\"gem\":70,\"lastServerTime\":{server.Now + 1000}");
        foreach (var experience in new[] { 498, 499 }) Assert.Equal("""{"needResync":1}""", Enter(experience).Print());
        Assert.Equal(70, device.LogIn()["playerInfo"]["gem"].n);
        Assert.Equal("LesserCopy", Assert.Single(Enter(500)["playerUpdate"]["messages"].list)["msgType"].str);
        Assert.Equal(9, device.LogIn()["playerInfo"]["gem"].n);

        BSONObject Enter(int experience) => device.Ask("ServiceHeartbeat",
            $"\"playerData\":{{\"prestige\":{experience},\"gem\":9,\"lastServerTime\":{server.Now + 5000}}},\"brotherhoodData\":{{}},\"heartbeatInitSession\":\"{device.Session}\"");
    }

    [Fact]
    public void A_battle_report_that_no_device_has_handled_comes_with_the_next_log_in_but_only_once()
    {
        var rival = device.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys[0];
        device.Beat("""
            "lastServerTime":1,"units":{"lightInfantry":{"own":50,"unitPhase":1,"atk":20,"health":100}}
            """);
        var urid = device.Ask("ServiceBattle", $"\"mode\":\"normal\",\"defenderID\":\"{rival}\"")["battleFinale"]["urid"].str;

        var next = new Device(server.Port) { Uuid = device.Uuid, Password = device.Password, Name = device.Name };
        next.ShakeHands();
        Assert.Equal("""{"needResync":1}""", Enter(next, "\"lastServerTime\":2,\"gem\":77").Print());
        var player = next.LogIn();
        var report = Assert.Single(player["battles"]["attackReports"].list);
        Assert.Equal((urid, false, 77), (report["urid"].str, report["handled"].b, player["playerInfo"]["gem"].n));
        Assert.Equal("success", Enter(next, "\"lastServerTime\":3")["request"].str);
        next.Beat($"\"syncKeys\":{{\"{urid}\":4}}");
        Assert.Equal("multiLogin", device.Ask("ServiceBattle", $"\"mode\":\"normal\",\"defenderID\":\"{rival}\"")["failReason"].str);

        next.ShakeHands();
        Assert.Equal("success", Enter(next, "\"lastServerTime\":5")["request"].str);

        static BSONObject Enter(Device device, string data) =>
            device.Ask("ServiceHeartbeat", $"\"playerData\":{{{data}}},\"brotherhoodData\":{{}},\"heartbeatInitSession\":\"{device.Session}\"");
    }

    /// <summary>A sync record says what the player has spent, and which soldiers he has sent away.</summary>
    [Theory]
    [InlineData("""{"resource":{"money":500,"material":30000},"gem":40}""", "money", 19500, "material", 0)]
    [InlineData("""{"tsCost":100,"units":{"navy":{"own":5}},"resource":{"money":-5,"location":3}}""", "timeSand", 9900, "money", 20000)]
    public void A_sync_record_is_subtracted_once(string reduction, string one, long left, string other, long otherLeft)
    {
        for (var i = 0; i < 2; i++) device.Ask("ServiceUploadSyncData", $"\"syncKey\":\"k\",\"reduceData\":{reduction}");
        var info = device.LogIn()["playerInfo"];
        Assert.Equal((left, otherLeft), (info[one]["curPoints"].n, info[other]["curPoints"].n));
    }

    [Fact]
    public void If_an_upload_already_contains_a_sync_record_its_soldiers_march_but_arent_subtracted_again()
    {
        device.Beat("""
            "units":{"navy":{"own":5}},"syncKeys":{"k":1}
            """);
        device.Ask("ServiceUploadSyncData", """
            "syncKey":"k","reduceData":{"units":{"navy":{"own":3}},"gem":40}
            """);
        var player = device.LogIn();
        Assert.Equal((5, 100), (player["units"]["navy"]["own"].n, player["playerInfo"]["gem"].n));
        Assert.Equal(3, server.World.Players.Find(device.Uuid)["away"]["Arenas"]["units"]["navy"].n);
    }

    /// <summary>
    /// The game reports each purchase in an upload and also separately, with the number of gems that are left. If the upload arrives first, the server must
    /// ignore that number: it may include gems from a letter that no upload has reported as claimed. Reports about VIP points are always ignored.
    /// </summary>
    [Fact]
    public void Neither_a_purchase_that_an_upload_already_contains_nor_a_report_about_VIP_points_changes_anything()
    {
        device.Beat("""
            "gem":40,"vip":{"currentPoints":3},"syncKeys":{"purchase":1}
            """);
        device.Ask("ServiceUpdateGem", "\"syncKey\":\"purchase\",\"usedGem\":60,\"gem\":47");
        device.Ask("ServiceUpdateVIPPoints", "\"currentPoints\":5");
        var info = device.LogIn()["playerInfo"];
        Assert.Equal((40, 3), (info["gem"].n, info["vip"]["currentPoints"].n));
    }

    public void Dispose() => server.Dispose();
}
