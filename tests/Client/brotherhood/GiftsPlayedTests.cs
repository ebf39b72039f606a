using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// A player gives to his brotherhood and borrows from it, and another member gives, too. Requests or replies get lost, and the game is killed.
/// Even so, nothing may vanish or be doubled, and each member must see what the other has done.
/// </summary>
public sealed class GiftsPlayedTests : InterruptedGame
{
    private const string Item = "item1";
    private const int Held = 100;

    private readonly Device other;
    private readonly string ubid;

    /// <summary>How many items the player had at the last check, and how many soldiers there are, lent or not.</summary>
    private long had = Held, soldiers = 200;

    public GiftsPlayedTests()
    {
        lock (Database.gate)
        {
            db["buildings"].SetField("buildingCount", 2);
            db["buildings"].SetField("2", new XSONObject("""{"type":"Camp","lv":1,"x":170,"y":60,"z":0,"upgrading":false,"upgradeUntil":0,"currentAmount":0}"""));
            db["playerInfo"].SetField("maxPopulation", 100);
            db["items"][Item].SetField("count", Held);
        }
        game.createBrotherhood("Oak", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "", 30);
        ubid = game.getUBID();
        server.World.Do(() => Store["units"]["lightInfantry"].SetField("own", soldiers));
        other = new Device(server.Port);
        other.Register();
        other.Apply(ubid);
        game.r.acceptMember(Row.Of(("applicantID", other.Uuid)));
        client.Beat();
        other.Beat($"\"items\":{{\"{Item}\":{{\"count\":{Held},\"getCount\":0,\"itemName\":\"{db.Text("items", Item, "itemName")}\"}}}}");
    }

    private BSONObject Store => server.World.Store.Find("brotherhoods", ubid);

    /// <summary>
    /// In each round, all requests or all replies get lost. In most rounds, the game is killed after 0, 1 or 4 frames. In the others it goes on, and everything
    /// must arrive once the connection works again.
    /// </summary>
    [Theory, Trait(ClientTrees.Long, ""), InlineData(false), InlineData(true)]
    public void Nothing_that_is_given_or_lent_gets_lost_or_doubled(bool moves)
    {
        foreach (var isReply in new[] { false, true })
            foreach (var frames in new[] { 0, 1, 4, int.MaxValue })
            {
                if (isReply) LoseReplies(answered: 0);
                else wire.RequestBytes = 40;
                // The second gift isn't sent until the first one has been answered.
                for (var gift = 0; gift < 2; gift++) game.donateToBrotherhood(new XSONObject($$$"""{"resource":{},"scroll":{},"compoundScroll":{},"item":{"{{{Item}}}":5}}"""));
                game.borrowBroUnits("lightInfantry", 2, 2);
                for (var frame = 0; frame < Math.Min(frames, 20); frame++) client.Advance(Clock.FrameLength);
                var isKilled = frames < int.MaxValue;
                if (isKilled) Kill(moves);
                Mend();
                Assert.Equal("success", other.Ask("ServiceBrotherhoodDonation2", $$$"""
                    "ubid":"{{{ubid}}}","donationInfo":{"resource":{},"scroll":{},"compoundScroll":{},"item":{"{{{Item}}}":1},"syncKey":"{{{Guid.NewGuid()}}}"}
                    """)["request"].str);
                if (isKilled) Open();
                client.Beat();
                client.Beat();
                Check(arrived: !isKilled, $"{(isReply ? "replies" : "requests")} lost, {(isKilled ? $"killed after {frames} frames" : "not killed")}");
            }
    }

    [Fact]
    public void Soldiers_borrowed_just_before_a_device_dies_are_on_the_next_device_exactly_once()
    {
        game.borrowBroUnits("lightInfantry", 2, 2);
        client.Until(() => server.World.Do(() => Store["units"]["lightInfantry"]["own"].n) < soldiers, 30);
        Kill(moves: true);
        Open();
        client.Beat();
        Assert.Equal((2, soldiers - 2), (db.Long("units", "broArmy", "own"), server.World.Do(() => Store["units"]["lightInfantry"]["own"].n)));
    }

    private void Check(bool arrived, string when)
    {
        var (own, theirs, given, lent, left) = server.World.Do(() => (Items(game.d.uuid), Items(other.Uuid), Store["items"][Item]["count"].n,
            server.World.Players.Find(game.d.uuid)["units"]["broArmy"]["own"]?.n ?? 0, Store["units"]["lightInfantry"]["own"].n));
        Assert.Equal((when, 2 * Held, soldiers), (when, own + theirs + given, lent + left));
        Assert.Equal((when, own, lent, 0), (when, db.Long("items", Item, "count"), db.Long("units", "broArmy", "own"), db["playerInfo"]["orders"].Count));
        Assert.Equal((when, given, left), (when, db.Long("brotherhood", "items", Item, "count"), game.getBroUnitOwnedByType("lightInfantry")));
        // Each gift brings one coin.
        Assert.Equal((when, (Held - own) / 5, (Held - own) / 5), (when, db.Long("playerInfo", "broDonation"), db.Long("playerInfo", "broCoin")));
        if (arrived) Assert.Equal((when, had - 10, 2), (when, own, lent));
        had = own;
        Assert.Equal((when, given), (when, other.Beat($"\"clientMilitaryPower\":{given}")["brotherhoodUpdate"]["brotherhood"]["items"][Item]["count"].n));

        // The borrowed soldiers fall in a battle, so that the player can borrow again in the next round.
        server.Attack(game.d.uuid);
        soldiers -= lent;
        db["units"].SetField("broArmy", XSONObject.obj);
        client.Beat();

        long Items(string id) => server.World.Players.Find(id)["items"][Item]["count"].n;
    }
}
