using Quorvel.Client;

namespace Quorvel.Tests;

public class CityMergeTests
{
    private const long Now = 1_700_000_000_000;
    private const string Beijing = "a5b8f6b4-9274-4c7e-b816-35b776e160ee", Tokyo = "ea708771-1956-47f8-898d-340f4a7eec35", Washington = "311a2b66-b419-4a34-9184-6f676e158657";

    private readonly GameState game = BattleWorld.Game();
    private readonly Banners banners = new();

    public CityMergeTests()
    {
        game.lng = new GameState.Keys();
        game.bm.u = game.u;
        game.bcm = banners;
        game.d.serverTime = Now;
        game.cityData = new XSONObject("""
            {"paris":{"st":3,"st2":10,"co":"FR","na":"Paris"},"bonn":{"st":2,"st2":10,"co":"DE","na":"Bonn"},"rome":{"st":1,"st2":11,"co":"IT","na":"Rome"}}
            """);
        game.countryCapitalMap = new XSONObject("""{"FR":"paris","DE":"bonn","IT":"rome"}""");
        game.capitalCountryMap = new XSONObject("""{"paris":"FR","bonn":"DE","rome":"IT"}""");
        game.d.db["playerInfo"].Set(("nation", "FR"), ("uuid", "me"), ("location", new XSONObject("""{"latitude":0,"longitude":0}""")), ("king", XSONObject.obj));
        game.d.db["citiesCache"].Set(("nearby", XSONObject.obj), ("ts", XSONObject.obj), ("occupied", XSONObject.arr), ("major", XSONObject.arr));
        game.d.db["gameSettings"].Set(
            ("worldWarSettings", new XSONObject("""{"specialCityList":{"rome":1,"paris":1}}""")), ("worldDominationControl", new XSONObject("""{"lvFactor":40}""")),
            ("kingLootConfig", new XSONObject("""{"star1":{"maxLoot":4},"star2":{"maxLoot":5},"star3":{"maxLoot":6}}""")));
    }

    private string held => string.Join(' ', game.d.db["citiesCache"]["occupied"].list.Select(id => id.str));
    private XSONObject loot => game.d.db["playerInfo"]["king"]["occupiedCitiesData"];

    private static BSONObject City(string holder = "{}", long taken = 1, long opens = 0) =>
        Row.Of(("pu2", opens), ("occupyTime3", taken), ("ownerInfo3", new BSONObject(holder)), ("lv", 1));

    private static BSONObject All() => Row.Of(("majorCitiesData", Row.Of(
        ("paris", City("""{"nation":"FR","brotherhoodNation":"DE"}""", opens: Now - 59_000)), ("bonn", City()), ("rome", City("""{"nation":"FR"}""", opens: Now + 61_000)))));

    private static (string, Row.Cell) Held(params ReadOnlySpan<(string, Row.Cell)> cities) => ("occupiedCitiesData3", Row.Of(cities));

    /// <summary>Queues a reply as if the server had sent it. The game handles it during <see cref="Work"/>.</summary>
    private void Receive(string handler, BSONObject cities, string result = "success") =>
        game.r.nonBlockingResults.Enqueue(Row.Of(("cmd", handler), ("request", result), ("citiesData", cities)));

    private void Work()
    {
        for (var calm = 0; calm < 5; calm = Gear.allDone && game.r.nonBlockingResults.IsEmpty ? calm + 1 : 0)
        {
            game.checkNonblockingResults();
            game.Stage.Advance(0.03);
            SpinWait.SpinUntil(() => Gear.allDone, Device.Patience);
        }
    }

    [Fact]
    public void A_player_can_loot_a_city_again_once_he_has_retaken_it_but_not_after_he_has_lost_it()
    {
        Receive("queryCitiesDataCallback", All().With(Held(("bonn", City(taken: 7)), ("rome", City(taken: 8)), ("paris", City(taken: 9)))));
        Work();
        Assert.True(game.initCitiesDataReceieved);
        Assert.Equal("rome", held.Split(' ')[0]);
        Assert.Equal((5, 4, 6), (loot.Int("bonn", "lootLeft"), loot.Int("rome", "lootLeft"), loot.Int("paris", "lootLeft")));

        loot["bonn"].SetField("lootLeft", 1);
        loot["paris"].SetField("lootLeft", 1);
        Receive("queryCitiesDataByIDsCallback", Row.Of(Held(("bonn", City(taken: 7)), ("paris", City(taken: 10)))));
        Work();
        Assert.Equal((1, 6, 2), (loot.Int("bonn", "lootLeft"), loot.Int("paris", "lootLeft"), loot.Count));

        // A refusal takes nothing away; an answer without the player's cities takes all of them.
        Receive("queryCitiesDataByIDsCallback", BSONObject.obj, "failed");
        Work();
        Assert.Equal(2, loot.Count);
        Receive("queryCitiesDataByIDsCallback", BSONObject.obj);
        Work();
        Assert.Equal(("", 0), (held, loot.Count));
    }

    /// <summary>
    /// Each merge uses up the list of the player's cities from the server's answer, and takes away the cities that aren't in it. The list in an answer
    /// that arrives during a merge is ignored. If the game merged again without a new list, it would take away all of the player's cities.
    /// </summary>
    [Fact]
    public void The_player_keeps_his_cities_when_there_is_nothing_new_to_merge()
    {
        var screen = game.u.ctlWorldWarUI = new CtlWorldWarUI();
        Receive("queryCitiesDataByIDsCallback", All().With(Held(("bonn", City()))));
        Work();
        Assert.Equal((true, false), (screen.dyPointerUpdate, screen.initDataReceieved));
        game.receievedCitiesDataThread();
        Assert.Equal("bonn", held);

        game.citiesDataHandling = true;
        Receive("queryCitiesDataCallback", Row.Of(Held(), ("playerRankData3", new BSONObject("""[{"score":3}]"""))));
        Work();
        Assert.Equal(("bonn", true, 1), (held, screen.initDataReceieved, game.wwPlayerRankArray.Count));
    }

    /// <summary>
    /// While the war's screen is closed, the game updates the cities only every few minutes, so several armies may have fought.
    /// </summary>
    [Fact]
    public void Each_army_that_has_fought_since_the_last_update_is_reported()
    {
        game.d.db["playerInfo"].SetField("username", "Anna");
        Receive("queryCitiesDataCallback", All());
        Work();
        game.UI.Toasts.Clear();
        game.d.db["gameSettings"]["worldWarSettings"].SetField("specialCityAttackWindow", 3600);
        // The first army beat the holder's soldiers, but then lost to the garrison. Only its last fight is reported.
        var rome = City(opens: Now - 600_000).With(("battleHistory", new BSONObject("""
            [{"stars":1,"validTimestamp":5,"attackerPlayerInfo":{"username":"Anna"}},{"stars":0,"validTimestamp":5,"attackerPlayerInfo":{"username":"Anna"}},
             {"stars":0,"validTimestamp":6,"attackerPlayerInfo":{"username":"Ben"}},{"stars":1,"validTimestamp":7,"attackerPlayerInfo":{"username":"Anna"}}]
            """)), ("garrison", new BSONObject("""{"lightInfantry":{"own":1111},"navy":{"own":54} }""")));
        for (var look = 0; look < 2; look++)
        {
            Receive("queryCitiesDataByIDsCallback", Row.Of(("requestedCitiesData", Row.Of(("rome", rome)))));
            Work();
        }
        // A victory doesn't always win the city, and never before it closes. So the message says how many soldiers still defend it, and for how long.
        Assert.Equal(["red CityFightLost CityCloses 50M : 0S\nCityDefense: 1,165", "green CityFightWon CityCloses 50M : 0S\nCityDefense: 1,165"], game.UI.Toasts);
    }

    /// <summary>
    /// An army that finds nobody to fight comes home, the cost of its march is returned, and a message says so. If the server has refused
    /// the order to march, the cost is returned, too, but without this message.
    /// </summary>
    [Theory]
    [InlineData("""{"ucid":"rome","reduceData":{"resource":{"timeSand":-1200},"gem":-3} }""", "normal NobodyToFight\n+1,200 Timesand, +3 Gem")]
    [InlineData("""{"ucid":"rome","reduceData":{"resource":{"timeSand":0},"gem":0} }""", "normal NobodyToFight")]
    [InlineData("""{"reduceData":{"tsCost":-1200,"gem":-3} }""")]
    public void An_army_that_found_nobody_to_fight_is_reported_with_the_costs_that_were_returned(string message, params string[] told)
    {
        game.handleSyncData(new XSONObject(message).With(("syncKey", "k")));
        Assert.Equal(told, game.UI.Toasts);
    }

    /// <summary>
    /// If two of a player's armies reach a city at the same time, one of them may find nobody left to fight. That is reported only when this army is
    /// home. If both fight with the same result, one message reports both, because the banner doesn't show the same words twice.
    /// </summary>
    [Theory]
    [InlineData("""[{"stars":1,"validTimestamp":5,"attackerPlayerInfo":{"username":"Anna"} }]""", "{}", "green CityFightWon\nCityDefense: 0")]
    [InlineData("""[{"stars":0,"validTimestamp":5,"attackerPlayerInfo":{"username":"Anna"} },{"stars":0,"validTimestamp":6,"attackerPlayerInfo":{"username":"Anna"} }]""", """{"navy":{"own":54} }""", "red 2 × CityFightLost\nCityDefense: 54")]
    public void Each_fight_is_reported_when_two_armies_arrive_at_the_same_time(string fights, string garrison, params string[] told)
    {
        game.d.db["playerInfo"].SetField("username", "Anna");
        Receive("queryCitiesDataCallback", All());
        Work();
        game.UI.Toasts.Clear();
        foreach (var (waiting, fought) in new[] { ("""[{"data":{"username":"Anna"},"units":{} },{"data":{"username":"Anna"},"units":{} }]""", "[]"), ("[]", fights) })
        {
            Receive("queryCitiesDataByIDsCallback", Row.Of(("requestedCitiesData", Row.Of(("rome", City().With(("battling", new BSONObject(waiting)), ("battleHistory", new BSONObject(fought)), ("garrison", new BSONObject(garrison))))))));
            Work();
        }
        Assert.Equal(told, game.UI.Toasts);
    }

    [Fact]
    public void A_player_whose_soldiers_guard_a_city_hears_only_of_the_latest_attack()
    {
        game.d.db["playerInfo"].SetField("username", "Anna");
        Receive("queryCitiesDataCallback", All());
        Work();
        game.UI.Toasts.Clear();
        foreach (var stars in new[] { 1, 0 })
        {
            var rome = City().With(("battleHistory", new BSONObject($$"""
                [{"stars":1,"validTimestamp":{{5 - stars}},"attackerPlayerInfo":{"username":"Ben"},"defenderPlayerInfo":{"username":"Anna"} },
                 {"stars":{{stars}},"validTimestamp":{{9 - stars}},"attackerPlayerInfo":{"username":"Ben"},"defenderPlayerInfo":{"username":"Anna"} }]
                """)));
            for (var look = 0; look < 2; look++)
            {
                Receive("queryCitiesDataByIDsCallback", Row.Of(("requestedCitiesData", Row.Of(("rome", rome.Copy())))));
                Work();
            }
        }
        Assert.Equal(["red CityDefenceLost", "green CityDefended"], game.UI.Toasts);
    }

    [Fact]
    public void A_player_whose_city_is_attacked_hears_of_it_only_once_and_in_time_to_send_help()
    {
        Receive("queryCitiesDataCallback", All());
        Work();
        game.UI.Toasts.Clear();
        var rome = City().With(("ownerList3", new BSONObject($"[\"{game.getUUID()}\"]")), ("battling", new BSONObject("""[{"data":{"username":"Ben"},"units":{} }]""")));
        for (var look = 0; look < 2; look++)
        {
            Receive("queryCitiesDataByIDsCallback", Row.Of(("requestedCitiesData", Row.Of(("rome", rome.Copy())))));
            Work();
        }
        Assert.Equal(["red CityAttacked"], game.UI.Toasts);
    }

    [Fact]
    public void Nations_are_at_war_while_one_holds_the_others_capital()
    {
        Receive("queryCitiesDataCallback", All());
        Work();
        Assert.Equal("DE IT", string.Join(' ', game.nationWarStatus.keys));
        Assert.Equal("rome paris", string.Join(' ', game.specialCityList.list.Select(id => id.str)));
    }

    [Fact]
    public void Each_capital_is_announced_once_and_gets_a_banner_only_if_it_is_opening_for_attacks_right_now()
    {
        Receive("queryCitiesDataCallback", All());
        Work();
        Assert.Equal(["parisStart CityDefendNotification"], banners.Shown);
        Assert.Equal(["GlobalBroadcastCityDefendNotification", "CityInvadeNotification"], banners.Noted);
        Receive("queryCitiesDataCallback", All());
        Work();
        Assert.Equal(2, banners.Noted.Count);
    }

    [Fact]
    public void A_city_strengthens_its_holders_soldiers_even_before_the_records_of_all_capitals_have_arrived()
    {
        game.cityData["bonn"].SetField("buf", 2);
        Receive("queryCitiesDataByIDsCallback", Row.Of(Held(("bonn", City()))));
        Work();
        Assert.Equal(2, game.bm.unitBuff("lightInfantry").Int("atk"));
        Assert.Empty(banners.Noted);
        Receive("queryCitiesDataCallback", All().With(Held(("bonn", City()))));
        Work();
        Assert.Equal(2, banners.Noted.Count);
    }

    [Theory]
    [InlineData("CN", Beijing, "ea708771 9bc896f1 94a32db2")]
    [InlineData("JP", Tokyo, "a5b8f6b4 9bc896f1 94a32db2")]
    [InlineData("TW", "94a32db2-76b9-4e32-92f7-0c164cce6864", "a5b8f6b4 9bc896f1 ea708771")]
    public void Players_in_East_Asia_hear_of_each_others_capitals(string nation, string own, string last)
    {
        game.d.db["playerInfo"].SetField("nation", nation);
        foreach (var id in new[] { Beijing, Tokyo, Washington, "94a32db2-76b9-4e32-92f7-0c164cce6864", "52abcab2-0336-4621-95fc-de57144c3fbe", "37162860-cb02-4f7f-94c1-cca0f169dcd1", "9bc896f1-bbb2-4155-bcca-ebaa4d0cb6f1" })
            game.cityXSON.SetField(id, XSONObject.obj.With(("pu2", Now)));
        game.addCapitalNotification();
        Assert.Equal($"{own[..8]} 311a2b66 52abcab2 37162860 {last}", string.Join(' ', banners.Shown.Select(line => line[..8])));
    }

    private sealed class Banners : BroadcastManager
    {
        public readonly List<string> Shown = [], Noted = [];

        public override void toast(string msg, string label, int times) => Shown.Add(label + " " + msg);
        public override void NotificationMessage(string message, long milliseconds, bool isRepeatDay) => Noted.Add(message);
    }
}
