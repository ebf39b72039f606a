namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The price in gems for skipping the given number of milliseconds.</summary>
    public virtual int calcTimeToGem(long remaining) => gems(MathF.Floor(remaining / 1000f), "GEM_TIME_EXPONENT", "GEM_TIME__TIMES");

    /// <summary>The price in gems for finishing the work on a building, a strategy or a civilization at once; 0 if no such work is under way.</summary>
    internal int priceToEnd(XSONObject work) => work.Flag("upgrading") ? calcTimeToGem(work.Long("upgradeUntil") - d.serverTime) : 0;

    public virtual int calcResourceToGem(int count, string resourceType)
    {
        var constant = "SHOP_RES_" + resourceType.ToUpperInvariant();
        return gems(count, constant + "_EXPONENT", constant + "_TIMES");
    }

    private int gems(float amount, string exponent, string times) =>
        Math.Max(1, Round.ToInt(Math.Pow(amount, getConstPercent(exponent)) * getConstPercent(times)));
}
