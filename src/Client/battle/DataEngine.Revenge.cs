namespace Quorvel.Client;

/// <summary>
/// The report of an attack allows one revenge. While the player looks at the attacker on the screen, the report allows no second one, but notes that he
/// hasn't fought yet. If he leaves without a fight, the report allows the revenge again.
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

    /// <summary>Allows the revenge again if the player has only looked at the attacker.</summary>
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
