namespace Quorvel.Client;

/// <summary>The server grants shields, which keep attackers away. Each second of a shield costs a grain of time sand.</summary>
public partial class DataEngine
{
    public virtual long getShieldCountdown() => Math.Max(0, d.db.Long("battles", "protectUntil") - d.serverTime);

    /// <summary>Milliseconds until the player can buy another shield.</summary>
    public virtual long getShieldAvaiableCountdown() => Math.Max(0, d.db.Long("battles", "shieldNextAvaiable") - d.serverTime);

    /// <summary>Pays for a shield and orders it from the server, if there is enough time sand.</summary>
    /// <param name="xHours">The number of hours, masked by <see cref="XSONObject.Encode(long)"/>.</param>
    public virtual void addShieldTime(long xHours)
    {
        var hours = XSONObject.Decode(xHours);
        if (!new ShieldTerms(this, hours).canPay) return;
        d.db["battles"].SetField("shieldNextAvaiable", d.serverTime + d.db.Long("gameSettings", "constControl", "SHIELD_CD") * Hour);
        order(nameof(r.protectStart), XSONObject.obj.With(("addHours", hours)), sandFor(hours));
        analysisEvent("Shield", "Activate", "Shield", hours);
    }

    /// <summary>The price of a shield for a number of hours, as {"resource": {"timeSand": n}}.</summary>
    public static XSONObject sandFor(long hours) => XSONObject.obj.With(("resource", XSONObject.obj.With(("timeSand", hours * ShieldTerms.HourSeconds))));

    internal bool isShieldOrdered => isOrdered(nameof(r.protectStart));

    public virtual void protectStartCallback(BSONObject reply)
    {
        if (!succeeded(reply))
        {
            u.toast(lng.getText("ShieldRefused"), "red");
            return;
        }
        d.db["battles"].Set(
            ("protectUntil", reply["protectUntil"].n), ("protected", reply["protected"].b), ("shieldNextAvaiable", reply["shieldNextAvaiable"].n));
        setDailyTaskNumber("task15", 1);
        u.celebrate(lng.getText("ShieldHint"), "btnShield", "success");
    }
}
