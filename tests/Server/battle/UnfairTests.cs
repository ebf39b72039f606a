using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Cheaters gain nothing, and cost others no more than a fair battle would.</summary>
[Collection(ClientTrees.Name)]
public sealed class UnfairTests : IDisposable
{
    private const int Soldiers = 100, Money = 10_000;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device victim, raider;
    private int beats;

    public UnfairTests()
    {
        (victim, raider) = (server.Guest(), server.Guest());
        server.Arm(raider, "\"units\":{\"navy\":{\"own\":400,\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        Upload(victim, Soldiers, Money);
        server.World.Do(() => server.World.Players.Find(victim.Uuid)["battles"].SetField("protectUntil", 0));
    }

    public void Dispose() => server.Dispose();

    /// <summary>The victim's device can learn of the attacks in different ways, but the losses must always be the same.</summary>
    [Theory]
    [InlineData("heartbeat")]
    [InlineData("log-in")]
    [InlineData("log-in that ends at once")]
    [InlineData("restart before the next upload")]
    public void What_attackers_take_is_deducted_immediately_but_never_twice(string way)
    {
        server.Arm(raider, "\"units\":{\"lightInfantry\":{\"own\":60,\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        var reports = Enumerable.Range(0, 5).Select(_ => server.Fight(raider, victim.Uuid, "normal")).ToList();
        var left = (Soldiers - reports.Sum(report => report["defenderUnitsLost"]["lightInfantry"]?.n ?? 0), Money - reports.Sum(report => report["oppLootMoney"].n));
        Assert.InRange(left.Item1, 1, Soldiers - 5);
        Assert.InRange(left.Item2, 1, Money - 5);
        Assert.Equal(left, Stored());

        if (way.StartsWith("log-in"))
        {
            var next = new Device(server.Port) { Uuid = victim.Uuid, Name = victim.Name, Password = victim.Password };
            next.ShakeHands();
            var database = next.LogIn();
            Assert.Equal(left, Of(database["playerInfo"], database["units"]));
            Assert.All(database["battles"]["defenseReports"].list, report => Assert.True(report["handled"].b));
            Assert.Equal(5, database["battles"]["defenseReports"].Count);
            if (way == "log-in")
            {
                Assert.Equal(0, Upload(next, left.Item1, left.Item2, database["playerInfo"]["syncKeys"].Print(), enters: true).Count);
                Assert.Equal(left, Stored());
                return;
            }
            // The first device plays on, and hasn't heard of the attacks.
            victim.ShakeHands();
        }
        var told = Upload(victim, Soldiers, Money, enters: way != "heartbeat");
        Assert.Equal(left, Stored());
        Assert.Equal(5, told.Count);
        if (way.StartsWith("restart"))
        {
            victim.ShakeHands();
            Assert.Equal(5, Upload(victim, Soldiers, Money, enters: true).Count);
            Assert.Equal(left, Stored());
        }
        Assert.Equal(0, Upload(victim, left.Item1, left.Item2, Row.Each(told.list.Select(report => report["urid"].str), _ => 1).Print()).Count);
        Assert.Equal(left, Stored());
    }

    /// <summary>
    /// Each attempt at revenge for a fellow member earns coins. The brotherhood notes it, so that nobody tries twice. But it can't note what somebody does who has
    /// just left it, and he could come back and try again. The raider, too, may have changed his brotherhood since the avenger found him.
    /// </summary>
    [Fact]
    public void Nobody_takes_revenge_for_a_brotherhood_that_he_has_left_or_on_one_of_its_members()
    {
        var (avenger, oak) = (server.Guest(), victim.Found("Oak"));
        avenger.Apply(oak);
        victim.Accept(avenger.Uuid);
        var raid = server.Fight(raider, victim.Uuid, "normal")["urid"].str;
        victim.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"wanted\",\"wantedItem\":{{\"urid\":\"{raid}\"}}");
        server.World.Do(() => server.World.Players.Find(raider.Uuid)["battles"].SetField("protectUntil", 0));
        server.Arm(avenger, "\"units\":{\"navy\":{\"own\":1,\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        Assert.NotNull(avenger.Ask("ServiceTargetMatch", $"\"targetUUID\":\"{raider.Uuid}\",\"urid\":\"{raid}\",\"isBroRevenge\":true")["targetPlayer"]);
        avenger.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        Assert.Equal("verificationFailed", Avenge()["failReason"]?.str);
        avenger.Apply(oak);
        victim.Accept(avenger.Uuid);
        raider.Apply(oak);
        victim.Accept(raider.Uuid);
        Assert.Equal("verificationFailed", Avenge()["failReason"]?.str);
        raider.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        Assert.NotNull(Avenge()["battleFinale"]);

        BSONObject Avenge() => avenger.Ask("ServiceBattle", $"\"mode\":\"target\",\"defenderID\":\"{raider.Uuid}\",\"isBroRevenge\":true,\"broURID\":\"{raid}\"");
    }

    /// <summary>
    /// Two members find the raider before either of them attacks, and their changed devices say that they avenge a different raid. A whole brotherhood could otherwise
    /// rob him for a single raid, and each member as often as he likes.
    /// </summary>
    [Theory, InlineData(1, "success"), InlineData(4000, "failed")]
    public void Members_take_revenge_only_once_each_and_not_after_the_first_victory(int soldiers, string second)
    {
        var (avengers, oak) = (new[] { server.Guest(), server.Guest() }, victim.Found("Oak"));
        foreach (var avenger in avengers)
        {
            avenger.Apply(oak);
            victim.Accept(avenger.Uuid);
            server.Arm(avenger, $"\"units\":{{\"navy\":{{\"own\":{soldiers},\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}}}");
        }
        var raid = server.Fight(raider, victim.Uuid, "normal")["urid"].str;
        victim.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"wanted\",\"wantedItem\":{{\"urid\":\"{raid}\"}}");
        Assert.All(avengers, avenger => Assert.NotNull(Search(avenger)["targetPlayer"]));
        Assert.Equal(["success", second], avengers.Select(avenger =>
            avenger.Ask("ServiceBattle", $"\"mode\":\"target\",\"defenderID\":\"{raider.Uuid}\",\"isBroRevenge\":true,\"broURID\":\"none\"")["request"].str));
        Assert.All(avengers, avenger => Assert.Equal("verificationFailed", Search(avenger)["failReason"]?.str));

        BSONObject Search(Device avenger) => avenger.Ask("ServiceTargetMatch", $"\"targetUUID\":\"{raider.Uuid}\",\"urid\":\"{raid}\",\"isBroRevenge\":true");
    }

    /// <summary>The disk is full. Otherwise, the player would later read that somebody else was faster, and nobody could attack his opponent for hours.</summary>
    [Fact]
    public void An_attack_that_cant_be_stored_counts_as_no_attack()
    {
        server.World.Do(() =>
        {
            server.World.Store.Keep("offer", raider.Uuid, Row.Of(("normal" + victim.Uuid, server.Now.Value + 60_000)));
            server.World.Store.Run("CREATE TRIGGER full BEFORE INSERT ON trees WHEN NEW.kind = 'defenseReports' BEGIN SELECT RAISE(FAIL, 'full'); END");
        });
        Assert.Equal("serviceUnavailable", Attack(victim.Uuid, "normal")["failReason"]?.str);
        server.World.Do(() => server.World.Store.Run("DROP TRIGGER full"));
        Assert.Equal("success", Attack(victim.Uuid, "normal")["request"].str);
    }

    [Fact]
    public void Players_can_attack_only_opponents_who_were_offered_and_only_as_fast_as_a_person_could()
    {
        using var log = new LogLines();
        foreach (var mode in new[] { "normal", "target", "arena", "broWar" })
            for (var times = 0; times < 20; times++) Assert.Equal("verificationFailed", Attack(victim.Uuid, mode)["failReason"].str);
        Assert.Equal("verificationFailed", raider.Ask("ServiceTargetMatch", $"\"targetUUID\":\"{victim.Uuid}\",\"urid\":\"any\",\"isRevenge\":true")["failReason"].str);
        Assert.Equal((Soldiers, Money), Stored());
        Assert.Single(log.Infos, line => line.Contains(raider.Name) && line.Contains("weren't offered"));

        var won = 0;
        for (var search = 0; search < 10; search++)
            foreach (var id in raider.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys.SkipLast(1))
                if (Attack(id, "normal")["request"].str == "success") won++;
        Assert.InRange(won, 5, 8);
        server.Now += 60_000;
        Assert.Equal("success", Attack(raider.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys[0], "normal")["request"].str);
    }

    /// <summary>A machine that has just woken up still shows the opponents whom it showed before it fell asleep.</summary>
    [Fact]
    public void An_attack_on_an_opponent_who_was_offered_long_ago_is_refused_but_isnt_reported_as_cheating()
    {
        using var log = new LogLines();
        var opponent = raider.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys[0];
        server.Now += 3_600_000;
        Assert.Equal("verificationFailed", Attack(opponent, "normal")["failReason"]?.str);
        Assert.Empty(log.Infos);
    }

    /// <summary>The device claims that orders have taken soldiers who never existed. It names one order when it attacks, and the other when it reports who is in the camp.</summary>
    [Fact]
    public void An_order_brings_nobody_more_soldiers()
    {
        const string Soldier = "\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50";
        server.Arm(raider, $"\"units\":{{\"lightInfantry\":{{\"own\":1,{Soldier}}}}}");
        var orders = string.Join(',', new[] { "attack", "report" }.Select(key => $"\"{key}\":{{\"command\":\"any\",\"request\":{{}},\"takes\":{{\"units\":{{\"lightInfantry\":{{\"own\":100000}}}}}},\"at\":{server.Now}}}"));
        raider.Beat($"\"gem\":{++beats},\"orders\":{{{orders}}}");
        Assert.Equal(0, server.Fight(raider, victim.Uuid, "normal", "\"syncKey\":\"attack\"")["stars"].n);
        raider.Ask("ServiceHeartbeat", $"\"syncKey\":\"report\",\"playerData\":{{\"gem\":{++beats},\"units\":{{\"navy\":{{\"own\":20000,{Soldier}}}}}}}");
        Assert.InRange(server.World.Do(() => server.World.Players.Find(raider.Uuid)["units"]["navy"]["own"].n), 0, 200);
    }

    /// <summary>If players could be attacked in a campaign, the battle's report would reveal everything about them, even if they have a shield.</summary>
    [Fact]
    public void No_campaign_is_fought_against_a_player()
    {
        Assert.Null(Attack(victim.Uuid, "campaign")["battleFinale"]);
        Assert.NotNull(Attack("ai", "campaign")["battleFinale"]);
    }

    /// <summary>
    /// The level of the barracks limits a player's honor. A palace of level 1 allows barracks of level 2, with which he can reach 1,100 honor. With the
    /// level 20 that his device claims, he could reach 5,600.
    /// </summary>
    [Fact]
    public void Nobody_wins_honor_by_claiming_higher_barracks_than_his_palace_allows()
    {
        server.World.Do(() =>
        {
            foreach (var player in new[] { raider, victim }) server.World.Players.Find(player.Uuid).Honor = 5000;
        });
        Assert.Equal(0, Won(palace: 1));
        Assert.InRange(Won(palace: 10), 1, 100);

        long Won(int palace)
        {
            raider.Beat($"\"gem\":{++beats},\"buildings\":{{\"palaceLv\":{palace},\"barrackLv\":20}}");
            return server.Fight(raider, victim.Uuid, "normal")["attackerHonorInc"]?.n ?? 0;
        }
    }

    /// <summary>A new city without barracks can't be attacked. Here, the players' devices falsely claim to have none, to get that protection.</summary>
    [Fact]
    public void Whoever_has_an_army_can_be_found_once_his_city_is_a_day_old()
    {
        foreach (var player in new[] { victim, raider })
        {
            server.Arm(player, "\"units\":{\"lightInfantry\":{\"own\":100,\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50}}");
            player.Beat($"\"gem\":{++beats},\"buildings\":{{\"palaceLv\":1,\"barrackLv\":0}}");
        }
        Assert.True(IsFound());
        server.World.Do(() => server.World.Players.Find(victim.Uuid)["playerInfo"].SetField("createTime", server.Now.Value));
        victim.Beat($"\"gem\":{++beats}");
        Assert.False(IsFound());

        bool IsFound() => raider.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].HasField(victim.Uuid);
    }

    /// <summary>It doesn't help the player if his device claims that he has taken nothing yet, or that another day has begun.</summary>
    [Fact]
    public void Whoever_has_looted_a_lot_in_a_day_gets_less_until_the_day_is_over()
    {
        var fair = Take(10);
        LootMuch();
        Assert.InRange(Take(10), 1, fair / 2);
        Assert.InRange(Take(33), 1, fair / 2);
        server.Now += 11 * 3_600_000;
        Assert.InRange(Take(23), fair / 2 + 1, 2 * fair);

        // From now on, the raider's device always claims that the day ended an hour ago.
        server.Now += 24 * 3_600_000;
        Assert.InRange(Take(-1), fair / 2 + 1, 2 * fair);
        LootMuch();
        Assert.InRange(Take(-1), 1, fair / 2);

        void LootMuch() => server.World.Do(() => server.World.Store.Keep("loot", raider.Uuid, server.World.Store.Find("loot", raider.Uuid).Copy().Set(("money", 100_000_000))));

        long Take(int hours)
        {
            raider.Beat($"\"gem\":{++beats},\"dailyResourceControl\":{{\"nextRefresh\":{server.Now + hours * 3_600_000L},\"moneyLoot\":0}}");
            var loot = 0L;
            for (var battle = 0; battle < 10; battle++)
            {
                var rich = server.Guest();
                Upload(rich, Soldiers, Money);
                loot += server.Fight(raider, rich.Uuid, "normal", "\"moneyReduce\":100")["oppLootMoney"].n;
            }
            return loot;
        }
    }

    [Fact]
    public void A_refused_revenge_can_be_taken_later_but_only_once()
    {
        server.World.Do(() => server.World.Players.Find(raider.Uuid).Report(Row.Of(("urid", "raid"), ("mode", "normal"), ("canRevenge", true), ("attackerPlayerInfo", Row.Of(("uuid", victim.Uuid))))));
        Assert.True(Offered());
        Protect("start");
        Assert.Equal("verificationFailed", Attack(victim.Uuid, "target")["failReason"].str);
        Protect("over");
        server.Now += 3_600_000;
        Assert.True(Offered());
        Assert.Equal("success", Attack(victim.Uuid, "target")["request"].str);
        server.Now += 3_600_000;
        Assert.False(Offered());

        bool Offered() => raider.Ask("ServiceTargetMatch", $"\"targetUUID\":\"{victim.Uuid}\",\"urid\":\"raid\"")["targetPlayer"] is not null;
        void Protect(string mode) => Assert.Equal("success", victim.Ask("ServiceProtect", $"\"mode\":\"{mode}\",\"addHours\":8")["request"].str);
    }

    /// <summary>
    /// If a search could find the same player again at once, two friends on a small server could attack each other all day. Ten minutes after a search, another
    /// player can find the same opponent, while the first attack may still be on its way.
    /// </summary>
    [Fact]
    public void A_player_who_was_attacked_is_left_in_peace_for_some_hours()
    {
        var other = server.Guest();
        foreach (var device in new[] { raider, other }) server.Arm(device, "\"units\":{\"lightInfantry\":{\"own\":100,\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        server.World.Do(() =>
        {
            foreach (var (player, honor) in new[] { (raider, 50_000), (other, 50_000), (victim, 49_990) }) server.World.Players.Find(player.Uuid).Honor = honor;
            var attacked = server.World.Players.Find(victim.Uuid);
            attacked["buildings"].SetField("barrackLv", 1);
            attacked.Keep("buildings");
        });
        Assert.True(IsFound());
        server.Now += 10 * 60_000;
        Assert.True(IsFoundBy(other));
        Assert.Equal("success", Attack(victim.Uuid, "normal")["request"].str);
        Assert.Equal("verificationFailed", other.Ask("ServiceBattle", $"\"mode\":\"normal\",\"defenderID\":\"{victim.Uuid}\"")["failReason"]?.str);
        server.Now += 4 * 3_600_000;
        Assert.False(IsFound());
        server.Now += 5 * 3_600_000;
        Assert.True(IsFound());

        // Members of one brotherhood don't attack each other.
        var oak = raider.Found("Oak");
        victim.Apply(oak);
        Assert.Equal("success", raider.Accept(victim.Uuid)["request"].str);
        Assert.False(IsFound());

        bool IsFound() => IsFoundBy(raider);
        bool IsFoundBy(Device device) => device.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].HasField(victim.Uuid);
    }

    [Fact]
    public void A_city_holds_no_more_than_the_tables_allow_whatever_its_device_claims()
    {
        using var log = new LogLines();
        // A number in place of a record isn't an army, and doesn't count as one in the next upload, either.
        victim.Beat("\"units\":{\"lightInfantry\":2000000000,\"navy\":2000000000}");
        victim.Beat("""
            "units":{"lightInfantry":{"own":2000000000,"unitPhase":1,"atk":2000000000,"health":2000000000},"navy":{"own":2000000000,"unitPhase":3,"atk":2000000000}},
            "money":{"curPoints":9000000000000,"maxPoints":9000000000000},"maxPopulation":2000000000
            """);
        var (info, units) = server.World.Do(() => (server.World.Players.Find(victim.Uuid)["playerInfo"].Copy(), server.World.Players.Find(victim.Uuid)["units"].Copy()));
        Assert.InRange(units["lightInfantry"]["own"].n + 5 * units["navy"]["own"].n, 100, 600);
        Assert.InRange(units["lightInfantry"]["atk"].n, 50, 1000);
        Assert.InRange(info["money"]["curPoints"].n, 50_000, 200_000);
        Assert.InRange(info["maxPopulation"].n, 100, 300);
        Assert.Contains(log.Infos, line => line.Contains(victim.Name) && line.Contains("soldiers"));
    }

    /// <summary>The best strategy has a strength of 500, and a brotherhood can make it a fifth stronger.</summary>
    [Fact]
    public void Strategies_and_the_kings_equipment_help_no_more_than_the_tables_allow()
    {
        victim.Beat("""
            "strategies":{"WaterBait":{"strength":600,"valid":1},"FireStorm":{"strength":2000000000,"valid":1}},
            "king":{"equipment":{"slotData":["icyRing","","icyRing","elfShield",""],"icyRing":{"mainLv":25}}}
            """);
        var (strategies, slots) = server.World.Do(() => (server.World.Players.Find(victim.Uuid)["strategies"].Copy(), server.World.Players.Find(victim.Uuid)["playerInfo"]["king"]["equipment"]["slotData"].Print()));
        Assert.Equal((600, 600, """["icyRing","","","elfShield",""]"""), (strategies["WaterBait"]["strength"].n, strategies["FireStorm"]["strength"].n, slots));
    }

    /// <summary>
    /// With a palace of level 3, a player can have researched mining and bronze, so the server believes that his spearmen have an attack of 420.
    /// </summary>
    [Fact]
    public void What_a_player_has_researched_makes_his_soldiers_stronger()
    {
        victim.Beat("\"buildings\":{\"palaceLv\":3,\"barrackLv\":5},\"units\":{\"heavyInfantry\":{\"own\":10,\"unitPhase\":2,\"atk\":420,\"health\":1118}}");
        Assert.Equal(420, server.World.Do(() => server.World.Players.Find(victim.Uuid)["units"]["heavyInfantry"]["atk"].n));
    }

    [Fact]
    public void Archers_can_be_as_strong_as_their_scrolls_make_them_and_no_stronger()
    {
        const string Learned = "\"health\":213,\"atkSpeed\":175,\"atkAccuracy\":125,\"miss\":75,\"morale\":75";
        Assert.NotEqual(Learned, Archers(victim, Learned, power: 50));
        Assert.Equal(Learned, Archers(victim, Learned, power: 100));
    }

    /// <summary>What soldiers learn from scrolls costs gold, and a young city can't have earned enough for all of it.</summary>
    [Fact]
    public void Nobody_learns_more_than_his_city_has_had_time_to_pay_for()
    {
        const string Learned = "\"health\":200,\"atkSpeed\":160,\"atkAccuracy\":110,\"miss\":60,\"morale\":60";
        var newcomer = new Device(server.Port);
        newcomer.Register();
        Assert.NotEqual(Learned, Archers(newcomer, Learned, power: 100));
        Assert.Equal(0, Power());
        server.Now += 24 * 3_600_000;
        Assert.Equal(Learned, Archers(newcomer, Learned, power: 100));
        Assert.Equal(100, Power());

        // A newcomer who only fights has no treasury, but pays for his scrolls with loot and gems.
        newcomer = new Device(server.Port);
        newcomer.Register();
        Archers(newcomer, Learned, power: 60);
        Assert.Equal(60, Power());

        long Power() => server.World.Do(() => server.World.Players.Find(newcomer.Uuid)["scrolls"]["scroll18"]["power"].n);
    }

    /// <summary>Uploads what a device claims about its archers and their scrolls, and returns the archers' stats as the server has stored them.</summary>
    private string Archers(Device device, string learned, int power)
    {
        var scrolls = string.Join(',', new[] { 18, 100, 101, 102, 103 }.Select(number => $"\"scroll{number}\":{{\"power\":{power},\"lv1Count\":0}}"));
        device.Beat($"\"buildings\":{{\"palaceLv\":1,\"barrackLv\":1}},\"gem\":{++beats},\"scrolls\":{{{scrolls}}},\"units\":{{\"lightInfantry\":{{\"own\":10,\"unitPhase\":1,\"atk\":50,{learned}}}}}");
        var archers = server.World.Do(() => server.World.Players.Find(device.Uuid)["units"]["lightInfantry"].Copy());
        return string.Join(',', new[] { "health", "atkSpeed", "atkAccuracy", "miss", "morale" }.Select(stat => $"\"{stat}\":{archers[stat].n}"));
    }

    [Fact]
    public void Soldiers_who_come_home_may_overfill_the_camps_but_only_once()
    {
        server.World.Do(() => server.World.Players.Find(victim.Uuid).Send(new BSONObject("""{"hide":1,"syncKey":"home","reduceData":{"units":{"lightInfantry":{"own":-150}}}}""")));
        var most = Claimed(100_000, "{}");
        Assert.Equal(most + 150, Claimed(most + 150, "{\"home\":1}"));
        Assert.Equal(most + 150, Claimed(100_000, "{\"home\":1}"));
        Assert.Equal(most, Claimed(most, "{\"home\":1}"));
        Assert.Equal(most, Claimed(100_000, "{\"home\":1}"));

        long Claimed(long soldiers, string keys)
        {
            Upload(victim, soldiers, Money, keys);
            return Stored().Soldiers;
        }
    }

    /// <summary>Each search reserves eight of the world's 300 computer players, few of whom are weak enough for a beginner.</summary>
    [Fact]
    public void Every_player_finds_opponents_even_if_many_start_playing_at_the_same_time()
    {
        for (var player = 0; player < 60; player++)
        {
            var found = server.Guest().Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"];
            Assert.Equal(9, found.Count);
            var armies = found.keys.SkipLast(1).Select(id => Names.Units.Sum(type => found[id]["units"][type]["own"].n)).ToList();
            Assert.True(armies.Min() is > 0 and < 4 && armies.Max() is > 6 and <= 12, string.Join(' ', armies));
        }
        // All computer players are recovering from battles now, so the server has to add new ones.
        server.World.Do(() =>
        {
            foreach (var player in server.World.Players.Computers().Select(server.World.Players.Find))
            {
                player["battles"].SetField("protectUntil", long.MaxValue);
                player.Keep("battles");
            }
        });
        Assert.Equal(9, raider.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].Count);
    }

    /// <summary>When hundreds play at once, several are offered the same computer player, and each of them has paid for his search.</summary>
    [Fact]
    public void Everybody_who_was_offered_a_computer_player_can_attack_him()
    {
        var opponent = server.Weakest(raider);
        Assert.All([raider, victim], player => Assert.NotNull(server.Fight(player, opponent, "normal")));
    }

    [Fact]
    public void The_founder_of_a_brotherhood_pays_even_if_his_device_never_gets_the_reply()
    {
        victim.Ask("ServiceBrotherhoodRegister", "\"brotherhoodName\":\"Oak\",\"brotherhoodIcon\":\"bro1\",\"brotherhoodDesc\":\"d\",\"syncKey\":\"k\"");
        Assert.Equal(0, server.World.Do(() => server.World.Players.Find(victim.Uuid)["playerInfo"]["material"]["curPoints"].n));
        var charge = victim.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list.Single(message => message["syncKey"]?.str == "k");
        Assert.Equal(20_000, charge["reduceData"]["resource"]["material"].n);
    }

    /// <summary>
    /// A device deducts soldiers as soon as it sends them out, so a heartbeat may report the smaller army before the order for the march arrives. Even then,
    /// the server must refuse an order for more soldiers than there were.
    /// </summary>
    [Fact]
    public void An_army_that_the_camps_never_held_cant_set_out()
    {
        Upload(victim, Soldiers, Money, "{\"k\":1,\"l\":1,\"m\":1}");
        Assert.Equal("verificationFailed", Leave("k", 2_000_000_000)["failReason"]?.str);
        Assert.Equal("success", Leave("l", 50)["request"].str);
        Assert.Equal("verificationFailed", Leave("m", 400)["failReason"]?.str);
        Assert.Equal(50, server.World.Do(() => server.World.Players.Find(victim.Uuid)["away"]["Cities"]["units"]["lightInfantry"].n));

        BSONObject Leave(string key, long soldiers) =>
            victim.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{key}\",\"reduceData\":{{\"tsCost\":1,\"units\":{{\"lightInfantry\":{{\"own\":{soldiers}}}}}}}");
    }

    /// <summary>
    /// Points for the first few bets count even if the server has never heard of these bets: a game that was killed may have had no time to report them.
    /// </summary>
    [Fact]
    public void Missions_count_only_what_was_done_and_only_once()
    {
        raider.Beat("");
        for (var times = 0; times < 50; times++)
            foreach (var (deed, kind) in new[] { ("bet", "gold"), ("bet", "gem"), ("battle", "pvp"), ("battle", "pve") }) Claim($"\"deed\":\"{deed}\",\"kind\":\"{kind}\",\"times\":10");
        Claim("\"deed\":\"donate\",\"resource\":{\"money\":2000000000}");
        Assert.Equal(20 + 2 * 20, Points());

        // A donation counts when it arrives, no matter whether the device reports the points for it before or after that.
        raider.Found("Oak");
        raider.Ask("ServiceBrotherhoodDonation2", "\"donationInfo\":{\"resource\":{\"money\":50000},\"syncKey\":\"g\"}");
        Assert.Equal(62, Points());
        // The larger a city's stores, the larger the donation that earns a point.
        server.World.Do(() => server.World.Players.Find(raider.Uuid)["playerInfo"]["money"].SetField("maxPoints", 10_000_000));
        raider.Ask("ServiceBrotherhoodDonation2", "\"donationInfo\":{\"resource\":{\"money\":700000},\"syncKey\":\"h\"}");
        Assert.Equal(64, Points());

        server.Fight(raider, victim.Uuid, "normal");
        raider.Ask("ServiceUploadSyncData", "\"syncKey\":\"b\",\"reduceData\":{\"resource\":{\"money\":36000}},\"prizes\":[1,2,3,4,5,6,7,8,9,10]");
        raider.Ask("ServiceUploadSyncData", "\"syncKey\":\"c\",\"reduceData\":{\"resource\":{\"money\":1}},\"prizes\":[1,2,3,4,5,6,7,8,9,10]");
        for (var times = 0; times < 3; times++)
        {
            Claim("\"deed\":\"battle\",\"kind\":\"pvp\",\"times\":1");
            Claim("\"deed\":\"bet\",\"kind\":\"gold\",\"times\":10");
        }
        Assert.Equal(64 + 10 + 10, Points());

        // With better barracks, a bet costs more.
        server.World.Do(() => server.World.Players.Find(raider.Uuid)["buildings"].SetField("barrackLv", 20));
        foreach (var (key, paid, counted) in new[] { ("d", 36_000, 0), ("e", 9 * 240_000, 10) })
        {
            var before = Points();
            raider.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{key}\",\"reduceData\":{{\"resource\":{{\"money\":{paid}}}}},\"prizes\":[1,2,3,4,5,6,7,8,9,10]");
            Claim("\"deed\":\"bet\",\"kind\":\"gold\",\"times\":10");
            Assert.Equal(before + counted, Points());
        }

        void Claim(string deed) => Assert.Equal("success", raider.Ask("ServiceUploadMissionPoints", $"\"missionPoints\":{{{deed},\"playerMission\":1}}")["request"].str);
        long Points() => server.World.Do(() => server.World.Missions.Points("player", raider.Uuid));
    }

    [Fact]
    public void No_palace_is_higher_than_its_citys_age_allows()
    {
        var began = server.Now.Value;
        server.World.Do(() => server.World.Players.Find(raider.Uuid)["playerInfo"].SetField("createTime", began));
        raider.Beat("\"buildings\":{\"palaceLv\":10}");
        Assert.Empty(raider.Beat("\"gem\":1")["playerUpdate"]["messages"]?.list.Where(static message => message["hotfix"]?.Print().Contains("gemPkg3") == true) ?? []);
        foreach (var (hours, level) in new[] { (0, 1), (1, 6), (7, 8), (24, 10) })
        {
            server.Now = began + hours * 3_600_000L;
            Assert.Equal(level, server.World.Do(() => server.World.Players.Find(raider.Uuid).PalaceLevel));
        }
        // The device claimed level 10 at the beginning. The server has kept that number, and accepts it once the city is old enough.
        Assert.Equal(10, raider.LogIn()["buildings"]["palaceLv"].n);
    }

    [Fact]
    public void A_brotherhood_gets_no_more_than_its_members_can_afford()
    {
        const int Store = 100_000;
        using var log = new LogLines();
        var ubid = raider.Found("Oak");
        for (var gift = 0; gift < 60; gift++)
        {
            raider.Beat($"\"gem\":{++beats},\"money\":{{\"curPoints\":{Store},\"maxPoints\":{Store}}}");
            raider.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{\"resource\":{{\"money\":{Store}}},\"syncKey\":\"g{gift}\"}}");
        }
        Assert.InRange(server.World.Do(() => server.World.Store.Find("brotherhoods", ubid)["money"].n), 10 * Store, 25 * Store);
        Assert.Single(log.Infos, line => line.Contains(raider.Name) && line.Contains("gifts"));
        // Donations that aren't accepted go back to the member.
        Assert.Contains(raider.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list, static message => message["reduceData"]?["resource"]?["money"]?.n == -Store);
    }

    /// <summary>Here, each newcomer's device claims before every donation that his store is full again.</summary>
    [Fact]
    public void Newcomers_can_donate_one_full_store_and_then_only_what_their_cities_have_had_time_to_earn()
    {
        const int Store = 50_000, Minute = 60_000;
        var ubid = raider.Found("Oak");
        server.World.Do(() => server.World.Store.Find("brotherhoods", ubid).SetField("maxMember", 50));
        var newcomers = Enumerable.Range(0, 5).Select(_ => new Device(server.Port)).ToArray();
        foreach (var newcomer in newcomers)
        {
            newcomer.Register();
            newcomer.Apply(ubid);
            raider.Accept(newcomer.Uuid);
        }
        Assert.Equal(5 * Store, GiveAll());
        server.Now += 5 * Minute;
        Assert.Equal(5 * Store, GiveAll());
        server.Now += 20 * Minute;
        Assert.Equal(15 * Store, GiveAll());

        long GiveAll()
        {
            for (var gift = 0; gift < 10; gift++)
                foreach (var newcomer in newcomers)
                {
                    newcomer.Beat($"\"gem\":{++beats},\"money\":{{\"curPoints\":{Store},\"maxPoints\":{Store}}}");
                    newcomer.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{\"resource\":{{\"money\":{Store}}},\"syncKey\":\"g{beats}\"}}");
                }
            return server.World.Do(() => server.World.Store.Find("brotherhoods", ubid)["money"].n);
        }
    }

    [Fact]
    public void A_player_without_a_brotherhood_gets_his_donation_back()
    {
        Assert.Equal("failed", raider.Ask("ServiceBrotherhoodDonation2", "\"donationInfo\":{\"resource\":{\"money\":500},\"syncKey\":\"g\"}")["request"].str);
        Assert.Contains(raider.Beat("\"gem\":1")["playerUpdate"]["messages"].list, static message => message["reduceData"]?["resource"]?["money"]?.n == -500);
    }

    /// <summary>The device never confirms that it has got anything back. The server stores the whole list again with each change.</summary>
    [Theory]
    [InlineData("ServiceBrotherhoodDonation2", "\"donationInfo\":{\"resource\":{\"money\":1},\"syncKey\":\"KEY\"}")]
    [InlineData("ServiceUploadSyncData", "\"syncKey\":\"KEY\",\"reduceData\":{\"tsCost\":1,\"units\":{}}")]
    public void Gifts_and_marches_that_come_back_again_and_again_dont_hold_up_the_server(string service, string request)
    {
        for (var time = 0; time < 600; time++)
        {
            raider.Ask(service, request.Replace("KEY", $"k{time}"));
            raider.Ask("ServiceUploadCityBattleDetails3", "\"ucid\":\"nowhere\"");
        }
        Assert.InRange(server.World.Do(() => server.World.Players.Find(raider.Uuid)["mail"]["messages"].Count), 400, 510);
    }

    [Fact]
    public void Nobody_can_send_out_more_armies_than_he_has_had_time_to_train()
    {
        var match = victim.Ask("ServiceRTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"match-1\"")["activeArenaData"]["ctl"]["uaid"].str;
        // Soldiers come home if their order is refused. They can then be sent out again, any number of times.
        for (var army = 0; army < 30; army++) Assert.Equal(("success", "failed"), (Leave(), Order("nowhere")));
        Assert.InRange(Enumerable.Range(0, 60).Count(_ => Leave() == "success" && Order("rallywest") == "success"), 10, 30);

        string Leave()
        {
            Upload(victim, Soldiers, Money, $"{{\"a{beats}\":1}}");
            return victim.Ask("ServiceUploadSyncData", $"\"syncKey\":\"a{beats - 1}\",\"reduceData\":{{\"units\":{{\"lightInfantry\":{{\"own\":{Soldiers}}}}}}}")["request"].str;
        }
        string Order(string target) => victim.Ask("ServiceRTSOperation",
            $"\"cmd\":\"rtsDeploy\",\"marchData\":{{\"uaid\":\"{match}\",\"sourceCity\":\"camp\",\"targetCity\":\"{target}\",\"units\":{{\"lightInfantry\":{{\"unitType\":\"lightInfantry\",\"own\":{Soldiers}}}}}}}")["request"].str;
    }

    [Fact]
    public void A_request_with_thousands_of_scrolls_doesnt_make_the_report_of_the_battle_longer()
    {
        var finds = string.Join(',', Enumerable.Repeat("\"scroll1\"", 15_000));
        var report = server.Fight(raider, victim.Uuid, "normal", $"\"estimateScrolls1\":[{finds}],\"estimateScrolls2\":[{finds}],\"estimateScrolls3\":[{finds}]");
        Assert.InRange(report["lootScrolls"].Count, 1, 10);
        var store = server.World.Store;
        Assert.InRange(server.World.Do(() => store.Find("defenseReports", Assert.Single(store.Ids("defenseReports"))).Print().Length), 100, 10_000);
    }

    [Fact]
    public void A_city_that_a_request_names_many_times_is_sent_only_once()
    {
        var ids = string.Join(',', Enumerable.Repeat("\"af-kabul\"", 50_000));
        Assert.InRange(raider.Ask("ServiceGetCitiesDataByIDs", $"\"query\":{{\"requestedCitiesID\":[{ids}]}}").Print().Length, 100, 10_000);
    }

    [Fact]
    public void A_brotherhoods_list_of_applicants_keeps_those_with_the_most_honor()
    {
        var ubid = raider.Found("Oak");
        server.World.Do(() => server.World.Players.Find(victim.Uuid).Honor = 500);
        victim.Apply(ubid);
        for (var guest = 0; guest < 55; guest++) server.Guest().Apply(ubid);
        var applicants = server.World.Do(() => server.World.Store.Find("brotherhoods", ubid)["applicants"].keys.ToList());
        Assert.Equal((50, true), (applicants.Count, applicants.Contains(victim.Uuid)));
    }

    [Fact]
    public void Nobody_can_start_an_unlimited_number_of_matches()
    {
        for (var match = 1; match <= 30; match++) raider.Ask("ServiceRTSOperation", $"\"cmd\":\"joinArena\",\"uaid\":\"match-x{match}\"");
        Assert.InRange(server.World.Do(() => server.World.Store.Ids("rounds").Count), 3, 6);
    }

    [Fact]
    public void Feedback_doesnt_fill_the_disk()
    {
        for (var times = 0; times < 100; times++) raider.Ask("ServiceFeedback", "\"content\":\"fine\"");
        Assert.InRange(server.World.Do(() => server.World.Store.Ids("feedback").Count), 20, 40);
    }

    private BSONObject Attack(string id, string mode) => raider.Ask("ServiceBattle", $"\"mode\":\"{mode}\",\"defenderID\":\"{id}\"");

    /// <summary>
    /// Uploads how many soldiers and how much money a device claims to have, and the keys of the changes that these numbers already include. Returns the
    /// attacks that the server reports in its answer.
    /// </summary>
    private BSONObject Upload(Device device, long soldiers, long money, string keys = "{}", bool enters = false)
    {
        var data = $$$"""
            "gem":{{{++beats}}},"syncKeys":{{{keys}}},"money":{"curPoints":{{{money}}},"maxPoints":50000},
            "units":{"lightInfantry":{"own":{{{soldiers}}},"unitPhase":1,"atk":50,"health":138,"atkSpeed":100,"atkAccuracy":50}}
            """;
        var reply = enters ? device.Ask("ServiceHeartbeat", $"\"playerData\":{{{data}}},\"brotherhoodData\":{{}},\"heartbeatInitSession\":\"{device.Session}\"") : device.Beat(data);
        return reply["playerUpdate"]["newBattles"];
    }

    private (long Soldiers, long Money) Stored() => server.World.Do(() => Of(server.World.Players.Find(victim.Uuid)["playerInfo"], server.World.Players.Find(victim.Uuid)["units"]));

    private static (long, long) Of(BSONObject info, BSONObject units) => (units["lightInfantry"]["own"].n, info["money"]["curPoints"].n);
}
