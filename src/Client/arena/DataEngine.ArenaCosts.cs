namespace Quorvel.Client;

/// <summary>A day's first attacks in the arena cost time sand. Later attacks cost gems, and their price rises up to a limit.</summary>
public partial class DataEngine
{
    private XSONObject arenaPrices => d.db.At("gameSettings", "arenaControl", "attackControl");

    /// <summary>What a search for other opponents costs, in time sand.</summary>
    public virtual int getArenaSearchCost() => arenaPrices.Int("baseTS") * arenaPrices.Int("palaceRatio") * palaceLv;

    public virtual bool isArenaSearchTSEnough() => held("timeSand") >= getArenaSearchCost();

    /// <summary>How many attacks the player has made today, and how many of a day's attacks cost only time sand.</summary>
    public (int Made, int Cheap) getArenaAttacks() => (player.Int("arena", "attackTimes") - 1, arenaPrices.Int("maxTSTimes"));

    /// <summary>The "cost" of the next attack, and its "type": "timeSand" or "gem".</summary>
    public virtual XSONObject getArenaAttackCost()
    {
        var (prices, attack, cost) = (arenaPrices, player.Int("arena", "attackTimes"), XSONObject.obj);
        var sand = attack <= prices.Int("maxTSTimes");
        cost.AddField("type", sand ? "timeSand" : "gem");
        cost.AddField("cost", sand
            ? attack * prices.Int("baseTS") * prices.Int("palaceRatio") * palaceLv * prices.Int("timeRatio")
            : Math.Min(prices.Int("gemMax"), Round.ToInt(prices.Int("gemRatio") * MathF.Pow(prices.Int("gemBase"), attack))));
        return cost;
    }

    public virtual bool isArenaAttackResEnough(XSONObject costObj) => costObj.Text("type") switch
    {
        "timeSand" => held("timeSand") > costObj.Long("cost"),
        "gem" => player.Long("gem") > costObj.Long("cost"),
        _ => false,
    };

    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void arenaAttack() { }

    public virtual void decArenaAttackCost()
    {
        var price = getArenaAttackCost();
        var cost = price.Long("cost");
        if (price.Text("type") == "timeSand") player["timeSand"]["curPoints"].IncNumber(-cost);
        else
        {
            incGem(-cost);
            analysisEvent("GemCostArenaAttack", "", "", -cost);
        }
        player["arena"]["attackTimes"].IncNumber(1);
        noteAttackPrice(price.Text("type"), cost);
        syncLocalDB();
        sync.setArenaData();
    }
}
