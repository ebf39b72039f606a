using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The fight for a city while it is open to attacks, if at least one human player holds or attacks it. The garrison's losses last until the city closes.
/// </summary>
internal sealed class Siege(World world, CityPlace place, BSONObject city, BSONObject tree)
{
    public const string Kind = "siege";

    private const int LongestHistory = 10;
    private const string Fallen = "fallen";

    /// <summary>The field that tells everybody that none of the city's defenders are left.</summary>
    public const string Beaten = "beaten";

    public static BSONObject New(CityPlace place, long opening) => Row.Of(
        ("opens", opening), ("sent", Garrisons.Value(place.Stars)), ("destroyed", 0), ("garrison", Garrisons.Of(place.Stars)), ("armies", BSONObject.arr), ("helpers", BSONObject.arr));

    /// <summary>Whether at least half of the defenders' value has been destroyed.</summary>
    public bool IsLost => 2 * tree.Long("destroyed") >= tree.Long("sent");

    public bool WasAttacked => tree.Long("destroyed") > 0;

    private bool IsBeaten => tree.Must("helpers").list.Select(static helper => helper.Must("units")).Append(tree.Must("garrison")).All(IsGone);

    /// <summary>How many of the player's soldiers have fallen here.</summary>
    public long LostBy(string player) => tree.Long(Fallen, player);

    /// <summary>The players whose soldiers have fallen here.</summary>
    public IEnumerable<string> Losers => tree.Keys(Fallen);

    /// <summary>Removes the part of the garrison that computer players had already destroyed when the siege began.</summary>
    public void Weaken(double part)
    {
        foreach (var type in Names.Units) tree.Must("garrison").Must(type).SetField("own", (long)(tree.Long("garrison", type, "own") * (1 - Math.Min(part, 1))));
        tree.SetField("destroyed", tree.Long("sent") - Troops.Value(tree.Must("garrison")));
        ShowGarrison();
    }

    /// <summary>Adds soldiers whom one of the city's holders has sent. They defend the city until it closes.</summary>
    public void Help(Player holder, BSONObject soldiers, long illusions = 0)
    {
        tree.Must("helpers").Add(Row.Of(("id", holder.Id), ("units", soldiers), ("illusions", illusions)));
        tree.SetField("sent", tree.Long("sent") + Troops.Value(Army(holder, soldiers)));
        ShowGarrison();
    }

    /// <summary>Adds an army that will fight at the given time. Until then, everybody sees it outside the city.</summary>
    /// <param name="paid">What the army's march and its illusions have cost.</param>
    public void Wait(Player attacker, BSONObject soldiers, long illusions, long until, BSONObject paid)
    {
        tree.Must("armies").Add(Row.Of(("id", attacker.Id), ("units", soldiers), ("illusions", illusions), ("at", until), ("paid", paid)));
        ShowWaiting();
    }

    /// <summary>When the next of the waiting armies will fight; null if none is waiting.</summary>
    public long? Next => tree.Must("armies").list.Min(army => (long?)army.Long("at"));

    /// <summary>
    /// Lets the next army fight, first against the holders' own soldiers, then against the garrison. The survivors march home. If earlier armies have already
    /// beaten all defenders, there is no fight: the whole army marches home, and its player gets back what he has paid for the march.
    /// </summary>
    public void FightNext(long at)
    {
        if (tree.Must("armies").list.MinBy(army => army.Long("at")) is not { } army) return;
        tree.SetField("armies", Listed(tree.Must("armies").list.Where(other => other != army)));
        ShowWaiting();
        if (world.Players.Find(army.Text("id")) is not { } attacker) return;
        var soldiers = army.Must("units");
        if (IsBeaten)
        {
            attacker.ComeHomeFrom(place.Id, Corps.Of(soldiers), army["paid"], at);
            return;
        }
        Fight(at, attacker, soldiers, army.Long("illusions"));
        attacker.ComeHome(Corps.Of(soldiers));
    }

    /// <summary>Lets a computer player attack. His army is a copy of the full garrison, with the number of soldiers multiplied by "force".</summary>
    public void Storm(Player stranger, double force, long at)
    {
        var army = Garrisons.Of(place.Stars);
        Fight(at, stranger, Row.Each(Names.Units, type => Row.Of(("own", (long)(army.Long(type, "own") * force)))), 0, army);
    }

    public void SendHelpersHome()
    {
        foreach (var helper in tree.Must("helpers").list)
            if (world.Players.Find(helper.Text("id")) is { IsComputer: false } holder) holder.ComeHome(Corps.Of(helper["units"]));
    }

    private void Fight(long at, Player attacker, BSONObject soldiers, long illusions, BSONObject? kind = null)
    {
        // Just before a city closes, several armies may be due at the same moment. Devices tell fights apart by their times, so no two may be equal.
        at = Math.Max(at, city.Must("battleHistory").list.LastOrDefault().Long("validTimestamp") + 1);
        foreach (var helper in tree.Must("helpers").list)
        {
            if (world.Players.Find(helper.Text("id")) is not { } holder) continue;
            var defender = Opponent.Of(world, holder);
            var times = 1 + helper.Long("illusions");
            defender.SetField("units", Army(holder, helper.Must("units"), null, times));
            defender.Must("playerInfo").SetField("militaryReduce", 0);
            if (!Beat(at, attacker, soldiers, 1 + illusions, kind, defender, helper.Must("units"), times, holder)) return;
        }
        Beat(at, attacker, soldiers, 1 + illusions, kind, Guard(), tree.Must("garrison"), 1, null);
    }

    /// <summary>Lets the attacker fight one defender. True if none of this defender's soldiers are left, so that the next one can be fought.</summary>
    /// <param name="times">
    /// With its illusions, the attacker's army fights as if it were this many times as large; "defendingTimes" is the same for the defender's.
    /// </param>
    private bool Beat(long at, Player attacker, BSONObject soldiers, long times, BSONObject? kind, BSONObject defender, BSONObject defenders, long defendingTimes, Player? holder)
    {
        var army = Army(attacker, soldiers, kind, times);
        if (Troops.Value(army) == 0) return false;
        if (Troops.Value(defender.Must("units")) == 0) return true;
        var report = Battlefield.Fight(world, attacker, defender, "worldWar", holder?.Id ?? place.Id, BSONObject.obj, army);
        foreach (var type in Names.Units)
        {
            Lose(attacker, soldiers[type], report.Must("unitsLost")[type], times);
            Lose(holder, defenders[type], report.Must("defenderUnitsLost")[type], defendingTimes);
        }
        var destroyed = report.Long("defenderWarValue") / defendingTimes;
        tree.SetField("destroyed", tree.Long("destroyed") + destroyed);
        Credit(attacker, destroyed);
        if (holder is not null) Credit(holder, report.Long("warValue") / times);
        Remember(at, attacker, army, defender, report.Long("stars") > 0);
        ShowGarrison();
        return IsGone(defenders);
    }

    private static bool IsGone(BSONObject soldiers) => Names.Units.All(type => soldiers.Long(type, "own") == 0);

    /// <summary>Deducts the fallen soldiers, but not the illusions among them. Notes a human player's losses, because he will be told about them.</summary>
    private void Lose(Player? owner, BSONObject? soldiers, BSONObject? fallen, long times)
    {
        if (soldiers is null) return;
        var lost = Math.Min(soldiers.Long("own"), (fallen.Long() + times - 1) / times);
        soldiers.SetField("own", soldiers.Long("own") - lost);
        if (owner is not { IsComputer: false } || lost == 0) return;
        if (tree[Fallen] is null) tree.AddField(Fallen, BSONObject.obj);
        tree.Must(Fallen).SetField(owner.Id, LostBy(owner.Id) + lost);
    }

    /// <summary>The garrison as an opponent: its soldiers know neither strategies nor magic.</summary>
    private BSONObject Guard() => Row.Of(
        ("playerInfo", Row.Of(("nation", place.Nation), ("username", place.Name), ("palaceLv", 2 * place.Stars), ("militaryReduce", 0))),
        ("battles", Row.Of(("gloryMedals", 0))), ("units", tree.Must("garrison").Copy()),
        ("strategies", Row.Each(Names.Strategies, _ => Row.Of(("strength", 0), ("valid", 0)))), ("buff", Row.Each(Names.Magics, _ => Row.Of(("valid", 0)))));

    /// <summary>An army with the given numbers of soldiers. They are as strong as those in "kind" or, if that is null, as the player's own.</summary>
    private static BSONObject Army(Player player, BSONObject soldiers, BSONObject? kind = null, long times = 1)
    {
        var army = Troops.Whole(kind ?? player["units"]);
        foreach (var type in Names.Units) army.Must(type).SetField("own", soldiers.Long(type, "own") * times);
        return army;
    }

    private void Credit(Player fighter, long score)
    {
        if (score <= 0) return;
        var scores = city.Must("battleScore");
        if (!scores.HasField(fighter.Id)) scores.AddField(fighter.Id, Row.Of(("score", 0), ("data", world.Cities.Face(fighter))));
        scores.Must(fighter.Id).SetField("score", scores.Long(fighter.Id, "score") + score);
    }

    private void Remember(long at, Player attacker, BSONObject army, BSONObject defender, bool won)
    {
        var face = defender["playerInfo"];
        var defenderFace = Row.Of(("nation", face.Text("nation")), ("username", face.Text("username")), ("palaceLv", face.Long("palaceLv")));
        if (defender["brotherhood"] is { } badge) defenderFace.AddField("brotherhood", badge);
        city.SetField("battleHistory", Listed(city.Must("battleHistory").list.TakeLast(LongestHistory - 1).Append(Row.Of(
            ("stars", won ? 1 : 0), ("validTimestamp", at), ("attackerPlayerInfo", world.Cities.Face(attacker)), ("attackerUnits", Troops.Shown(army)),
            ("defenderPlayerInfo", defenderFace), ("defenderUnits", Troops.Shown(defender.Must("units")))))));
    }

    /// <summary>Shows everybody the armies outside the city.</summary>
    public void ShowWaiting() => city.SetField("battling", Listed(tree.Must("armies").list.Select(army => world.Players.Find(army.Text("id")) is { } player
        ? Row.Of(("data", world.Cities.Face(player)), ("units", Troops.Shown(Army(player, army.Must("units"))))) : null).OfType<BSONObject>()));

    /// <summary>Shows what is left of the garrison.</summary>
    private void ShowGarrison()
    {
        city.SetField("garrison", Troops.Shown(tree.Must("garrison")));
        if (IsBeaten) city.SetField(Beaten, 1);
        else city.RemoveField(Beaten);
    }

    private static BSONObject Listed(IEnumerable<BSONObject> entries)
    {
        var list = BSONObject.arr;
        foreach (var entry in entries.ToList()) list.Add(entry);
        return list;
    }
}
