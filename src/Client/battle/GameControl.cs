namespace Quorvel.Client;

/// <summary>
/// How much of a day's money the player may keep, and how much a raid can take. A missing setting counts as 0. The game's battles don't use
/// this class: <see cref="BattleLoot"/> and <see cref="DataEngine.getMoneyReduce"/> decide there.
/// </summary>
public class GameControl
{
    private const int Tiers = 19, NoLimit = 9_999_999;

    public DataEngine i;

    private XSONObject day => i.d.db.At("gameSettings", "resControl");
    private int palaceLv => i.d.db.Int("buildings", "palaceLv");

    /// <summary>Starts counting from 0 again once the day is over.</summary>
    public virtual void checkReset()
    {
        if (day is null || i.d.serverTime < day.Long("resetUntil")) return;
        day.Set(("moneyReduction", 100), ("materialReduction", 100), ("moneyGot", 0), ("materialGot", 0), ("resetUntil", i.d.serverTime + Day));
    }

    public virtual float getMoneyReduction() => day.Int("moneyReduction") / 100f;

    /// <summary>Counts money that the player has gained. Beyond the day's limit, he keeps a smaller share of each further gain.</summary>
    public virtual void increaseMoney(int incMoney)
    {
        if (day is null) return;
        var (got, limit) = (day.Int("moneyGot") + incMoney, day.Int("th" + palaceLv));
        day.Set(("moneyGot", got), ("moneyReduction", got <= limit ? 100 : limit == 0 ? 0 : (int)((1 - (got - limit) / (float)limit) * 100)));
    }

    /// <summary>Whether the player's store of money or of material is at least half full.</summary>
    public virtual bool isHighResourcePlayer() => filled("money") >= 0.5f || filled("material") >= 0.5f;

    /// <summary>
    /// The share that a raid takes from a player with this palace level. It depends on how much smaller his palace is than the attacker's.
    /// </summary>
    public virtual float getResRobPercent(int tartgetTHLv) => robbed("resRobPercent", tartgetTHLv);
    public virtual float getCivRobPercent(int tartgetTHLv) => robbed("civRobPercent", tartgetTHLv);

    public virtual int getHonorRewards(int honor) => tier(honor).Int("reward");
    public virtual int getHonorLimit(int honor) => tier(honor).Int("limit");

    private float filled(string resource)
    {
        var store = i.d.db.At("playerInfo", resource);
        return store.Int("maxPoints") is not 0 and var room ? store.Int("curPoints") / (float)room : 0;
    }

    private float robbed(string table, int targetLv)
    {
        var settings = i.d.db.At("gameSettings");
        return settings.Long(table, "th" + palaceLv) / 100f * settings.Int("thReduce", Math.Clamp(palaceLv - targetLv, 0, 4).ToString());
    }

    private XSONObject tier(int honor)
    {
        var tiers = i.d.db.At("gameSettings", "honorControl");
        for (var number = 1; number <= Tiers; number++)
            if (tiers.At(number.ToString()) is { } tier && tier.Int("min") <= honor && honor <= (tier.Int("max") is not 0 and var max ? max : NoLimit)) return tier;
        return null;
    }
}
