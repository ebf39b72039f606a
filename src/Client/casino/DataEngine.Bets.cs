namespace Quorvel.Client;

/// <summary>
/// Prizes from the casino lie in the player's "bet" until he has taken them: when their panel closes, before the next bet, or when the city
/// opens again, on whichever device. What the stores have no room for then is lost.
/// </summary>
public partial class DataEngine
{
    private const string OpenPrizes = "prizes";

    /// <summary>What the last bet brought, if it isn't taken yet.</summary>
    public XSONObject openPrizes => d.db.At("bet", OpenPrizes) is { Count: > 0 } prizes ? prizes : null;

    /// <summary>Must be called in the step that takes the stake, before anything is saved.</summary>
    internal void notePrizes(XSONObject prizes)
    {
        claimPrizes();
        d.db["bet"].SetField(OpenPrizes, prizes);
    }

    /// <summary>Gives the prizes that are waiting, once. Returns the records with what was booked; null when there are none.</summary>
    internal XSONObject claimPrizes()
    {
        if (openPrizes is not { } prizes) return null;
        var taken = prizes.deepClone();
        d.db["bet"].RemoveField(OpenPrizes);
        claimRewardInXSONArray(taken, false);
        return taken;
    }

    /// <summary>
    /// Gives the prizes when the city opens after a game that ended before the player took them. What found no room isn't among those shown.
    /// </summary>
    private void claimForgottenPrizes() => guard(() =>
    {
        if (claimPrizes() is not { } taken) return;
        casinoRewards = new XSONObject([.. taken.list.Where(static prize => !prize.HasField("amount") || prize.Long("amount") > 0)]);
        if (casinoRewards.Count > 0) u.showRewards("Casino");
    });
}
