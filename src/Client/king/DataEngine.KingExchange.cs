namespace Quorvel.Client;

/// <summary>
/// Materials and scepters can be exchanged for ones of a different quality: a good one for several plain ones, or several
/// plain ones for a good one.
/// </summary>
public partial class DataEngine
{
    /// <summary>
    /// Exchanges the given number of items. The caller makes sure that the player has that many. If some are left over because they are too few for
    /// one more item of the better quality, he keeps them.
    /// </summary>
    public virtual void exchangeItem(string type, string itemID, string baseQuality, int baseExchangeNumber, string targetQuality, int targetNumber)
    {
        var (from, to, stock) = (qualityStrToInt(baseQuality), qualityStrToInt(targetQuality), type == "sceptre" ? player["king"] : kingStock(type));
        if (from != to)
        {
            var (rate, gained) = (exchangeRate(type, from, to), exchanged(type, from, to, baseExchangeNumber));
            xDebug.LogError($"国王物品 兑换从 {baseQuality} 到 {targetQuality} 兑换比率 {rate} 兑换总额 {gained}");
            if (gained > 0)
            {
                stock[itemID + baseQuality].IncNumber(to < from ? -baseExchangeNumber : -gained * rate);
                stock[itemID + targetQuality].IncNumber(gained);
            }
        }
        refreshKing();
        sync.setKingData();
    }

    /// <summary>For each of the other qualities, how many items of that quality the player would get.</summary>
    public virtual XSONObject getExchangeEstimate(string type, string itemID, string baseQuality, int baseExchangeNumber)
    {
        xDebug.LogError($"要兑换的类型 {type} itemID {itemID} baseQuality {baseQuality} baseExchangeNumber {baseExchangeNumber}");
        var estimate = XSONObject.obj.With(("type", type), ("itemID", itemID), ("baseQuality", baseQuality), ("baseExchangeNumber", baseExchangeNumber));
        var from = qualityStrToInt(baseQuality);
        for (var to = 1; to <= Names.Qualities.Length; to++)
            if (to != from) estimate.AddField(qualityIntToStr(to), exchanged(type, from, to, baseExchangeNumber));
        return estimate;
    }

    /// <summary>How many scepters of one quality the player has, or how much of a material. The key is the name with the quality, such as "woodBlue".</summary>
    /// <param name="type">"sceptre", "policyItem" or "equipmentItem", as in rewards.</param>
    internal long getKingStock(string type, string key) => type == "sceptre" ? player.Long("king", key) : player.Long("king", type + "s", key);

    private long exchanged(string type, int from, int to, int count) => to < from ? count * exchangeRate(type, from, to) : count / exchangeRate(type, from, to);

    private long exchangeRate(string type, int from, int to)
    {
        var step = type != "sceptre" ? kingConfig(type).Int("exchangeRate") : d.db.Int("gameSettings", to < from ? "sceptreDownRatio" : "sceptreUpRatio");
        return Math.Max(1, Round.ToLong(MathF.Pow(step, Math.Abs(from - to))));
    }
}
