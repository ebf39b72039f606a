using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;
using static Quorvel.Client.Spans;

namespace Quorvel.Bench;

/// <summary>What the player does with his soldiers. While they march, they remain his, so a march changes nothing in the books.</summary>
sealed partial class Bookkeeper
{
    private readonly HashSet<string> avenged = [];

    /// <summary>What each long war has cost and brought, by its id.</summary>
    private readonly Dictionary<string, Goods> longWars = [];

    /// <summary>What the player pays for a place in each long war.</summary>
    private readonly Dictionary<string, Goods> fees = [];

    /// <summary>What all wars have cost and brought until now, and the part of it that letters have told.</summary>
    private Goods booty = [], told = [];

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
        var found = opponent;
        opponent = default;
        if (IsFighting || found.Id is null) return null;
        (client.UI.ctlBattleUI.mode, client.UI.ctlBattleUI.oppID) = found;
        client.UI.ctlBattleUI.OnAttackPointerDown();
        return game.isAttackUnderWay() ? [] : null;
    }

    /// <summary>Enters what battles have cost and brought, as the player's reports say.</summary>
    private void EnterBattles()
    {
        foreach (var report in New(game.getAllAttackReports()))
        {
            var found = new[] { "lootScrolls", "lootItems" }.SelectMany(kind => report[kind]?.list ?? []).Select(static found => (found.str, 1L));
            // A raid on a fellow member can be avenged only once, whatever the outcome. After that, another raid of the same raider counts.
            var raids = report.Flag("isBroRevenge") ? Brotherhood["wantedList"].list.Where(raid => raid["attackerPlayerInfo"].Text("uuid") == report["defenderPlayerInfo"].Text("uuid")) : [];
            var coins = raids.Any(raid => avenged.Add(raid.Text("urid"))) ? db.Long("gameSettings", "broControl", "revengeMulti") : 0;
            ledger.EnterEvent("battle ended", new Goods(found) - Fallen(report["unitsLost"], report["broUnitsLost"]) + new Goods(
                ("money", report.Long("oppLootMoneyWithReward")), ("material", report.Long("oppLootMaterialWithReward")), ("civilizationRes", report.Long("oppLootCivRes")),
                ("timeSand", report.Long("oppLootTimeSand")), ("gem", report.Long("oppLootGem")), ("broCoin", coins), ("honor", report.Long("attackerHonorInc"))), Played);
        }
        // The device has corrected these reports: robbers take no more than there is.
        foreach (var report in New(game.getAllDefenseReports()))
        {
            var stolen = new Goods(("money", report.Long("oppLootMoney")), ("material", report.Long("oppLootMaterial")), ("civilizationRes", report.Long("oppLootCivRes")));
            ledger.EnterEvent("robbed", new Goods(("honor", report.Long("defenderHonorInc"))) - Fallen(report["defenderUnitsLost"], report["defenderBroUnitsLost"]) - stolen, Played);
        }

        List<BSONObject> New(XSONObject reports) => [.. reports.ToBSONObject().list.Where(report => booked.Add(report.Text("urid")))];
    }

    /// <summary>
    /// Enters how many soldiers have fallen on battle maps and at cities, and what the maps' cities have paid. While a war goes on, its record says this, and
    /// afterwards a letter does. But no letter says what a long war has paid.
    /// </summary>
    private void EnterWars() => server.World.Do(() =>
    {
        EnterLetters();
        var (store, sum) = (server.World.Store, told);
        foreach (var siege in store.Ids("siege")) sum += Outcome(store.Find("siege", siege).Long("fallen", Id), null);
        foreach (var war in store.Ids("rounds").Select(war => store.Find("rounds", war)).Where(war => war["seats"].HasField(Id)))
        {
            var outcome = Outcome(war.Flag("ended") ? 0 : war.Long("seats", Id, "missed", "fallen"), war.At("seats", Id, "paid"));
            if (war.Text("kind") != "Match") longWars[war.Text("id")] = outcome - fees[war.Text("id")];
            else if (!war.Flag("ended")) sum += outcome;
        }
        sum = longWars.Values.Aggregate(sum, static (sum, more) => sum + more);
        if (sum - booty is { Count: > 0 } news) ledger.EnterEvent("wars", news, Played);
        booty = sum;
    });

    private static Goods Outcome(long fallen, BSONObject paid) => Goods.Listed(paid) + new Goods(("soldiers", -fallen));

    private static Goods Fallen(BSONObject own, BSONObject lent) => new(("soldiers", Holdings.Soldiers(own)), ("lent soldiers", lent is { Count: > 0 } ? lent[0].Long() : 0));

    /// <summary>Some or all of these soldiers.</summary>
    private XSONObject Some(XSONObject units)
    {
        var (all, chosen) = (dice.Next(2) == 0, XSONObject.obj);
        foreach (var type in Names.Units) chosen.AddField(type, all ? units.Int(type, "own") : dice.Next(units.Int(type, "own") + 1));
        return chosen;
    }

    private bool KnowsCities => game.cityXSON.Count > 0 && game.tsLocationPointer is not null && db["citiesCache"]["nearby"].Count > 0 && !game.citiesDataHandling;

    /// <summary>Cities that have opened a few minutes ago, so that soldiers can still reach them.</summary>
    private IEnumerable<string> OpenCities => !KnowsCities ? []
        : game.cityXSON.keys.Where(id => game.cityXSON[id].Long("pu2") > Now - 10 * Minute && game.getCityDeployTS(id) >= 0 && game.isCityDeployable(id, game.cityData.Int(id, "st"))).Take(2);

    /// <summary>Attacks a city or, if the player holds it, guards it.</summary>
    private Goods MarchToCity()
    {
        if (game.getUBID() == "" || Any(OpenCities.ToList()) is not { } city) return null;
        var chosen = Some(db["units"]);
        return game.March(city, type => chosen.Long(type), illusions: dice.Next(2) == 0) ? OrderPrice : null;
    }

    /// <summary>The city turns out to be closed, so the soldiers come back, together with the price of their march.</summary>
    private Goods MarchInVain() => KnowsCities && game.MarchInVain(Any(Names.Units), dice.Next(1, 50)) ? [] : null;

    /// <summary>Gives the player some of the cities for which nobody is fighting.</summary>
    private void HoldCities() => server.World.Do(() =>
    {
        foreach (var city in OpenCities.Where(city => dice.Next(3) == 0 && server.World.Store.Find("siege", city) is null))
            server.World.Store.Keep("city", city, Row.Of(
                ("lv", 1), ("occupyTime3", 0), ("ownerList3", Row.List(Id)), ("ownerInfo3", BSONObject.obj), ("battleScore", BSONObject.obj), ("battling", BSONObject.arr), ("battleHistory", BSONObject.arr)));
    });

    /// <summary>Opens the chest of a city that the player holds.</summary>
    private Goods Loot()
    {
        var held = player.At("king", "occupiedCitiesData");
        if (Any(held.Keys().Where(city => game.getOccupiedCityLootLeft(city) > 0 && game.getOccupiedCityLootCountdown(city) <= 0).ToList()) is not { } city) return null;
        game.occupiedCityLoot(city);
        return Goods.OfPrizes(game.wwRewards.ToBSONObject());
    }

    /// <summary>An enemy attacks a city where the player's soldiers are.</summary>
    private void AttackCity() => server.World.Do(() =>
    {
        var store = server.World.Store;
        if (Any(store.Ids("siege").Where(city => store.Find("siege", city)["helpers"].list.Any(army => army.Text("id") == Id)).ToList()) is not { } city) return;
        server.Change("siege", city, siege => siege["armies"].Add(Row.Of(
            ("id", Any(enemies).Uuid), ("units", Row.Of(("lightInfantry", Row.Of(("own", Any([5, 100, 3000])))))), ("illusions", 0), ("at", Now + 500), ("paid", BSONObject.obj))));
    });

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
