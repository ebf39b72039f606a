namespace Quorvel.Client;

/// <summary>
/// Randomly picks the scepters and materials that the king gets from chests, cities and prizes: ten rewards each time. They depend on a city's stars, and a
/// player who has already received a lot that day gets less. Don't change the order of the random numbers: tests replace them with fixed ones in this order.
/// </summary>
public partial class DataEngine
{
    private const int QualityDraws = 51, LeastWhite = 5;

    /// <param name="isTreasureBox">True for a chest. The rewards are those of a random city, whatever "cityLv" is.</param>
    /// <param name="isVIPTreasureBox">True for a VIP's chest. The rewards are those of a random city with at least three stars.</param>
    public virtual XSONObject getKingAdvantageItem(string cityLv, bool isTreasureBox, bool isVIPTreasureBox)
    {
        if (isTreasureBox) cityLv = "star" + random.Next(1, 5);
        if (isVIPTreasureBox) cityLv = "star" + random.Next(3, 6);
        if (string.IsNullOrEmpty(cityLv))
        {
            xDebug.LogError("!!!!!!!!!!! 出错啦， 这个地方不应该是空值。");
            cityLv = "star1";
        }
        var (policy, equipment) = (getAdvantageItemByType("policy", cityLv, 5), getAdvantageItemByType("equipment", cityLv, 5));
        XSONObject[] rewards = [.. records(policy, "policyItem"), .. records(equipment, "equipmentItem")];

        var (kind, special) = random.NextDouble() > 0.5 ? ("policy", "pearl") : ("equipment", "obsidian");
        var specials = Round.ToInt(getKingAdvantageAttachItemReduceRatio(kind) * getKingAdvantageRandomAttachItem(kind, cityLv));
        if (specials >= 1) rewards[random.Next(0, rewards.Length)] = kingReward("", specials, special, special);

        var quality = getKingAdvantageRandomSceptreQuality(cityLv);
        var drawn = getKingAdvantageRandomSceptreCount(cityLv);
        var sceptres = Round.ToInt(drawn * getKingAdvantageSceptreReduceRatio(quality));
        if (sceptres >= 1) rewards[random.Next(0, rewards.Length)] = kingReward(quality, sceptres, "sceptre", "sceptre");
        return new XSONObject(rewards);

        static IEnumerable<XSONObject> records(XSONObject draw, string type) => Enumerable.Range(0, draw["slotID"].Count)
            .Select(at => kingReward(draw["slotQuality"][at].str, draw["slotCount"][at].Int(), draw["slotID"][at].str, type));
    }

    /// <summary>Picks random materials for policies or equipment. Their total value and their qualities depend on the city.</summary>
    public virtual XSONObject getAdvantageItemByType(string type, string cityLv, int slotNumber)
    {
        var value = Round.ToInt(getKingAdvantageReduceRatio(type) * getKingAdvantageRandomValue(type, cityLv));
        var amounts = shareOut(value, drawQualities(cityLv));
        xDebug.LogError($"随机获得王国物品 第一阶段随机 品质分配 白色 {amounts[0]} 绿色 {amounts[1]} 蓝色 {amounts[2]} 紫色 {amounts[3]} 橙色 {amounts[4]}");

        var (qualities, counts, ids) = (XSONObject.arr, XSONObject.arr, XSONObject.arr);
        foreach (var (quality, count) in fillSlots(amounts, slotNumber))
        {
            qualities.Add(qualityIntToStr(quality + 1));
            counts.Add(count);
        }
        var materials = d.db["gameSettings"][type + "Config"]["itemArray"];
        for (var slot = 0; slot < slotNumber; slot++) ids.Add(materials[random.Next(0, materials.Count)].str);

        var draw = XSONObject.obj.With(("slotQuality", qualities), ("slotCount", counts), ("slotID", ids));
        if (allowDebug) xDebug.Log($"第三阶段填充完毕 获得内容 {draw.ToLogString()}");
        return draw;
    }

    /// <summary>Picks random qualities, weighted by the city's settings, and returns how often each quality was picked.</summary>
    private int[] drawQualities(string cityLv)
    {
        var city = kingLoot(cityLv);
        int[] pool = [.. Names.Qualities.SelectMany((quality, at) => Enumerable.Repeat(at, Math.Max(0, city.Int(quality))))];
        var draws = new int[Names.Qualities.Length];
        for (var draw = 0; draw < QualityDraws; draw++) draws[pool[random.Next(0, pool.Length)]]++;
        return draws;
    }

    /// <summary>Divides the value among the qualities that were picked, and returns the number of materials of each quality.</summary>
    private static int[] shareOut(int value, int[] draws)
    {
        var unit = value / (float)draws.Select((count, at) => count * worthOf(at + 1)).Sum();
        return [.. draws.Select((count, at) => at == 0 ? Math.Max(LeastWhite, Round.ToInt(count * unit)) : pieces(count, worthOf(at + 1)))];

        int pieces(int count, int worth) => Round.ToInt(Round.ToInt(worth * count * unit) / (float)worth);
    }

    /// <summary>
    /// The plainest quality fills the slots that the others leave free. If there are more qualities than slots, the plainest are left out.
    /// </summary>
    private static IEnumerable<(int Quality, int Count)> fillSlots(int[] amounts, int slots)
    {
        int[] there = [.. Enumerable.Range(0, amounts.Length).Where(quality => amounts[quality] >= 1)];
        if (there.Length > slots) return there.Reverse().Take(slots).Select(quality => (quality, amounts[quality]));
        var plain = slots - there.Length + 1;
        var each = Math.Max(1, Round.ToInt(amounts[there[0]] / (float)plain));
        return [.. Enumerable.Repeat((there[0], each), plain), .. there.Skip(1).Select(quality => (quality, amounts[quality]))];
    }

    /// <summary>A random total value for the materials, counted in white materials, the plainest ones.</summary>
    public virtual int getKingAdvantageRandomValue(string type, string cityLv) => drawLoot(cityLv, "Value", "Value", $"王国物品价值 type {type}");
    public virtual int getKingAdvantageRandomAttachItem(string type, string cityLv) => drawLoot(cityLv, special(type), "Count", $"王国物品价值 type {type}");
    public virtual int getKingAdvantageRandomSceptreCount(string cityLv) => drawLoot(cityLv, "Sceptre", "Count", "王国权杖 数量");

    private int drawLoot(string cityLv, string thing, string measure, string told)
    {
        var (least, most) = (kingLoot(cityLv).Int("min" + thing), kingLoot(cityLv).Int("max" + thing));
        var drawn = random.Next(least, most);
        xDebug.Log($" 获得随机 {told} cityLv {cityLv} min{measure} {least} max{measure} {most} random{measure} {drawn}");
        return drawn;
    }

    public virtual string getKingAdvantageRandomSceptreQuality(string cityLv)
    {
        var qualities = kingLoot(cityLv)["sceptreQuality"];
        var quality = qualities[random.Next(0, qualities.Count)].str;
        if (allowDebug) xDebug.Log(" 获得随机 王国权杖 品质 " + quality);
        return quality;
    }

    private XSONObject kingLoot(string cityLv) => d.db["gameSettings"]["kingLootConfig"][cityLv];

    /// <summary>The rare material that the second bonus of policies or equipment needs.</summary>
    private static string special(string type) => type == "policy" ? "Pearl" : "Obsidian";

    private static XSONObject kingReward(string quality, int count, string id, string type) =>
        XSONObject.obj.With(("slotQuality", quality), ("slotCount", count), ("slotID", id), ("type", type));
}
