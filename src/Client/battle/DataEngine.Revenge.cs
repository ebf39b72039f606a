namespace Quorvel.Client;

/// <summary>
/// The report of an attack allows one revenge, which is used as soon as the attacker is on show. A mark beside it says that the player hasn't attacked him
/// yet: however that ends, the revenge comes back, once.
/// </summary>
public partial class DataEngine
{
    private const string Revenge = "revenge", OnShow = "avengerOnShow";

    /// <summary>The player attacks, which uses the revenge up unless the server refuses the battle.</summary>
    internal void noteRevenge(string urid)
    {
        attackPrice.SetField(Revenge, urid);
        useRevenge(urid);
    }

    /// <summary>Nobody on whom the player could take revenge is on show any longer.</summary>
    internal void returnRevenge()
    {
        foreach (var report in defenseReports.list.Where(static report => report.HasField(OnShow)))
        {
            report.RemoveField(OnShow);
            report.SetField("canRevenge", true);
        }
    }

    private void useRevenge(string urid)
    {
        if (getDefenseReportByURID(urid) is not { } report) return;
        report.SetField("canRevenge", false);
        report.RemoveField(OnShow);
    }

    private void showForRevenge(string urid) => getDefenseReportByURID(urid)?.Set(("canRevenge", false), (OnShow, true));
}
