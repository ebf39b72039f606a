namespace Quorvel.Client;

/// <summary>
/// Prizes from the casino are kept in the record "bet" until the player receives them. He gets them when their window closes, before the next bet, or when
/// the city opens again, on this or another device. Whatever doesn't fit into the stores at that moment is lost.
/// </summary>
public partial class DataEngine
{
    private const string OpenPrizes = "prizes";

    /// <summary>The prizes of the last bet, or null if the player has received them.</summary>
    public XSONObject openPrizes => d.db.At("bet", OpenPrizes) is { Count: > 0 } prizes ? prizes : null;

    /// <summary>How much of a resource the open prizes contain.</summary>
    internal long won(string resource)
    {
        var (prizes, amount) = (openPrizes, 0L);
        for (var at = 0; at < prizes?.Count; at++)
            if (prizes[at].Text("type") == resource) amount += prizes[at].Long("amount");
        return amount;
    }

    /// <summary>Keeps the prizes of a new bet until the player receives them. Call this when the stake is taken, before anything is saved.</summary>
    internal void notePrizes(XSONObject prizes)
    {
        claimPrizes();
        d.db["bet"].SetField(OpenPrizes, prizes);
    }

    /// <summary>
    /// Gives the player the prizes that are waiting for him. Returns them with the amounts that he actually received, or null if there are none.
    /// </summary>
    internal XSONObject claimPrizes()
    {
        if (openPrizes is not { } prizes) return null;
        var taken = prizes.deepClone();
        d.db["bet"].RemoveField(OpenPrizes);
        claimRewardInXSONArray(taken, false);
        return taken;
    }

    /// <summary>
    /// Called when the city opens. Gives the player the prizes that he hadn't received when the game ended. Prizes that were lost because the
    /// stores were full aren't shown.
    /// </summary>
    private void claimForgottenPrizes() => guard(() =>
    {
        if (claimPrizes() is not { } taken) return;
        casinoRewards = new XSONObject([.. taken.list.Where(static prize => !prize.HasField("amount") || prize.Long("amount") > 0)]);
        if (casinoRewards.Count > 0) u.showRewards("Casino");
    });
}
