using System.Net;
using System.Net.Sockets;
using System.Text;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>Computer players keep brotherhoods alive: they join them, give resources, talk and go to war.</summary>
[Collection(ClientTrees.Name)]
public sealed class BrotherhoodLifeTests : IDisposable
{
    private const long Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly LogLines log = new();
    private readonly Device player;
    private int beats;

    public BrotherhoodLifeTests() => player = server.Guest();

    public void Dispose()
    {
        server.Dispose();
        log.Dispose();
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void Each_nation_has_brotherhoods_to_join_as_soon_as_somebody_opens_its_list()
    {
        // Armies march to two thousand cities. The new members have nothing to do with that. If these cities were written anew for each of them, everybody would wait.
        var armies = string.Join(',', Enumerable.Repeat($"{{\"id\":\"{player.Uuid}\",\"at\":0,\"units\":{{\"navy\":{{\"own\":1}}}}}}", 10));
        server.World.Do(() =>
        {
            foreach (var city in CityPlace.All.Keys.Take(2000))
                server.World.Store.Keep("siege", city, new BSONObject($"{{\"opens\":0,\"armies\":[{armies}],\"helpers\":[]}}"));
        });
        var written = Written();
        var brotherhoods = List("SE");
        Assert.Equal(written, Written());
        Assert.InRange(brotherhoods.Count, 2, 3);
        Assert.All(brotherhoods.list, own => Assert.InRange(own["currentMember"].n, 6, 15));
        Assert.Equal(brotherhoods.ToString(), List("SE").ToString());
        foreach (var own in brotherhoods.list.Select(entry => Record(entry["ubid"].str)))
            Assert.True(own["barrack"]["currentPopulation"].n > 10 && own["money"].n > 0 && own["totalContribution"].n > 0);

        int Written() => server.World.Do(() => server.World.Store.Ids("city").Count);
    }

    /// <summary>
    /// When somebody first opens a nation's list, the server makes brotherhoods for it. If they were too strong, they would rank above those of players
    /// who have earned their places.
    /// </summary>
    [Fact]
    public void Brotherhoods_made_for_a_nations_list_dont_lead_the_world()
    {
        var best = player.Ask("ServiceGetRank")["brotherhoodRank"][0]["gloryMedals"].n;
        var first = new[] { "ES", "US", "CN", "MX", "ZA", "TH", "GR", "UA" }.Count(nation => List(nation).list.Any(own => own["gloryMedals"].n > best));
        Assert.InRange(first, 0, 1);
    }

    [Fact]
    public void A_founder_soon_gets_members_who_give_resources()
    {
        var id = Found(player, "Oak");
        server.Now += 33 * Second;
        Beat();
        var first = Assert.Single(Record(id)["applicants"].keys);
        server.Now += 20 * Minute;
        Beat();
        var applicants = Record(id)["applicants"].keys.ToList();
        Assert.Equal(5, applicants.Count);
        Assert.All(Record(id)["applicants"].list, static applicant => Assert.InRange(UIEngine.levelBy(applicant["applicantPrestige"].n), 1, 2));
        var friend = server.Guest();
        friend.Apply(id);
        Assert.Equal([friend.Uuid, .. applicants], Record(id)["applicants"].keys);
        player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"decline\",\"applicantID\":\"{friend.Uuid}\"");
        player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"decline\",\"applicantID\":\"{first}\"");
        foreach (var applicant in applicants.Skip(1)) player.Accept(applicant);
        server.Now += 20 * Day;
        Beat();
        var own = Record(id);
        Assert.DoesNotContain(first, own["applicants"].keys);
        Assert.Equal((5, 15), (own["members"].Count, own["members"].Count - 1 + own["applicants"].Count));
        Assert.True(own["money"].n > 100_000 && own["lv"].n > 2);
        // Computer players don't spend the funds of a brotherhood that a player leads.
        Assert.Equal(1, own["barrackLv"].n);
    }

    [Fact]
    public void An_applicant_who_has_joined_another_brotherhood_is_off_the_list()
    {
        var id = Found(player, "Oak");
        server.Now += 20 * Minute;
        Beat();
        var applicant = Record(id)["applicants"].keys[0];
        var computer = server.World.Players.Find(applicant);
        // Once a day, the world's best players join the brotherhoods of their nations.
        server.World.Do(() => computer.Honor = 9000);
        server.Now += Day;
        Beat();
        Assert.NotEqual("", computer.Brotherhood);
        Assert.DoesNotContain(applicant, Record(id)["applicants"].keys);
    }

    /// <summary>When hundreds apply at once, the list on the leader's device is soon out of date.</summary>
    [Fact]
    public void The_leader_can_accept_whoever_has_applied_even_if_others_have_taken_his_place_on_the_list()
    {
        var (id, friends) = (Found(player, "Oak"), Enumerable.Range(0, 52).Select(_ => server.Guest()).ToList());
        foreach (var friend in friends) friend.Apply(id);
        Assert.Equal(friends[2].Uuid, Record(id)["applicants"].keys[0]);
        player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"decline\",\"applicantID\":\"{friends[1].Uuid}\"");
        foreach (var friend in friends.Take(2)) player.Accept(friend.Uuid);
        Assert.Equal([player.Uuid, friends[0].Uuid], Record(id)["members"].keys);
    }

    /// <summary>On his list, a place was still free. When he is refused, his game fetches a new list, which shows that the brotherhood is full.</summary>
    [Fact]
    public void Nobody_can_apply_to_a_brotherhood_that_has_just_become_full()
    {
        var id = Found(player, "Oak");
        server.Change("brotherhoods", id, static own => own.SetField("maxMember", 1));
        Assert.Equal("failed", server.Guest().Apply(id)["request"].str);
    }

    [Fact]
    public void A_guest_who_has_applied_to_two_brotherhoods_appears_there_under_his_new_name_and_joins_only_one()
    {
        var (other, friend) = (server.Guest(), server.Guest());
        var (oak, elm) = (Found(player, "Oak"), Found(other, "Elm"));
        foreach (var id in new[] { oak, elm }) friend.Apply(id);
        friend.Ask("ServiceBindAccount", "\"username\":\"Anna\",\"nation\":\"DE\",\"invitationCode\":\"\",\"longitude\":1340,\"latitude\":5252");
        var applicant = Record(elm)["applicants"][friend.Uuid].Copy();
        Assert.Equal(("Anna", "DE"), (applicant["applicantName"].str, applicant["applicantNation"].str));

        // Both leaders accept her at the same moment.
        Assert.False(player.Accept(friend.Uuid).HasField("joinedOther"));
        Assert.True(other.Accept(friend.Uuid)["joinedOther"].b);
        // Worlds may still have applicants who have long since joined another brotherhood.
        server.Change("brotherhoods", elm, record => record["applicants"].SetField(friend.Uuid, applicant));
        Assert.True(other.Accept(friend.Uuid)["joinedOther"].b);
        Assert.Equal((2, 1, 0, 0), (Record(oak)["members"].Count, Record(elm)["members"].Count, Record(oak)["applicants"].Count, Record(elm)["applicants"].Count));
    }

    [Fact]
    public void Computer_players_welcome_whoever_joins_and_answer_whoever_writes()
    {
        var id = Join();
        using var chat = new TcpClient();
        chat.Connect(IPAddress.Loopback, server.Server.Addresses.Chat);
        var stream = chat.GetStream();
        Tell("Sub");
        Assert.Equal("MsgHistory", Next()["Type"].str);
        server.Now += 15 * Second;
        Assert.Contains(Next()["Content"].str, Lines("TalkWelcome"));
        Tell("Pub", "Where do I get more soldiers?");
        Assert.Equal(player.Name, Next()["SenderName"].str);
        server.Now += 20 * Second;
        var answer = Next();
        Assert.Contains(answer["Content"].str, Lines("TalkHelp"));
        Assert.Contains(answer["SenderID"].str, Record(id)["members"].keys);

        void Tell(string command, string text = "")
        {
            var frame = Gzip.Pack(Encoding.UTF8.GetBytes($"{{\"Type\":\"Cmd\",\"Cmd\":\"{command}\",\"GID\":\"{id}\",\"Channel\":\"Brotherhood\",\"SenderID\":\"{player.Uuid}\",\"Content\":\"{text}\"}}"));
            stream.Write([0, 0, (byte)(frame.Length >> 8), (byte)frame.Length, .. frame]);
        }

        BSONObject Next() => new(Encoding.UTF8.GetString(Gzip.Unpack(Wire.Read(stream).Result[Frame.LengthSize..], 1 << 20)));

        static IEnumerable<string> Lines(string topic)
        {
            var texts = new BSONObject(FileIO.readFromSources("Lngs/lng"));
            return texts.keys.Where(key => key.StartsWith(topic)).SelectMany(key => texts[key].list.Select(text => text.str));
        }
    }

    /// <summary>Under a computer president, whoever gives the most becomes an officer after one week and the president after two.</summary>
    [Fact]
    public void Whoever_gives_the_most_is_promoted_and_the_funds_are_spent()
    {
        var id = Join();
        Beat();
        var before = Record(id);
        for (var week = 1; week <= 2; week++)
        {
            player.Ask("ServiceBrotherhoodDonation2", $"\"donationInfo\":{{\"resource\":{{\"material\":1000}},\"syncKey\":\"{week}\"}}");
            server.Now += 7 * Day + Minute;
            Beat();
            var own = Record(id);
            Assert.Equal((1, week - 1), (own["members"][player.Uuid]["officer"].n, own["members"][player.Uuid]["president"].n));
            Assert.True(own["barrackLv"].n > before["barrackLv"].n || own["memberBuff"].Count > before["memberBuff"].Count);
            Assert.InRange(own["barrack"]["currentPopulation"].n, 1, own["barrack"]["maxPopulation"].n / 2);
        }
        // Members can take revenge on a raider only if the wanted list contains his id.
        Assert.All(Record(id)["wantedList"].list, entry => Assert.NotEqual("", entry["attackerPlayerInfo"]["uuid"].str));
        Assert.NotEqual(0, Record(id)["wantedList"].Count);
    }

    /// <summary>Otherwise, friends could go from brotherhood to brotherhood, and earn coins by avenging the same raid in each.</summary>
    [Fact]
    public void A_raid_is_put_on_only_one_wanted_list_even_if_the_victim_joins_another_brotherhood()
    {
        const string Raid = "raid";
        server.World.Do(() => server.World.Players.Find(player.Uuid).Report(Row.Of(("urid", Raid), ("mode", "normal"), ("broRevengeRequested", false), ("attackerPlayerInfo", Row.Of(("uuid", "raider"))))));
        foreach (var (name, listed) in new[] { ("Oak", 1), ("Elm", 0) })
        {
            var id = Found(player, name);
            for (var press = 0; press < 2; press++) player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"wanted\",\"wantedItem\":{{\"urid\":\"{Raid}\"}}");
            Assert.Equal(listed, Record(id)["wantedList"].Count);
            player.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        }
    }

    /// <summary>After an update of the server, the player's device gets the report again, and offers him to ask for revenge.</summary>
    [Fact]
    public void A_raid_that_an_older_server_has_put_on_the_wanted_list_isnt_put_there_again()
    {
        const string Raid = "raid";
        var id = Found(player, "Oak");
        server.World.Do(() => server.World.Players.Find(player.Uuid).Report(Row.Of(("urid", Raid), ("mode", "normal"), ("broRevengeRequested", false), ("attackerPlayerInfo", Row.Of(("uuid", "raider"))))));
        for (var press = 0; press < 2; press++)
        {
            player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"wanted\",\"wantedItem\":{{\"urid\":\"{Raid}\"}}");
            server.Change("defenseReports", $"{player.Uuid} {Raid}", static report => report.SetField("broRevengeRequested", false));
        }
        Assert.Single(Record(id)["wantedList"].list);
    }

    /// <summary>Each time, the other members' devices lose their connection to the battle map, and have to load it again.</summary>
    [Fact]
    public void Nobody_joins_and_leaves_an_open_brotherhood_without_end()
    {
        var open = List("FR").list.First(static own => own["currentMember"].n < own["maxMember"].n)["ubid"].str;
        var joined = 0;
        for (; joined < 100 && player.Apply(open)["joined"] is not null; joined++) player.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        Assert.InRange(joined, 10, 50);
    }

    [Fact]
    public void Nobody_fills_the_disk_by_founding_and_leaving_brotherhoods()
    {
        for (var founded = 0; founded < 100; founded++)
        {
            player.Ask("ServiceBrotherhoodRegister", $"\"brotherhoodName\":\"Oak {founded}\",\"brotherhoodIcon\":\"bro1\"");
            player.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        }
        Assert.InRange(server.World.Do(() => server.World.Store.Ids("missionFormer").Count), 10, 50);
    }

    /// <summary>A leader could otherwise push all other letters out of a friend's mailbox, whether the friend's game is closed or has been left open.</summary>
    [Fact]
    public void A_member_who_is_promoted_and_demoted_again_and_again_has_only_one_letter_about_it()
    {
        var (id, friend) = (Found(player, "Oak"), server.Guest());
        friend.Apply(id);
        player.Accept(friend.Uuid);
        foreach (var (mode, letters) in new[] { ("promote", 1), ("demote", 0), ("promote", 1), ("demote", 0), ("promote", 1) })
        {
            Change(mode);
            Assert.Equal(letters, Waiting().Count);
        }
        friend.Beat("\"gem\":1");
        friend.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[\"{Waiting()[0]["umid"].str}\"]");
        foreach (var mode in new[] { "demote", "promote" }) Change(mode);
        Assert.Empty(Waiting());
        // After two days, his device deletes the letter.
        server.Now += 2 * Day + Minute;
        foreach (var mode in new[] { "demote", "promote" }) Change(mode);
        Assert.Single(Waiting());

        void Change(string mode) => Assert.Equal("success", player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"{mode}\",\"{mode}ID\":\"{friend.Uuid}\"")["request"].str);
        List<BSONObject> Waiting() => server.World.Do(() => server.World.Players.Find(friend.Uuid)["mail"]["messages"].list.Where(static letter => letter["msgType"]?.str == "PromoteToOfficer").ToList());
    }

    [Fact]
    public void A_search_for_an_enemy_finds_players_only_if_they_search_too()
    {
        var other = server.Guest();
        var (own, others) = (Found(player, "Oak"), Found(other, "Elm"));
        player.Ask("ServiceBrotherhoodRandomMatch");
        Beat();
        Assert.Equal((1, 0), (Record(own)["warStatus"].n, Record(others)["warStatus"].n));
        server.Now += Minute;
        Beat();
        Assert.Equal((2, 0), (Record(own)["warStatus"].n, Record(others)["warStatus"].n));
        Assert.NotEqual(others, Record(own)["oppBro"]["ubid"].str);

        Assert.Contains(player.Beat("\"gem\":-2")["playerUpdate"]["messages"].list, message => message["msgType"]?.str == "BroWarBegun");
        server.Now += Day + Minute;
        // By now, it's no longer true that a war has begun.
        var mail = player.Beat("\"gem\":-1")["playerUpdate"]["messages"].list;
        Assert.DoesNotContain(mail, message => message["msgType"]?.str == "BroWarBegun");
        var end = Assert.Single(mail, message => message["msgType"]?.str is "BroWarWon" or "BroWarLost" or "BroWarTied");
        Assert.False(end.Flag("enemyGone"));
        // The letter bears the time when the war ended, not the time when the server noticed it.
        Assert.Equal(server.Now - Minute, end["timeStamp"].n);
        player.Ask("ServiceBrotherhoodRandomMatch");
        other.Ask("ServiceBrotherhoodRandomMatch");
        Beat();
        Assert.Equal((own, others), (Record(others)["oppBro"]["ubid"].str, Record(own)["oppBro"]["ubid"].str));
    }

    [Fact]
    public void Whoever_comes_back_after_several_wars_reads_only_how_the_last_one_ended()
    {
        var (id, friend) = (Found(player, "Oak"), server.Guest());
        friend.Apply(id);
        player.Accept(friend.Uuid);
        for (var war = 0; war < 3; war++)
        {
            player.Ask("ServiceBrotherhoodRandomMatch");
            server.Now += Minute;
            Beat();
            server.Now += Day;
            Beat();
        }
        var letter = Assert.Single(friend.Beat("\"gem\":1")["playerUpdate"]["messages"].list, static message => message["msgType"]?.str.StartsWith("BroWar") == true);
        Assert.NotEqual("BroWarBegun", letter["msgType"].str);
    }

    [Fact]
    public void Whoever_was_expelled_while_he_was_away_isnt_called_to_the_brotherhoods_war()
    {
        var (id, friend) = BeginWar();
        player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"memberID\":\"{friend.Uuid}\"");
        Assert.Equal(["BroJoined", "BroLeft"], friend.Beat("\"gem\":1")["playerUpdate"]["messages"].list.Where(static message => message.HasField("msgType")).Select(static message => message["msgType"].str));
    }

    /// <summary>Otherwise, a brotherhood could agree on a war with a single guest, or on one in which nobody fights, and get the prize every day.</summary>
    [Fact]
    public void Only_a_war_in_which_somebody_fights_against_an_equal_enemy_brings_a_prize()
    {
        var (guest, friend) = (server.Guest(), server.Guest());
        var (own, others) = (Found(player, "Oak"), Found(guest, "Elm"));
        foreach (var member in new[] { friend, server.Guest(), server.Guest() })
        {
            member.Apply(own);
            player.Accept(member.Uuid);
        }
        Search();
        Assert.Equal((1, 1), (Record(own)["warStatus"].n, Record(others)["warStatus"].n));

        friend.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        friend.Apply(others);
        guest.Accept(friend.Uuid);
        Search();
        Assert.Equal(others, Record(own)["oppBro"]["ubid"].str);
        var money = Record(own)["money"].n;
        server.Now += Day;
        Beat();
        Assert.Equal((0, money), (Record(own)["warStatus"].n, Record(own)["money"].n));

        void Search()
        {
            player.Ask("ServiceBrotherhoodRandomMatch");
            guest.Ask("ServiceBrotherhoodRandomMatch");
            Beat();
        }
    }

    /// <summary>Its players would find a lost war when they come back, and the others would have had nobody to fight against.</summary>
    [Fact]
    public void Whoever_has_closed_the_game_while_searching_isnt_drawn_into_a_war_days_later()
    {
        var other = server.Guest();
        var (own, others) = (Found(player, "Oak"), Found(other, "Elm"));
        other.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += 2 * Day;
        player.Ask("ServiceBrotherhoodRandomMatch");
        Beat();
        server.Now += Minute;
        Beat();
        Assert.Equal((2, 1), (Record(own)["warStatus"].n, Record(others)["warStatus"].n));
        other.Beat("");
        Assert.Equal(2, Record(others)["warStatus"].n);
    }

    /// <summary>Two brotherhoods were searching for an enemy when their last players left. All others are at war.</summary>
    [Fact]
    public void A_search_that_nobody_waits_for_doesnt_hold_up_others()
    {
        var id = Found(player, "Oak");
        foreach (var nation in All().Select(other => Record(other)["brotherhoodNation"].str).Distinct()) List(nation);
        foreach (var (at, other) in All().Where(other => other != id).OrderByDescending(other => Record(other)["members"].Count).ToList().Index())
            server.Change("brotherhoods", other, own =>
            {
                own.Set(("warStatus", at < 2 ? 1 : 2), ("warUntil", at < 2 ? 0 : server.Now.Value + 10 * Day));
                if (at < 2) foreach (var member in own["members"].keys.Skip(at == 0 ? 3 : 8).ToList()) own["members"].RemoveField(member);
            });
        player.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += Minute;
        Beat();
        Assert.Equal(2, Record(id)["warStatus"].n);

        List<string> All() => server.World.Do(() => server.World.Store.Ids("brotherhoods"));
    }

    /// <summary>
    /// Somebody could otherwise found one brotherhood after another, and leave each at war, until no other leader finds an enemy. A computer player may have joined him.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_war_without_any_people_ends_at_once_so_that_others_can_find_these_enemies(bool computerStays)
    {
        var id = Found(player, "Oak");
        server.Now += Minute;
        Beat();
        if (computerStays) player.Accept(Record(id)["applicants"].keys[0]);
        player.Ask("ServiceBrotherhoodRandomMatch");
        Beat();
        var enemy = Record(id)["oppBro"]["ubid"].str;
        Assert.Equal(2, Record(enemy)["warStatus"].n);
        player.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        Assert.Equal(0, Record(enemy)["warStatus"].n);
        Assert.Empty(server.World.Do(() => server.World.Store.Ids("broWar")));
    }

    /// <summary>But whoever has won a star by then still gets the prize when the day is over.</summary>
    [Theory, InlineData(0, 0), InlineData(1, 2)]
    public void If_the_enemy_breaks_up_before_anybody_has_beaten_him_the_leader_can_look_for_another_one(int stars, int status)
    {
        var other = server.Guest();
        var (own, others) = (Found(player, "Oak"), Found(other, "Elm"));
        player.Ask("ServiceBrotherhoodRandomMatch");
        other.Ask("ServiceBrotherhoodRandomMatch");
        Beat();
        Assert.Equal(others, Record(own)["oppBro"]["ubid"].str);
        server.Change("brotherhoods", own, record => record.SetField("proPoints", stars));
        other.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        Assert.Equal(status, Record(own)["warStatus"].n);
        server.Now += Day;
        Assert.Contains(player.Beat("\"gem\":-1")["playerUpdate"]["messages"].list, message => message["msgType"]?.str == (stars > 0 ? "BroWarWon" : "BroWarTied") && message.Flag("enemyGone"));
        Assert.Empty(server.World.Do(() => server.World.Store.Ids("broWar")));
    }

    /// <summary>The two sides of a war are evened out when it begins, so whoever joins later neither fights nor wins honor in it.</summary>
    [Fact]
    public void Whoever_joins_during_a_war_takes_part_from_the_next_one_on()
    {
        var (id, friend) = (Found(player, "Oak"), server.Guest());
        Begin();
        friend.Apply(id);
        player.Accept(friend.Uuid);
        Assert.Equal((0, true), Place());
        server.Now += Day;
        Beat();
        Assert.Equal(0, server.World.Do(() => server.World.Players.Find(friend.Uuid).Honor));
        Begin();
        Assert.Equal((3, false), Place());

        (long, bool) Place() => (Record(id)["members"][friend.Uuid]["chanceLeft"].n, Record(id)["members"][friend.Uuid].HasField("warBlock"));

        void Begin()
        {
            player.Ask("ServiceBrotherhoodRandomMatch");
            server.Now += Minute;
            Beat();
            Assert.Equal(2, Record(id)["warStatus"].n);
        }
    }

    /// <summary>The stars that a founder has won still count after he has left, but he neither hears how the war ends nor gets honor for it.</summary>
    [Fact]
    public void If_the_founder_leaves_during_a_war_an_officer_takes_over_and_the_war_goes_on()
    {
        var (id, friend) = (Found(player, "Oak"), server.Guest());
        foreach (var member in new[] { friend, server.Guest() })
        {
            member.Apply(id);
            player.Accept(member.Uuid);
        }
        player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"promote\",\"promoteID\":\"{friend.Uuid}\"");
        player.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += Minute;
        Beat();
        server.Change("brotherhoods", id, own => own.SetField("proPoints", 200));
        player.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        var left = Record(id);
        Assert.Equal((friend.Name, 1, 2, 200, 2), (left["president"].str, left["members"][friend.Uuid]["president"].n, left["warStatus"].n, left["proPoints"].n, left["members"].Count));
        Assert.Equal("failed", player.Ask("ServiceBrotherhoodRandomMemberMatch", "\"memberRank\":1,\"memberCount\":1")["request"].str);

        server.Now += Day;
        Assert.Contains(friend.Beat("\"gem\":1")["playerUpdate"]["messages"].list, message => message["msgType"]?.str == "BroWarWon");
        Assert.DoesNotContain(Beat()["playerUpdate"]["messages"].list, message => message["msgType"]?.str == "BroWarWon");
        Assert.Equal((0, 10, 0), (Record(id)["warStatus"].n, Honor(friend), Honor(player)));

        long Honor(Device device) => server.World.Do(() => server.World.Players.Find(device.Uuid).Honor);
    }

    /// <summary>But a pause of all members, for instance because the server was off, doesn't make a leader of whoever comes back first.</summary>
    [Fact]
    public void A_leader_who_has_stopped_playing_is_replaced_by_somebody_who_still_plays()
    {
        var (id, officer, friend) = (Found(player, "Oak"), server.Guest(), server.Guest());
        foreach (var member in new[] { officer, friend })
        {
            member.Apply(id);
            player.Accept(member.Uuid);
        }
        player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"promote\",\"promoteID\":\"{officer.Uuid}\"");
        PlayOn(friend, days: 3);
        server.Now += 21 * Day;
        PlayOn(friend, days: 5);
        Assert.Equal(player.Name, Record(id)["president"].str);

        Beat();
        PlayOn(friend, days: 13);
        Assert.Equal(player.Name, Record(id)["president"].str);
        PlayOn(friend, days: 2);
        Assert.Equal((friend.Name, 1), (Record(id)["president"].str, Record(id)["members"][friend.Uuid]["president"].n));
        Assert.Contains(Letters(friend), static letter => letter["msgType"].str == "PromoteToLeader");
        Assert.Equal(friend.Name, Assert.Single(Letters(player), static letter => letter["msgType"].str == "BroNewLeader")["leader"].str);

        List<BSONObject> Letters(Device device) => [.. device.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list.Where(static message => message.HasField("msgType"))];

        void PlayOn(Device device, int days)
        {
            for (var day = 0; day < days; day++)
            {
                Letters(device);
                server.Now += Day;
            }
            Letters(device);
        }
    }

    [Fact]
    public void Friends_who_have_stopped_playing_dont_make_a_war_harder()
    {
        var id = Found(player, "Oak");
        foreach (var member in Enumerable.Range(0, 9).Select(_ => server.Guest()).ToList())
        {
            member.Apply(id);
            player.Accept(member.Uuid);
        }
        server.Now += 15 * Day;
        player.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += Minute;
        Beat();
        Assert.Equal((10, 1), (Record(id)["members"].Count, Record(id)["oppBro"]["members"].Count));
    }

    [Theory]
    [InlineData(0, false, true)]
    [InlineData(3, true, false)]
    public void Two_brotherhoods_go_to_war_if_about_as_many_still_play_in_both(int friendsOfEnemy, bool friendsPlay, bool isWar)
    {
        var guest = server.Guest();
        var (own, others) = (Found(player, "Oak"), Found(guest, "Elm"));
        var friends = Join(player, own, 3);
        Join(guest, others, friendsOfEnemy);
        server.Now += 15 * Day;
        if (friendsPlay) friends.ForEach(static friend => friend.Beat(""));
        foreach (var leader in new[] { player, guest }) leader.Ask("ServiceBrotherhoodRandomMatch");
        Beat();
        guest.Beat("");
        Assert.Equal(isWar, Record(own)["oppBro"]["ubid"]?.str == others);

        List<Device> Join(Device leader, string brotherhood, int count)
        {
            var joined = Enumerable.Range(0, count).Select(_ => server.Guest()).ToList();
            foreach (var member in joined)
            {
                member.Apply(brotherhood);
                leader.Accept(member.Uuid);
            }
            return joined;
        }
    }

    /// <summary>The only enemy who is left would otherwise be a rival for the founder.</summary>
    [Fact]
    public void Whoever_fights_on_alone_finds_an_enemy_for_his_own_army_and_not_for_that_of_a_strong_founder_who_has_stopped_playing()
    {
        var (id, friend) = (Found(player, "Oak"), server.Guest());
        friend.Apply(id);
        player.Accept(friend.Uuid);
        foreach (var (device, soldiers) in new[] { (player, 5000), (friend, 100) }) server.Arm(device, $"\"units\":{Troops.Make(1, soldiers).Print()}");
        for (var rank = 0; rank < 2; rank++) player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"promote\",\"promoteID\":\"{friend.Uuid}\"");
        server.Now += 15 * Day;
        friend.Beat("");
        friend.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += Minute;
        friend.Beat("\"gem\":1");
        var enemy = Assert.Single(Record(id)["oppBro"]["members"].keys);
        Assert.InRange(Worth(enemy), 0, 2 * Worth(friend.Uuid));

        double Worth(string member) => server.World.Do(() => Troops.Value(server.World.Players.Find(member)["units"]));
    }

    /// <summary>
    /// A newcomer who gives all his resources raises a new brotherhood's level at once. But a single member needs years to reach the last level, even if he has
    /// a fully developed city and gives all its resources every day.
    /// </summary>
    [Fact]
    public void The_last_levels_of_a_brotherhood_need_many_members()
    {
        Found(player, "Oak");
        var (levels, buildings, rules) = (player.Beat("\"localUBID\":\"\"")["newBrotherhoodData"]["BrotherhoodLv"].list.Select(static level => level["totalContribution"].n).ToList(), GameTables.Sections["Buildings"], GameSettings.All["broControl"]);
        Assert.Equal(levels.Distinct().Order(), levels);
        Assert.InRange(levels[1], 1, Stores(palace: 1, level: 1));
        Assert.InRange(levels[99], 2 * 365 * Stores(palace: 10, level: 20), 5 * 365 * Stores(palace: 10, level: 20));

        long Stores(int palace, int level) => rules["moneyMulti"].n * Room("Treasury", "maxMoney", palace, level) + rules["materialMulti"].n * Room("Warehouse", "maxMaterial", palace, level)
            + rules["timeSandMulti"].n * buildings["Palace"]["lv" + palace]["maxTimeSand"].n;

        long Room(string house, string room, int palace, int level) => buildings["Palace"]["lv" + palace]["max" + house].n * buildings[house]["lv" + level][room].n;
    }

    /// <summary>
    /// A new version of the table of levels may require more contribution for a level than the brotherhood had when it reached that level. The
    /// brotherhood's contribution is then raised to the new amount, so that gifts count toward the next level at once.
    /// </summary>
    [Fact]
    public void A_brotherhood_keeps_a_level_that_it_reached_under_an_older_table()
    {
        var id = Found(player, "Oak");
        server.Change("brotherhoods", id, own => own.Set(("lv", 60), ("totalContribution", 230_000_000)));
        Beat();
        var begin = Record(id)["totalContribution"].n;
        player.Ask("ServiceBrotherhoodDonation2", "\"donationInfo\":{\"resource\":{\"material\":1000},\"syncKey\":\"1\"}");
        Assert.Equal((60, begin + 1000), (Record(id)["lv"].n, Record(id)["totalContribution"].n));
        Assert.True(begin > int.MaxValue);
    }

    /// <summary>A new world would look lonely if its best players belonged to no brotherhood.</summary>
    [Fact]
    public void The_most_honored_players_of_a_new_world_belong_to_brotherhoods()
    {
        var best = player.Ask("ServiceGetRank")["playerRank"].list.Take(20).ToList();
        Assert.All(best, entry => Assert.True(entry.HasField("brotherhood"), entry["username"].str));
        Assert.True(best.Select(entry => entry["brotherhood"]["brotherhoodName"].str).Distinct().Count() > 10);
    }

    /// <summary>Founds a brotherhood with a friend, and begins a war.</summary>
    private (string Id, Device Friend) BeginWar()
    {
        var (id, friend) = (Found(player, "Oak"), server.Guest());
        friend.Apply(id);
        player.Accept(friend.Uuid);
        player.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += Minute;
        Beat();
        Assert.Equal(2, Record(id)["warStatus"].n);
        return (id, friend);
    }

    [Fact]
    public void The_record_of_a_war_lists_all_enemies_who_take_part()
    {
        var (id, _) = BeginWar();
        Assert.Equal((2, 2), (Record(id)["warStatus"].n, Record(id)["oppBro"]["members"].Count));
    }

    /// <summary>When a brotherhood of computer players has reached a new level, the server adds the missing bonuses at a member's next heartbeat.</summary>
    [Fact]
    public void Brotherhoods_of_computer_players_have_bonuses_that_fit_their_level()
    {
        var id = Join();
        server.Change("brotherhoods", id, own => own.Set(("lv", 36), ("memberBuff", new BSONObject("""{"3":{"curLv":7}}"""))));
        Beat();
        var buffs = Record(id)["memberBuff"];
        Assert.Equal((4, 7, 1, false), (buffs["1"]["curLv"].n, buffs["3"]["curLv"].n, buffs["12"]["curLv"].n, buffs.HasField("13")));
    }

    [Fact]
    public void The_names_of_brotherhoods_are_compared_without_regard_to_case()
    {
        Found(player, "НОЧНОЙ Дозор Äste");
        Assert.Equal("usernameTaken", server.Guest().Ask("ServiceBrotherhoodRegister", "\"brotherhoodName\":\"ночной дозор ÄSTE\",\"brotherhoodIcon\":\"bro1\"")["failReason"].str);
        foreach (var sought in new[] { "ночной", "ДОЗОР", "äSTE" })
            Assert.Equal("НОЧНОЙ Дозор Äste", Assert.Single(player.Ask("ServiceBrotherhoodSearch", $"\"brotherhoodName\":\"{sought}\"")["brotherhoodData"].list)["brotherhoodName"].str);
    }

    /// <summary>A brotherhood that is at war every day meets a different enemy each time, as long as there are enough of about the same strength.</summary>
    [Fact]
    public void Wars_in_a_row_have_different_enemies()
    {
        var own = Found(player, "Oak");
        var enemies = new List<string>();
        for (var war = 0; war < 3; war++)
        {
            player.Ask("ServiceBrotherhoodRandomMatch");
            server.Now += Minute;
            Beat();
            enemies.Add(Record(own)["oppBro"]["ubid"].str);
            server.Now += Day + Minute;
            Beat();
            Assert.Equal(0, Record(own)["warStatus"].n);
        }
        Assert.Equal(3, enemies.Distinct().Count());
    }

    [Fact]
    public void Each_battle_of_a_war_has_a_different_enemy()
    {
        var id = Found(player, "Oak");
        for (var minute = 0; minute < 20; minute += 4, server.Now += 4 * Minute) Beat();
        foreach (var applicant in Record(id)["applicants"].keys.ToList()) player.Accept(applicant);
        player.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += Minute;
        Beat();
        server.Arm(player, "\"units\":{\"navy\":{\"own\":20000,\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        var beaten = new List<string>();
        for (var battle = 0; battle < 3; battle++) beaten.Add(BeatWeakest());
        Assert.Equal(3, beaten.Distinct().Count());
    }

    /// <summary>
    /// Otherwise, a leader could send his army to a battle map before he begins a war, and would then beat enemies with only a few soldiers. On the other hand,
    /// soldiers for whom his camps have no room don't make his enemies stronger, because he can't fight with all of them.
    /// </summary>
    [Theory]
    [InlineData(200, 0, 0, 200)]
    [InlineData(5, 1, 0, 200)]
    [InlineData(5, 5, 0, 200)]
    [InlineData(0, 0, 20, 20)]
    public void Enemies_in_a_war_fit_the_soldiers_whom_a_player_can_fight_with_even_if_they_are_away(int atHome, int armiesAway, int borrowed, int soldiers)
    {
        const int Room = 200;
        Found(player, "Oak");
        for (var sent = 0; sent < armiesAway; sent++)
        {
            Camp(Room);
            player.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{sent}\",\"reduceData\":{{\"units\":{{\"lightInfantry\":{{\"own\":{Room}}}}}}}");
            Camp(0);
        }
        Camp(atHome);
        player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"borrowUnits\",\"unitType\":\"lightInfantry\",\"amount\":{borrowed},\"syncKey\":\"loan\"");
        player.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += Minute;
        Beat();
        var enemies = player.Ask("ServiceBrotherhoodRandomMemberMatch", "\"memberRank\":1,\"memberCount\":1")["oppPlayers"].list
            .Where(static enemy => enemy.HasField("units"));
        var soldier = Troops.Value(Troops.Make(1, 100)) / 100.0;
        Assert.InRange(enemies.Min(static enemy => Troops.Value(enemy["units"])) / soldier, soldiers / 8.0, soldiers / 2.0);

        void Camp(int own) => player.Beat($$$"""
            "gem":{{{++beats}}},"maxPopulation":{{{Room}}},"units":{"lightInfantry":{"own":{{{own}}},"unitPhase":1,"atk":50,"health":138,"atkSpeed":100,"atkAccuracy":50}}
            """);
    }

    /// <summary>These battles bring loot, but cost no stamina. Two wars may follow each other closely, so six battles in a row are possible.</summary>
    [Fact]
    public void Nobody_gets_more_battles_by_founding_one_brotherhood_after_another()
    {
        var fought = 0;
        for (var war = 0; war < 4; war++)
        {
            var id = Found(player, $"Oak {war}");
            player.Ask("ServiceBrotherhoodRandomMatch");
            Beat();
            var enemy = Record(id)["oppBro"]["members"].keys[0];
            for (var battle = 0; battle < 3; battle++)
            {
                server.Rest(player);
                if (player.Ask("ServiceBattle", $"\"mode\":\"broWar\",\"defenderID\":\"{enemy}\"")["request"].str == "success") fought++;
            }
            player.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        }
        Assert.Equal(6, fought);
    }

    /// <summary>A shield keeps raiders away, not the enemies of a war.</summary>
    [Fact]
    public void Players_with_a_shield_are_still_offered_as_enemies_in_a_war()
    {
        var other = server.Guest();
        var founders = new[] { player, other };
        foreach (var (founder, name) in founders.Zip(["Oak", "Elm"])) Found(founder, name);
        foreach (var founder in founders) founder.Ask("ServiceBrotherhoodRandomMatch");
        Beat();
        server.Change("battles", other.Uuid, battles => battles.SetField("protectUntil", server.Now.Value + Day));
        Assert.Contains(other.Uuid, player.Ask("ServiceBrotherhoodRandomMemberMatch", "\"memberRank\":1,\"memberCount\":1")["oppPlayers"].keys);
    }

    /// <summary>A player who wins his three battles usually wins the war. If he stays away, his brotherhood usually loses it.</summary>
    [Fact]
    public void Three_battles_of_a_player_decide_most_wars()
    {
        const int Each = 20;
        var id = Found(player, "Oak");
        for (var minute = 0; minute < 20; minute += 4, server.Now += 4 * Minute) Beat();
        foreach (var applicant in Record(id)["applicants"].keys.ToList()) player.Accept(applicant);
        var (fought, stayed) = (0, 0);
        for (var war = 0; war < Each; war++)
        {
            if (Wins(fights: true)) fought++;
            if (Wins(fights: false)) stayed++;
        }
        // Usually the brotherhood wins 18 of the 20 wars in which the player fights, and 1 of the 20 from which he stays away.
        Assert.True(fought >= stayed + 5, $"The player's brotherhood won {fought} of {Each} wars with his battles, and {stayed} of {Each} without them");

        bool Wins(bool fights)
        {
            server.World.Do(() => server.World.Players.Find(player.Uuid).Honor = 100);
            player.Ask("ServiceBrotherhoodRandomMatch");
            server.Now += Minute;
            Beat();
            server.Arm(player, "\"units\":{\"navy\":{\"own\":20000,\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}");
            for (var battle = 0; fights && battle < 3; battle++) BeatWeakest();
            server.Now += Day;
            Beat();
            return Record(id)["warReports"].list[^1]["warResult"].n == 1;
        }
    }

    /// <summary>Attacks the weakest enemy whom the war offers the player, and returns this enemy's id.</summary>
    private string BeatWeakest()
    {
        var enemies = player.Ask("ServiceBrotherhoodRandomMemberMatch", "\"memberRank\":1,\"memberCount\":1")["oppPlayers"];
        var weakest = enemies.keys.Where(enemy => enemies[enemy].HasField("units")).MinBy(enemy => Troops.Value(enemies[enemy]["units"]));
        Assert.Equal("success", player.Ask("ServiceBattle", $"\"mode\":\"broWar\",\"defenderID\":\"{weakest}\"")["request"].str);
        return weakest;
    }

    private BSONObject List(string nation) => player.Ask("ServiceBrotherhoodGetList", $"\"nation\":\"{nation}\"")["brotherhoodData"];

    private BSONObject Record(string id) => server.World.Do(() => server.World.Store.Find("brotherhoods", id).Copy());

    private BSONObject Beat() => player.Beat($"\"gem\":{++beats}");

    /// <summary>Joins the least honored brotherhood of a nation.</summary>
    private string Join()
    {
        var id = List("FR").list.MinBy(own => own["gloryMedals"].n)["ubid"].str;
        player.Apply(id);
        return id;
    }

    private string Found(Device founder, string name)
    {
        var id = founder.Found(name);
        founder.Beat("\"gem\":0");
        return id;
    }
}
