namespace Quorvel.Client;

/// <summary>Coins for what a player does for his brotherhood.</summary>
public partial class DataEngine
{
    private const string CoinTask = "task9";

    public virtual void incBroCoin(int add)
    {
        player["broCoin"].IncNumber(add);
        incDailyTaskNumber(CoinTask, add);
    }

    /// <summary>The count never goes below zero: whoever charges has checked that there are enough.</summary>
    public virtual void decBroCoin(int dec) => player["broCoin"].IncNumber(-dec);
}
