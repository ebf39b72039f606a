namespace Quorvel.Client;

/// <summary>What the player's soldiers gain from the world's cities that he holds.</summary>
public partial class BuffManager
{
    /// <summary>Of several cities with the same kind of bonus, only the best one counts.</summary>
    public virtual void updateCityBuff()
    {
        Span<int> best = stackalloc int[2 * Names.Units.Length];
        best.Clear();
        foreach (var held in i.d.db.At("citiesCache", "occupied")?.list.ToArray() ?? [])
        {
            // A city gives no bonus until the server has sent its live record, which contains its level.
            var (city, live) = (i.cityData.At(held.str), i.cityXSON.At(held.str));
            var kind = city.Int("buf");
            if (live is null || kind < 1 || kind > best.Length) continue;
            best[kind - 1] = Math.Max(best[kind - 1], cityBonus(city, live, "v2"));
        }
        for (var kind = 1; kind <= best.Length; kind++)
        {
            cityBuff.SetField(kind.ToString(), best[kind - 1]);
            if (best[kind - 1] > 0 && i.allowDebug) xDebug.Log($"cityBuff {kind} {best[kind - 1]}");
        }
        updateUnitsBuff();
    }

    /// <summary>Copies the bonuses to the records of the unit types, where battles read them.</summary>
    public virtual void updateUnitsBuff()
    {
        for (var kind = 1; kind <= 2 * Names.Units.Length; kind++) unitBuff(unitOf(kind)).SetField(statOf(kind), cityBuff.Int(kind.ToString()));
    }

    /// <summary>The bonus that a city gives its holder; empty until the city's live record has arrived.</summary>
    public virtual string getCityBuffDesc(string id)
    {
        if (i.cityXSON.At(id) is not { } live) return "";
        var city = i.cityData.At(id);
        var (kind, bonus) = (city.Int("buf"), "");
        if (kind >= 1 && kind <= 2 * Names.Units.Length) bonus = $"{u.getUnitTypeShowName(unitOf(kind))} {i.lng.getText(statOf(kind))} +{cityBonus(city, live, "")}%";
        return i.isCityInSpecialList(id) ? $"{bonus} | {u.getRedText($"+{i.getSpecialCityScore()} {i.lng.getText("Points")}")}" : bonus;
    }

    /// <summary>A city's bonus in percent. It grows with the city's stars and level, but less with each further level.</summary>
    private int cityBonus(XSONObject city, XSONObject live, string version)
    {
        var control = i.d.db.At("gameSettings", "worldDominationControl");
        lvFactor = control.Int("lvFactor");
        var lv = live.Int("lv");
        return control.Int("st" + city.Int("st") + version) + (lv + lvFactor > 0 ? Round.ToInt(lv / (float)(lv + lvFactor) * 100) : 0);
    }

    // Odd numbers stand for bonuses to a unit type's health, even numbers for bonuses to its attack.
    private static string unitOf(int kind) => Names.Units[(kind - 1) / 2];
    private static string statOf(int kind) => kind % 2 == 1 ? "health" : "atk";
}
