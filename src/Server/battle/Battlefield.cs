using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// An attacker's game state, as far as a battle asks for it, so that the device's own rules decide here too.
/// </summary>
internal sealed class Battlefield : DataEngine
{
    private readonly World world;
    private readonly BSONObject order;
    private readonly string mode;

    /// <param name="order">The request: what the player's luck and his day's loot so far allow him to take.</param>
    /// <param name="army">The soldiers who fight, where it isn't the whole army at home.</param>
    private Battlefield(World world, Player attacker, string mode, BSONObject order, BSONObject army)
    {
        (this.world, this.order, this.mode) = (world, order, mode);
        random = new Random();
        var record = Opponent.Of(world, attacker);
        if (army is not null) record.SetField("units", army);
        record["playerInfo"].AddField("king", attacker["playerInfo"]["king"]);
        record["battles"].With(("attackReports", BSONObject.arr), ("battleCount", 0));
        record["buff"].Fill(attacker["buff"] ?? BSONObject.obj);
        if (world.Brotherhoods.Find(attacker.Brotherhood) is { } own)
            record["brotherhood"].With(("warStatus", own.Tree["warStatus"]?.n ?? 0), ("oppBro", Row.Of(("ubid", own.Tree["oppBro"]?["ubid"]?.str ?? ""))));
        record.With(
            ("buildings", Row.Of(("barrackLv", attacker["buildings"]?["barrackLv"]?.n ?? 2 * attacker.PalaceLevel))),
            ("interact", Row.Of(("ubid", attacker.Brotherhood))), ("councils", world.Council.Tree),
            ("gameSettings", Tables.Of("gameSettings")), ("Units", Tables.Of("Units")));
        d = new Database { i = this, uuid = attacker.Id, username = attacker.Name, serverTime = world.Now, db = record.ToXSONObject() };
        bm = new BuffManager();
        bm.init(this);
        Strengthen(attacker);
        f = new Banneroll { de = this };
    }

    /// <summary>Fights the battle and returns its report.</summary>
    public static BSONObject Fight(World world, Player attacker, BSONObject defender, string mode, string id, BSONObject order, BSONObject army = null) =>
        XSONObject.KeepKey(() => new Battlefield(world, attacker, mode, order, army).Fight(defender.ToXSONObject(), id));

    private BSONObject Fight(XSONObject defender, string id)
    {
        (targetPlayer, aiOpp) = (defender, defender);
        playerMatchList = XSONObject.obj;
        playerMatchList.AddField(id, defender);
        nationWarStatus = XSONObject.obj;
        var nation = defender.Text("playerInfo", "nation");
        if (world.CityIndex.AreAtWar(getPlayerNation(), nation)) nationWarStatus.AddField(nation, true);

        if (getBattleKind(mode).isOppTrained) f.initNormalPVP(d.db, defender, mode, id, false);
        else f.initNormalPVE(d.db, defender, mode, id);
        f.toBattle();
        var report = f.generateBattleFinale(10, false);
        report.With(("attackerBuffList", Bonuses(f.i)), ("defenderBuffList", Bonuses(f.o)));
        return report.ToBSONObject();
    }

    /// <summary>By the cities that the attacker holds. Of those that are alike the one with the highest level is enough: no others would count.</summary>
    private void Strengthen(Player attacker)
    {
        var best = world.CityIndex.Levels(attacker.Id).Select(held => (held.City, held.Level, Place: GeographyTables.Cities[held.City]))
            .GroupBy(held => (held.Place["buf"].n, held.Place["st"].n)).Select(alike => alike.MaxBy(held => held.Level)).ToList();
        if (best.Count == 0) return;
        d.db.SetField("citiesCache", Row.Of(("occupied", Row.List(best.Select(held => held.City)))).ToXSONObject());
        (cityData, cityXSON) = (XSONObject.obj, XSONObject.obj);
        foreach (var (city, level, place) in best)
        {
            cityData.AddField(city, Row.Of(("buf", place["buf"].n), ("st", place["st"].n)).ToXSONObject());
            cityXSON.AddField(city, Row.Of(("lv", level)).ToXSONObject());
        }
        bm.updateCityBuff();
    }

    /// <summary>What strengthened an army's soldiers, in percent: whoever has paid for it sees it in the report.</summary>
    private static XSONObject Bonuses(Army army)
    {
        var list = XSONObject.obj;
        for (var type = 0; type < Names.Units.Length; type++)
            list.With((Names.Units[type] + "AtkBuff", Percent(army.atkBuff + army.unitAtkBuff[type])), (Names.Units[type] + "HealthBuff", Percent(army.healthBuff + army.unitHealthBuff[type])));
        return list;

        static int Percent(float factor) => Math.Max(0, Round.ToInt((factor - 1) * 100));
    }

    public override float getMoneyReduce() => Percent("moneyReduce");
    public override float getMaterialReduce() => Percent("materialReduce");
    public override XSONObject getScroll(string mode, int star) => Estimated("estimateScrolls", star);
    public override XSONObject getItem(string mode, int star) => Estimated("estimateItems", star);
    public override void tellStrategies() { }
    public override void tellKingship() { }
    public override void setDailyTaskNumber(string taskID, int nr) { }
    public override void analysisEvent(string eventCategory, string eventAction, string eventLabel, long value) { }

    private float Percent(string name) => Math.Clamp(order[name]?.n ?? 100, 0, 100) / 100f;

    private XSONObject Estimated(string kind, int star) => order[kind + star] is { IsArray: true } loot ? loot.ToXSONObject() : XSONObject.arr;
}
