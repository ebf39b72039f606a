namespace Quorvel.Client;

/// <summary>The coins that a player earns by helping his brotherhood.</summary>
public partial class DataEngine
{
    private const string CoinTask = "task9";

    public virtual void incBroCoin(int add)
    {
        player["broCoin"].IncNumber(add);
        incDailyTaskNumber(CoinTask, add);
    }

    /// <summary>Takes coins from the player. The caller must check that he has enough.</summary>
    public virtual void decBroCoin(int dec) => player["broCoin"].IncNumber(-dec);
}
