namespace Quorvel.Client;

/// <summary>
/// A shield keeps attackers away, for a second a grain of time sand. The server grants it; until it has answered, the order stands in the
/// player's record: one that never reached it goes again, and one that it refused is paid back.
/// </summary>
public partial class DataEngine
{
    private const string ShieldOrder = "shieldOrder", ShieldOrdered = "shieldOrdered";
    private const int Hour = 3600;

    public virtual long getShieldCountdown() => Math.Max(0, d.db.Long("battles", "protectUntil") - d.serverTime);

    /// <summary>Milliseconds until the next shield can be had.</summary>
    public virtual long getShieldAvaiableCountdown() => Math.Max(0, d.db.Long("battles", "shieldNextAvaiable") - d.serverTime);

    /// <summary>Pays for a shield of so many hours, which come masked, and asks the server for it. Without enough time sand nothing happens.</summary>
    public virtual void addShieldTime(long xHours)
    {
        int hours = XSONObject.Decode(xHours);
        if (!decTimeSand((long)hours * Hour)) return;
        d.db["battles"].SetField("shieldNextAvaiable", d.serverTime + d.db.Long("gameSettings", "constControl", "SHIELD_CD") * Hour * 1000);
        // A granted one lasts longer than what protects the city now.
        player.Set((ShieldOrder, hours), (ShieldOrdered, Math.Max(d.serverTime, d.db.Long("battles", "protectUntil"))));
        orderShield();
        setDailyTaskNumber("task15", 1);
        analysisEvent("Shield", "Activate", "Shield", hours);
    }

    internal bool isShieldOrdered => player.HasField(ShieldOrder);

    /// <summary>When the city opens, the shields that the server has granted are known, those that are over, too.</summary>
    private void renewShieldOrder()
    {
        if (!isShieldOrdered) return;
        var ordered = player.HasField(ShieldOrdered) ? player.Long(ShieldOrdered) : d.serverTime;
        if (d.db.Long("battles", "protectUntil") > ordered) forgetShieldOrder();
        else orderShield();
    }

    private void orderShield() => r.protectStart(Row.Of(("addHours", player.Int(ShieldOrder))));

    private void endShieldOrder(bool granted)
    {
        if (!isShieldOrdered) return;
        if (!granted)
        {
            earn("timeSand", (long)player.Int(ShieldOrder) * Hour);
            // The pause came with the order. Where another device's shield began one, the next heartbeat knows it.
            d.db["battles"].SetField("shieldNextAvaiable", 0);
            u.toast(lng.getText("ShieldRefused"), "red");
        }
        forgetShieldOrder();
        syncLocalDB();
    }

    private void forgetShieldOrder()
    {
        player.RemoveField(ShieldOrder);
        player.RemoveField(ShieldOrdered);
    }
}
