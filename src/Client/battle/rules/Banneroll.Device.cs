namespace Quorvel.Client;

/// <summary>How battles end that the device has fought itself: only it has a link and screens. The server's battles end with their report.</summary>
public partial class Banneroll
{
    public virtual XSONObject normalBattleFinale()
    {
        var report = generateBattleFinale(10, false);
        de.r.updateBattleResult(report.ToBSONObject());
        return report;
    }

    /// <summary>Always a victory. Sending the report is up to the caller.</summary>
    public virtual XSONObject localBattleFinale() => generateBattleFinale(0, true);

    public virtual XSONObject arenaBattleFinale()
    {
        var report = generateBattleFinale(10, false);
        if (report.Int("stars") >= 1) de.r.updateArenaBattleResult(report.ToBSONObject());
        else de.u.ctlArenaMatchUI?.pullingData = false;
        return report;
    }

    public virtual void campaignBattleFinale() => generateBattleFinale(10, false);

    public virtual void broBattleFinale() => de.r.updateBrotherhoodBattleResult(generateBattleFinale(10, false).ToBSONObject());
}
