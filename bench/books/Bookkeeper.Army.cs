using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>What the player does with his soldiers. While they march, they remain his, so a march changes nothing in the books.</summary>
sealed partial class Bookkeeper
{
    private readonly HashSet<string> avenged = [];
    private readonly Dictionary<string, long> fellAtCities = [];

    /// <summary>The kind of the next battle, and the opponent who was found for it.</summary>
    private (string Mode, string Id) opponent;

    private Goods Train()
    {
        var (type, count, cost) = (Any(Names.Units.Where(game.isUnitTypeUnlocked).ToList()), dice.Next(1, 30), XSONObject.obj);
        game.getTrainCost(XSONObject.obj.With((type + "Amount", count)), cost, false);
        return game.train(cost) ? new(("soldiers", count), ("money", -cost.Long("totalResourceCost")), ("timeSand", -cost.Long("totalTimeSandCost"))) : null;
    }

    /// <summary>Looks for somebody who has attacked the player.</summary>
    private void FindEnemy()
    {
        var (enemy, raid) = (Any(enemies), Guid.NewGuid().ToString());
        Arm(enemy);
        var report = Row.Of(("urid", raid), ("mode", "normal"), ("canRevenge", true), ("attackerPlayerInfo", Row.Of(("uuid", enemy.Uuid))));
        server.World.Do(() => server.World.Players.Find(Id).Report(report));
        Find(Row.Of(("targetUUID", enemy.Uuid), ("urid", raid), ("isRevenge", true)));
    }

    /// <summary>Looks for somebody who has attacked another member of the brotherhood. The player may have tried to avenge this attack before.</summary>
    private void FindWanted()
    {
        if (game.getUBID() == "") return;
        var enemy = Any(enemies);
        Arm(enemy);
        if (Brotherhood["wantedList"].Count == 0 || dice.Next(2) == 0)
            server.Change("brotherhoods", oak, own => own["wantedList"].Add(Row.Of(
                ("urid", Guid.NewGuid().ToString()), ("attackerName", enemy.Name), ("defenderName", president.Name), ("attackerPlayerInfo", Row.Of(("uuid", enemy.Uuid))),
                ("validTimestamp", Now), ("broRevenged", false), ("revenger", ""))));
        var wanted = Brotherhood["wantedList"].list.Last();
        Find(Row.Of(("targetUUID", wanted["attackerPlayerInfo"].Text("uuid")), ("urid", wanted.Text("urid")), ("isBroRevenge", true), ("isRevenge", true)));
    }

    private void Find(BSONObject request)
    {
        if (IsFighting) return;
        game.targetPlayer = null;
        game.r.getTargetMatch(request);
        if (Await(() => game.targetPlayer is not null)) opponent = ("target", game.targetPlayer.Text("targetUUID"));
    }

    /// <summary>Looks for a member of the brotherhood with which the player's own is at war.</summary>
    private void FindWarrior()
    {
        if (IsFighting || !game.isBrotherhoodInWar()) return;
        client.UI.ctlBattleUI.mode = "broWar";
        game.getBroMemberMatch("");
        if (Await(() => !game.broRematching) && client.UI.ctlBattleUI.oppID is { Length: > 0 } id) opponent = ("broWar", id);
    }

    /// <summary>Attacks the opponent who was found. The battle's report will say what the attack has cost and brought.</summary>
    private Goods Attack()
    {
        if (IsFighting || opponent.Id is null) return null;
        (client.UI.ctlBattleUI.mode, client.UI.ctlBattleUI.oppID) = opponent;
        opponent = default;
        client.UI.ctlBattleUI.OnAttackPointerDown();
        return game.isAttackUnderWay() ? [] : null;
    }

    /// <summary>Enters what battles have cost and brought, as the player's reports say.</summary>
    private void EnterBattles()
    {
        foreach (var report in New(game.getAllAttackReports()))
        {
            var found = new[] { "lootScrolls", "lootItems" }.SelectMany(kind => report[kind]?.list ?? []).Select(static found => (found.str, 1L));
            // A raid on a fellow member can be avenged only once, whatever the outcome.
            var coins = report.Text("broURID") is not "" and var raid && avenged.Add(raid) ? db.Long("gameSettings", "broControl", "revengeMulti") : 0;
            ledger.EnterEvent("battle ended", new Goods(found) - Fallen(report["unitsLost"], report["broUnitsLost"]) + new Goods(
                ("money", report.Long("oppLootMoneyWithReward")), ("material", report.Long("oppLootMaterialWithReward")), ("civilizationRes", report.Long("oppLootCivRes")),
                ("timeSand", report.Long("oppLootTimeSand")), ("gem", report.Long("oppLootGem")), ("broCoin", coins)), Played);
        }
        // The device has corrected these reports: robbers take no more than there is.
        foreach (var report in New(game.getAllDefenseReports()))
        {
            var stolen = new Goods(("money", report.Long("oppLootMoney")), ("material", report.Long("oppLootMaterial")), ("civilizationRes", report.Long("oppLootCivRes")));
            ledger.EnterEvent("robbed", new Goods() - Fallen(report["defenderUnitsLost"], report["defenderBroUnitsLost"]) - stolen, Played);
        }
        // A siege knows how many of the player's soldiers have fallen there. When the city closes, a letter tells him.
        var (store, letters) = (server.World.Store, game.getAllMessages().list.Where(static letter => letter.HasField("soldiersFallen")));
        var fallen = server.World.Do(() => store.Ids("siege").Select(city => (City: city, Count: store.Find("siege", city).Long("fallen", Id))).ToList());
        foreach (var (city, count) in fallen.Concat(letters.Select(static letter => (letter.Text("ucid"), letter.Long("soldiersFallen")))))
            if (count - fellAtCities.GetValueOrDefault(city) is > 0 and var more)
            {
                ledger.EnterEvent("fell at a city", new(("soldiers", -more)), Played);
                fellAtCities[city] = count;
            }

        List<BSONObject> New(XSONObject reports) => [.. reports.ToBSONObject().list.Where(report => booked.Add(report.Text("urid")))];
    }

    private static Goods Fallen(BSONObject own, BSONObject lent) => new(("soldiers", Holdings.Soldiers(own)), ("lent soldiers", lent is { Count: > 0 } ? lent[0].Long() : 0));

    /// <summary>Some or all of the soldiers in the camp.</summary>
    private XSONObject Some()
    {
        var (all, chosen) = (dice.Next(2) == 0, XSONObject.obj);
        foreach (var type in Names.Units) chosen.AddField(type, all ? db.Int("units", type, "own") : dice.Next(db.Int("units", type, "own") + 1));
        return chosen;
    }

    private bool KnowsCities => game.cityXSON.Count > 0 && game.tsLocationPointer is not null && db["citiesCache"]["nearby"].Count > 0 && !game.citiesDataHandling;

    /// <summary>Attacks a city that has just opened.</summary>
    private Goods MarchToCity()
    {
        if (!KnowsCities || game.getUBID() == "") return null;
        var fresh = game.cityXSON.keys.Where(id => game.cityXSON[id].Long("pu2") > Now - 10 * 60_000 && game.getCityDeployTS(id) >= 0);
        if (Any(fresh.Where(id => game.isCityDeployable(id, game.cityData.Int(id, "st"))).Take(9).ToList()) is not { } city) return null;
        var chosen = Some();
        return game.March(city, type => chosen.Long(type), illusions: dice.Next(2) == 0) ? OrderPrice : null;
    }

    /// <summary>The city turns out to be closed, so the soldiers come back, together with the price of their march.</summary>
    private Goods MarchInVain() => KnowsCities && game.MarchInVain(Any(Names.Units), dice.Next(1, 50)) ? [] : null;

    private Goods Borrow()
    {
        var isAsked = player["orders"].list.Any(static order => order.Text("command") == "brotherhoodBorrowUnits");
        if (isAsked || game.getUBID() == "" || game.getBroBorrowedPopulation() > 0) return null;
        var count = dice.Next(1, Math.Max(2, game.getMaxBorrowPopulation()));
        game.borrowBroUnits("lightInfantry", count, count);
        return [];
    }

    private Goods LeaveBrotherhood()
    {
        if (game.getUBID() == "") return null;
        game.r.quitBrotherhood(Row.Of(("memberID", Id)));
        return [];
    }
}
