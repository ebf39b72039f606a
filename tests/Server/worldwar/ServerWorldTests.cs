/*
 * Runs battles, rewards, raids, chat and brotherhood wars against a test server, with a guest's
 * device sending the same kind of JSON requests that a game would. Each test prepares the world
 * through the server object, asks a service as the player, and then checks the reply or what a
 * later heartbeat or login returns. The server's clock is set by hand, so hours pass only when a
 * test adds milliseconds to it. Many steps depend on order: a war must be matched and then
 * followed by a heartbeat before anyone can fight in it, and changes in the world show up in the
 * heartbeat after a jump in time.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Battles, and what happens in the world while time passes.</summary>
[Collection(ClientTrees.Name)]
public sealed class ServerWorldTests : IDisposable
{
    /// <summary>
    /// In milliseconds, the unit of the server's clock: 60 * 60 * 1000.
    /// </summary>
    private const long Hour = 3_600_000;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;

    /// <summary>
    /// xUnit creates a new instance for each test case, so every case, including each row of a
    /// theory, has its own server and its own guest. The field initializer has already created the
    /// server when this runs.
    /// </summary>
    public ServerWorldTests() => player = server.Guest();

    [Theory]
    [InlineData("normal")]
    [InlineData("normal", true)]
    [InlineData("target")]
    [InlineData("arena")]
    [InlineData("campaign")]
    [InlineData("broWar")]
    public void The_server_fights_each_kind_of_battle_and_knows_which_reports_the_device_has_handled(string mode, bool nationsAtWar = false)
    {
        // A war battle needs a brotherhood and a matched enemy. The match alone only gives the war
        // status 1. The heartbeat after this block brings it to 2, so it has to come before the
        // attack.
        if (mode == "broWar")
        {
            player.Found("Oak");
            player.Ask("ServiceBrotherhoodRandomMatch");
        }
        player.Beat("");
        server.Arm(player, Army(400));
        // Only a campaign battle keeps "ai" and describes its opponent in the request, here with
        // 20 ships against the player's 400. The other modes name a player whom the server knows
        // and send an empty description.
        var (id, opponent) = ("ai", "{}");
        if (mode == "broWar") id = player.Ask("ServiceBrotherhoodRandomMemberMatch", "\"memberRank\":1,\"memberCount\":1")["oppPlayers"].keys[0];
        else if (mode == "campaign") opponent = $$$"""{"playerInfo":{"username":"Hannibal","battleID":"battle3"},{{{Army(20)}}}}""";
        else if (mode == "arena") id = player.Ask("ServiceArenaMatch")["oppPlayers"]["matchData"].keys[^1];
        else id = server.Weakest(player);
        if (mode == "target") server.Revenge(player, on: id);
        var reply = player.Ask("ServiceBattle", $$"""
            "mode":"{{mode}}","attackerID":"{{player.Uuid}}","defenderID":"{{id}}","defenderRaw":{{opponent}},"moneyReduce":100,"materialReduce":100,
            "isNationWarTarget":{{(nationsAtWar ? "true" : "false")}},"honorStage":"1","isBroRevenge":false,"estimateScrolls3":["scroll1"],"estimateItems3":["item2"]
            """);
        var report = reply["battleFinale"];
        Assert.Equal((mode, id, 3), (report["mode"].str, report["oppID"].str, report["stars"].n));
        // Only the arena gives no loot. In the other modes exactly one scroll and some money are
        // won.
        Assert.Equal(mode == "arena" ? 0 : 1, report["lootScrolls"].Count);
        Assert.Equal(mode != "arena", report["oppLootMoney"].n > 0);
        // The pattern is false for a missing value as well as for an empty one, so outside a war
        // either is accepted.
        Assert.Equal(mode == "broWar", report["oppUBID"]?.str is { Length: > 0 });
        Assert.Equal(mode == "arena", reply.HasField("oppPlayers"));
        Assert.InRange(report["unitsLost"]["navy"].n, 0, 400);

        var honor = player.Beat("\"gem\":1")["playerUpdate"]["battles"]["gloryMedals"].n;
        // The guest starts without medals, so the total equals what this single battle brought.
        // Arena and campaign battles leave it at 0.
        Assert.Equal(mode is "arena" or "campaign" ? 0 : report["attackerHonorInc"].n, honor);
        Assert.False(Filed()["handled"].b);
        // Sending the report's urid as a sync key is what marks it as handled. Until then, each
        // login returns it as unhandled.
        player.Beat($"\"syncKeys\":{{\"{report["urid"].str}\":1}}");
        Assert.True(Filed()["handled"].b);

        // Logs in again on each call, so it sees the server's current record and not an earlier
        // reply. It also fails unless exactly one report is filed.
        BSONObject Filed() => Assert.Single(player.LogIn()["battles"]["attackReports"].list);
    }

    [Fact]
    public void The_server_accepts_a_battle_result_from_a_device_only_for_a_newcomers_first_battle()
    {
        // The repeated "a" and the later "b" must both be ignored: the medals stay at 10, not 20
        // or 30, and only "a" is filed. It counts as handled at once, unlike a battle that the
        // server fights.
        foreach (var battle in new[] { "a", "a", "b" })
            player.Ask("ServiceUploadMatchBattleFinale", $"\"battleFinale\":{{\"urid\":\"{battle}\",\"mode\":\"normal\",\"stars\":3,\"attackerHonorInc\":10}}");
        Assert.Equal(10, player.Beat("\"gem\":1")["playerUpdate"]["battles"]["gloryMedals"].n);
        var filed = Assert.Single(player.LogIn()["battles"]["attackReports"].list);
        Assert.Equal(("a", true), (filed["urid"].str, filed["handled"].b));
    }

    [Fact]
    public void A_beaten_computer_player_rests_for_an_hour()
    {
        server.Arm(player, Army(400));
        var id = Offered().First(id => server.World.Do(() => server.World.Players.Find(id)) is { IsComputer: true });
        Assert.Equal("success", Attack(id, "normal")["request"].str);
        Assert.Equal("failed", Attack(id, "normal")["request"].str);
        Assert.DoesNotContain(id, Offered());
        // The clock stands still between the requests above, so this is exactly one hour after the
        // defeat, and that is already enough.
        server.Now += Hour;
        Assert.Contains(id, Offered());
        Assert.Equal("success", Attack(id, "normal")["request"].str);
    }

    [Fact]
    public void A_computer_player_who_is_beaten_in_a_newcomers_first_battle_rests_too()
    {
        var id = Offered().First(id => server.World.Do(() => server.World.Players.Find(id)) is { IsComputer: true });
        // The opponent's ID in the uploaded report is the only link to the computer player, since
        // the server doesn't fight this battle itself.
        player.Ask("ServiceUploadMatchBattleFinale", $"\"battleFinale\":{{\"urid\":\"a\",\"mode\":\"normal\",\"stars\":3,\"attackerHonorInc\":10,\"oppID\":\"{id}\"}}");
        Assert.DoesNotContain(id, Offered());
    }

    private List<string> Offered() => [.. player.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys];

    [Fact]
    public void A_mission_rewards_its_best_player_once()
    {
        player.Beat("");
        server.World.Do(() =>
        {
            var council = server.World.Store.Find("council", "");
            // Opens the mission for 24 hours from now. The jump of 25 hours further down ends it.
            council["current"]["policies"].SetField("policy4", new BSONObject($"{{\"status\":1,\"funcNum\":2,\"funcStart\":{server.Now},\"funcEnd\":{server.Now + 24 * Hour}}}"));
            server.World.Store.Keep("council", "", council);
        });
        // Here, the server records 10 bets with gems, each worth 2 points. Anything more that the device claims doesn't count.
        server.Credit(player.Uuid, "gem", 10);
        player.Ask("ServiceUploadMissionPoints", "\"missionPoints\":{\"points\":5000,\"playerMission\":1,\"nationMission\":1}");
        player.Ask("ServiceUploadMissionPoints", "\"missionPoints\":{\"points\":5000,\"deed\":\"bet\",\"kind\":\"gem\",\"times\":5000,\"playerMission\":1,\"nationMission\":1}");
        server.World.Do(() =>
        {
            Assert.Equal(20, server.World.Missions.Points("player", player.Uuid));
            // Together with the 20 points from the bets, this makes exactly 5000, the score
            // expected in the ranking.
            server.World.Missions.Add("player", player.Uuid, 4980);
        });
        var ranks = player.Ask("ServiceGetMissionRanks");
        Assert.Equal((player.Name, 5000), (ranks["missionPlayerRank"][0]["username"].str, ranks["missionPlayerRank"][0]["score"].n));
        // Here, only the players' mission is running, not the nations' mission.
        Assert.DoesNotContain(ranks["missionNationRank"].list, nation => nation["score"].n >= 5000);
        Assert.False(player.Beat("\"gem\":0")["playerUpdate"]["newMsg"].b);

        server.Now += 25 * Hour;
        player.Beat("\"gem\":1");
        // The rewards are read from the second heartbeat after the end. The count of 1 shows that
        // the best player isn't rewarded again.
        var messages = player.Beat("\"gem\":2")["playerUpdate"]["messages"];
        Assert.Equal(("1", 90), (messages[0]["rank"].str, messages[0]["rewards"]["gem"].n));
        Assert.Equal(1, messages.Count);
    }

    [Fact]
    public void A_city_without_a_shield_is_raided_sooner_or_later()
    {
        player.Beat("\"buildings\":{\"palaceLv\":3}");
        server.Arm(player, Army(200));
        server.Now += 17 * Hour;
        var report = player.Beat("\"gem\":1")["playerUpdate"]["newBattles"][0];
        // The report is written from the attacker's side, so the raided player appears as the
        // opponent.
        Assert.Equal((player.Uuid, "normal", false), (report["oppID"].str, report["mode"].str, report["handled"].b));
        Assert.Equal(player.Name, report["defenderName"].str);

        // The shield lasts 48 hours, so it still holds after the next 17.
        player.Ask("ServiceProtect", "\"mode\":\"start\",\"addHours\":48");
        server.Now += 17 * Hour;
        Assert.Equal(0, player.Beat("\"gem\":2")["playerUpdate"]["newBattles"].Count);
    }

    [Fact]
    public void Computer_players_talk_when_somebody_listens()
    {
        using var client = new TcpClient();
        client.Connect(IPAddress.Loopback, server.Server.Addresses.Chat);
        var stream = client.GetStream();
        stream.ReadTimeout = (int)Device.Patience.TotalMilliseconds;
        var subscription = Gzip.Pack(Encoding.UTF8.GetBytes($"{{\"Type\":\"Cmd\",\"Cmd\":\"Sub\",\"GID\":\"World\",\"Channel\":\"World\",\"SenderID\":\"{player.Uuid}\"}}"));
        // A frame starts with its length in four bytes, the highest first. Only the last byte is
        // filled here, so the packed message must not exceed 255 bytes.
        stream.Write([0, 0, 0, (byte)subscription.Length, .. subscription]);
        // The history arrives first and has to be read here, or it would be mistaken for the new
        // message below.
        Assert.Equal("MsgHistory", Next()["Type"].str);
        player.Beat("");
        server.Now += 5 * 60_000;
        player.Beat("\"gem\":1");
        var message = Next();
        Assert.NotEqual("", message["Content"].str);
        Assert.NotEqual(player.Name, message["SenderName"].str);

        BSONObject Next() => new(Encoding.UTF8.GetString(Gzip.Unpack(Wire.Read(stream).Result[Frame.LengthSize..], 1 << 20)));
    }

    [Fact]
    public void Two_brotherhoods_fight_for_a_day()
    {
        player.Found("Oak");
        Assert.Equal(1, player.Ask("ServiceBrotherhoodRandomMatch")["brotherhood"]["warStatus"].n);
        var war = player.Beat("")["brotherhoodUpdate"]["brotherhood"];
        Assert.Equal((2, 3), (war["warStatus"].n, war["members"][player.Uuid]["chanceLeft"].n));

        var enemy = player.Ask("ServiceBrotherhoodRandomMemberMatch", "\"memberRank\":1,\"memberCount\":1")["oppPlayers"].keys[0];
        // The opponent offered for a fight must belong to the brotherhood that the war was matched
        // with.
        Assert.Contains(enemy, war["oppBro"]["members"].keys);
        server.Arm(player, Army(400));
        Assert.Equal(3, Attack(enemy, "broWar")["battleFinale"]["stars"].n);
        // What a device claims doesn't count.
        player.Ask("ServiceUploadBrotherhoodBattleFinale", $"\"battleFinale\":{{\"urid\":\"w\",\"mode\":\"broWar\",\"stars\":3,\"oppID\":\"{enemy}\"}}");

        server.Now += 24 * Hour;
        war = player.Beat("\"gem\":1")["brotherhoodUpdate"]["brotherhood"];
        Assert.Equal(0, war["warStatus"].n);
        // The three points come from the three stars of the battle that the server fought. If the
        // uploaded claim counted too, there would be more.
        Assert.Equal(3, war["warReports"][0]["proBro"]["proPoints"].n);
    }

    [Fact]
    public void Nobody_gets_around_a_shield_or_attacks_more_than_three_times_in_a_brotherhood_war()
    {
        var other = server.Guest();
        other.Ask("ServiceProtect", "\"mode\":\"start\",\"addHours\":8");
        server.Arm(player, Army(400));
        // An empty or unknown mode must not get past the shield any more than a real one.
        foreach (var mode in new[] { "normal", "target", "broWar", "", "anything" }) Assert.Equal("verificationFailed", Attack(other.Uuid, mode)["failReason"].str);

        player.Found("Oak");
        player.Ask("ServiceBrotherhoodRandomMatch");
        player.Beat("\"gem\":1");
        var enemy = player.Ask("ServiceBrotherhoodRandomMemberMatch", "\"memberRank\":1,\"memberCount\":1")["oppPlayers"].keys[0];
        // Now the player is in a war, but the shielded guest still can't be attacked by calling it
        // a war battle.
        Assert.Equal("verificationFailed", Attack(other.Uuid, "broWar")["failReason"].str);
        // Three attacks use up the three chances that a member has in a war, so the fourth is
        // refused although the enemy is the same.
        for (var i = 0; i < 3; i++) Assert.Equal("success", Attack(enemy, "broWar")["request"].str);
        Assert.Equal("verificationFailed", Attack(enemy, "broWar")["failReason"].str);
    }

    public void Dispose() => server.Dispose();

    /// <summary>
    /// Sends only the mode and the defender. The attacker is the player whose device asks, with the
    /// fleet that the server was given before.
    /// </summary>
    private BSONObject Attack(string id, string mode) => player.Ask("ServiceBattle", $"\"mode\":\"{mode}\",\"defenderID\":\"{id}\"");

    /// <summary>
    /// Returns a JSON fragment without outer braces, so that it also fits inside the campaign
    /// opponent's object. With three dollar signs, only triple braces insert a value, and the
    /// double braces at the end stay as text.
    /// </summary>
    private static string Army(int ships) => $$$"""
        "units":{"navy":{"own":{{{ships}}},"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
        """;
}
