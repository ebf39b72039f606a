namespace Quorvel.Client;

/// <summary>Whoever was attacked can ask his brotherhood for revenge.</summary>
public partial class DataEngine
{
    internal void askForRevenge(XSONObject report)
    {
        order(nameof(r.brotherhoodWantedRequest), report.deepClone(), XSONObject.obj);
        report.SetField("broRevengeRequested", true);
    }

    public virtual void brotherhoodWantedRequestCallback(BSONObject reply)
    {
        if (!succeeded(reply)) getDefenseReportByURID(reply["order"]?["urid"]?.str)?.SetField("broRevengeRequested", false);
        u.toast(lng.getText(succeeded(reply) ? "BroWantedRequested" : "BroWantedRefused"), succeeded(reply) ? "green" : "red");
    }
}
