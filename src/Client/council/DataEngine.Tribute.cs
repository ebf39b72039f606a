namespace Quorvel.Client;

/// <summary>Paying the council respect: it costs money, brings a few gems and can be done once in a while.</summary>
public partial class DataEngine
{
    private const string TributeOrder = "tributeOrder";
    private const int PriceOfNoStore = 10, MostTribute = 20_000, LeastTributeGems = 5;

    public virtual bool checkCouncilRespectTime()
    {
        if (!player.HasField("councilTributeUntil")) player.SetField("councilTributeUntil", 0);
        return d.serverTime >= player.Long("councilTributeUntil");
    }

    public virtual void incCouncilRespectTime() => player.SetField("councilTributeUntil", d.serverTime + getConstInt("COUNCIL_TRIBUTE_CD") * Hour);

    /// <summary>The player has paid: the server counts it for the council. Until it has answered, the order stands in the player's record, and a killed game sends it again.</summary>
    internal void payCouncilRespect()
    {
        d.db["councils"]["current"]["respect"].IncNumber(1);
        player.SetField(TributeOrder, true);
        syncLocalDB();
        renewTribute();
    }

    private void renewTribute()
    {
        if (player.Flag(TributeOrder)) r.payRespectToCouncil(Row.Of(("count", 1)));
    }

    /// <summary>A hundredth of what the treasuries hold.</summary>
    public virtual int getCouncilRespectPrice() =>
        player.Int("money", "maxPoints") is not 0 and var room ? Math.Min(Round.ToInt(room * 0.01f), MostTribute) : PriceOfNoStore;

    /// <summary>Drawn anew with each call.</summary>
    public virtual int getCouncilRespectGemReward()
    {
        var drawn = Round.ToInt(random.NextDouble() * calcResourceToGem(getCouncilRespectPrice(), "money"));
        return Math.Min(Math.Max(drawn, LeastTributeGems), d.db.Int("gameSettings", "maxCouncilGem"));
    }
}
