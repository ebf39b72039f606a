using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Limits what a device can claim about its player's stores and soldiers: no more than fits into the greatest city that his palace lets him build. The player
/// keeps what he had before, and soldiers who come home are always let into the camps.
/// </summary>
internal sealed class Claims
{
    /// <summary>
    /// How much a scroll can teach in all, as a multiple of the values in the tables. It can be used five times in each of its five qualities. In the first
    /// quality, each use teaches these values once; in the second, twice; and so on.
    /// </summary>
    private const int Mastered = 5 * (1 + 2 + 3 + 4 + 5);

    /// <summary>How far a soldier's strength may exceed the sum of what he has learned, since the device rounds each step.</summary>
    private const long Rounded = 10;

    private static readonly BSONObject buildings = Tables.Of("Buildings");

    /// <summary>The most that a brotherhood adds to its members' strategies, as a fraction of their strength.</summary>
    private static readonly double shared = BrotherhoodTables.Buffs.list.Max(static buff => buff.Long("factor") * buff.Long("maxLv")) / 10_000.0;

    /// <summary>The limits for each palace level.</summary>
    private static readonly Limits[] limits = [.. Enumerable.Range(0, GameTables.PalaceLevels + 1).Select(static palace => new Limits(palace))];

    private readonly Player player;
    private readonly BSONObject upload, army;
    private readonly Lessons lessons;
    private readonly Dictionary<string, (long Held, long Room)> held;

    /// <summary>The prices of refused <see cref="Orders"/>. The upload no longer lists these orders, and its stores contain their prices again.</summary>
    private readonly List<BSONObject> returned = [];

    /// <summary>The prices of the orders that this upload is the first to report.</summary>
    private readonly List<BSONObject> taken;

    /// <summary>Notes what the player has before the upload changes it.</summary>
    public Claims(Player player, BSONObject upload)
    {
        (this.player, this.upload, army, lessons) = (player, upload, player["units"], new(player, upload));
        if (upload[Orders.Section] is { IsObject: true } left && player["playerInfo"][Orders.Section] is { IsObject: true } orders)
            returned = [.. orders.keys.Where(key => !left.HasField(key) && !player.HasDone(key)).Select(key => orders[key]?["takes"]).OfType<BSONObject>()];
        var known = player["playerInfo"][Orders.Section];
        taken = [.. upload.Keys(Orders.Section).Where(key => known?.HasField(key) != true).Select(key => upload[Orders.Section]?[key]?["takes"]).OfType<BSONObject>()];
        var back = player.BroughtHome(upload["syncKeys"]).ToList();
        held = Names.Resources.ToDictionary(static store => store, store => (
            player["playerInfo"].Long(store, "curPoints") + returned.Sum(price => Taken(price, store)) - back.Sum(price => Taken(price, store)),
            player["playerInfo"].Long(store, "maxPoints")));
    }

    /// <summary>
    /// The most places that the player's soldiers may take up. That is twice what his camps can have, since too low a limit would cost him soldiers.
    /// </summary>
    public static long Places(Player player) => 2 * limits[player.PalaceLevel].Places;

    /// <summary>The most of a resource that a city can hold at the player's palace level.</summary>
    public static long Store(Player player, string resource) => limits[player.PalaceLevel].Stores[resource];

    /// <summary>The highest level of barracks that the player's palace allows.</summary>
    public static int Barracks(Player player) => limits[player.PalaceLevel].Barracks;

    /// <summary>The highest level that the king's equipment can have at the player's palace level.</summary>
    public static int Equipment(Player player) => limits[player.PalaceLevel].Equipment;

    /// <summary>The most time sand that the player can have.</summary>
    public static long Sand(Player player) => Math.Max(Store(player, "timeSand"), player["playerInfo"].Long("timeSand", "curPoints"));

    public void Bound()
    {
        var (info, limit) = (player["playerInfo"], limits[player.PalaceLevel]);
        foreach (var store in Names.Resources)
        {
            if (!upload.HasField(store)) continue;
            if (info[store] is not { IsObject: true } told) info.SetField(store, told = BSONObject.obj);
            Lower(told, "curPoints", Math.Max(limit.Stores[store], held[store].Held), store);
            Lower(told, "maxPoints", Math.Max(limit.Stores[store], held[store].Room), store);
        }
        BoundOrders(limit);
        if (upload.HasField("maxPopulation")) Lower(info, "maxPopulation", limit.Places, "places for soldiers");
        lessons.Bound();
        if (upload["strategies"] is { IsObject: true })
            foreach (var name in Names.Strategies)
                if (player["strategies"][name] is { IsObject: true } own) Lower(own, "strength", (long)(Tables.Of("Strategies").Long(name, "maxStrength") * (1 + shared)), "strength of " + name);
        if (upload["king"]?["equipment"] is { IsObject: true } equipment) BoundSlots(equipment);
        if (upload["units"] is not { IsObject: true }) return;
        BoundStrength(player["units"], limit);
        BoundLent(player["units"]);
        BoundNumber(player["units"]);
    }

    /// <summary>Lowers the price of an order that claims to have taken more than the stores can have held.</summary>
    private void BoundOrders(Limits limit)
    {
        if (upload[Orders.Section] is not { IsObject: true } orders) return;
        foreach (var takes in orders.list.Select(static order => order?["takes"]).OfType<BSONObject>())
        {
            Lower(takes, "tsCost", most("timeSand"), "time sand for a way");
            if (takes["resource"] is { IsObject: true } price)
                foreach (var store in Names.Resources) Lower(price, store, most(store), store + " for an order");
        }

        long most(string store) => Math.Max(limit.Stores[store], held[store].Held);
    }

    /// <summary>Empties a slot if an earlier slot already holds the same piece of equipment.</summary>
    private static void BoundSlots(BSONObject equipment)
    {
        var known = new HashSet<string>();
        if (equipment["slotData"] is { IsArray: true } slots) equipment.SetField("slotData", Row.List(slots.list.Select(static slot => slot.Text()).Select(id => id == "" || known.Add(id) ? id : "")));
    }

    private void BoundStrength(BSONObject units, Limits limit)
    {
        foreach (var type in Names.Units)
            if (units[type] is { IsObject: true } soldiers)
                foreach (var stat in Names.Stats)
                    Lower(soldiers, stat, Math.Max(Math.Min(limit.Strength[type][stat], limit.Untaught[type][stat] + lessons.Gain(type, stat)), army.Long(type, stat) + lessons.NewGain(type, stat)), "strength of " + type);
    }

    /// <summary>
    /// Limits borrowed soldiers to the number and the strength that the brotherhood has lent or the record already has. No refusal is logged: a client without
    /// orders adds the soldiers as soon as it asks for them, and may report them before the server has granted them.
    /// </summary>
    private void BoundLent(BSONObject units)
    {
        if (units["broArmy"] is not { Count: > 0 } told || told["unitType"]?.str is not { } type || !Names.Units.Contains(type)) return;
        var (held, isLent) = (army["broArmy"], player.Loan.Text("unitType") == type);
        if (held.Text("unitType") != type) held = null;
        Limit("own", isLent ? player.Loan.Long("amount") : 0);
        foreach (var stat in Names.Stats) Limit(stat, isLent ? player.LentStrength(stat) : 0);

        void Limit(string field, long lent)
        {
            if (told.Long(field) > Math.Max(held.Long(field), lent)) told.SetField(field, Math.Max(held.Long(field), lent));
        }
    }

    /// <summary>
    /// Limits the number of soldiers in the camps. Soldiers who come home are let in, however full the camps are. New soldiers need free places there, and
    /// enough time for their training. Soldiers whom an order has sent away should be missing from the uploaded camps. If an upload still counts them there, a
    /// refusal of the order doesn't add them a second time. If they march instead, they are deducted from the number that the next upload may report.
    /// </summary>
    private void BoundNumber(BSONObject units)
    {
        var (told, left, departed) = (Corps.Of(units).Places, Soldiers(taken), player.Departed);
        var before = (Corps.Of(army) + player.Fallen).Places + Math.Min(0, departed);
        var refused = Math.Clamp(departed, 0, Soldiers(returned));
        var back = player.ComesHome(upload["syncKeys"]) + refused;
        var (there, most) = (before + back, Math.Max(Places(player), before) + back);
        // Only soldiers who come home can overfill the camps. If the others fit in, even overfull camps may have emptied before new soldiers were trained.
        var emptied = told - back <= Places(player);
        // New soldiers may still be in the camps, or they may already have left.
        var recruits = Math.Min(told + left - there, emptied ? Places(player) : Places(player) - before);
        if (recruits > 0 && player.HasTimeToRecruit(recruits)) there += recruits;
        var believed = Math.Clamp(there, 0, Math.Min(told, most));
        player.Departed = Math.Max(0, departed) - refused + Math.Min(there - believed, left);
        if (told <= believed) return;
        Refusal.Tell(player, "more soldiers than his camps could hold");
        foreach (var type in Names.Units)
            if (units[type]?["own"] is { } own) units.Must(type).SetField("own", (long)(Math.Clamp(own.n, 0, int.MaxValue) * (double)believed / told));
        player.Keep("units");
    }

    /// <summary>How many places in the camps are taken up by the soldiers in these prices.</summary>
    private static long Soldiers(List<BSONObject> prices) => prices.Sum(static price => Corps.Of(price["units"]).Places);

    /// <summary>How much of a resource the price takes. Time sand that was paid for a march has a field of its own.</summary>
    private static long Taken(BSONObject price, string store) => price.Long("resource", store) + (store == "timeSand" ? price.Long("tsCost") : 0);

    private void Lower(BSONObject tree, string field, long most, string what)
    {
        if (tree[field] is not { } told || told.n <= most) return;
        Refusal.Tell(player, $"more {what} than the tables allow");
        tree.SetField(field, most);
    }

    private sealed class Limits
    {
        /// <summary>Up to this level, the king's equipment is accepted whatever the level of the palace.</summary>
        private const int FirstLevels = 5;

        public Limits(int palace)
        {
            var row = buildings.Must("Palace")["lv" + palace];
            Places = Room("Camp", "maxPopulation");
            Barracks = Levels("Barrack").Count();
            Equipment = Math.Max(FirstLevels, Tables.Of("gameSettings").Must("equipmentConfig").Must("mainAttrLv").list.Count(level => level.Long("unlockPalace") <= palace));
            Stores = new()
            {
                ["money"] = DataEngine.FreeStorage + Room("Treasury", "maxMoney"), ["material"] = DataEngine.FreeStorage + Room("Warehouse", "maxMaterial"),
                ["timeSand"] = row.Long("maxTimeSand"), ["civilizationRes"] = Room("EvolutionLab", "maxCivRes"),
            };
            var units = Tables.Of("Units");
            // The first unit of each type counts as known, since a player without barracks may have been given some of its soldiers.
            var known = Levels("Barrack").Select(static level => level.Text("unlockUnit")).Concat(units.keys.Where(unit => units.Long(unit, "unitPhase") == 1)).ToHashSet();
            var civilizations = Tables.Of("Civilizations");
            var learned = Enumerable.Range(1, civilizations.Count).Where(number => civilizations.Long(CivilizationTerms.NameOf(number), "evolutionLabLv") <= Levels("EvolutionLab").Count())
                .Select(CivilizationBonus.Of).OfType<CivilizationBonus>().ToList();
            Untaught = Names.Units.ToDictionary(static type => type, type => Names.Stats.ToDictionary(static stat => stat, stat => stat switch { "atkSpeed" => 100, "atkAccuracy" => 50, _ => Rounded }
                + learned.Where(bonus => bonus.Stat == stat && bonus.Soldiers.Contains(type)).Sum(static bonus => bonus.Gain)
                + units.keys.Where(unit => known.Contains(unit) && units.Text(unit, "unitType") == type).Sum(unit => units.Long(unit, stat))));
            Strength = Names.Units.ToDictionary(static type => type, type => Names.Stats.ToDictionary(static stat => stat, stat => Untaught[type][stat]
                + new[] { "Scrolls", "CompoundScrolls" }.Select(Tables.Of).Sum(scrolls => scrolls.keys.Where(scroll => scrolls.Must(scroll)["unlockUnit"]?.str is { Length: > 0 } unit
                    && units[unit]?.Text("unitType") == type && (known.Contains(unit) || scroll == DataEngine.ForAnyUnit)).Sum(scroll => Mastered * (scrolls.Long(scroll, stat))))));

            long Room(string building, string room) => row.Long("max" + building) * Levels(building).Select(level => level.Long(room)).DefaultIfEmpty(0).Max();
            IEnumerable<BSONObject> Levels(string building) => buildings.Must(building).list.Where(level => level.Long("unlockPalaceLv") <= palace);
        }

        public long Places { get; }
        public int Barracks { get; }
        public int Equipment { get; }
        public Dictionary<string, long> Stores { get; }

        /// <summary>The greatest strength that soldiers of each type can have without scrolls.</summary>
        public Dictionary<string, Dictionary<string, long>> Untaught { get; }

        /// <summary>The greatest strength that soldiers of each type can have when scrolls have taught them everything.</summary>
        public Dictionary<string, Dictionary<string, long>> Strength { get; }
    }
}
