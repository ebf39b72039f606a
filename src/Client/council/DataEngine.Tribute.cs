namespace Quorvel.Client;

/// <summary>Tribute to the council. It costs money, gives the player a few gems, and can be paid again after a number of hours.</summary>
public partial class DataEngine
{
    private const int PriceOfNoStore = 10, MostTribute = 20_000, LeastTributeGems = 5;

    public virtual bool checkCouncilRespectTime()
    {
        if (!player.HasField("councilTributeUntil")) player.SetField("councilTributeUntil", 0);
        return d.serverTime >= player.Long("councilTributeUntil");
    }

    public virtual void incCouncilRespectTime() => player.SetField("councilTributeUntil", d.serverTime + getConstInt("COUNCIL_TRIBUTE_CD") * Hour);

    /// <summary>Pays the tribute. The player gets the gems once the server has accepted it.</summary>
    internal void payCouncilRespect(long price)
    {
        incCouncilRespectTime();
        var tribute = XSONObject.obj.With(("count", 1), ("gems", getCouncilRespectGemReward()));
        order(nameof(r.payRespectToCouncil), tribute, XSONObject.obj.With(("resource", XSONObject.obj.With(("money", price)))));
        analysisEvent("payRespectToCouncil", "", "", 1);
    }

    public virtual void payRespectToCouncilCallback(BSONObject reply)
    {
        takeCouncils(reply, "payRespectToCouncil");
        if (reply["order"] is not { } tribute) return;
        if (!succeeded(reply))
        {
            player.SetField("councilTributeUntil", 0);
            u.toast(lng.getText("TributeRefused"), "red");
            return;
        }
        if (tribute["gems"]?.n is not { } gems) return;
        incGem(gems);
        setDailyTaskNumber("task13", 1);
        if (u.councilUI is { ActiveInScene: true } chamber) u.flyGoods(chamber.Get<CtlCouncilUI>().respectButton, "gem");
        u.toast(lng.getText("SaluteReward") + gems, "green");
        analysisEvent("gemCouncilRespect", "", "", gems);
        analysisEvent("payRespectToCouncilGem", "", "", gems);
    }

    /// <summary>The price is a hundredth of what the treasuries can hold, but never more than <see cref="MostTribute"/>.</summary>
    public virtual int getCouncilRespectPrice() =>
        player.Int("money", "maxPoints") is not 0 and var room ? Math.Min(Round.ToInt(room * 0.01f), MostTribute) : PriceOfNoStore;

    /// <summary>The fewest and the most gems that the tribute can bring.</summary>
    internal (int Least, int Most) tributeGems => (reward(0), reward(1));

    /// <summary>Returns a new random reward with each call.</summary>
    public virtual int getCouncilRespectGemReward() => reward(random.NextDouble());

    /// <param name="luck">From 0 to 1.</param>
    private int reward(double luck)
    {
        var drawn = Round.ToInt(luck * calcResourceToGem(getCouncilRespectPrice(), "money"));
        return Math.Min(Math.Max(drawn, LeastTributeGems), d.db.Int("gameSettings", "maxCouncilGem"));
    }
}
