/*
 * Takes a snapshot of the city for spies. Each call of updateLocalInfo adds up the soldiers'
 * strength, reads loot, place and active powers from other parts of the player database, writes
 * them into the "intel" record and then calls setIntel. Apart from that, the class shows the
 * strategy being upgraded as the building's work, using the index from growing.
 */
namespace Quorvel.Client;

/// <summary>Develops strategies, and records what others can learn about this city.</summary>
public class Intelligence : Building
{
    /// <summary>Spies learn which of these strategies and magic powers are active in this city.</summary>
    private static readonly string[]
        strategies = ["WaterBait", "WaterFlank", "FireHumanwave", "FireStorm", "AirDeception", "AirDistraction", "EarthAmbush", "EarthCover"],
        magics = ["AgileRage", "WinterComing", "BattleTrance", "FogofWar", "WarofGod", "PrimalRoar", "FanaticsArmor", "ShadowofFear"];

    protected override bool countsHighest => false;

    private string growing => i.getStrategyUpgradingIndex();

    public override string workText => growing is { Length: > 0 } name ? u.getStrategyUpgradeCountdownWithName(name) : null;
    public override long workLeft => i.getStrategyUpgradeCountdown(growing);
    public override float workProcess => i.getStrategyUpgradeProcess(growing);

    /// <summary>Records what others can learn about this city: the true figures, and the false ones that strangers are meant to believe.</summary>
    public virtual void updateLocalInfo()
    {
        var (attack, defense) = (0L, 0f);
        foreach (var type in Names.Units)
        {
            var soldiers = i.d.db.At("units", type);
            // Held as a float so that the division below keeps its fraction. Armor 100 gives 100 /
            // 200 + 1, so health counts 1.5 times; without armor it counts once.
            float armor = soldiers.Int("armor");
            attack += soldiers.Long("own") * soldiers.Long("atk");
            defense += soldiers.Long("own") * soldiers.Long("health") * (armor / (armor + 100) + 1);
        }
        var (battles, place) = (i.d.db["battles"], player.At("location"));
        var (atk, def, money, material) = (unchecked((int)attack), (int)defense, battles.Int("lootMoney"), battles.Int("lootMaterial"));

        var intel = i.d.db["intel"];
        // Code that takes the same gate sees the old figures or the new ones, not a mixture.
        lock (Database.gate)
        {
            // The false figures make the city look stronger and poorer than it is: 105 becomes 136
            // for strength and 73 for loot.
            intel.Set(
                ("time", i.dayOrNight()), ("intelligenceLv", buildings.Int("intelligenceLv")), ("blackSuiteLv", buildings.Int("blackSuiteLv")),
                ("latitude", place.Long("latitude")), ("longitude", place.Long("longitude")), ("maxAtkTimes", battles.Int("maxAtkTimes")),
                ("realAtk", atk), ("realDef", def), ("realMoneyLoot", money), ("realMaterialLoot", material),
                ("fakeAtk", share(atk, 1.3f)), ("fakeDef", share(def, 1.3f)), ("fakeMoneyLoot", share(money, 0.7f)), ("fakeMaterialLoot", share(material, 0.7f)));
            foreach (var name in strategies) intel.SetField("is" + name, i.d.db.Int("strategies", name, "valid"));
            foreach (var name in magics) intel.SetField("is" + name, i.d.db.Int("buff", name, "valid"));
        }
        i.sync.setIntel();

        static int share(int amount, float factor) => (int)MathF.Floor(amount * factor);
    }
}
