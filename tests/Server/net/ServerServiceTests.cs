/*
 * Calls the server's services through a Device and checks both the shape of the replies and their
 * effects on the world. xUnit creates one Place for the whole class but a new test object for each
 * test, so the server and the device in the fields are shared, and what one test does stays for
 * the next. Tests that depend on exact amounts therefore bring their own guests or their own
 * server. Brotherhoods on the shared server have different names for the same reason, since one
 * test ends with a search by name. Stored values are read inside World.Do.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The server's services, called the way the game calls them.</summary>
public sealed class ServerServiceTests : IClassFixture<ServerServiceTests.Place>
{
    private readonly Device device;
    private readonly TestServer server;

    public ServerServiceTests(Place place) => (device, server) = (place.Device, place.Server);

    /// <summary>
    /// Each case gives the service's name without its prefix, the fields of the request and the
    /// paths that the reply must contain. Spaces separate the paths, and dots lead from one level
    /// down to the next. The cases share one player, so they must succeed in whatever order they
    /// run.
    /// </summary>
    [Theory]
    [InlineData("TunnelTest", "", "request")]
    [InlineData("GetKey", "", "permKey memKey")]
    [InlineData("LoginTest", "", "uuid username password")]
    [InlineData("InitRTSSession", "\"sessionKey\":\"x\"", "request")]
    [InlineData("ConfirmMessage", "\"confirmedMessages\":[\"m\"]", "request")]
    [InlineData("UpdateGem", "\"gem\":5,\"syncKey\":\"g\",\"usedGem\":1", "request")]
    [InlineData("UpdateTimesand", "\"newTime\":5", "request")]
    [InlineData("UpdateVIPPoints", "\"currentPoints\":5", "request")]
    [InlineData("RandomMatch", "\"winRate\":65,\"gloryMedals\":0,\"playerUnlockList\":[]", "oppPlayers.validUntil")]
    [InlineData("UnlockPlayers", "\"playerUnlockList\":[\"nobody\"]", "request")]
    [InlineData("UploadSingularSample", "\"gloryMedals\":0,\"sample\":{}", "request")]
    [InlineData("UploadMatchBattleFinale", "\"battleFinale\":{\"urid\":\"u\",\"mode\":\"normal\",\"stars\":3,\"oppID\":\"nobody\"}", "request")]
    [InlineData("Protect", "\"mode\":\"over\"", "protectUntil protected shieldNextAvaiable")]
    [InlineData("ArenaMatch", "", "oppPlayers.arenaRank oppPlayers.arenaSize oppPlayers.validUntil oppPlayers.matchData")]
    [InlineData("UploadArenaBattleFinale", "\"battleFinale\":{\"urid\":\"a\",\"mode\":\"arena\",\"stars\":0}", "oppPlayers.matchData")]
    [InlineData("GetExpeditionMatch", "\"nation\":\"FR\"", "oppPlayers")]
    [InlineData("BrotherhoodGetList", "\"nation\":\"FR\"", "brotherhoodData")]
    [InlineData("BrotherhoodSearch", "\"brotherhoodName\":\"xyz\"", "brotherhoodData")]
    [InlineData("CouncilDonateRespect", "\"count\":0", "councils.current.policies.policy16")]
    [InlineData("UploadMissionPoints", "\"missionPoints\":{\"points\":5,\"playerMission\":1,\"nationMission\":1}", "request")]
    [InlineData("GetCitiesData", "\"query\":{\"NearbyUCIDList\":[\"af-kabul\",\"nowhere\"]}",
        "citiesData.nearbyCitiesData.af-kabul.pu2 citiesData.occupiedCitiesData3 citiesData.majorCitiesData citiesData.playerRankData3 citiesData.brotherhoodRankData3")]
    [InlineData("GetCitiesDataByIDs", "\"query\":{\"updateRank\":false,\"requestedCitiesID\":[]}", "citiesData.requestedCitiesData citiesData.occupiedCitiesData3")]
    [InlineData("UploadCityBattleValue", "", "request")]
    [InlineData("GetRank", "\"v3\":true,\"nation\":\"FR\"", "playerRank brotherhoodRank arenaRank worldDominationRank playerHonorRank")]
    [InlineData("GetMissionRanks", "", "missionPlayerRank missionBrotherhoodRank missionNationRank")]
    [InlineData("RTSOperation", "\"cmd\":\"getAvailableArenaList\"", "playerArenas availableArenas.arenaList availableArenas.countdownArenas")]
    [InlineData("RTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"match-1\"", "activeArenaData.ctl.arenaType activeArenaData.cities.rome.ownerInfo activeArenaData.player.cities.rome.deployData")]
    [InlineData("RTSOperation", "\"cmd\":\"getRTSArenaStandardData\",\"uaid\":\"World-1\"", "activeArenaData.player.cities.rallywest.marchData")]
    [InlineData("GetTranslationList", "\"Language\":\"FR\"", "keyList")]
    [InlineData("UploadTranslation", "\"lng\":\"FR\",\"key\":\"Quote1\",\"value\":\"v\"", "request")]
    [InlineData("Feedback", "\"sendTime\":1,\"content\":\"fine\"", "request")]
    public void Each_reply_contains_the_fields_that_the_game_reads(string service, string fields, string paths)
    {
        // An attribute can hold only constants, but the guest's name is known only at run time, so
        // it is filled in here.
        if (service == "LoginTest") fields = $"\"username\":\"{device.Name}\"";
        var reply = device.Ask("Service" + service, fields);
        Assert.Equal("success", reply["request"]?.str);
        // The path "oppPlayers.validUntil" reads reply["oppPlayers"] and then ["validUntil"]. Once
        // a level is missing, the rest stays null and the message names the whole path. Only the
        // presence of a field is checked, not its value.
        foreach (var path in paths.Split(' '))
            Assert.False(path.Split('.').Aggregate(reply, (tree, name) => tree?[name]) is null, $"{service} lacks {path}");
    }

    [Fact]
    public void A_request_whose_reply_was_lost_isnt_carried_out_again()
    {
        // Its own server and guest keep the points at zero until the request below, since a case
        // above also uploads mission points for the shared device.
        using var server = new TestServer();
        var device = server.Guest();
        device.Beat("\"gem\":1");
        // The frame is packed only once, so the later sends repeat the same bytes, as a client
        // does when it tries again.
        var frame = device.Request("ServiceUploadMissionPoints", "\"missionPoints\":{\"deed\":\"bet\",\"kind\":\"gold\",\"times\":1,\"playerMission\":1}");
        device.SendAndLeave(frame);
        // The first request must have been carried out before the frame is repeated. Otherwise the
        // repeat could be the one that earns the point, and the test would prove nothing.
        Device.Until(() => Points() > 0);
        device.Send(frame);
        Assert.Equal(1, Points());
        // The reply has now arrived, so the same frame counts as a new request.
        device.Send(frame);
        Assert.Equal(2, Points());

        // Reads the points directly from the world, because another request from the device could
        // disturb the sequence that is being tested.
        long Points() => server.World.Do(() => server.World.Missions.Points("player", device.Uuid));
    }

    /// <summary>Some libraries write the time where our own client writes the command's number.</summary>
    [Fact]
    public void Two_requests_that_another_client_has_packed_in_the_same_second_get_their_own_replies()
    {
        const uint Time = 1_800_000_000;
        // Each service is recognized by a field of its own reply. If the server took the equal
        // number for a repeat, the second call would get the ranks again and lack permKey.
        Assert.True(Ask("ServiceGetRank").HasField("playerRank"));
        Assert.True(Ask("ServiceGetKey").HasField("permKey"));

        BSONObject Ask(string service)
        {
            var request = Row.Of(("serviceClass", service), ("uuid", device.Uuid), ("password", device.Password));
            // Passing the time to Seal gives both frames the same number, so they differ only in
            // their content.
            var frame = Frame.Join(Row.Of(("c", "bluebird"), ("i", device.Session)), Frame.Seal(request, device.Key, Time));
            return Frame.Open(Frame.Split(device.Exchange(frame)).Secret, device.Key);
        }
    }

    [Fact]
    public void Geography_files_arrive_unchanged_and_no_other_file_can_be_fetched()
    {
        var (naked, file) = Ask("citiesHash");
        Assert.Equal(("citiesHash", true), (naked["fileName"].str, naked["b"].b));
        // The second part of the reply is the file itself, so it is compared as it arrives,
        // without Frame.Open.
        Assert.Equal(FileIO.readBinaryFromSources("citiesHash"), file);
        // A name that leads out of the folder is answered with an error in the naked part.
        Assert.Equal("error", Ask("../server.key").Naked["c"].str);

        (BSONObject Naked, byte[] Bytes) Ask(string name) => Frame.Split(device.Exchange(Frame.Join(
            new BSONObject($"{{\"c\":\"bluebird\",\"i\":\"{device.Session}\",\"b\":true,\"v\":\"1\"}}"),
            Frame.Seal(new BSONObject($"{{\"serviceClass\":\"ServiceGetFile\",\"fileName\":\"{name}\"}}"), device.Key))));
    }

    [Fact]
    public void A_brotherhood_takes_in_members_and_donations_and_ends_when_its_last_member_quits()
    {
        var (founder, member) = (server.Guest(), server.Guest());
        var ubid = founder.Found("Oak");
        member.Apply(ubid);
        // An applicant can't let himself in. This comes before the founder accepts him, because
        // afterwards the refusal could have another reason.
        Assert.Equal("verificationFailed", member.Accept(member.Uuid)["failReason"].str);
        founder.Accept(member.Uuid);

        // The empty localUBID tells the server that the device knows of no brotherhood yet, and
        // the reply brings the complete data. The same beat stores the two scrolls that are
        // donated below.
        var reply = member.Beat("\"localUBID\":\"\",\"scrolls\":{\"scroll20\":{\"lv1Count\":2}}");
        Assert.Equal(ubid, reply["playerUpdate"]["ubid"].str);
        Assert.Equal(100, reply["newBrotherhoodData"]["BrotherhoodLv"].Count);

        // The same donation is sent twice with the same syncKey and must count only once. It
        // offers three scrolls, but the member has two.
        for (var i = 0; i < 2; i++)
            member.Ask("ServiceBrotherhoodDonation2", "\"donationInfo\":{\"resource\":{\"money\":500},\"scroll\":{\"scroll20\":3},\"syncKey\":\"k\"}");
        var update = founder.Beat("\"gem\":1")["brotherhoodUpdate"]["brotherhood"];
        // The brotherhood gets 500 once, not 1000, and two scrolls instead of the three claimed.
        Assert.Equal((500, 2, 2), (update["money"].n, update["scrolls"]["scroll20"]["lv1Count"].n, update["members"].Count));
        // An update leaves out the level table that came with the complete data, and the next beat
        // has no update at all, since nothing has changed in between.
        Assert.False(update.HasField("BrotherhoodLv"));
        Assert.False(founder.Beat("\"gem\":2").HasField("brotherhoodUpdate"));
        // The member's side must match: one deduction of 500 from 20,000 leaves 19,500, and no
        // scrolls remain.
        Assert.Equal((19_500, 0), server.Server.World.Do(() => (server.Server.World.Players.Find(member.Uuid)["playerInfo"]["money"]["curPoints"].n, server.Server.World.Players.Find(member.Uuid)["scrolls"]["scroll20"]["lv1Count"].n)));

        founder.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"quit\",\"memberID\":\"{founder.Uuid}\"");
        // When the president quits, the remaining member takes over the office, so the brotherhood
        // isn't left without one.
        Assert.Equal(1, member.Beat("\"gem\":3")["brotherhoodUpdate"]["brotherhood"]["members"][member.Uuid]["president"].n);
        member.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"quit\",\"memberID\":\"{member.Uuid}\"");
        Assert.Equal(0, member.Ask("ServiceBrotherhoodSearch", "\"brotherhoodName\":\"Oak\"")["brotherhoodData"].Count);
    }

    [Fact]
    public void Only_the_president_manages_a_brotherhood()
    {
        var (founder, officers) = (server.Guest(), new[] { server.Guest(), server.Guest() });
        // The text stops right before the description's value, so each request has to append that
        // value first and then the emblem.
        const string Form = "\"brotherhoodName\":\"Elm\",\"brotherhoodDesc\":";
        // There are only 22 emblems, and a description may have at most 100 characters.
        Assert.Equal(Refused, founder.Ask("ServiceBrotherhoodRegister", Form + "\"d\",\"brotherhoodIcon\":\"bro23\"")["failReason"].str);
        // The emblem is valid here and the description was valid above, so each refusal has just
        // one cause.
        Assert.Equal(Refused, founder.Ask("ServiceBrotherhoodRegister", Form + $"\"{new string('d', 101)}\",\"brotherhoodIcon\":\"bro22\"")["failReason"].str);
        var ubid = founder.Ask("ServiceBrotherhoodRegister", Form + "\"d\",\"brotherhoodIcon\":\"bro22\"")["brotherhoodData"]["ubid"].str;
        foreach (var officer in officers)
        {
            officer.Apply(ubid);
            founder.Accept(officer.Uuid);
            founder.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"promote\",\"promoteID\":\"{officer.Uuid}\"");
        }

        const string Scroll = "\"scrollActivateData\":{\"type\":\"scroll\",\"scrollIndex\":\"scroll20\",\"unitType\":\"cavalry\",\"atk\":1000}";
        // Both officers have been accepted and promoted, so what follows shows that even a
        // promoted member lacks these rights.
        Assert.Equal(Refused, officers[0].Ask("ServiceBrotherhoodActivateScroll2", Scroll)["failReason"].str);
        Assert.Equal(Refused, officers[0].Ask("ServiceCouncilDonateCiv", "\"count\":1")["failReason"].str);
        Assert.Equal(Refused, Kick(officers[0])["failReason"].str);
        Assert.Equal("success", Kick(founder)["request"].str);

        // The target is the same in both calls, so the different answers can only come from who
        // asks.
        BSONObject Kick(Device by) => by.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"kick\",\"memberID\":\"{officers[1].Uuid}\"");
    }

    private const string Refused = "verificationFailed";

    /// <summary>
    /// xUnit creates this fixture before the first test of the class and disposes of it after the
    /// last one, which also ends the shared server.
    /// </summary>
    public sealed class Place : IDisposable
    {
        public Place()
        {
            // Server is already there, because property initializers run before the constructor's
            // body.
            Device = Server.Guest();
            // The arenas open when somebody asks for their list for the first time.
            Device.Ask("ServiceRTSOperation", "\"cmd\":\"getAvailableArenaList\"");
        }

        public TestServer Server { get; } = new();
        public Device Device { get; }

        public void Dispose() => Server.Dispose();
    }
}
