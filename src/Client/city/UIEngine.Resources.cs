/*
 * Turns the player's records into the resource texts, fill levels and icons that the screens show.
 * The public getters mostly pass a resource key to a few private helpers, which hold the rules.
 * Income isn't stored: it is summed again from the building records on each call, and getEarnedIn
 * divides what is missing by it. The keys must match the field names in playerInfo. Nothing here
 * changes the player's data.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player has, how much he can store, and what he earns in an hour.</summary>
public partial class UIEngine
{
    /// <summary>
    /// A null column means that the resource has no such picture or name, and known() then treats
    /// it like an unknown key: "stamina" has an icon, but asking for its name logs an error and
    /// gives "". Name is a key for text(), not the displayed word.
    /// </summary>
    private static readonly Dictionary<string, (string Icon, string Chest, string Name)> resources = new()
    {
        ["money"] = ("icon_money", "ChestGold", "Gold"),
        ["material"] = ("IconMaterial", "ChestMaterial", "Material"),
        ["timeSand"] = ("Hourglass", "ChestTimeSand", "Timesand"),
        ["civilizationRes"] = ("iconCiv", "ChestCiv", "CivPoints"),
        ["gem"] = ("iconGem", "ChestGem", "Gem"),
        ["population"] = ("iconHouse", null, "Population"),
        ["exp"] = ("Lv", null, "Exp"),
        ["honor"] = ("Honor", null, "Honor"),
        ["stamina"] = ("stamina", null, null),
        ["broCoin"] = ("broCoin", null, null),
        ["arenaCoin"] = ("arenaCoin", null, null),
        ["sceptre"] = ("sceptreK", null, null),
    };

    public virtual string getCurrentMoney() => held("money");
    public virtual string getCurrentMaterial() => held("material");
    public virtual string getCurrentTimesand() => held("timeSand");
    public virtual string getCurrentCivilizationRes() => held("civilizationRes");
    /// <summary>
    /// Gems are a plain number in playerInfo, without the curPoints and maxPoints that the stored
    /// resources have.
    /// </summary>
    public virtual string getCurrentGem() => getNumberText(i.d.db.Long("playerInfo", "gem"));

    public virtual string getCurrentMoneyDetail() => heldOf("money");
    public virtual string getCurrentMaterialDetail() => heldOf("material");
    public virtual string getCurrentTimesandDetail() => heldOf("timeSand");
    public virtual string getCurrentCivilizationResDetail() => heldOf("civilizationRes");

    public virtual float getCurrentMoneyPercent() => filled("money");
    public virtual float getCurrentMaterialPercent() => filled("material");
    public virtual float getCurrentTimesandPercent() => filled("timeSand");
    public virtual float getCurrentCivilizationResPercent() => filled("civilizationRes");

    public virtual string getCurrentMoneyProduction() => perHourText(income("money"));
    public virtual string getCurrentMaterialProduction() => perHourText(income("material"));
    public virtual string getCurrentTimesandProduction() => perHourText(income("timeSand"));
    public virtual string getCurrentCivilizationResProduction() => perHourText(income("civilizationRes"));

    public virtual Sprite getResourceIcon(string resourceType) => getSprite(known(resourceType, resource => resource.Icon) ?? SpriteLibrary.None);
    public virtual Sprite getResChestIcon(string resourceType) => getSprite(known(resourceType, resource => resource.Chest) ?? SpriteLibrary.None);
    public virtual string getResourceShowName(string resourceType) => known(resourceType, resource => resource.Name) is { } key ? text(key) : "";

    private static string known(string resourceType, Func<(string Icon, string Chest, string Name), string> column)
    {
        // The null test comes first because TryGetValue throws on a null key.
        var value = resourceType is not null && resources.TryGetValue(resourceType, out var resource) ? column(resource) : null;
        if (value is null) xDebug.LogError("Unknown resource type");
        return value;
    }

    private string held(string resource) => getNumberText(i.held(resource));

    private string heldOf(string resource)
    {
        // Without a limit, nothing follows the slash: "500/" instead of "500/0".
        var room = i.d.db.Long("playerInfo", resource, "maxPoints");
        return held(resource) + "/" + (room == 0 ? "" : getNumberText(room));
    }

    private float filled(string resource)
    {
        var record = i.d.db.At("playerInfo", resource);
        return share(record.Long("curPoints"), record.Long("maxPoints"));
    }

    /// <summary>
    /// Says how soon the city will have earned enough to pay the prices, for example "in 12 min". Returns null if the player can pay them now,
    /// or if waiting won't help because a store is too small or nothing comes in.
    /// </summary>
    public string getEarnedIn(params ReadOnlySpan<(string Resource, long Price)> prices)
    {
        // Resources come in side by side, so the slowest one decides: waits of 600 and 3,600
        // seconds make 3,600, not 4,200.
        var seconds = 0.0;
        foreach (var (resource, price) in prices)
        {
            var missing = price - i.held(resource);
            if (missing <= 0) continue;
            var hourly = income(resource);
            // One unreachable price rules out the whole purchase. The store must hold the full
            // price, not just the missing part. The income test also keeps the division below from
            // dividing by zero.
            if (hourly <= 0 || !new StoreRoom(i, resource).Holds(price)) return null;
            // The cast prevents whole-number division, which would turn a wait of half a second
            // into 0, and 0 means below that nothing is missing.
            seconds = Math.Max(seconds, missing * (double)HourSeconds / hourly);
        }
        return seconds == 0 ? null : text("InTime").Replace("[1]", roughTime((long)Math.Ceiling(seconds)));
    }

    /// <summary>What the city earns in an hour, including bonuses.</summary>
    private long income(string resource) => resource switch
    {
        "money" => production("Bank", i.bm.getMoneyProductBuff()),
        "material" => production("Factory", i.bm.getMaterialProductBuff()),
        "timeSand" => production("Palace", i.bm.getTimesandProductBuff()),
        "civilizationRes" => production("EvolutionLab", i.bm.getCivResProductBuff()),
        _ => 0,
    };

    private long production(string buildingType, float buff)
    {
        var (buildings, sum) = (i.d.db.At("buildings"), 0L);
        // Ids run from 1 to buildingCount. The same object also holds counters such as palaceLv,
        // so its keys aren't all buildings.
        for (var id = 1; id <= buildings.Int("buildingCount"); id++)
        {
            var building = buildings[id.ToString()];
            if (building.Text("type") == buildingType) sum += perHour(building);
        }
        // The bonus is a fraction: 0.25 turns 4,000 into 5,000. Rounding happens once, on the sum.
        return Round.ToLong((1 + buff) * sum);
    }

    /// <summary>
    /// An "auto" of 20 gives a bank 20 * 60 = 1,200 an hour.
    /// </summary>
    private long perHour(XSONObject building) => levelOf(building).Long("auto") * hourly(building);

    /// <summary>How many times an hour a building earns the amount in its table: a palace every second, all others every minute.</summary>
    private static int hourly(XSONObject building) => building.Text("type") == "Palace" ? HourSeconds : 60;

    private string perHourText(long amount) => "+" + getNumberText(amount) + "/" + text("Hour");
}
