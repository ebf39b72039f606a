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
    /// The key of the text that says why the player can't take revenge on a raider. Null if he can. The raider may have joined his victim's brotherhood since
    /// the raid, and may even be the player himself.
    /// </summary>
    internal string avengingRefusalOf(XSONObject wanted) =>
        wanted.Flag("broRevenged") ? "BroAvengedBy"
        : brotherhood.At("members", wanted.Text("attackerPlayerInfo", "uuid")) is not null ? "BroRaiderJoined"
        : wanted.At("tried", d.uuid) is not null ? "BroRevengeFailed" : null;

    public virtual void brotherhoodWantedRequestCallback(BSONObject reply)
    {
        if (!succeeded(reply)) getDefenseReportByURID(reply["order"]?["urid"]?.str)?.SetField("broRevengeRequested", false);
        u.toast(lng.getText(succeeded(reply) ? "BroWantedRequested" : "BroWantedRefused"), succeeded(reply) ? "green" : "red");
    }
}
