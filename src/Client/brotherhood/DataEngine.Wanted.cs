namespace Quorvel.Client;

/// <summary>A player who was attacked can ask his brotherhood for revenge.</summary>
public partial class DataEngine
{
    internal void askForRevenge(XSONObject report)
    {
        order(nameof(r.brotherhoodWantedRequest), report.deepClone(), XSONObject.obj);
        report.SetField("broRevengeRequested", true);
    }

    /// <summary>
    /// Whether the player may take revenge on a raider. He may not if another member has already done so, if he has tried it in vain himself, or if the
    /// raider is the player himself, who has joined his victim's brotherhood since the raid.
    /// </summary>
    internal bool mayAvenge(XSONObject wanted) => !wanted.Flag("broRevenged") && !hasTriedToAvenge(wanted) && wanted.Text("attackerPlayerInfo", "uuid") != d.uuid;

    internal bool hasTriedToAvenge(XSONObject wanted) => wanted.At("tried", d.uuid) is not null;

    public virtual void brotherhoodWantedRequestCallback(BSONObject reply)
    {
        if (!succeeded(reply)) getDefenseReportByURID(reply["order"]?["urid"]?.str)?.SetField("broRevengeRequested", false);
        u.toast(lng.getText(succeeded(reply) ? "BroWantedRequested" : "BroWantedRefused"), succeeded(reply) ? "green" : "red");
    }
}
