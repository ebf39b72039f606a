/*
 * Checks what the server writes into a brotherhood's record when devices make claims, give, join,
 * leave or borrow. xUnit makes a new instance for each test case, so each starts with its own
 * server, one guest and the brotherhood that he has founded. A test brings the record into the
 * state it needs, by requests or by writing to the store, then lets devices send requests or
 * heartbeats. Afterwards it checks their replies and a fresh copy of the record.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The server believes a member only as far as its own records allow, and repeats what his device may have missed.</summary>
[Collection(ClientTrees.Name)]
public sealed class BrotherhoodRecordTests : IDisposable
{
    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device player;
    private readonly string id;

    public BrotherhoodRecordTests()
    {
        player = server.Guest();
        id = player.Found("Oak");
        player.Beat("\"gem\":1");
    }

    public void Dispose() => server.Dispose();

    /// <summary>None of these claims changes the record. When one is refused, the device gets the record again, to replace its own copy.</summary>
    [Theory]
    [InlineData("Train", "\"trainCostData\":{\"navyAmount\":5000,\"totalResourceCost\":0,\"resourceCheck\":true}")]
    [InlineData("Train", "\"trainCostData\":{\"lightInfantryAmount\":50,\"totalResourceCost\":0,\"resourceCheck\":true}")]
    [InlineData("BarrackUpgrade", "\"upgradeData\":{\"newLv\":2,\"material\":0,\"timeSand\":0,\"maxPopulation\":900000}")]
    [InlineData("BarrackUpgrade", "\"upgradeData\":{\"newLv\":9}")]
    [InlineData("ActivateScroll2", "\"scrollActivateData\":{\"type\":\"scroll\",\"scrollIndex\":\"scroll1\",\"unitType\":\"navy\",\"power\":500}")]
    [InlineData("SellItem", "\"sellInventoryItem\":{\"itemType\":\"scroll\",\"itemIndex\":\"scroll1\",\"itemLv\":1,\"sellAmount\":0,\"money\":1000000}")]
    [InlineData("SellItem", "\"sellInventoryItem\":{\"itemType\":\"scroll\",\"itemIndex\":\"scroll1\",\"itemLv\":1,\"sellAmount\":5,\"money\":1000000}")]
    [InlineData("UpgradeBuff", "\"upgradeBuff\":{\"buffIndex\":\"1\",\"resNeeded\":0}")]
    [InlineData("Operation", "\"mode\":\"borrowUnits\",\"unitType\":\"lightInfantry\",\"amount\":-5,\"syncKey\":\"a\"")]
    [InlineData("Operation", "\"mode\":\"borrowUnits\",\"unitType\":\"lightInfantry\",\"amount\":21,\"syncKey\":\"a\"")]
    [InlineData("Operation", "\"mode\":\"borrowUnits\",\"unitType\":\"lightInfantry\",\"amount\":0,\"syncKey\":\"a\"", "success")]
    [InlineData("BattleResult", "\"lostMoney\":1000,\"lostMaterial\":1000", "success")]
    public void False_claims_of_a_device_change_nothing(string service, string claim, string expected = "failed")
    {
        Change(own => own.Set(("money", 1000), ("material", 1000)));
        var before = Goods();
        // Besides refusals, there are claims that get "success" but have no effect, such as
        // borrowing 0 soldiers or reporting losses without a battle. With 1,000 of each in the
        // treasury, believing those losses would leave 0.
        Assert.Equal(expected, player.Ask("ServiceBrotherhood" + service, claim)["request"].str);
        Assert.Equal(before, Goods());
        if (expected == "failed") Assert.Equal(id, player.Beat("\"gem\":2")["brotherhoodUpdate"]["brotherhood"]["ubid"].str);

        // Text makes nested parts such as units comparable too. If a new case aims at another
        // field, its name has to be added here.
        string Goods() => string.Join(' ', new[] { "money", "material", "timeSand", "barrackLv", "units", "scrolls", "memberBuff", "borrowHistory" }.Select(name => Record()[name].ToString()));
    }

    [Fact]
    public void Nobody_can_give_his_brotherhood_more_than_his_own_treasury_can_hold()
    {
        // The limit comes from the server's record of the player, not from the gift. The gift
        // succeeds, but of its 1,000,000,000 no more than this limit arrives, and -5 material
        // counts as 0.
        var most = server.World.Do(() => server.World.Players.Find(player.Uuid)["playerInfo"]["money"]["maxPoints"].n);
        Assert.Equal("success", player.Ask("ServiceBrotherhoodDonation2", "\"donationInfo\":{\"resource\":{\"money\":1000000000,\"material\":-5},\"syncKey\":\"g\"}")["request"].str);
        Assert.InRange(Record()["money"].n, 1, most);
        Assert.Equal(0, Record()["material"].n);
    }

    /// <summary>
    /// A device may miss that its player has founded, joined or left a brotherhood. So each heartbeat names the brotherhood that the device knows.
    /// </summary>
    [Fact]
    public void A_device_that_missed_a_change_of_brotherhood_hears_of_it_with_its_next_heartbeat()
    {
        // The device claims to know no brotherhood although its player has founded one, so it gets
        // the id and the full data. Once it names the right id, the reply leaves ubid out.
        var reply = player.Beat("\"localUBID\":\"\"");
        Assert.Equal(id, reply["playerUpdate"]["ubid"].str);
        Assert.True(reply["newBrotherhoodData"].HasField("BrotherhoodLv"));
        Assert.False(player.Beat($"\"localUBID\":\"{id}\"")["playerUpdate"].HasField("ubid"));

        var member = Apply();
        Assert.Equal("success", Operate("accept", "applicantID", member)["request"].str);
        Operate("kick", "memberID", member);
        // The kicked member's device still names the old brotherhood. The reply must contain ubid,
        // though empty, because a missing field would mean that nothing has changed.
        Assert.Equal("", member.Beat($"\"localUBID\":\"{id}\"")["playerUpdate"]["ubid"].str);
    }

    [Fact]
    public void The_record_drops_applicants_who_join_elsewhere_and_shows_the_current_honor_of_members()
    {
        // Both apply before one of them founds his own brotherhood, which must end his application
        // here. Accepting him afterwards still gets "success", but adds no member.
        var (away, member) = (Apply(), Apply());
        away.Found("Elm");
        Assert.DoesNotContain(away.Uuid, Record()["applicants"].keys);
        Assert.Equal("success", Operate("accept", "applicantID", away)["request"].str);
        Assert.DoesNotContain(away.Uuid, Record()["members"].keys);

        Operate("accept", "applicantID", member);
        // Honor is set on the server, so the 700 doesn't come from a device's claim. The total is
        // also 700, because the founder adds nothing to it.
        server.World.Do(() => server.World.Players.Find(member.Uuid).Honor = 700);
        member.Beat("\"gem\":1");
        Assert.Equal((700, 700), (Record()["members"][member.Uuid]["gloryMedals"].n, Record()["gloryMedals"].n));
    }

    /// <summary>
    /// A computer player becomes president only when no human member is left. Each new president gets a letter, and the council shows his name.
    /// </summary>
    [Fact]
    public void The_next_president_is_an_officer_or_else_whoever_has_given_most_and_computer_players_come_last()
    {
        server.Now += 33_000;
        player.Beat("\"gem\":2");
        var computer = Assert.Single(Record()["applicants"].keys);
        player.Accept(computer);
        Device[] friends = [Apply(), Apply(), Apply()];
        foreach (var friend in friends) Operate("accept", "applicantID", friend);
        // The computer player is an officer and has given 9,000, more than anybody else, so only
        // being a computer player can put him last. Among the humans, friends[2] is first as an
        // officer although he gave 0, then friends[1] with 20, then friends[0] with 10.
        Change(own =>
        {
            foreach (var (member, officer, given) in new[] { (computer, 1, 9000), (friends[0].Uuid, 0, 10), (friends[1].Uuid, 0, 20), (friends[2].Uuid, 1, 0) })
                own["members"][member].Set(("officer", officer), ("totalContribution", given));
        });
        server.World.Do(() => Seat().SetField("ubid", id));
        var leader = player;
        foreach (var next in new[] { friends[2], friends[1], friends[0] })
        {
            leader.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
            Assert.Equal((next.Name, 1), (Record()["president"].str, Record()["members"][next.Uuid]["president"].n));
            Assert.Equal(next.Name, server.World.Do(() => Seat()["brotherhoodInfo"]["president"].str));
            Assert.Contains(next.Beat("\"gem\":1")["playerUpdate"]["messages"].list, message => message["msgType"]?.str == "PromoteToLeader");
            leader = next;
        }
        leader.Ask("ServiceBrotherhoodOperation", "\"mode\":\"quit\"");
        Assert.Equal(1, Record()["members"][computer]["president"].n);

        BSONObject Seat() => server.World.Store.Find("council", "")["current"]["brotherhoods"][0];
    }

    /// <summary>
    /// The brotherhood starts with 20 soldiers, and lending 5 leaves 15. If 3 are reported after a
    /// battle, 15 + 3 = 18 are home in the end. A report of 50 counts only as the 5 lent, so 15 + 5
    /// = 20.
    /// </summary>
    [Theory]
    [InlineData(5, 3, 18)]
    [InlineData(5, 50, 20)]
    [InlineData(0, 50, 20)]
    // The borrower hasn't fought, so no soldier can have fallen, even if his device reports fewer than he got.
    [InlineData(5, 3, 20, false)]
    public void Borrowed_soldiers_go_home_when_their_borrower_leaves_but_never_more_than_he_got(int lent, int told, int home, bool fights = true)
    {
        var member = Apply();
        Operate("accept", "applicantID", member);
        server.World.Do(() => server.World.Players.Find(member.Uuid)["playerInfo"].SetField("maxPopulation", 100));
        member.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"borrowUnits\",\"unitType\":\"lightInfantry\",\"amount\":{lent},\"syncKey\":\"a\"");
        // Proves that the loan took place. A refused loan would also leave 20 soldiers, and so
        // pass the cases that expect 20.
        Assert.Equal(20 - lent, Record()["units"]["lightInfantry"]["own"].n);
        if (fights) server.Attack(member.Uuid);
        server.World.Do(() => server.World.Players.Find(member.Uuid)["units"]["broArmy"].SetField("own", told));
        Operate("kick", "memberID", member);
        Assert.Equal(home, Record()["units"]["lightInfantry"]["own"].n);
        Assert.Equal(0, server.World.Do(() => server.World.Players.Find(member.Uuid)["units"]["broArmy"].Count));
    }

    [Fact]
    public void Borrowed_soldiers_go_home_even_if_the_borrowers_device_never_heard_of_them()
    {
        var member = Apply();
        Operate("accept", "applicantID", member);
        // The open order has the same key as the requests, as on a device that has seen no reply.
        // The request succeeds twice but lends only once: 20 - 5 = 15, not 10.
        server.World.Do(() => server.World.Players.Find(member.Uuid)["playerInfo"].Set(("maxPopulation", 100), ("orders", new BSONObject("""{"a":{"command":"brotherhoodBorrowUnits","takes":{}}}"""))));
        for (var time = 0; time < 2; time++) Assert.Equal("success", member.Ask("ServiceBrotherhoodOperation", "\"mode\":\"borrowUnits\",\"unitType\":\"lightInfantry\",\"amount\":5,\"syncKey\":\"a\"")["request"].str);
        Assert.Equal(15, Record()["units"]["lightInfantry"]["own"].n);
        Operate("kick", "memberID", member);
        Assert.Equal(20, Record()["units"]["lightInfantry"]["own"].n);
    }

    /// <summary>Here, crossbowmen wear the stars that the scrolls for archers have earned.</summary>
    [Fact]
    public void Soldiers_who_wear_the_stars_of_others_get_their_own()
    {
        var scrolls = Tables.Of("Scrolls");
        // The light infantry has stars but no scrolls of its own, while the heavy infantry has
        // scrolls that count. Without the second unit, the test would also pass if the server
        // simply set all stars back to 1.
        Change(own =>
        {
            own["units"]["lightInfantry"].Set(("unitPhase", 2), ("star", 5));
            own["units"]["heavyInfantry"].Set(("unitPhase", 1), ("star", 5));
            own.SetField("scrolls", Row.Each(scrolls.keys.Where(scroll => scrolls[scroll]["unlockUnit"]?.str is "Archer" or "Swordsman"), static _ => Row.Of(("power", 100))));
        });
        Assert.Equal((5, 5), Stars());
        // The corrected stars are expected from the first heartbeat after this setting is gone.
        server.World.Do(() => server.World.Store.Remove("setting", "brotherhoodStars"));
        var sent = player.Beat("\"gem\":2")["brotherhoodUpdate"]["brotherhood"]["units"];
        Assert.Equal((1, Stars().Heavy), (sent["lightInfantry"]["star"].n, sent["heavyInfantry"]["star"].n));
        Assert.Equal(1, Stars().Light);
        Assert.InRange(Stars().Heavy, 2, 5);

        (long Light, long Heavy) Stars() => (Record()["units"]["lightInfantry"]["star"].n, Record()["units"]["heavyInfantry"]["star"].n);
    }

    [Fact]
    public void An_announcement_loses_its_line_breaks()
    {
        player.Ask("ServiceBrotherhoodAnnounce", "\"announcement\":\"We fight\r\n\n\nat noon\"");
        Assert.Equal("We fight at noon", Record()["brotherhoodDesc"].str);
    }

    private Device Apply()
    {
        var device = server.Guest();
        Assert.Equal("success", device.Apply(id)["request"].str);
        return device;
    }

    /// <summary>
    /// The founder sends this, so it suits only tests in which he is still president.
    /// </summary>
    private BSONObject Operate(string mode, string field, Device other) => player.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"{mode}\",\"{field}\":\"{other.Uuid}\"");

    /// <summary>
    /// The copy is made inside World.Do and doesn't follow later changes, so tests call this again
    /// after each step.
    /// </summary>
    private BSONObject Record() => server.World.Do(() => server.World.Store.Find("brotherhoods", id).Copy());

    private void Change(Action<BSONObject> change) => server.Change("brotherhoods", id, change);
}
