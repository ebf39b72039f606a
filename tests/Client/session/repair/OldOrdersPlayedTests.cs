/*
 * Puts order records of the older kind into a grown city, kills and restarts the client, and waits
 * until the stored orders and the queue of commands are both empty. The same check runs after the
 * restart and after another login, so it finds an order that got lost as well as one that is sent
 * again later.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// Opens a city from an earlier version of the game, which kept the player's orders to the server, such as
/// donations, in a separate record for each kind. Each order is carried out exactly once.
/// </summary>
public sealed class OldOrdersPlayedTests : PlayedGame
{
    [Fact]
    public void Waiting_orders_of_an_older_city_are_carried_out_once()
    {
        Grow(palace: 2, barrack: 1, soldiers: 10);
        Build("Camp");
        game.createBrotherhood("Oak", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "" && game.getCouncilMissionStatus(4), 60);
        server.Credit(game.d.uuid, "pvp", 10);
        Upload();
        // Read before the older records exist, because the check expects exactly one more.
        var respect = Council();
        lock (Database.gate)
        {
            player.SetField("broOrders", new XSONObject("""
                {"g":{"command":"donateToBrotherhood","request":{"resource":{},"scroll":{},"compoundScroll":{},"item":{"item1":5},"syncKey":"g"}},
                 "l":{"command":"brotherhoodBorrowUnits","request":{"mode":"borrowUnits","username":"a","unitType":"lightInfantry","amount":2,"borrowPopulation":2,"syncKey":"l"}}}
                """));
            player.SetField("missionAwards", new XSONObject($$$"""{"m":{"deed":"battle","kind":"pvp","times":1,"playerMission":1,"points":10,"syncKey":"m","time":{{{game.d.serverTime}}}}}"""));
            player.SetField("tributeOrder", true);
            player.Set(("broCoin", 1), ("broDonation", 1));
            db["units"].SetField("broArmy", new XSONObject("""{"unitType":"lightInfantry","unitPhase":1,"own":2}"""));
        }
        // The client is killed next, so the edited records must be written first.
        game.d.writeChanges();

        KillAndStart();
        client.Until(() => player["orders"].Count == 0 && game.r.cmds.Count == 0, 60);
        Check();
        LogInAgain();
        client.Until(() => player["orders"].Count == 0 && game.r.cmds.Count == 0, 60);
        Check();

        void Check()
        {
            var own = server.World.Do(() => server.World.Store.Find("brotherhoods", game.getUBID()).Copy());
            // The order donates 5 of item1, so a repeated donation would show as 10, and a
            // repeated request to borrow as a second entry in the history.
            Assert.Equal((5, 18, 1), (own["items"]["item1"]["count"].n, own["units"]["lightInfantry"]["own"].n, own["borrowHistory"].Count));
            Assert.Equal((respect + 1, 10), (Council(), server.World.Do(() => server.World.Missions.Points("player", game.d.uuid))));
            // These are the values set above. Carrying out the waiting orders must not credit them
            // to the city again.
            Assert.Equal((1, 1, 2), (player.Int("broCoin"), player.Int("broDonation"), db.Int("units", "broArmy", "own")));
        }
    }

    private long Council() => server.World.Do(() => server.World.Store.Find("council", "")["current"]["respect"].n);
}
