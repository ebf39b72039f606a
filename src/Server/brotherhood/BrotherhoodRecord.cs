using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Members get a brotherhood's whole record, with a row for every scroll, item and buff of the game. The server stores only the scrolls and items that
/// the brotherhood has, and the levels of its buffs. So a changed table applies to old brotherhoods, too, and the records are quick to read.
/// </summary>
public static class BrotherhoodRecord
{
    private static readonly string[] tables = ["BrotherhoodLv", "Barrack", "Units"];
    private static readonly string[] stores = ["scrolls", "compoundScrolls", "items"];

    private static readonly BSONObject scroll = new TreePattern(0).Expand(
        """{"power":0,"scrollStatus":0,"scrollUpgraded":true,"activating":false,"activatingUntil":0,"lv{1-5}Count":0,"lv{1-5}Used":0}""");

    private static readonly BSONObject items = PlayerDatabase.Items();

    /// <param name="withTables">Whether to add the tables of levels, barracks and units, which a member's device needs only once.</param>
    public static BSONObject Whole(BSONObject stored, bool withTables)
    {
        var whole = BSONObject.obj;
        foreach (var name in stored.keys)
            whole.AddField(name, name switch
            {
                "scrolls" => Row.Each(Tables.Of("Scrolls").keys, id => stored.Must(name)[id] ?? scroll),
                "compoundScrolls" => Row.Each(Tables.Of("CompoundScrolls").keys, id => stored.Must(name)[id] ?? scroll),
                "items" => Row.Each(items.keys, id => stored.Must(name)[id] ?? items[id]),
                "memberBuff" => Row.Each(BrotherhoodTables.Buffs.keys, index => Row.Of(("curLv", stored.Long(name, index, "curLv"))).Fill(BrotherhoodTables.Buffs.Must(index).Copy())),
                _ => stored[name],
            });
        if (withTables)
            foreach (var name in tables) whole.AddField(name, BrotherhoodTables.All[name]);
        return whole;
    }

    /// <summary>The part of a whole record that is worth storing. The whole record isn't changed.</summary>
    public static BSONObject Stored(BSONObject whole)
    {
        var stored = BSONObject.obj;
        foreach (var name in whole.keys.Except(tables))
            stored.AddField(name, stores.Contains(name) ? Held(whole.Must(name))
                : name == "memberBuff" ? Row.Each(whole.Keys(name).Where(index => whole.Long(name, index, "curLv") > 0), index => Row.Of(("curLv", whole.Long(name, index, "curLv"))))
                : whole[name]);
        return stored;
    }

    private static BSONObject Held(BSONObject store)
    {
        var held = BSONObject.obj;
        foreach (var id in store.keys)
            if (store.Must(id).list.Any(number => number is { IsNumber: true, n: > 0 })) held.AddField(id, store[id]);
        return held;
    }
}
