using Quorvel.Client;
using Quorvel.Server;
using Xunit;

namespace Quorvel.Tests;

/// <summary>The war over the world's cities, as devices see it.</summary>
[Collection(ClientTrees.Name)]
public sealed class CityWarTests : IDisposable
{
    private const long Minute = 60_000, Hour = 60 * Minute, Day = 24 * Hour;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;
    private readonly CityPlace town;
    private int beats;

    public CityWarTests()
    {
        player = Fighter("Oak");
        town = CityPlace.All.Values.First(city => !city.IsGreat && Live(city.Id)["ownerList3"].Count == 0);
        Open(town);
    }

    /// <summary>From the march to the prizes, with a restart of the server in between.</summary>
    [Fact]
    public void A_town_falls_to_the_army_that_beats_its_garrison()
    {
        const int Ships = 2500;
        Assert.Equal("success", Send(player, town, Ships)["request"].str);
        var waiting = Assert.Single(Live(town.Id)["battling"].list);
        Assert.Equal((player.Name, Ships, 1), (waiting["data"]["username"].str, waiting["units"]["navy"]["own"].n, waiting["units"].Count));
        Assert.Equal(0, Home(player));

        server.Restart();
        server.Now += Minute;
        var city = Live(town.Id);
        var fight = Assert.Single(city["battleHistory"].list);
        Assert.Equal((0, 1, town.Name), (city["battling"].Count, fight["stars"].n, fight["defenderPlayerInfo"]["username"].str));
        var score = city["battleScore"][player.Uuid]["score"].n;
        Assert.InRange(score, Garrisons.Value(1) / 2, Garrisons.Value(1));
        var back = Home(player);
        Assert.InRange(back, Ships * 4 / 5, Ships - 1);
        Assert.Equal(0, Home(player));

        server.Now += 2 * Hour;
        city = Live(town.Id);
        Assert.Equal(player.Uuid, city["ownerList3"][0].str);
        Assert.Equal((player.Name, "FR", 0), (city["ownerInfo3"]["username"].str, city["ownerInfo3"]["brotherhoodNation"].str, city["battleScore"].Count));
        Assert.True(city["pu2"].n > server.Now);
        var mail = Mail(player);
        // The time sand for all members of the brotherhood comes with the letter about the victory, not in a second letter.
        Assert.True(mail.Single(message => message["msgType"]?.str == "CityOccupied")["rewards"]["timeSand"].n > 0);
        Assert.DoesNotContain(mail, message => message["msgType"]?.str == "BroCityRewards");
        var share = mail.Single(message => message["msgType"]?.str == "CityRankRewards");
        Assert.Equal((1, Ships - back), (share["fallen"].n, share["soldiersFallen"].n));
        var prize = share["rewards"];
        var settings = GameSettings.All["worldWarSettings"];
        Assert.Equal(Math.Min(score * settings["moneyValueRatio"].n / 100, settings["th1MaxValue"].n), prize["money"].n);
        Assert.True(prize["chest"].n >= 1);
    }

    /// <summary>Each player's game loads all cities, so their records must stay short however long the world exists.</summary>
    [Fact]
    public void A_city_lists_its_fights_until_its_next_window_is_over()
    {
        // The town doesn't fall. Computer players would attack it again if a player held it.
        Send(player, town, 100);
        server.Now += Day;
        Assert.Single(Live(town.Id)["battleHistory"].list);
        server.Now += 2 * Day;
        Assert.Empty(Live(town.Id)["battleHistory"].list);
    }

    [Fact]
    public void The_list_of_cities_shows_each_change_at_once_but_none_that_was_taken_back()
    {
        var city = GeographyTables.CapitalId("FR");
        Assert.Equal(1, Level());
        Assert.Throws<InvalidOperationException>(() => server.World.Do(() =>
        {
            Harden();
            // The change must be in the database before this search, and is taken back from there.
            server.World.CityIndex.CitiesOf(player.Uuid);
            throw new InvalidOperationException();
        }));
        Assert.Equal(1, Level());
        Harden();
        Assert.Equal(7, Level());

        void Harden() => server.Change("city", city, record => record.SetField("lv", 7));
        long Level() => player.Ask("ServiceGetCitiesData", "\"query\":{\"NearbyUCIDList\":[]}")["citiesData"]["majorCitiesData"][city]["lv"].n;
    }

    /// <summary>An army fights 45 seconds after it was sent. Until then, the city's holder can send help.</summary>
    [Fact]
    public void A_holder_hears_of_an_army_before_it_fights()
    {
        var holder = Fighter("Elm");
        var held = Live(town.Id).Copy();
        held.SetField("ownerList3", Row.List(new[] { holder.Uuid }));
        server.World.Do(() => server.World.Store.Keep("city", town.Id, held));
        Assert.False(holder.Beat($"\"gem\":{++beats}")["playerUpdate"].HasField("siege"));
        Send(player, town, 1500);
        Assert.True(holder.Beat($"\"gem\":{++beats}")["playerUpdate"].HasField("siege"));
        Assert.False(holder.Beat($"\"gem\":{++beats}")["playerUpdate"].HasField("siege"));
    }

    /// <summary>A thousand armies of one soldier would hold up everybody for ten seconds when they fight.</summary>
    [Fact]
    public void Nobody_sends_hundreds_of_armies_to_a_city_at_once()
    {
        Assert.InRange(Enumerable.Range(0, 100).Count(_ => Send(player, town, 1)["request"].str == "success"), 20, 40);
        Assert.Equal(100, Live(town.Id)["battling"].Count + Home(player));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_members_of_his_own_brotherhood_leave_a_players_cities_alone(bool areFriends)
    {
        var held = CityPlace.All.Values.Where(static city => city.IsGreat).Take(20).Select(static city => city.Id).ToList();
        server.World.Do(() =>
        {
            foreach (var other in server.World.Players.Computers().Select(server.World.Players.Find))
            {
                other["interact"].SetField("ubid", areFriends ? server.World.Players.Find(player.Uuid).Brotherhood : "");
                other.Keep("interact");
            }
        });
        foreach (var id in held) server.Change("city", id, city => city.Set(("ownerList3", Row.List(new[] { player.Uuid })), ("battleHistory", BSONObject.arr)));
        server.Now += Day;
        Assert.Equal(areFriends, held.TrueForAll(id => Live(id)["battleHistory"].Count == 0));
    }

    [Fact]
    public void A_repeated_order_sends_no_second_army_and_a_refused_army_comes_home()
    {
        Send(player, town, 1500);
        for (var times = 0; times < 2; times++) Assert.Equal("success", Order(player, town, 1500)["request"].str);
        Assert.Single(Live(town.Id)["battling"].list);

        // An army goes home at once, without losses, if its player has no brotherhood or if it comes too late.
        var stranger = server.Guest();
        Assert.Equal("failed", Send(stranger, town, 50)["request"].str);
        Assert.Equal(50, Home(stranger));
        server.Now += 3 * Hour;
        Home(player);
        Assert.Equal("failed", Send(player, town, 50)["request"].str);
        Assert.Equal(50, Home(player));
    }

    /// <summary>
    /// If a player has no connection when he sends an army, the order may reach the server hours later, when he has other plans for his soldiers.
    /// </summary>
    [Theory, InlineData(1, "success", 1), InlineData(6, "failed", 0)]
    public void An_army_marches_only_if_its_order_is_at_most_a_few_minutes_old(int minutes, string answer, int armies)
    {
        player.Beat($$$"""
            "orders":{"march":{"command":"uploadCityBattleDetails","request":{},"takes":{"tsCost":20000,"units":{"navy":{"own":1} } },"at":{{{server.Now - minutes * Minute}}} } }
            """);
        Assert.Equal(answer, player.Ask("ServiceUploadCityBattleDetails3", $"\"syncKey\":\"march\",\"ucid\":\"{town.Id}\",\"type\":\"player\",\"deployMulti\":0,{Army(1)}")["request"].str);
        Assert.Equal(armies, Live(town.Id)["battling"].Count);
    }

    [Fact]
    public void Opponents_in_a_match_are_no_weaker_while_the_players_soldiers_are_away_at_a_city()
    {
        Send(player, town, 1500);
        var match = player.Ask("ServiceRTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"match-1\"")["activeArenaData"]["ctl"]["uaid"].str;
        var opponents = server.World.Do(() => server.World.Store.Find("rounds", match)["places"].list.Sum(static place => place["troops"].list.Sum(static troops => troops.list.Sum(static type => type.n))));
        Assert.True(opponents > 10 * 1500, $"the opponents have only {opponents} soldiers");
    }

    [Fact]
    public void Two_players_fight_for_a_city_and_the_loser_hears_of_it()
    {
        Send(player, town, 3000);
        server.Now += 3 * Hour;
        Mail(player);
        var rival = Fighter("Elm");
        server.Now += Day;
        Open(town);
        // The rival first has to fight the soldiers whom the holder has sent, and then the garrison.
        Assert.Equal("success", Send(player, town, 300)["request"].str);
        Assert.Equal("success", Send(rival, town, 6000)["request"].str);
        server.Now += Minute;
        var city = Live(town.Id);
        Assert.Equal(player.Name, city["battleHistory"].list.Last(fight => fight["attackerPlayerInfo"]["username"].str == rival.Name && fight["defenderPlayerInfo"]["username"].str != town.Name)["defenderPlayerInfo"]["username"].str);
        Assert.True(city["battleScore"][player.Uuid]["score"].n > 0);

        server.Now += 2 * Hour;
        Assert.Equal(rival.Uuid, Live(town.Id)["ownerList3"][0].str);
        var lost = Mail(player).Single(message => message["msgType"]?.str == "CitiesLost");
        Assert.Equal((town.Id, Live(town.Id)["occupyTime3"].n), (lost["cities"][0].str, lost["timeStamp"].n));
    }

    /// <summary>
    /// For three days, four players send soldiers to a town at random moments, to attack it or, if they hold it, to guard it. Each soldier must be home or
    /// at the town, or be reported to his owner as fallen.
    /// </summary>
    [Fact]
    public void No_soldier_vanishes_or_is_counted_twice_at_a_city()
    {
        var random = new Random(5);
        Device[] all = [player, Fighter("Elm"), Fighter("Ash"), Fighter("Fir")];
        var (away, fallen) = (all.ToDictionary(static device => device, static _ => 0L), 0L);
        for (var day = 0; day < 3; day++)
        {
            for (var end = server.Now!.Value + town.Window - Minute; server.Now < end; server.Now += random.Next(3) == 0 ? random.Next(900_000) : random.Next(40_000))
            {
                var (device, ships) = (all[random.Next(4)], random.Next(1, random.Next(3) == 0 ? 2500 : 250));
                Assert.Equal("success", Send(device, town, ships, illusions: random.Next(4) / 3)["request"].str);
                away[device] += ships;
                if (random.Next(20) == 0) server.Restart();
                if (random.Next(20) == 0)
                {
                    // Even if a player leaves his brotherhood and founds a new one, the soldiers whom he has already sent go on fighting.
                    device.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
                    device.Found("Oak" + server.Now);
                }
                foreach (var other in all) away[other] -= Home(other);
                var siege = server.World.Do(() => server.World.Store.Find("siege", town.Id).Copy());
                Assert.All(all, other => Assert.Equal(away[other], (siege["fallen"]?[other.Uuid]?.n ?? 0)
                    + siege["armies"].list.Concat(siege["helpers"].list).Where(army => army["id"].str == other.Uuid).Sum(static army => army["units"]["navy"].Long("own"))));
            }
            server.Now += 3 * Hour;
            Live(town.Id);
            foreach (var device in all)
            {
                var mail = Mail(device);
                var lost = away[device] + mail.Sum(static message => message["reduceData"]?["units"]?["navy"]?["own"].n ?? 0);
                Assert.Equal(lost, mail.Find(static message => message["msgType"]?.str == "CityRankRewards")?["soldiersFallen"].n ?? 0);
                (away[device], fallen) = (0, fallen + lost);
            }
            server.Now = town.Opens(server.Now!.Value);
        }
        Assert.True(fallen > 1000);
    }

    [Fact]
    public void A_city_shows_the_brotherhood_that_its_holder_belongs_to_now()
    {
        Send(player, town, 3000);
        server.Now += 3 * Hour;
        Assert.Equal("Oak", Live(town.Id)["ownerInfo3"]["brotherhood"]["brotherhoodName"].str);
        Assert.Equal("success", player.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"")["request"].str);
        var alone = Live(town.Id)["ownerInfo3"];
        Assert.Equal((player.Name, false, false), (alone["username"].str, alone.HasField("brotherhood"), alone.HasField("brotherhoodNation")));
        player.Ask("ServiceBrotherhoodRegister", "\"brotherhoodName\":\"Elm\",\"brotherhoodIcon\":\"bro2\",\"brotherhoodNation\":\"FR\",\"brotherhoodDesc\":\"d\"");
        var holder = Live(town.Id)["ownerInfo3"];
        Assert.Equal(("Elm", "FR"), (holder["brotherhood"]["brotherhoodName"].str, holder["brotherhoodNation"].str));
    }

    /// <summary>Here, the city is about to close. Armies that would arrive too late fight at the moment when it closes.</summary>
    [Fact]
    public void Armies_that_fight_when_a_city_closes_fight_one_after_the_other()
    {
        server.Now = town.LastOpening(server.Now!.Value) + town.Window - 20_000;
        int[] armies = [300, 200, 100];
        foreach (var ships in armies) Send(player, town, ships);
        server.Now += Minute;
        var fights = Live(town.Id)["battleHistory"].list.Where(fight => fight["attackerPlayerInfo"]["username"].str == player.Name).ToList();
        Assert.Equal(armies, fights.Select(fight => (int)fight["attackerUnits"]["navy"]["own"].n));
        Assert.Equal(3, fights.Select(static fight => fight["validTimestamp"].n).Distinct().Count());
        var mail = Mail(player);
        Assert.Equal(600, mail.Single(static message => message["msgType"]?.str == "CityRankRewards")["soldiersFallen"].n - mail.Sum(static message => message["reduceData"]?["units"]?["navy"]?["own"].n ?? 0));
    }

    /// <summary>
    /// A guest has founded a brotherhood. When he later chooses a name, he also chooses a nation, for himself and for his brotherhood.
    /// </summary>
    [Fact]
    public void The_cities_of_a_brotherhood_count_for_its_presidents_new_nation()
    {
        var (member, capital) = (server.Guest(), CityPlace.All.Values.First(place => place.IsCapital && place.Nation == "ES"));
        var brotherhood = server.World.Do(() => server.World.Players.Find(player.Uuid).Brotherhood);
        member.Apply(brotherhood);
        player.Accept(member.Uuid);
        Send(member, town, 3000);
        server.Now += 3 * Hour;
        Assert.Equal((member.Uuid, "FR"), (Live(town.Id)["ownerList3"][0].str, Live(town.Id)["ownerInfo3"]["brotherhoodNation"].str));
        server.World.Do(() => server.World.Store.Keep("city", capital.Id, server.World.Store.Find("city", town.Id).Copy()));
        server.Now = town.Opens(server.Now!.Value);
        // A much smaller army might fall without harming anybody. Then it wouldn't be listed.
        Send(player, town, 1000);
        server.Now += Minute;
        Live(town.Id);

        Assert.Equal("success", player.Ask("ServiceBindAccount", "\"username\":\"Anna\",\"nation\":\"DE\",\"invitationCode\":\"\",\"longitude\":1340,\"latitude\":5252")["request"].str);
        var city = Live(town.Id);
        Assert.Equal((member.Name, "DE"), (city["ownerInfo3"]["username"].str, city["ownerInfo3"]["brotherhoodNation"].str));
        Assert.Equal(("Anna", "DE"), (city["battleScore"][player.Uuid]["data"]["username"].str, city["battleScore"][player.Uuid]["data"]["nation"].str));
        server.Now += Minute;
        var ranks = member.Ask("ServiceGetCitiesDataByIDs", "\"query\":{\"updateRank\":true,\"requestedCitiesID\":[]}")["citiesData"]["brotherhoodRankData3"];
        Assert.Equal("DE", ranks.list.Single(static own => own["brotherhoodName"].str == "Oak")["brotherhoodNation"].str);
        Assert.True(server.World.Do(() => server.World.CityIndex.AreAtWar("DE", "ES") && !server.World.CityIndex.AreAtWar("FR", "ES")));
    }

    /// <summary>
    /// "ownArmies" tells a player how many of his own soldiers march to a city or guard it, and nothing about other players' soldiers. The letter
    /// about an attack that failed tells the attacker what is left of the garrison.
    /// </summary>
    [Fact]
    public void A_player_sees_his_own_soldiers_wherever_they_are()
    {
        var rival = Fighter("Elm");
        Send(player, town, 3000);
        Assert.Equal((3000, 0), (Away(player), Away(rival)));
        server.Now += Minute;
        Live(town.Id);
        Assert.Equal(0, Away(player));
        server.Now += 2 * Hour;
        Live(town.Id);
        server.Now += Day;
        Open(town);
        Send(player, town, 200);
        Send(player, town, 100);
        Send(rival, town, 100);
        server.Now += Minute;
        Live(town.Id);
        Assert.InRange(Away(player), 100, 299);
        Assert.Equal(0, Away(rival));
        server.Now += 2 * Hour;
        Live(town.Id);
        Assert.Equal(0, Away(player));
        var held = Mail(rival).Single(message => message["msgType"]?.str == "CityRankRewards");
        Assert.Equal(0, held["fallen"].n);
        Assert.InRange(held["garrison"]["lightInfantry"]["own"].n, 50, Garrisons.Of(1)["lightInfantry"]["own"].n);

        long Away(Device device) => device.Ask("ServiceGetCitiesDataByIDs", "\"query\":{\"requestedCitiesID\":[]}")["citiesData"]["ownArmies"][town.Id]?["navy"]["own"].n ?? 0;
    }

    /// <summary>Each illusion adds as many fighters as the army has soldiers, but only real soldiers can fall.</summary>
    [Fact]
    public void Illusions_fight_on_both_sides()
    {
        Send(player, town, 3000);
        server.Now += 3 * Hour;
        var rival = Fighter("Elm");
        server.Now += Day;
        Open(town);
        Home(player);
        Send(player, town, 300, illusions: 2);
        Send(rival, town, 2000, illusions: 1);
        server.Now += Minute;
        var fight = Live(town.Id)["battleHistory"].list.First(fight => fight["attackerPlayerInfo"]["username"].str == rival.Name);
        Assert.Equal((4000, 900), (fight["attackerUnits"]["navy"]["own"].n, fight["defenderUnits"]["navy"]["own"].n));
        Assert.InRange(Home(rival), 1000, 1999);
        server.Now += 2 * Hour;
        Live(town.Id);
        Assert.InRange(Home(player), 0, 299);
    }

    /// <summary>
    /// Two armies wait outside a town, and the first one leaves nobody for the second to fight. The server is restarted before they fight, and the second
    /// player's game ends before it has confirmed that his army is home.
    /// </summary>
    [Fact]
    public void An_army_that_finds_nobody_to_fight_comes_home_and_its_costs_are_refunded_once()
    {
        var rival = Fighter("Elm");
        Send(player, town, 12_000);
        Send(rival, town, 100, illusions: 2);
        var arrival = server.Now.Value + 45_000;
        server.Restart();
        server.Now += Minute;
        var city = Live(town.Id);
        Assert.Equal((0, 1, 1), (city["garrison"].Count, city["beaten"].n, city["battleHistory"].Count));
        Assert.Equal(town.Id, Back(rival.Beat($"\"gem\":{++beats}"))["ucid"].str);

        var next = new Device(server.Port) { Uuid = rival.Uuid, Name = rival.Name, Password = rival.Password };
        next.ShakeHands();
        next.LogIn();
        var news = next.Beat($"\"gem\":{++beats}");
        var letter = Assert.Single(news["playerUpdate"]["messages"].list, static message => message["msgType"]?.str == "CityTooLate");
        Assert.Equal((town.Id, arrival), (letter["ucid"].str, letter["timeStamp"].n));
        var home = Back(news);
        var back = home["reduceData"];
        Assert.Equal((-100, -20_000, -400), (back["units"]["navy"]["own"].n, back["resource"]["timeSand"].n, back["gem"].n));
        Assert.Null(Back(next.Beat($"\"gem\":{++beats},\"syncKeys\":{{\"{home["syncKey"].str}\":1}}")));

        // Whoever has fought gets nothing back for his march.
        Assert.All(Mail(player), static message => Assert.False(message.HasField("ucid") && message.HasField("hide")));
        server.Now += 3 * Hour;
        Assert.False(Live(town.Id).HasField("beaten"));

        static BSONObject Back(BSONObject beat) => beat["playerUpdate"]["messages"]?.list.SingleOrDefault(static message => message.HasField("hide"));
    }

    [Fact]
    public void A_beaten_city_can_be_fought_for_again_after_its_holder_has_sent_soldiers()
    {
        var holder = Fighter("Elm");
        var held = Live(town.Id).Copy().Set(("ownerList3", Row.List(holder.Uuid)));
        server.World.Do(() => server.World.Store.Keep("city", town.Id, held));
        Send(player, town, 12_000);
        server.Now += Minute;
        Assert.Equal(1, Live(town.Id)["beaten"].n);
        Send(holder, town, 100);
        Assert.False(Live(town.Id).HasField("beaten"));
        Send(player, town, 12_000);
        server.Now += Minute;
        Assert.Equal((2, 1), (Live(town.Id)["battleHistory"].Count, Live(town.Id)["beaten"].n));
    }

    /// <summary>
    /// The march costs two grains of time sand for each kilometer, and each illusion costs gems according to the value of the soldiers.
    /// </summary>
    [Fact]
    public void An_army_marches_only_if_the_distance_and_the_illusions_are_paid_for_in_full()
    {
        var (capital, place) = (GeographyTables.Capital("FR"), GeographyTables.Cities[town.Id]);
        var way = 2 * (long)new DataEngine().getDistance((int)capital["la"].n, (int)capital["lo"].n, (int)place["la"].n, (int)place["lo"].n);
        const int Illusion = 20;
        Assert.Equal("success", Send(player, town, 200, illusions: 3, way, Illusion)["request"].str);
        foreach (var (sand, gems) in new[] { (way - 1, Illusion), (way, Illusion - 1) })
        {
            Home(player);
            Assert.Equal("verificationFailed", Send(player, town, 200, illusions: 3, sand, gems)["failReason"].str);
            var back = Assert.Single(Mail(player), static message => message.HasField("hide"))["reduceData"];
            Assert.Equal((-200, -sand, -3 * gems), (back["units"]["navy"]["own"].n, back["tsCost"].n, back["gem"].n));
        }

        // A march costs more for players with large stores. Clients without orders don't know that, so the server accepts the lower price from them.
        player.Beat("\"buildings\":{\"palaceLv\":10,\"barrackLv\":20},\"timeSand\":{\"curPoints\":800000,\"maxPoints\":800000}");
        // The server would also accept the price for the player's earlier, smaller stores, so its record of them is removed.
        server.World.Do(() => server.World.Store.Remove("former", player.Uuid));
        Assert.Equal("success", Send(player, town, 200, sand: way)["request"].str);
        foreach (var (sand, answer) in new[] { (2 * way - 1, "failed"), (2 * way, "success") })
        {
            player.Beat($$$"""
                "orders":{"o{{{sand}}}":{"command":"uploadCityBattleDetails","request":{},"takes":{"tsCost":{{{sand}}},"units":{"navy":{"own":1} } },"at":{{{server.Now}}} } }
                """);
            Assert.Equal(answer, player.Ask("ServiceUploadCityBattleDetails3", $"\"syncKey\":\"o{sand}\",\"ucid\":\"{town.Id}\",\"type\":\"player\",\"deployMulti\":0,{Army(1)}")["request"].str);
        }
    }

    /// <summary>
    /// Each device must get a complete record of every city, because the lists on its screen end at the first city without a record.
    /// </summary>
    [Fact]
    public void After_a_month_cities_have_changed_hands_but_no_nation_holds_them_all()
    {
        for (var day = 0; day < 30; day++)
        {
            server.Now += Day;
            player.Beat($"\"gem\":{++beats}");
        }
        var cities = player.Ask("ServiceGetCitiesData", "\"query\":{\"NearbyUCIDList\":[]}")["citiesData"]["majorCitiesData"];
        Assert.Equal(CityPlace.All.Keys, cities.keys);
        Assert.All(cities.list, city => Assert.True(city["battleScore"].IsObject && city["battling"].IsArray && city["battleHistory"].IsArray && city["ownerInfo3"].IsObject));
        Assert.InRange(server.World.Do(server.World.CityIndex.ForeignCapitals), 3, 12);
        // Each city shows the brotherhood for which it counts.
        Assert.All(cities.list.Where(static city => city["ownerList3"].Count > 0), city => Assert.Equal(server.World.Do(() =>
            server.World.Players.Line(city["ownerList3"][0].str).Banner?.Name), city["ownerInfo3"]["brotherhood"]?["brotherhoodName"].str));
        var nations = cities.list.Select(city => (city["ownerInfo3"]["brotherhoodNation"] ?? city["ownerInfo3"]["nation"])?.str).OfType<string>().CountBy(nation => nation);
        Assert.InRange(nations.Max(nation => nation.Value), 5, 60);
    }

    /// <summary>With a new version of the server, cities may open at a different hour than the day before.</summary>
    [Fact]
    public void A_running_siege_keeps_its_hours_and_its_soldiers_come_home_even_if_the_city_gets_new_opening_hours()
    {
        Send(player, town, 3000);
        server.Now += 3 * Hour;
        server.Now = town.Opens(server.Now!.Value) + 40 * Minute;
        Home(player);
        Assert.Equal("success", Send(player, town, 300)["request"].str);
        server.World.Do(() =>
        {
            var siege = server.World.Store.Find("siege", town.Id);
            siege.SetField("opens", siege["opens"].n + 30 * Minute);
            server.World.Store.Keep("siege", town.Id, siege);
        });
        server.Restart();

        // An army that comes now joins the siege. According to the new hours, the city closes 30 minutes before the siege ends.
        Assert.Equal("success", Send(player, town, 50)["request"].str);
        server.Now += 90 * Minute;
        Assert.Equal(0, Home(player));
        server.Now += 30 * Minute;
        Assert.InRange(Home(player), 300, 350);
        Assert.Equal(player.Uuid, Live(town.Id)["ownerList3"][0].str);
    }

    [Fact]
    public void Near_every_capital_some_city_is_open_at_any_time()
    {
        var game = new GameState($$$"""{"playerInfo":{"nation":"","location":{}},"citiesCache":{"nearby":{},"ts":{}},"gameSettings":{"worldWarSettings":{{{CityPlace.Settings.Print()}}}}}""") { cityData = new XSONObject(GeographyTables.Cities.Print()) };
        foreach (var nation in GeographyTables.Nations)
        {
            var home = GeographyTables.Capital(nation);
            game.d.db["playerInfo"].SetField("nation", nation);
            game.d.db["playerInfo"]["location"].Set(("latitude", home["la"].n), ("longitude", home["lo"].n));
            game.locationKey = "";
            game.setNearbyCitiesID();
            var near = game.d.db["citiesCache"]["nearby"][0].list.Select(city => CityPlace.All[city.str]).ToList();
            for (var minute = 0; minute < 24 * 60; minute += 15) Assert.True(near.Exists(city => city.IsOpen(server.Now!.Value + minute * Minute)), $"{minute} minutes from now, no city near the capital of {nation} is open");
        }
    }

    public void Dispose() => server.Dispose();

    private Device Fighter(string brotherhood)
    {
        var device = server.Guest();
        device.Found(brotherhood);
        return device;
    }

    private void Open(CityPlace city)
    {
        if (!city.IsOpen(server.Now!.Value)) server.Now = city.Opens(server.Now.Value);
    }

    private BSONObject Live(string id) =>
        player.Ask("ServiceGetCitiesDataByIDs", $"\"query\":{{\"requestedCitiesID\":[\"{id}\"]}}")["citiesData"]["requestedCitiesData"][id];

    /// <param name="sand">The time sand that the march costs; the default is enough for any town.</param>
    /// <param name="gems">The gems that each illusion costs.</param>
    private BSONObject Send(Device device, CityPlace city, int ships, int illusions = 0, long sand = 20_000, long gems = 200)
    {
        server.Arm(device, Army(ships));
        device.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{Guid.NewGuid()}\",\"reduceData\":{{\"tsCost\":{sand},\"gem\":{gems * illusions},\"units\":{{\"navy\":{{\"own\":{ships}}}}}}}");
        return Order(device, city, ships, illusions);
    }

    private static BSONObject Order(Device device, CityPlace city, int ships, int illusions = 0) =>
        device.Ask("ServiceUploadCityBattleDetails3", $"\"ucid\":\"{city.Id}\",\"type\":\"player\",\"deployMulti\":{illusions},{Army(ships)}");

    /// <summary>How many ships have come home since the last call.</summary>
    private long Home(Device device) => -Mail(device).Sum(message => message["reduceData"]?["units"]?["navy"]?["own"].n ?? 0);

    private List<BSONObject> Mail(Device device)
    {
        var messages = device.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"];
        if (messages is null) return [];
        device.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[{string.Join(',', messages.list.Select(message => $"\"{message["umid"].str}\""))}]");
        return [.. messages.list];
    }

    private static string Army(int ships) => $$$"""
        "units":{"navy":{"own":{{{ships}}},"unitPhase":1,"atk":100,"health":276,"atkSpeed":100,"atkAccuracy":50}}
        """;
}
