using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Quorvel.Client;

/// <summary>Adds to the player's resources and takes from them. The caller must save afterwards, because many of these changes don't cause a save.</summary>
public partial class DataEngine
{
    public Random random = new();

    private XSONObject player => d.db["playerInfo"];

    /// <summary>How much of a stored resource the player has.</summary>
    internal long held(string resource) => player.Long(resource, "curPoints");

    /// <summary>
    /// The factor by which prices from the tables rise if the player's store is larger than the size in
    /// "priceStores". A price that is high for a newcomer should also matter to a rich player.
    /// </summary>
    internal float priceGrowth(string resource) =>
        d.db.Long("gameSettings", "priceStores", resource) is > 0 and var store ? Math.Max(1, player.Long(resource, "maxPoints") / (float)store) : 1;

    /// <summary>How much more of the resource fits into its store; negative if the player has more than the store can hold.</summary>
    public virtual int resourceVacancy(string resourceType) =>
        player[resourceType]["maxPoints"].GetNumber() - player[resourceType]["curPoints"].GetNumber();

    // A negative amount is deducted without a check, so the player may end up below zero.
    public virtual void incMoney(long inc) => fill("money", inc, 100);
    public virtual void incMaterial(long inc) => fill("material", inc, 100);
    public virtual void incTimeSand(long inc) => fill("timeSand", inc, 500);
    public virtual void incCivilizationRes(long inc) => fill("civilizationRes", inc, 100);

    public virtual void incGem(long inc)
    {
        player["gem"].IncNumber(inc);
        if (allowDebug) xDebug.Log(u.getRedText(" gem added " + inc));
        note(nameof(incGem), inc, 11);
    }

    public virtual bool incHonor(long inc)
    {
        d.db["battles"]["gloryMedals"].IncNumber(inc);
        return true;
    }

    /// <summary>Adds gift boxes, each of a random kind.</summary>
    public virtual void incChest(int inc)
    {
        var items = player["items"];
        for (; inc > 0; inc--)
        {
            var box = random.NextDouble() > 0.5 ? "box1" : "box2";
            if (items.HasField(box)) items[box].IncNumber(1);
            else items.SetField(box, 1);
        }
        sync.setPlayerItems();
    }

    public virtual void incArenaCoin(long inc)
    {
        player["arena"]["arenaCoin"].IncNumber(inc);
        if (allowDebug) xDebug.Log(u.getRedText(" arena added " + inc));
        analysisEvent("IncArenaCoin", "Inc", "Coin", inc);
    }

    public virtual void incExp(long inc) => player["prestige"].IncNumber(inc);

    // If there isn't enough, the charge is refused and nothing is taken.
    public virtual bool decMoney(long dec) => charge(player["money"]["curPoints"], dec);
    public virtual bool decMaterial(long dec) => charge(player["material"]["curPoints"], dec);
    public virtual bool decTimeSand(long dec) => charge(player["timeSand"]["curPoints"], dec);
    public virtual bool decCivilizationRes(long dec) => charge(player["civilizationRes"]["curPoints"], dec);
    public virtual bool decGem(long dec) => charge(player["gem"], dec);
    public virtual bool decHonor(long dec) => charge(d.db["battles"]["gloryMedals"], dec);

    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void updateMoneyMax() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void updateMaterialMax() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void updateMoneyBuff() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void updateMaterialBuff() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void updateTimeSandBuff() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void updateCivResBuff() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void updateAtkBuff() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void activeTSShield() { }

    private void fill(string resource, long inc, long notable, [CallerMemberName] string category = "")
    {
        var store = player[resource];
        store["curPoints"].SetNumber(Math.Min(store["curPoints"].GetNumber() + inc, (long)store["maxPoints"].GetNumber()));
        note(category, inc, notable);
    }

    /// <summary>
    /// Logs a large change as an analytics event. The call stack is included only in debug mode, because reading
    /// it takes longer than everything else here, and each bank adds money every few seconds.
    /// </summary>
    private void note(string category, long inc, long notable)
    {
        if (inc >= notable || inc <= -notable)
            analysisEvent(category, inc > 0 ? "Plus" : "Minus", allowDebug ? new StackTrace(2).ToString() : "", inc);
    }

    private static bool charge(XSONObject amount, long dec)
    {
        if (amount.GetNumber() < dec) return false;
        amount.IncNumber(-dec);
        return true;
    }
}
