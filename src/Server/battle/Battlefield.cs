using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The part of an attacker's game state that a battle needs. With it, battles on the server follow the same rules as on his device.</summary>
internal sealed class Battlefield : DataEngine
{
    private readonly BSONObject order, record;
    private readonly string mode;
    private readonly float moneyLeft, materialLeft;
    private readonly List<(string City, int Level, BSONObject Place)> held;

    /// <summary>Whether the attacker's nation is at war with the given nation.</summary>
    private Func<string, bool> isEnemy = static _ => false;

    /// <param name="order">
    /// The request. It names the scrolls and items that the device has picked at random as loot, and the share of looted money and material that the
    /// player can still keep today.
    /// </param>
    /// <param name="army">The soldiers who fight, or null for the whole army at home.</param>
    private Battlefield(World world, Player attacker, string mode, BSONObject order, BSONObject? army)
    {
        (this.order, this.mode, moneyLeft, materialLeft) = (order, mode, attacker.LootLeft("money"), attacker.LootLeft("material"));
        random = new Random();
        record = Opponent.Of(world, attacker);
        if (army is not null) record.SetField("units", army);
        record.Must("playerInfo").AddField("king", attacker["playerInfo"]["king"]);
        record.Must("battles").With(("attackReports", BSONObject.arr), ("battleCount", 0));
        record.Must("buff").Fill(attacker.SectionOrNull("buff") ?? BSONObject.obj);
        if (world.Brotherhoods.Find(attacker.Brotherhood) is { } own)
            record.Must("brotherhood").With(("warStatus", own.Tree.Long("warStatus")), ("oppBro", Row.Of(("ubid", own.Tree.Text("oppBro", "ubid")))));
        // The record is copied because the fight may come later, while others change the world. The tables never change, so they needn't be copied.
        record = record.With(
            ("buildings", Row.Of(("barrackLv", Math.Min(attacker.SectionOrNull("buildings")?["barrackLv"]?.n ?? 2 * attacker.PalaceLevel, Claims.Barracks(attacker))))),
            ("interact", Row.Of(("ubid", attacker.Brotherhood))), ("councils", world.Council.Tree)).Copy()
            .With(("gameSettings", Tables.Of("gameSettings")), ("Units", Tables.Of("Units")));
        var highest = Claims.Equipment(attacker);
        foreach (var thing in (record["playerInfo"]?["king"]?["equipment"] ?? BSONObject.obj).list)
            if (thing.Long("mainLv") > highest) thing?.SetField("mainLv", highest);
        d = new Database { i = this, uuid = attacker.Id, username = attacker.Name, serverTime = world.Now };
        // Of several cities with the same bonus and the same number of stars, only the one with the highest level counts.
        held = [.. world.CityIndex.Levels(attacker.Id).Select(static held => (held.City, held.Level, Place: GeographyTables.Cities.Must(held.City)))
            .GroupBy(static held => (held.Place.Long("buf"), held.Place.Long("st"))).Select(static alike => alike.MaxBy(static held => held.Level))];
    }

    /// <summary>Fights the battle and returns its report.</summary>
    public static BSONObject Fight(World world, Player attacker, BSONObject defender, string mode, string id, BSONObject order, BSONObject? army = null) =>
        new Battlefield(world, attacker, mode, order, army) { isEnemy = nation => world.CityIndex.AreAtWar(attacker.Nation, nation) }.Fight(defender, id);

    /// <summary>
    /// Prepares a battle, and returns a function that fights it. The function doesn't use the <see cref="World"/>, so other requests can be answered meanwhile.
    /// </summary>
    public static Func<BSONObject> Ready(World world, Player attacker, BSONObject defender, string mode, string id, BSONObject order)
    {
        var areEnemies = defender.Must("playerInfo")["nation"]?.str is { } nation && world.CityIndex.AreAtWar(attacker.Nation, nation);
        var field = new Battlefield(world, attacker, mode, order, null) { isEnemy = _ => areEnemies };
        return () => field.Fight(defender, id);
    }

    /// <summary>Copies the attacker as he is now, for later battles. Other requests can be answered while these battles are being fought.</summary>
    public static Battlefield Ready(World world, Player attacker, string mode) => new(world, attacker, mode, BSONObject.obj, null);

    public BSONObject Fight(BSONObject defender, string id, BSONObject army)
    {
        record.SetField("units", army);
        return Fight(defender, id);
    }

    private BSONObject Fight(BSONObject defender, string id) => XSONObject.KeepKey(() =>
    {
        d.db = record.ToXSONObject();
        bm = new BuffManager();
        bm.init(this);
        Strengthen();
        f = new Banneroll { de = this };
        return Fight(defender.ToXSONObject(), id);
    });

    private BSONObject Fight(XSONObject defender, string id)
    {
        // In the world war, the council may strengthen the soldiers' attack. This bonus must count exactly once, but a device may have added it twice. So the
        // server takes only the number of soldiers from the device, and adds the bonus here.
        if (getBattleKind(mode) is WorldWarBattle) bm.updateUnitAttack(d.db);
        (targetPlayer, aiOpp) = (defender, defender);
        playerMatchList = XSONObject.obj;
        playerMatchList.AddField(id, defender);
        broMatchList = playerMatchList;
        nationWarStatus = XSONObject.obj;
        if (defender.Text("playerInfo", "nation") is var nation && isEnemy(nation)) nationWarStatus.AddField(nation, true);

        if (getBattleKind(mode).isOppTrained) f.initNormalPVP(d.db, defender, mode, id, false);
        else f.initNormalPVE(d.db, defender, mode, id);
        f.toBattle();
        var report = f.generateBattleFinale(10, false);
        report.With(("attackerBuffList", Bonuses(f.i)), ("defenderBuffList", Bonuses(f.o)));
        return report.ToBSONObject();
    }

    /// <summary>Adds the bonuses of the cities that the attacker holds.</summary>
    private void Strengthen()
    {
        if (held.Count == 0) return;
        d.db.SetField("citiesCache", Row.Of(("occupied", Row.List(held.Select(static held => held.City)))).ToXSONObject());
        (cityData, cityXSON) = (XSONObject.obj, XSONObject.obj);
        foreach (var (city, level, place) in held)
        {
            cityData.AddField(city, Row.Of(("buf", place.Long("buf")), ("st", place.Long("st"))).ToXSONObject());
            cityXSON.AddField(city, Row.Of(("lv", level)).ToXSONObject());
        }
        bm.updateCityBuff();
    }

    /// <summary>The bonuses that strengthened an army's soldiers, in percent. The report shows them, so that players see what they have paid for.</summary>
    private static XSONObject Bonuses(Army army)
    {
        var list = XSONObject.obj;
        for (var type = 0; type < Names.Units.Length; type++)
            list.With((Names.Units[type] + "AtkBuff", Percent(army.atkBuff + army.unitAtkBuff[type])), (Names.Units[type] + "HealthBuff", Percent(army.healthBuff + army.unitHealthBuff[type])));
        return list;

        static int Percent(float factor) => Math.Max(0, Round.ToInt((factor - 1) * 100));
    }

    public override float getMoneyReduce() => Math.Min(moneyLeft, Percent("moneyReduce"));
    public override float getMaterialReduce() => Math.Min(materialLeft, Percent("materialReduce"));
    public override XSONObject getScroll(string mode, int star) => Estimated("estimateScrolls", star);
    public override XSONObject getItem(string mode, int star) => Estimated("estimateItems", star);
    public override void tellStrategies() { }
    public override void tellKingship() { }
    public override void setDailyTaskNumber(string taskID, int nr) { }
    public override void analysisEvent(string eventCategory, string eventAction, string eventLabel, long value) { }

    private float Percent(string name) => Math.Clamp(order[name]?.n ?? 100, 0, 100) / 100f;

    /// <summary>
    /// The scrolls or items that the attacker's device has picked at random as loot. The reports for both players list them, so their number and the
    /// length of their names are limited.
    /// </summary>
    private XSONObject Estimated(string kind, int star)
    {
        const int MostFinds = 10, LongestName = 30;
        return order[kind + star] is { IsArray: true } loot
            ? Row.List(loot.list.Select(static found => found?.str).Where(static found => found is { Length: <= LongestName }).Take(MostFinds)).ToXSONObject() : XSONObject.arr;
    }
}
