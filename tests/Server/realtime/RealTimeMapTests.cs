using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Armies on the real-time map, and what players are told about them.</summary>
[Collection(ClientTrees.Name)]
public sealed class RealTimeMapTests : IDisposable
{
    private const long Second = 1000, Minute = 60 * Second;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;
    private readonly string match;
    private int beats;

    public RealTimeMapTests()
    {
        player = server.Guest();
        match = Join(player, "match-1");
    }

    [Fact]
    public void No_soldier_marches_before_the_camp_has_sent_him_to_a_rally_point()
    {
        Still();
        Muster(player, 5);
        var city = Free();
        Assert.Equal("failed", March("camp", city, 5)["request"].str);
        Assert.Contains(Mail(), static message => message["reduceData"]?["units"]["navy"]["own"].n == -5);
        Muster(player, 5);
        var landed = March("camp", "rallywest", 6);
        Assert.Equal(("success", 5), (landed["request"].str, landed["callbackMarchData"]["units"]["Galley"]["own"].n));
        Assert.Equal("failed", March("camp", "rallywest", 1)["request"].str);
        Assert.Equal("failed", March("rallywest", "rallyeast", 5)["request"].str);

        // The device also sends an id, times and a name for the march. The server ignores them and uses its own.
        var march = March("rallywest", city, 2, "\"umid\":7,\"startTime\":1,\"channelMarchEnd\":2,\"username\":\"Zeus\",")["callbackMarchData"];
        Assert.Equal((player.Name, server.Now.Value), (march["username"].str, march["startTime"].n));
        Assert.InRange(march["channelMarchEnd"].n - march["startTime"].n, 15 * Second, 180 * Second);
        Assert.Equal(3, Map()["player"]["cities"]["rallywest"]["deployData"]["units"]["Galley"]["own"].n);
        // The list of rounds also counts soldiers who are on their way.
        Assert.Equal(5, Ask("getAvailableArenaList")["availableArenas"]["arenaList"].list.Single(arena => arena["uaid"].str == match)["army"]["navy"]["own"].n);
        Assert.Equal(2, Map()["player"]["cities"][city]["marchData"][march["umid"].str]["units"]["Galley"]["own"].n);
    }

    /// <summary>In a long round, almost a minute often passes before anything happens on the map.</summary>
    [Fact]
    public void A_march_begins_when_it_is_ordered_even_if_nothing_has_happened_for_a_while()
    {
        Still();
        Muster(player, 10);
        March("camp", "rallywest", 10);
        var city = Free();
        server.Now += 40 * Second;
        Assert.Equal(server.Now, March("rallywest", city, 5)["callbackMarchData"]["startTime"].n);
    }

    [Fact]
    public void Whoever_takes_a_free_city_is_paid_every_quarter_of_an_hour()
    {
        Still();
        Muster(player, 5);
        March("camp", "rallywest", 5);
        var city = Free("money");
        March("rallywest", city, 5);
        server.Now += 3 * Minute;
        Assert.Equal(player.Uuid, Map()["cities"][city]["ownerInfo"]["uuid"].str);
        Assert.Equal((0, 5), (Map()["player"]["cities"][city]["marchData"].Count, Map()["player"]["cities"][city]["deployData"]["units"]["Galley"]["own"].n));
        Assert.Empty(Paid());
        server.Now += 12 * Minute;
        Map();
        Assert.InRange(Assert.Single(Paid()), 11 * 190, 15 * 200);

        List<long> Paid() => [.. Mail().Where(static message => message.HasField("fromPlaces")).Select(static message => message["rewards"]["money"].n)];
    }

    /// <summary>The player comes back with or without a new log-in.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Whoever_comes_back_reads_at_once_what_he_has_won(bool logsIn)
    {
        Still();
        Muster(player, 5);
        March("camp", "rallywest", 5);
        var city = Free();
        March("rallywest", city, 5);
        server.Now += 3 * Minute;
        player.ShakeHands();
        if (logsIn) player.LogIn();
        var opened = player.Ask("ServiceHeartbeat", $"\"playerData\":{{}},\"brotherhoodData\":{{}},\"heartbeatInitSession\":\"{player.Session}\"");
        Assert.Equal(city, Assert.Single(opened["playerUpdate"]["messages"].list, static letter => letter["msgType"]?.str == "MapNews")["won"][0].str);
    }

    /// <summary>
    /// Four players fight over the same few places. They recall soldiers, fire weapons, join brotherhoods and leave them, and the server is
    /// restarted. Each soldier must be on the map, back home, or among the fallen who are reported to his owner.
    /// </summary>
    [Fact]
    public void No_soldier_is_lost_or_counted_twice_when_everybody_fights_everybody()
    {
        const int Ships = 2000;
        var random = new Random(3);
        string[] places = ["rome", "istanbul", "isfahan", "moscow"];
        Device[] all = [player, server.Guest(), server.Guest(), server.Guest()];
        var (brotherhood, recalled) = (Found(player), all.ToDictionary(static device => device, static _ => 0L));
        foreach (var device in all)
        {
            Join(device, match);
            Muster(device, Ships);
            March(device, match, "camp", "rallywest", Ships);
        }
        for (var step = 0; step < 300; step++)
        {
            var (device, round) = (all[random.Next(4)], Round());
            var held = round["places"].keys.Where(place => round["places"][place]["troops"].HasField(device.Uuid)).ToList();
            var marches = round["marches"].keys.Where(march => round["marches"][march]["owner"].str == device.Uuid).ToList();
            if (step % 100 == 99) server.Restart();
            else if (step % 12 == 5 && device != player && device.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"")["request"].str != "success") Admit(player, brotherhood, device);
            else if (step % 12 == 8) Order(device, "strike", $"\"targetCity\":\"{places[random.Next(4)]}\"");
            else if (step % 12 == 11 && marches.Count > 0 && Order(device, "recall", $"\"umid\":\"{marches[0]}\"")) recalled[device] += round["marches"][marches[0]]["soldiers"]["navy"].n;
            else if (held.Count > 0) March(device, match, held[random.Next(held.Count)], places[random.Next(4)], random.Next(1, 800));
            server.Now += random.Next(8000);
            device.Ask("ServiceRTSOperation", "\"cmd\":\"getAvailableArenaList\"");
            Assert.All(all, device => Assert.Equal((step, Ships), (step, recalled[device] + Count(device, Round()))));
        }

        BSONObject Round() => server.World.Do(() => server.World.Store.Find("rounds", match).Copy());
        bool Order(Device device, string command, string fields) => device.Ask("ServiceRTSOperation", $"\"cmd\":\"{command}\",\"uaid\":\"{match}\",{fields}")["request"].str == "success";
        static long Count(Device device, BSONObject round) =>
            round["places"].list.Sum(place => place["troops"][device.Uuid]?["navy"].n ?? 0)
            + round["marches"].list.Where(march => march["owner"].str == device.Uuid).Sum(static march => march["soldiers"]["navy"].n)
            + (round["seats"][device.Uuid]["missed"]["fallen"]?.n ?? 0);
    }

    /// <summary>
    /// The player has won a city and seen it on the map. Then he leaves the map, loses the city and some of its guards, and is still away when the war
    /// ends.
    /// </summary>
    [Fact]
    public void Whoever_is_away_at_the_end_reads_once_about_each_city_that_he_has_lost()
    {
        var rival = Rival(own: 10, his: 5000);
        var city = Free();
        server.Now = March("rallywest", city, 10)["callbackMarchData"]["channelMarchEnd"].n;
        Assert.Equal(player.Uuid, Map()["cities"][city]["ownerInfo"]["uuid"].str);
        server.Now = March(rival, match, "rallywest", city, 5000)["callbackMarchData"]["channelMarchEnd"].n + 30 * Minute;
        var letter = Assert.Single(Mail(), static letter => letter["msgType"]?.str == "MapNews");
        Assert.Equal((0, city), (letter["won"].Count, Assert.Single(letter["lost"].list).str));
        Assert.InRange(letter["fallen"].n, 1, 10);
    }

    /// <summary>A player who was away only for a moment sees on the map itself what has happened.</summary>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(10, 1)]
    public void Only_a_player_who_was_away_for_a_while_gets_a_letter_when_he_looks_again(int minutes, int letters)
    {
        Still();
        Muster(player, 10);
        March("camp", "rallywest", 10);
        var city = Free();
        server.Now = March("rallywest", city, 10)["callbackMarchData"]["channelMarchEnd"].n;
        Ask("getAvailableArenaList");
        server.Now += minutes * Minute;
        Map();
        server.Now += 30 * Minute;
        Assert.Equal(letters, Mail().Count(static letter => letter["msgType"]?.str == "MapNews"));
    }

    [Fact]
    public void A_player_whose_machine_has_slept_while_the_map_was_open_reads_what_he_has_missed()
    {
        Still();
        Muster(player, 10);
        March("camp", "rallywest", 10);
        using var link = new ArenaLink(server, player);
        link.Fetch(match);
        server.Now = March("rallywest", Free(), 10)["callbackMarchData"]["channelMarchEnd"].n + 10 * Minute;
        Map();
        Assert.Contains(Mail(), static letter => letter["msgType"]?.str == "MapNews");
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(50_000, true)]
    public void A_city_that_somebody_holds_has_to_be_fought_for(int ships, bool won)
    {
        Still();
        Muster(player, ships);
        March("camp", "rallywest", ships);
        var city = Map()["cities"].keys.First(id => Map()["cities"][id]["ownerInfo"].Count > 0);
        var march = March("rallywest", city, ships)["callbackMarchData"];
        server.Now = march["channelMarchEnd"].n;
        Assert.Contains(Map()["cities"][city]["battleKeys"].keys, key => key.StartsWith(player.Uuid));
        Assert.Equal(march["umid"].str, Map()["cities"][city]["fight"].str);
        server.Now += 20 * Second;
        var map = Map();
        Assert.Equal(won, map["cities"][city]["ownerInfo"]["uuid"].str == player.Uuid);
        Assert.Equal(0, map["cities"][city]["battleKeys"].Count);
        // A beaten army marches back, unless its only ship has fallen.
        Assert.Equal(won ? 0 : 1, map["player"]["cities"]["rallywest"]["marchData"].Count + (ships == 1 && Total(map) == 0 ? 1 : 0));
    }

    /// <summary>The battle is decided by everybody who is there at its end.</summary>
    [Theory]
    [InlineData(5, true)]
    [InlineData(30, false)]
    public void Help_that_arrives_during_a_fight_takes_part_in_it(int secondsLater, bool holds)
    {
        var rival = Rival(own: 50_010, his: 2000);
        var city = Free();
        server.Now = March("rallywest", city, 10)["callbackMarchData"]["channelMarchEnd"].n;
        Map();
        var attack = March(rival, match, "rallywest", city, 2000)["callbackMarchData"]["channelMarchEnd"].n;
        server.Now += secondsLater * Second;
        March("rallywest", city, 50_000);
        foreach (var second in new[] { 0, 6, 21 })
        {
            server.Now = Math.Max(server.Now.Value, attack + second * Second);
            Map();
        }
        Assert.Equal(holds ? player.Uuid : rival.Uuid, Map()["cities"][city]["ownerInfo"]["uuid"].str);
    }

    /// <summary>While a fight goes on, nobody can leave the city. Here, the changed games of two players send a soldier there each second.</summary>
    [Fact]
    public void Single_soldiers_cant_lock_an_army_in_its_city()
    {
        const int Seconds = 240;
        Device[] rivals = [Rival(own: 1000, his: Seconds), server.Guest()];
        Join(rivals[1], match);
        Muster(rivals[1], Seconds);
        March(rivals[1], match, "camp", "rallywest", Seconds);
        var (city, sent, open) = (Free(), 0, 0);
        server.Now = March("rallywest", city, 1000)["callbackMarchData"]["channelMarchEnd"].n;
        for (var second = 0; second < Seconds; second++)
        {
            sent += rivals.Count(rival => March(rival, match, "rallywest", city, 1)["request"].str == "success");
            server.Now += Second;
            if (second >= Seconds - 60 && Map()["cities"][city]["fight"].str == "") open++;
        }
        Assert.InRange(open, 45, 58);
        Assert.InRange(sent, Seconds / 5, Seconds);
    }

    /// <summary>During a fight, nobody can leave the city, so they go when it is over.</summary>
    [Theory, InlineData(false, false), InlineData(true, false), InlineData(false, true), InlineData(true, true)]
    public void When_two_are_no_longer_in_the_same_brotherhood_neithers_soldiers_stay_in_the_others_city(bool holderLeaves, bool isAttacked)
    {
        var (rival, fellow) = (Rival(100, 20), server.Guest());
        Admit(fellow, Found(fellow), player);
        Join(fellow, match);
        Gather(fellow);
        var city = Free();
        server.Now = March(fellow, match, "rallywest", city, 1)["callbackMarchData"]["channelMarchEnd"].n;
        server.Now = March("rallywest", city, 50)["callbackMarchData"]["channelMarchEnd"].n;
        Assert.Equal((fellow.Uuid, 50), (Map()["cities"][city]["ownerInfo"]["uuid"].str, Guards()));
        if (isAttacked) server.Now = March(rival, match, "rallywest", city, 20)["callbackMarchData"]["channelMarchEnd"].n;
        using var link = new ArenaLink(server, rival);
        link.Fetch(match);

        Assert.Equal("success", (holderLeaves ? fellow : player).Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"")["request"].str);
        Assert.Equal(isAttacked ? 50 : 0, Guards());
        if (isAttacked) server.Now += 20 * Second;
        link.Hear();
        var told = Sorted(link.Map);
        Assert.Equal(Sorted(link.Fetch(match)), told);
        var back = Assert.Single(Marches());
        Assert.Equal((city, true, 0, 50), (back["sourceCity"].str, back.Flag("retreats"), Guards(), Total(Map()) - Ships(back)));
        server.Now = back["channelMarchEnd"].n;
        Assert.Empty(Marches());

        IEnumerable<BSONObject> Marches() => Map()["player"]["cities"].list.SelectMany(static place => place["marchData"].list);
        long Guards() => Ships(Map()["player"]["cities"][city]["deployData"]);
    }

    /// <summary>A new member's device shows his fellows' cities in the brotherhood's color at once, so he expects no fight there.</summary>
    [Fact]
    public void An_army_joins_a_citys_guards_if_the_attacker_and_the_citys_holder_have_become_fellows_during_the_march()
    {
        var fellow = server.Guest();
        var brotherhood = Found(fellow);
        Join(fellow, match);
        Still();
        foreach (var device in new[] { player, fellow }) Gather(device);
        var city = Free();
        server.Now = March(fellow, match, "rallywest", city, 10)["callbackMarchData"]["channelMarchEnd"].n;
        server.Now = March("rallywest", city, 50)["callbackMarchData"]["channelMarchEnd"].n - 1;
        Admit(fellow, brotherhood, player);
        server.Now += 1;
        var map = Map();
        Assert.Equal((fellow.Uuid, 50, 0), (map["cities"][city]["ownerInfo"]["uuid"].str, Ships(map["player"]["cities"][city]["deployData"]), map["cities"][city]["battleKeys"].Count));
    }

    [Fact]
    public void Whoever_is_beaten_reads_how_many_of_his_soldiers_fell_and_sees_the_survivors_come_back()
    {
        Map();
        Still();
        Muster(player, 10, strength: 1);
        March(player, match, "camp", "rallywest", 10);
        var cities = Map()["cities"];
        var city = cities.keys.MaxBy(id => cities[id]["deployTotal"].n);
        server.Now = March("rallywest", city, 10)["callbackMarchData"]["channelMarchEnd"].n + 21 * Second;
        var back = Map()["player"]["cities"]["rallywest"]["marchData"][0];
        Assert.Equal((city, true, 10), (back["sourceCity"].str, back.Flag("retreats"), back.Long("fallen") + Ships(back)));
        Assert.InRange(back.Long("fallen"), 1, 9);
    }

    [Fact]
    public void Whoever_loses_a_city_reads_how_many_of_its_guards_fell()
    {
        var rival = Rival(own: 400, his: 1000);
        var city = Free();
        server.Now = March("rallywest", city, 400)["callbackMarchData"]["channelMarchEnd"].n;
        Map();
        server.Now = March(rival, match, "rallywest", city, 1000)["callbackMarchData"]["channelMarchEnd"].n + 21 * Second;
        var back = Map()["player"]["cities"].list.SelectMany(static place => place["marchData"].list).Single(march => march["sourceCity"].str == city);
        Assert.Equal((true, 400), (back.Flag("held"), back.Long("fallen") + Ships(back)));
        Assert.InRange(back.Long("fallen"), 1, 399);
    }

    [Fact]
    public void Whoever_has_defended_a_friends_city_in_vain_reads_how_many_of_his_soldiers_fell()
    {
        var rival = Rival(own: 400, his: 1000);
        var (fellow, city) = (server.Guest(), Free());
        Admit(fellow, Found(fellow), player);
        Join(fellow, match);
        Muster(fellow, 10);
        March(fellow, match, "camp", "rallywest", 10);
        server.Now = March(fellow, match, "rallywest", city, 10)["callbackMarchData"]["channelMarchEnd"].n;
        server.Now = March("rallywest", city, 400)["callbackMarchData"]["channelMarchEnd"].n;
        Map();
        server.Now = March(rival, match, "rallywest", city, 1000)["callbackMarchData"]["channelMarchEnd"].n + 21 * Second;
        var back = Map()["player"]["cities"].list.SelectMany(static place => place["marchData"].list).Single(march => march["sourceCity"].str == city);
        Assert.Equal((false, false, 400), (back.Flag("held"), back.HasField("fallen"), back.Long("fallenHelpers") + Ships(back)));
        Assert.InRange(back.Long("fallenHelpers"), 1, 399);
    }

    [Theory, InlineData(1, false), InlineData(5000, true)]
    public void Computer_players_get_more_soldiers_when_somebody_brings_far_more_than_they_have(int ships, bool arm)
    {
        Still();
        Muster(player, ships);
        March("camp", "rallywest", ships);
        var before = Others();
        server.Now += 10 * Minute;
        Map();
        Assert.Equal(arm, Others() > before);

        long Others() => server.World.Do(() => server.World.Store.Find("rounds", match)["places"]).list.Sum(place => place["troops"].keys.Where(owner => owner != player.Uuid).Sum(owner => place["troops"][owner].list.Sum(static soldiers => soldiers.n)));
    }

    /// <summary>When two members of a brotherhood attack a city, the first takes it, and the second finds it in a friend's hands.</summary>
    [Fact]
    public void Two_fellows_who_reach_an_enemys_city_at_the_same_moment_dont_fight_each_other()
    {
        var fellow = server.Guest();
        Admit(fellow, Found(fellow), player);
        Map();
        Join(fellow, match);
        Still();
        foreach (var (device, ships) in new[] { (fellow, 50_000), (player, 100) })
        {
            Muster(device, ships);
            March(device, match, "camp", "rallywest", ships);
        }
        var cities = Map()["cities"];
        var city = cities.keys.First(id => cities[id]["deployTotal"].n > 0);
        var arrival = March(fellow, match, "rallywest", city, 50_000)["callbackMarchData"]["channelMarchEnd"].n;
        Assert.Equal(arrival, March("rallywest", city, 100)["callbackMarchData"]["channelMarchEnd"].n);
        server.Now = arrival + 21 * Second;
        var map = Map();
        Assert.Equal((fellow.Uuid, 100), (map["cities"][city]["ownerInfo"]["uuid"].str, Ships(map["player"]["cities"][city]["deployData"])));
    }

    /// <summary>Here, a player whose soldiers guard a friend's city joins the brotherhood of the attacker during the fight.</summary>
    [Fact]
    public void Fellows_never_fight_each_other_over_a_place_that_one_of_them_guards()
    {
        var (leader, friend) = (server.Guest(), server.Guest());
        var brotherhood = Found(leader);
        Admit(friend, friend.Found("Elm"), player);
        Map();
        foreach (var other in new[] { leader, friend }) Join(other, match);
        Still();
        foreach (var device in new[] { player, leader, friend })
        {
            Muster(device, 2000);
            March(device, match, "camp", "rallywest", 2000);
        }
        var city = Free();
        server.Now = March(friend, match, "rallywest", city, 1)["callbackMarchData"]["channelMarchEnd"].n;
        server.Now = March("rallywest", city, 300)["callbackMarchData"]["channelMarchEnd"].n;
        server.Now = March(leader, match, "rallywest", city, 2000)["callbackMarchData"]["channelMarchEnd"].n;
        Assert.Equal(2, Map()["cities"][city]["battleKeys"].Count);
        player.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        Admit(leader, brotherhood, player);
        Assert.Equal(friend.Uuid, Assert.Single(Map()["cities"][city]["battleKeys"].keys).Split(':')[1]);
        server.Now += 21 * Second;
        var map = Map();
        Assert.Equal((leader.Uuid, 300), (map["cities"][city]["ownerInfo"]["uuid"].str, Ships(map["player"]["cities"][city]["deployData"])));
    }

    /// <summary>Here, more of the holder's soldiers reach the city during that moment, so the fight is worked out again.</summary>
    [Fact]
    public void An_attacker_who_is_in_the_holders_brotherhood_only_for_a_moment_still_has_to_beat_him()
    {
        var holder = Rival(20, 105);
        var (brotherhood, city) = (Found(holder), Free());
        server.Now = March(holder, match, "rallywest", city, 100)["callbackMarchData"]["channelMarchEnd"].n;
        var arrives = March("rallywest", city, 20)["callbackMarchData"]["channelMarchEnd"].n;
        server.Now += 5 * Second;
        March(holder, match, "rallywest", city, 5);
        server.Now = arrives;
        Assert.Single(Map()["cities"][city]["battleKeys"].keys);

        Admit(holder, brotherhood, player);
        server.Now += 5 * Second;
        Map();
        player.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        server.Now += 20 * Second;
        Assert.Equal(holder.Uuid, Map()["cities"][city]["ownerInfo"]["uuid"].str);
    }

    [Fact]
    public void Soldiers_of_absurd_strength_dont_break_the_map_for_others()
    {
        const int Claimed = 2_000_000_000;
        var (titan, arena) = (server.Guest(), Join(player, "World-1"));
        Join(titan, arena);
        Still(arena);
        Muster(titan, Claimed, Claimed);
        March(titan, arena, "camp", "rallywest", Claimed);
        Muster(player, 5);
        March(player, arena, "camp", "rallywest", 5);
        var city = Free(id: arena);
        server.Now = March(titan, arena, "rallywest", city, Claimed)["callbackMarchData"]["channelMarchEnd"].n;
        Assert.Equal(titan.Uuid, Map(arena)["cities"][city]["ownerInfo"]["uuid"].str);
        server.Now = March(player, arena, "rallywest", city, 5)["callbackMarchData"]["channelMarchEnd"].n + 2 * Minute;
        var place = Map(arena)["cities"][city];
        Assert.Equal((titan.Uuid, 0), (place["ownerInfo"]["uuid"].str, place["battleKeys"].Count));
    }

    /// <summary>
    /// A device that fetched the map at the beginning, and has received all news since then, has the same map as a device that fetches it now. This is true
    /// for the player, for a member of his brotherhood, and for a stranger.
    /// </summary>
    [Fact]
    public void News_keeps_a_devices_map_up_to_date()
    {
        var (fellow, stranger) = (server.Guest(), server.Guest());
        Admit(player, Found(player), fellow);
        server.Now += Minute;
        var id = Join(player, "match-2");
        Assert.Equal((id, id), (Join(fellow, id), Join(stranger, id)));
        var links = new[] { player, fellow, stranger }.Select(device => new ArenaLink(server, device)).ToList();
        foreach (var link in links) link.Fetch(id);
        var random = new Random(5);
        foreach (var device in new[] { player, fellow, stranger })
        {
            Muster(device, 300);
            March(device, id, "camp", "rallywest", 300);
        }
        for (var minute = 0; minute < 25; minute++)
        {
            foreach (var device in new[] { player, fellow, stranger })
                March(device, id, Held(device, id, random), links[0].Map["cities"].keys[random.Next(33)], 100);
            server.Now += Minute;
            foreach (var link in links)
            {
                link.Hear();
                var told = Sorted(link.Map);
                Assert.Equal(Sorted(link.Fetch(id)), told);
            }
        }
        Assert.All(links, static link => Assert.InRange(link.Bytes, 1, 25 * 20_000));
        // When nothing happens, nothing is sent.
        Assert.Empty(links[0].Hear());
        links.ForEach(static link => link.Dispose());
    }

    /// <summary>The player's device never greets the server over the link for battle maps, so it can't say either that it no longer shows the map.</summary>
    [Fact]
    public void A_war_that_is_long_over_costs_the_server_nothing()
    {
        server.Now += 120 * Minute;
        var other = server.Guest();
        Join(other, "match-2");
        // With this greeting, the other player has left the map.
        using var link = new ArenaLink(server, other);
        var work = Garbage.Of(server.Server.TellNews);
        // The restart makes the server forget who is watching.
        server.Restart();
        Assert.Equal(Garbage.Of(server.Server.TellNews), work);
    }

    /// <summary>When hundreds begin to play, somebody joins a brotherhood every few seconds.</summary>
    [Fact]
    public void Strangers_who_join_a_brotherhood_cut_nobody_off_from_the_map()
    {
        var (watcher, rival, brotherhood) = (server.Guest(), Rival(100, 100), Found(player));
        Join(watcher, match);
        server.Now = March(rival, match, "rallywest", Free(), 20)["callbackMarchData"]["channelMarchEnd"].n;
        var city = Free();
        server.Now = March("rallywest", city, 50)["callbackMarchData"]["channelMarchEnd"].n;
        server.Now = March(rival, match, "rallywest", city, 50)["callbackMarchData"]["channelMarchEnd"].n;
        March(rival, match, "rallywest", Free(), 20);
        using var link = new ArenaLink(server, watcher);
        link.Fetch(match);
        link.Hear();
        // The fight for the city is over just when the rival joins the brotherhood of the city's holder.
        rival.Apply(brotherhood);
        server.Now += 20 * Second - 1;
        link.Hear();
        Assert.NotEmpty(link.Map["cities"][city]["battleKeys"].keys);
        server.Now++;
        player.Accept(rival.Uuid);
        HearAll();
        rival.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        HearAll();

        void HearAll()
        {
            link.Hear();
            var told = Sorted(link.Map);
            Assert.Equal(Sorted(link.Fetch(match)), told);
        }
    }

    [Fact]
    public void A_computer_players_cities_become_free_on_all_devices_when_a_newcomer_replaces_him()
    {
        using var link = new ArenaLink(server, player);
        var held = Held(link.Fetch(match));
        Join(server.Guest(), match);
        link.Hear();
        var told = Sorted(link.Map);
        Assert.Equal(Sorted(link.Fetch(match)), told);
        Assert.True(Held(link.Map) < held);

        static int Held(BSONObject map) => map["cities"].list.Count(static place => place["ownerInfo"].Count > 0);
    }

    [Fact]
    public void At_the_end_all_soldiers_come_home_and_the_best_players_win_gems()
    {
        Muster(player, 50_000);
        March("camp", "rallywest", 50_000);
        for (var second = 0; second < 1700; second += 20)
        {
            var city = Free() ?? Map()["cities"].keys.First(id => Map()["cities"][id]["ownerInfo"]["uuid"]?.str != player.Uuid && !id.Contains("rally"));
            March(Held(player, match, Random.Shared), city, 4000);
            server.Now += 20 * Second;
        }
        var left = Total(Map());
        Assert.InRange(left, 40_000, 50_000);
        server.Now += 5 * Minute;
        var messages = Mail();
        Assert.Contains(messages, static message => message["msgType"]?.str == "RoundEnded" && message["rank"].str == "1" && message["rewards"]["gem"].n == 30);
        var paid = messages.Find(static message => message["msgType"]?.str == "RoundEnded")["paid"];
        Assert.NotEqual(0, paid["money"].n);
        Assert.All(paid.keys.Where(static kind => kind != "honor"), kind => Assert.Equal(paid[kind].n, messages.Sum(message => message.HasField("hide") ? message["rewards"]?[kind]?.n ?? 0 : 0)));
        Assert.InRange(-messages.Sum(static message => message["reduceData"]?["units"]?["navy"]["own"].n ?? 0), left - 3000, left);
        Assert.Equal(0, Ask("getAvailableArenaList")["playerArenas"].Count);
        Assert.Equal(0, Total(Map()));
        Assert.Equal("failed", March("camp", "rallywest", 1)["request"].str);
    }

    /// <summary>Here, many players are tied, because each of them holds one city.</summary>
    [Fact]
    public void The_final_letter_names_the_rank_that_the_map_has_shown()
    {
        Still();
        Muster(player, 50_000);
        March("camp", "rallywest", 50_000);
        March("rallywest", Free(), 50_000);
        server.Now += 29 * Minute;
        var shown = Standing.Of(Map().ToXSONObject()).FindIndex(one => one.Holder.Text("uuid") == player.Uuid) + 1;
        server.Now += 2 * Minute;
        Assert.Equal(shown.ToString(), Assert.Single(Mail(), static message => message["msgType"]?.str == "RoundEnded")["rank"].str);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void The_final_letter_tells_whether_any_soldiers_have_come_home(bool sends)
    {
        if (sends) Gather(player);
        server.Now += 31 * Minute;
        Assert.Equal(sends, Assert.Single(Mail(), static message => message["msgType"]?.str == "RoundEnded").HasField("survivors"));
    }

    /// <summary>
    /// Two armies march from the same place to the same free city. In each of 200 races, the army that was ordered first gets the city, even if both orders
    /// came in the same millisecond.
    /// </summary>
    [Fact]
    public void Of_two_armies_that_race_to_a_free_city_the_one_that_was_ordered_first_gets_it()
    {
        var (rival, races) = (server.Guest(), 0);
        for (var number = 2; races < 200; number++)
        {
            server.Now += 2 * Minute;
            var id = Join(player, $"match-{number}");
            Join(rival, id);
            Still(id);
            foreach (var device in new[] { player, rival })
            {
                Muster(device, 100);
                March(device, id, "camp", "rallywest", 100);
            }
            // A computer player may already be marching to one of the cities. That city is left out.
            var cities = Map(id)["cities"];
            foreach (var city in cities.keys.Where(city => cities[city]["ownerInfo"].Count == 0 && cities[city]["marchData"].Count == 0 && !city.Contains("rally") && cities[city]["buffType"].str != "speed").Take(8))
            {
                var (first, second) = races++ % 2 == 0 ? (player, rival) : (rival, player);
                var march = March(first, id, "rallywest", city, 1)["callbackMarchData"];
                if (races % 3 == 0) server.Now += 1;
                March(second, id, "rallywest", city, 1);
                server.Now = march["channelMarchEnd"].n;
                Assert.Equal(first.Uuid, Map(id)["cities"][city]["ownerInfo"]["uuid"].str);
            }
        }
    }

    /// <summary>Besides sending soldiers, a player can speed up a march, write a note on a city, strike a city, and recall his soldiers.</summary>
    [Fact]
    public void Orders_other_than_marches_are_accepted_only_from_players_who_may_give_them()
    {
        Still();
        Gather(player);
        var weapon = "moscow";
        server.World.Do(() => server.World.Store.Find("rounds", match)["places"][weapon].Set(("holder", ""), ("troops", BSONObject.obj)));
        Still();

        var march = March("rallywest", weapon, 50)["callbackMarchData"];
        Assert.Equal("failed", Order("accelerate", $"\"umid\":\"{march["umid"].str}\",\"key\":\"accelerate9\"")["request"].str);
        player.Beat($"\"gem\":{beats = 50}");
        Assert.Equal("success", Order("accelerate", $"\"umid\":\"{march["umid"].str}\",\"key\":\"accelerate1\"")["request"].str);
        Assert.Equal(march["channelMarchEnd"].n - Minute, Map()["player"]["cities"][weapon]["marchData"][march["umid"].str]["channelMarchEnd"].n);
        // A restart in the middle of the march loses nothing.
        server.Restart();
        server.Now = march["channelMarchEnd"].n;

        Assert.Equal("success", Order("memo", $"\"targetCity\":\"{weapon}\",\"memo\":\"<co<colorlor=red>{new string('x', 200)}\"")["request"].str);
        Assert.Equal("failed", Order("memo", "\"targetCity\":\"rome\",\"memo\":\"hi\"")["request"].str);
        Assert.Equal("=red>" + new string('x', 95), Map()["cities"][weapon]["memo"].str);

        Assert.Equal("failed", Order("strike", $"\"targetCity\":\"{weapon}\"")["request"].str);
        server.Now += 10 * Minute;
        Assert.Equal("failed", Order("strike", "\"targetCity\":\"rallywest\"")["request"].str);
        // A strike on an empty city is refused, and the weapon stays ready.
        var cities = Map()["cities"];
        var free = cities.keys.First(id => cities[id]["cityType"].str == "normal" && cities[id]["deployTotal"].n == 0);
        Assert.Equal("failed", Order("strike", $"\"targetCity\":\"{free}\"")["request"].str);
        Assert.Equal("success", Order("strike", $"\"targetCity\":\"{weapon}\"")["request"].str);
        Assert.Equal("failed", Order("strike", $"\"targetCity\":\"{weapon}\"")["request"].str);
        Assert.Equal((player.Name, 50), (Map()["cities"][weapon]["strike"]["username"].str, Ships(Map()["player"]["cities"][weapon]["deployData"])));
        server.Now += 3 * Second;
        Assert.Equal(45, Ships(Map()["player"]["cities"][weapon]["deployData"]));

        march = March("rallywest", "rome", 50)["callbackMarchData"];
        Assert.Equal("success", Order("recall", $"\"umid\":\"{march["umid"].str}\"")["request"].str);
        Assert.Equal("failed", Order("recall", $"\"umid\":\"{march["umid"].str}\"")["request"].str);
        Assert.Single(Mail(), static message => message["reduceData"]?["units"]?["navy"]["own"].n == -50);
        // A message deducts the gems for the hurried march, so the player pays even if his game ends before the answer arrives.
        Assert.Single(Mail(), static message => message["reduceData"]?["gem"]?.n == 2);
        Assert.Equal(45, Total(Map()));

        BSONObject Order(string command, string fields) => player.Ask("ServiceRTSOperation", $"\"cmd\":\"{command}\",\"uaid\":\"{match}\",{fields}");
    }

    /// <summary>Members of a brotherhood don't fight each other, so nobody could stop a member who strikes the others' soldiers again and again.</summary>
    [Fact]
    public void A_weapon_cant_strike_soldiers_of_the_players_own_brotherhood()
    {
        var fellow = server.Guest();
        Admit(player, Found(player), fellow);
        Join(fellow, match);
        var enemy = Map()["cities"] is var cities ? cities.keys.First(city => city is not ("moscow" or "rome") && cities[city]["deployTotal"].n > 0) : null;
        server.World.Do(() =>
        {
            var round = server.World.Store.Find("rounds", match).Copy();
            // The other member holds Rome, and helps to defend the player's city of Moscow.
            foreach (var (city, holder) in new[] { ("moscow", player), ("rome", fellow) })
                round["places"][city].Set(("holder", holder.Uuid), ("armed", 0), ("troops", Row.Of((fellow.Uuid, Row.Of(("navy", 100))))));
            server.World.Store.Keep("rounds", match, round);
        });
        foreach (var (city, result) in new[] { ("moscow", "failed"), ("rome", "failed"), (enemy, "success") })
            Assert.Equal(result, player.Ask("ServiceRTSOperation", $"\"cmd\":\"strike\",\"uaid\":\"{match}\",\"targetCity\":\"{city}\"")["request"].str);

        // Just before the planes arrive, the other member takes the enemy's city.
        server.World.Do(() =>
        {
            var round = server.World.Store.Find("rounds", match).Copy();
            round["places"][enemy].Set(("holder", fellow.Uuid), ("troops", Row.Of((fellow.Uuid, Row.Of(("navy", 100))), (player.Uuid, Row.Of(("navy", 100))))));
            server.World.Store.Keep("rounds", match, round);
        });
        server.Now += 3 * Second;
        var struck = Map();
        Assert.Equal((90, 100), (Ships(struck["player"]["cities"][enemy]["deployData"]), Ships(struck["brotherhood"]["cities"][enemy]["deployData"][fellow.Uuid])));
    }

    /// <summary>Two armies reach a city one after the other: the second waits until the first has fought.</summary>
    [Fact]
    public void Gems_cant_hurry_an_army_that_has_arrived_and_is_waiting()
    {
        Still();
        Gather(player);
        var cities = Map()["cities"];
        var held = cities.keys.First(id => cities[id]["deployTotal"].n > 0);
        March("rallywest", held, 20);
        server.Now += 1;
        var second = March("rallywest", held, 20)["callbackMarchData"];
        player.Beat("\"gem\":50");
        server.Now = second["channelMarchEnd"].n;
        Assert.Equal(1, Map()["cities"][held]["battleKeys"].Count);
        var reply = player.Ask("ServiceRTSOperation", $"\"cmd\":\"accelerate\",\"uaid\":\"{match}\",\"umid\":\"{second["umid"].str}\",\"key\":\"accelerate1\"");
        Assert.Equal(("failed", second["channelMarchEnd"].n), (reply["request"].str, Map()["player"]["cities"][held]["marchData"][second["umid"].str]["channelMarchEnd"].n));
    }

    /// <summary>Computer players rarely attack real ones, but a player who spreads a handful of soldiers over half the world can't keep it.</summary>
    [Fact]
    public void A_single_soldier_in_each_city_isnt_enough_to_keep_many_cities()
    {
        const int Taken = 15;
        using var link = new ArenaLink(server, player);
        Map();
        Gather(player);
        server.World.Do(() =>
        {
            var round = server.World.Store.Find("rounds", match).Copy();
            foreach (var place in round["places"].keys.Where(static place => !place.Contains("rally")).Take(Taken))
                round["places"][place].Set(("holder", player.Uuid), ("troops", Row.Of((player.Uuid, Row.Of(("navy", 1))))));
            server.World.Store.Keep("rounds", match, round);
        });
        for (var minute = 0; minute < 20; minute++)
        {
            March("rallywest", Held(player, match, new Random(minute)), 1);
            server.Now += Minute;
        }
        Assert.InRange(Map()["cities"].list.Count(place => place["ownerInfo"]["uuid"]?.str == player.Uuid), 0, Taken - 3);
    }

    /// <summary>A busy player with only three places is hardly ever attacked, unless he leads clearly in the last minutes.</summary>
    [Theory, InlineData(100, true), InlineData(1, false)]
    public void Whoever_leads_clearly_in_the_last_minutes_of_a_match_is_attacked(int points, bool isAttacked)
    {
        Still();
        var cities = Map()["cities"];
        var held = cities.keys.Where(city => !city.Contains("rally") && cities[city]["ownerInfo"].Count == 0 && cities[city]["marchData"].Count == 0).Take(3).ToList();
        server.Now += 20 * Minute;
        server.World.Do(() =>
        {
            var round = server.World.Store.Find("rounds", match).Copy();
            foreach (var city in held) round["places"][city].Set(("holder", player.Uuid), ("points", points), ("troops", Row.Of((player.Uuid, Row.Of(("navy", 1))))));
            round["seats"][player.Uuid].SetField("ordered", server.Now.Value + 60 * Minute);
            server.World.Store.Keep("rounds", match, round.Set(("time", server.Now.Value), ("nextMove", server.Now.Value), ("spared", 10)));
        });
        // Computer players attack a busy player so rarely that 29 moves aren't enough for an attack, unless he leads clearly.
        var wasAttacked = false;
        for (var move = 0; move < 29 && !wasAttacked; move++)
        {
            server.Now += 10 * Second;
            cities = Map()["cities"];
            wasAttacked = held.Exists(city => cities[city]["marchData"].Count > 0 || cities[city]["ownerInfo"]["uuid"]?.str != player.Uuid);
        }
        Assert.Equal(isAttacked, wasAttacked);
    }

    [Fact]
    public void Friends_can_join_a_players_match_only_in_its_first_few_minutes()
    {
        var (friend, late) = (server.Guest(), server.Guest());
        server.Now += 4 * Minute;
        var listed = friend.Ask("ServiceRTSOperation", "\"cmd\":\"getAvailableArenaList\"")["availableArenas"]["arenaList"].list.First(arena => arena["uaid"].str == match);
        Assert.Equal((1, 24), (listed["playerCount"].n, listed["maxCount"].n));
        Assert.Equal(match, Join(friend, match));
        Assert.Equal(24, server.World.Do(() => server.World.Store.Find("rounds", match)["seats"].Count));
        server.Now += 2 * Minute;
        Assert.NotEqual(match, Join(late, match));
    }

    /// <summary>Here, somebody much stronger comes in between, and gets a match of his own.</summary>
    [Fact]
    public void Players_who_choose_the_same_full_match_meet_in_the_next_one()
    {
        var crowd = Enumerable.Range(0, 26).Select(_ => server.Guest()).ToList();
        server.Arm(crowd[24], "\"units\":{\"navy\":{\"own\":400,\"unitPhase\":1,\"atk\":100,\"health\":276}}");
        Assert.Equal(new Dictionary<string, int> { [match] = 23, ["match-2"] = 2, ["match-3"] = 1 }, crowd.CountBy(guest => Join(guest, match)).ToDictionary());
        // Whoever is in the next match already, and wants another one, gets a match of his own.
        Assert.Equal("match-4", Join(crowd[^1], match));
    }

    [Fact]
    public void Soldiers_parked_on_another_map_make_the_next_match_no_easier()
    {
        Still();
        Muster(player, 400);
        March("camp", "rallywest", 400);
        var next = Join(player, "match-2");
        Assert.NotEqual(match, next);
        Assert.True(Opponents(next) > 10 * 400);
    }

    /// <summary>When a match ends, its soldiers go home. The player can begin the next match even before they have reached his device.</summary>
    [Fact]
    public void Soldiers_on_their_way_home_make_the_next_match_no_easier()
    {
        Still();
        Muster(player, 400);
        March("camp", "rallywest", 400);
        server.Now += 31 * Minute;
        Assert.True(Opponents(Join(player, "match-2")) > 10 * 400);
    }

    /// <summary>
    /// A player much stronger than the one who began a match would lead it with his first armies, so he finds a match of his own. A weaker friend may
    /// follow him.
    /// </summary>
    [Fact]
    public void Nobody_gets_into_the_match_of_somebody_much_weaker()
    {
        var (strong, friend) = (server.Guest(), server.Guest());
        server.Arm(strong, "\"units\":{\"navy\":{\"own\":400,\"unitPhase\":1,\"atk\":100,\"health\":276}}");
        Assert.DoesNotContain(match, Listed(strong));
        // The strong player's list says why, because a friend may be there.
        Assert.Equal([true, false], new[] { strong, friend }.Select(static device => Arenas(device).Exists(static arena => arena.HasField("lastTooEasy"))));
        var own = Join(strong, match);
        Assert.NotEqual(match, own);
        Assert.True(Opponents(own) > 10 * Opponents(match));
        Assert.Contains(own, Listed(friend));
        Assert.Equal(own, Join(friend, own));

        static List<BSONObject> Arenas(Device device) => [.. device.Ask("ServiceRTSOperation", "\"cmd\":\"getAvailableArenaList\"")["availableArenas"]["arenaList"].list];
        static IEnumerable<string> Listed(Device device) => Arenas(device).Select(arena => arena["uaid"].str);
    }

    [Fact]
    public void A_friends_match_stays_in_the_list_when_a_stranger_begins_another()
    {
        var (friend, stranger) = (server.Guest(), server.Guest());
        friend.Apply(player.Found("Oak"));
        player.Accept(friend.Uuid);
        server.Arm(stranger, "\"units\":{\"navy\":{\"own\":400,\"unitPhase\":1,\"atk\":100,\"health\":276}}");
        var other = Join(stranger, match);
        // The list names the friend, because nothing else tells his match from the stranger's.
        Assert.Equal([(match, player.Name), (other, null), ("match-3", null)], Matches(friend));
        Assert.Equal([other, "match-3"], Matches(server.Guest()).Select(static listed => listed.Id));
        server.Now += 5 * Minute;
        Assert.Equal([("match-3", null)], Matches(friend));

        static IEnumerable<(string Id, string Friend)> Matches(Device device) =>
            device.Ask("ServiceRTSOperation", "\"cmd\":\"getAvailableArenaList\"")["availableArenas"]["arenaList"].list
                .Where(static arena => arena["arenaType"].str == "Match").Select(static arena => (arena["uaid"].str, arena["friend"]?.str));
    }

    /// <summary>In a long round, the other armies are far larger than a newcomer's. The list of rounds tells him so before he enters.</summary>
    [Fact]
    public void In_a_long_round_a_newcomer_finds_a_small_city_and_can_keep_it()
    {
        server.World.Do(() => server.World.Players.Find(player.Uuid).Honor = 100);
        Muster(player, 20);
        Assert.True(Ask("getAvailableArenaList")["availableArenas"]["arenaList"].list.Single(static arena => arena["arenaType"].str == "World")["rivals"].n > 20 * 100);
        var world = Join(player, "World-1");
        // For six hours, the others fight over everything that is worth more than a small city.
        server.Now += 360 * Minute;
        var city = Free(id: world);
        Assert.Equal(1, Map(world)["cities"][city]["points"].n);
        March(player, world, "camp", "rallywest", 20);
        March(player, world, "rallywest", city, 20);
        for (var hour = 0; hour < 12; hour++)
        {
            server.Now += 60 * Minute;
            Assert.Equal(player.Uuid, Map(world)["cities"][city]["ownerInfo"]["uuid"].str);
        }
    }

    [Fact]
    public void A_long_round_ends_after_three_days_and_the_next_one_opens_ten_minutes_later()
    {
        var listed = Ask("getAvailableArenaList")["availableArenas"]["arenaList"].list.Single(static arena => arena["arenaType"].str == "World");
        Assert.Equal(server.Now + 3 * 1440 * Minute, listed["until"].n);
        server.World.Do(() => server.World.Players.Find(player.Uuid).Honor = 100);
        var world = Join(player, "World-1");
        Muster(player, 40);
        March(player, world, "camp", "rallyeast", 40);
        server.Now += 3 * 1440 * Minute;
        Assert.Contains(Mail(), static message => message["reduceData"]?["units"]?["navy"]["own"].n == -40);
        var list = Ask("getAvailableArenaList");
        Assert.Equal(server.Now + 10 * Minute, list["availableArenas"]["countdownArenas"]["World"].n);
        Assert.Equal(5, list["thrones"]["World"].Count);
        server.Now += 10 * Minute;
        Assert.Contains(Ask("getAvailableArenaList")["availableArenas"]["arenaList"].list, static arena => arena["uaid"].str == "World-2");
    }

    public void Dispose() => server.Dispose();

    /// <summary>Founds a brotherhood and returns its id.</summary>
    private static string Found(Device founder) => founder.Found("Oak");

    private static void Admit(Device leader, string brotherhood, Device member)
    {
        member.Apply(brotherhood);
        leader.Accept(member.Uuid);
    }

    /// <summary>How many soldiers the match's computer players have.</summary>
    private long Opponents(string match) => server.World.Do(() =>
        server.World.Store.Find("rounds", match)["places"].list.SelectMany(static place => place["troops"].list).Sum(static troops => troops.list.Sum(static type => type.n)));

    /// <summary>Keeps the computer players from doing anything by themselves.</summary>
    private void Still(string id = null) => server.World.Do(() =>
        server.World.Store.Keep("rounds", id ?? match, server.World.Store.Find("rounds", id ?? match).Copy().Set(("nextMove", long.MaxValue))));

    private static string Join(Device device, string id) => device.Ask("ServiceRTSOperation", $"\"cmd\":\"joinArena\",\"uaid\":\"{id}\"")["activeArenaData"]["ctl"]["uaid"].str;

    private BSONObject Ask(string command, string id = null) => player.Ask("ServiceRTSOperation", $"\"cmd\":\"{command}\",\"uaid\":\"{id ?? match}\"");

    private BSONObject Map(string id = null) => Ask("getRTSArenaStandardData", id)["activeArenaData"];

    private List<BSONObject> Mail() => player.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"] is { } messages ? [.. messages.list] : [];

    /// <summary>A city that nobody holds and to which no computer player has set out.</summary>
    private string Free(string bonus = null, string id = null) => Map(id)["cities"] is var cities
        ? cities.keys.FirstOrDefault(city => cities[city]["ownerInfo"].Count == 0 && cities[city]["marchData"].Count == 0 && !city.Contains("rally") && (bonus is null || cities[city]["buffType"].str == bonus)) : null;

    /// <summary>One of the places where the player has troops.</summary>
    private static string Held(Device device, string id, Random random)
    {
        var cities = device.Ask("ServiceRTSOperation", $"\"cmd\":\"getRTSArenaStandardData\",\"uaid\":\"{id}\"")["activeArenaData"]["player"]["cities"];
        var held = cities.keys.Where(city => cities[city]["deployData"].Count > 0).ToList();
        return held.Count == 0 ? "rallywest" : held[random.Next(held.Count)];
    }

    private static long Total(BSONObject map) => map["player"]["cities"].list.Sum(static city =>
        Ships(city["deployData"]) + city["marchData"].list.Sum(Ships));

    private static long Ships(BSONObject army) => army["units"]?["Galley"]?["own"].n ?? 0;

    private static string Sorted(BSONObject tree) => tree switch
    {
        { IsObject: true } => $"{{{string.Join(",\n", tree.keys.Order(StringComparer.Ordinal).Select(name => name + ":" + Sorted(tree[name])))}}}",
        _ => tree.Print(),
    };

    /// <summary>Somebody else on the map. Both his ships and the player's ships wait at the rally point, and nobody else moves.</summary>
    private Device Rival(int own, int his)
    {
        var rival = server.Guest();
        Join(rival, match);
        Still();
        foreach (var (device, ships) in new[] { (player, own), (rival, his) })
        {
            Muster(device, ships);
            March(device, match, "camp", "rallywest", ships);
        }
        return rival;
    }

    /// <summary>Gives the player this number of ships, and reports that they are leaving his city. Only then can they land on the map.</summary>
    private void Muster(Device device, int ships, int strength = 50)
    {
        server.Arm(device, $"\"units\":{{\"navy\":{{\"own\":{ships},\"unitPhase\":1,\"atk\":{strength},\"health\":{Math.Max(138, strength)},\"atkSpeed\":100,\"atkAccuracy\":50}}}}");
        device.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{Guid.NewGuid()}\",\"reduceData\":{{\"units\":{{\"navy\":{{\"own\":{ships}}}}}}}");
    }

    /// <summary>Brings a hundred of the player's ships to the western rally point.</summary>
    private void Gather(Device device)
    {
        Muster(device, 100);
        March(device, match, "camp", "rallywest", 100);
    }

    private BSONObject March(string source, string target, int ships, string more = "") => March(player, match, source, target, ships, more);

    private static BSONObject March(Device device, string id, string source, string target, int ships, string more = "") => device.Ask("ServiceRTSOperation", $$"""
        "cmd":"rtsDeploy","marchData":{{{more}}"uaid":"{{id}}","sourceCity":"{{source}}","targetCity":"{{target}}","ucid":"normal",
        "units":{"Galley":{"unitType":"navy","unitPhase":1,"atk":2000000000,"own":{{ships}} } } }
        """);
}
