namespace Quorvel.Client;

/// <summary>
/// Ends battles that were fought on the device, and sends some of the reports to the server. These methods need screens and the link to the server, so
/// battles that the server fights don't use them.
/// </summary>
public partial class Banneroll
{
    public virtual XSONObject normalBattleFinale()
    {
        var report = generateBattleFinale(10, false);
        de.r.updateBattleResult(report.ToBSONObject());
        return report;
    }

    /// <summary>Returns a report that claims a full victory, however the battle went. The caller has to send it.</summary>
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
