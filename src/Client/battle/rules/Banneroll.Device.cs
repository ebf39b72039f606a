namespace Quorvel.Client;

/// <summary>
/// Ends battles that the device has fought itself. This needs a link and screens. The server has neither, so its battles end with their report.
/// </summary>
public partial class Banneroll
{
    public virtual XSONObject normalBattleFinale()
    {
        var report = generateBattleFinale(10, false);
        de.r.updateBattleResult(report.ToBSONObject());
        return report;
    }

    /// <summary>Reports the battle as a full victory, however it went. The caller has to send the report.</summary>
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
