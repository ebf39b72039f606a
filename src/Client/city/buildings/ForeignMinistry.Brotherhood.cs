/*
 * Runs timed work and commands on the brotherhood's record. printMoney, upgradeBarrack and train
 * each set a flag and an end time on the server's clock; checkHarvest, checkBarrackUpgrade and
 * checkTraining must be called later to credit the result and clear both. Commands about people
 * turn a name into an id and go out through ask, while a donation is checked against the player's
 * own stock and handed on as a gift.
 */
namespace Quorvel.Client;

/// <summary>
/// No screen uses this part. It is a second set of rules for brotherhoods: with it, a brotherhood could use the ministry to print money, upgrade its
/// barracks and train soldiers. The rules that the game does use are in the folder <c>brotherhood</c>, in <c>DataEngine.BroBarrack</c>,
/// <c>DataEngine.BroTraining</c> and <c>DataEngine.Donations</c>.
/// </summary>
public partial class ForeignMinistry
{
    private XSONObject brotherhood => i.brotherhood;
    private XSONObject ownMember => brotherhood.At("members", memberNamed(i.d.username) is { Length: > 0 } own ? own : i.d.uuid);

    /// <summary>Begins to print money: a tenth of what the brotherhood has. It arrives after a few seconds.</summary>
    public virtual bool printMoney()
    {
        var own = brotherhood;
        if (own is null || own.Flag("printing") || own.Long("money") < own.Long("reserve")) return false;
        // The amount is fixed here, so later changes to the money don't alter it. Whole-number
        // division drops the rest: 1,005 prints 100.
        own.Set(("printing", true), ("harvestTime", i.d.serverTime + i.random.Next(5_000, 10_000)), ("harvestMoney", own.Long("money") / 10));
        i.syncLocalDB();
        return true;
    }

    public virtual bool checkHarvest()
    {
        var own = brotherhood;
        // Takes the overload in this class, which compares a stored end time, not the one in
        // Building that counts seconds. Because harvestTime is cleared below, the sum is credited
        // once.
        if (!isDue(own, "harvestTime")) return false;
        own["money"].IncNumber(own.Long("harvestMoney"));
        own.Set(("harvestMoney", 0), ("harvestTime", 0), ("printing", false));
        i.syncLocalDB();
        return true;
    }

    public virtual void upgradeBarrack()
    {
        var own = brotherhood;
        if (own.At("Barrack", "lv" + (own.Int("barrackLv") + 1)) is not { } next) return;
        if (own.Int("lv") < next.Int("unlockBrotherhoodLv") || own.Long("money") < next.Long("buildMaterial")) return;
        own["money"].IncNumber(-next.Long("buildMaterial"));
        own.Set(("barrackUpgrading", true), ("barrackUpgradeUntil", i.d.serverTime + next.Long("buildTime") * 1000));
    }

    public virtual void checkBarrackUpgrade()
    {
        var own = brotherhood;
        if (!isDue(own, "barrackUpgradeUntil")) return;
        own["barrackLv"].IncNumber(1);
        own.Set(("barrackUpgrading", false), ("barrackUpgradeUntil", 0));
        // The level is raised first, because the row of the new level names the unit that it
        // unlocks. A level without such a unit ends here, with the upgrade already recorded as
        // done.
        if (own.At("Units", own.Text("Barrack", "lv" + own.Int("barrackLv"), "unlockUnit")) is not { } unit) return;
        unit.SetField("unlock", true);
        var soldiers = own["units"][unit.Text("unitType")];
        var (atk, health) = (soldiers.Int("atk") + unit.Int("atk"), soldiers.Int("health") + unit.Int("health"));
        // Price and training time are worked out anew from the summed strength. With atk 50 and
        // health 140, the price is 50 + 50.7, cut to 100, and the training time is 12.94 * 2.3,
        // cut to 29.
        var price = (int)Math.Floor(atk + health / 2.76);
        soldiers.Set(("atk", atk), ("health", health), ("price", price), ("trainTime", (int)Math.Floor(Math.Pow(price, 0.556) * 2.3)));
    }

    public virtual bool train(string type, int amount)
    {
        var own = brotherhood;
        // A negative amount would make the cost negative and so add money. A second batch has to
        // wait, since the record has room for one type and one amount.
        if (own.At("units", type) is not { } soldiers || amount < 0 || own.Flag("barrackTraining")) return false;
        var cost = soldiers.Long("price") * amount;
        if (own.Long("money") < cost) return false;
        own["money"].IncNumber(-cost);
        own.Set(
            ("barrackTraining", true), ("barrackTrainType", type), ("barrackTrainAmount", amount),
            ("barrackTrainFinish", i.d.serverTime + amount * soldiers.Long("trainTime")));
        i.syncLocalDB();
        return true;
    }

    public virtual bool checkTraining()
    {
        var own = brotherhood;
        if (!isDue(own, "barrackTrainFinish")) return false;
        own["units"][own.Text("barrackTrainType")]["own"].IncNumber(own.Long("barrackTrainAmount"));
        own.Set(("barrackTraining", false), ("barrackTrainFinish", 0));
        i.syncLocalDB();
        return true;
    }

    public virtual bool promoteOfficer(string officer) => ask(checkPresident(), i.r.promoteOfficer, "promoteID", memberNamed(officer));
    public virtual bool demoteOfficer(string officer) => ask(checkPresident(), i.r.demoteOfficer, "demoteID", memberNamed(officer));
    public virtual bool kickMember(string member) => ask(checkOfficer(), i.r.kickMember, "memberID", memberNamed(member));
    public virtual bool acceptMember(string applicant) => ask(checkOfficer(), i.r.acceptMember, "applicantID", applicantNamed(applicant));
    public virtual bool declineMember(string applicant) => ask(checkOfficer(), i.r.declineMember, "applicantID", applicantNamed(applicant));

    /// <param name="type">"money", "material", "timeSand", "scroll" or "item".</param>
    /// <param name="objID">The number of the scroll or item; ignored for the other types.</param>
    public virtual bool donateToBrotherhood(string type, int objID, int amount)
    {
        // The third value weighs a gift for prestige: one unit of time sand counts as much as 10
        // money, a scroll or item as much as 100. Scrolls are checked against lv1Count alone.
        var (stock, counter, worth) = type switch
        {
            "money" or "material" => (player.At(type), "curPoints", 1),
            "timeSand" => (player.At(type), "curPoints", 10),
            "scroll" => (i.d.db.At("scrolls", "scroll" + objID), "lv1Count", 100),
            "item" => (i.d.db.At("items", "item" + objID), "count", 100),
            _ => (null, "", 0),
        };
        if (amount <= 0 || stock.Long(counter) < amount) return true;
        // Prestige gets dearer with the brotherhood's level: 1,000 money earns 5 at level 1, but 2
        // at level 2, since 1,000 / 400 is cut to a whole number. Math.Max prevents a division by
        // zero at level 0, and the cast keeps the product from overflowing an int.
        player["prestige"].IncNumber((long)amount * worth / (Math.Max(1, brotherhood.Int("lv")) * 200));

        var gift = new XSONObject("""{"resource":{},"scroll":{},"compoundScroll":{},"item":{}}""");
        // Resources share one group, while scrolls and items each have a group named after their
        // type: 2 of scroll 3 become "scroll3": 2 in the group "scroll".
        if (counter == "curPoints") gift["resource"].SetField(type, amount);
        else gift[type].SetField(type + objID, amount);
        i.donateToBrotherhood(gift);
        return true;
    }

    [Obsolete("Always returns true: kept as part of the public interface.")] public virtual bool vote(string candidate) => true;

    public virtual bool checkPresident() => ownMember.Int("president") == 1;
    /// <summary>
    /// Reads the officer field alone, so a president passes only if that field is 1 for him too.
    /// </summary>
    public virtual bool checkOfficer() => ownMember.Int("officer") == 1;
    public virtual bool checkCandidate() => brotherhood.Flag("nominated");
    public virtual bool canVote() => brotherhood.Flag("voting");

    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void anonymousSell(string itemType, int itemID, int level, int count, int price) { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void anonymousCancel(string itemType, int itemID, int count) { }
    [Obsolete("Always returns false: kept as part of the public interface.")] public virtual bool inviteFriend(string buildingID) => false;
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void sendGift() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void getBrotherHoodInfo() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void checkApply() { }

    /// <summary>
    /// Without the test for 0, idle work would count as due at once, because the server's time is
    /// long past 0.
    /// </summary>
    private bool isDue(XSONObject own, string until) => own.Long(until) is not 0 and var end && i.d.serverTime >= end;

    /// <summary>Sends a command about a person, if the player is allowed to and the person was found. Always returns true.</summary>
    private static bool ask(bool allowed, Action<BSONObject> command, string field, string id)
    {
        if (allowed && id != "") command(Row.Of((field, id)));
        return true;
    }

    /// <summary>
    /// A match by name wins over one by id, and of two people with the same name, the first in the
    /// list is taken.
    /// </summary>
    private string memberNamed(string name) => named("members", "memberName", name);
    private string applicantNamed(string name) => named("applicants", "applicantName", name);

    /// <summary>The id of a person in one of the brotherhood's lists; empty if he isn't listed. Instead of his name, the id itself may be given.</summary>
    private string named(string list, string field, string name) =>
        brotherhood.At(list) is not { IsObject: true } known ? "" : known.keys.FirstOrDefault(id => known.Text(id, field) == name) ?? (known.HasField(name ?? "") ? name : "");
}
