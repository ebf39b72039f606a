/*
 * Collects brotherhoodData, the record that each heartbeat's content carries beside the player's
 * data. initBrotherhoodData starts a new record, and the set methods then raise a flag and fill in
 * the matching section. Units, strategy and buff are sent as copies of their present state, while
 * scrolls, compound scrolls and items are sent as sums of the counts reported since the record was
 * started. All of this happens under Database.gate.
 */
namespace Quorvel.Client;

/// <summary>
/// What heartbeats say about the player's brotherhood. The game's own server ignores this: there, only commands change a brotherhood,
/// and the members receive the brotherhood's record after each change.
/// </summary>
public partial class Sync
{
    public XSONObject brotherhoodScrolls;
    public XSONObject brotherhoodCompoundScrolls;
    public XSONObject brotherhoodItems;

    public virtual void initBrotherhoodData()
    {
        lock (Database.gate)
        {
            // The three counters are replaced together with the record, so that counts from the
            // previous record aren't added again.
            brotherhoodData = XSONObject.obj;
            (brotherhoodScrolls, brotherhoodCompoundScrolls, brotherhoodItems) = (XSONObject.obj, XSONObject.obj, XSONObject.obj);
            var ubid = i.getUBID();
            if (ubid == "") return;

            brotherhoodData.Set(("serviceClass", "ServiceBrotherhoodHeartbeat"), ("username", i.d.username), ("password", i.d.password));
            // Only a president's record gets the mode "upload". If the member's entry or its
            // "president" field is missing, the comparison is with null, which also differs from
            // 1, so the mode becomes "get".
            if (db["brotherhood"]["members"]?[i.d.uuid]?["president"]?.GetNumber() != 1)
            {
                brotherhoodData.Set(("ubid", ubid), ("mode", "get"));
                return;
            }
            brotherhoodData.Set(("mode", "upload"), ("ubid", ubid));
            foreach (var name in (ReadOnlySpan<string>)["material", "money", "timeSand"]) brotherhoodData.SetField(name, 0);
            brotherhoodData.Set(
                ("barrackUpgrading", false), ("barrackUpgradeUntil", 0), ("barrackTraining", false), ("barrackTrainType", ""),
                ("barrackTrainAmount", 0), ("barrackTrainFinish", 0));
            // Each flag stays false until a set method supplies its section.
            foreach (var flag in (ReadOnlySpan<string>)["withUnits", "withScroll", "withCompoundScroll", "withItem", "withStrategy", "withBuff"])
                brotherhoodData.SetField(flag, false);
        }
    }

    public virtual void setBrotherhoodUnits() => tellBrotherhood("withUnits", "units");
    public virtual void setBrotherhoodStrategy() => tellBrotherhood("withStrategy", "strategy");
    public virtual void setBrotherhoodBuff() => tellBrotherhood("withBuff", "buff");

    /// <summary>
    /// The count is an increment, not a total: scroll 3 at level 2, reported with 5 and then with
    /// 1, gives "scroll3" a "lv2Count" of 6.
    /// </summary>
    public virtual void setBrotherhoodScroll(int scrollID, int lv, int count) =>
        countBrotherhood("withScroll", "scrolls", () => brotherhoodScrolls, "scroll" + scrollID, "lv" + lv + "Count", count);

    public virtual void setBrotherhoodCompoundScroll(int compoundScrollID, int lv, int count) =>
        countBrotherhood("withCompoundScroll", "compoundScrolls", () => brotherhoodCompoundScrolls, "compoundScroll" + compoundScrollID, "lv" + lv + "Count", count);

    public virtual void setBrotherhoodItem(int itemID, int count) =>
        countBrotherhood("withItem", "items", () => brotherhoodItems, "item" + itemID, "count", count);

    private void tellBrotherhood(string flag, string section)
    {
        lock (Database.gate)
        {
            brotherhoodData.SetField(flag, true);
            // The clone keeps later changes in the database out of the record. Another call
            // replaces the section with the newer state.
            brotherhoodData.SetField(section, db["brotherhood"][section].deepClone());
        }
    }

    /// <summary>
    /// The counter comes as a function because initBrotherhoodData replaces the objects. Reading it
    /// inside the lock makes sure that the count goes into the present one.
    /// </summary>
    private void countBrotherhood(string flag, string section, Func<XSONObject> record, string entry, string field, int count)
    {
        lock (Database.gate)
        {
            var counted = record();
            brotherhoodData.SetField(flag, true);
            if (!counted.HasField(entry)) counted.AddField(entry, XSONObject.obj);
            if (counted[entry][field] is { } known) known.IncNumber(count);
            else counted[entry].AddField(field, count);
            brotherhoodData.SetField(section, counted);
        }
    }
}
