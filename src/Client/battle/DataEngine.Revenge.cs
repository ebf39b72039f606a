namespace Quorvel.Client;

/// <summary>
/// The report of an attack allows one revenge. It counts as taken as soon as the attacker is on show, but the report is marked until the player really
/// attacks him. If he never does, for whatever reason, the marked report allows the revenge again.
/// </summary>
public partial class DataEngine
{
    private const string Revenge = "revenge", OnShow = "avengerOnShow";

    /// <summary>Called when the player attacks. This uses up the revenge, unless the server refuses the battle.</summary>
    internal void noteRevenge(string urid)
    {
        attackPrice.SetField(Revenge, urid);
        useRevenge(urid);
    }

    /// <summary>Allows the revenge again after the attacker was on show and the player didn't attack him.</summary>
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
