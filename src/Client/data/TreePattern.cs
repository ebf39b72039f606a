using System.Globalization;

namespace Quorvel.Client;

/// <summary>
/// Expands trees from a short notation. A field with braces in its name, such as "lv{1-5}Count" or "{money|material}Loot", is repeated
/// for each value in the braces. A field "{unit}" is repeated for each name in the family "unit". If a name has several pairs of braces,
/// the value in the last pair changes fastest. There are also abbreviations for the values of fields: "T" is the present time, "T+23h" is
/// 23 hours later, "T+2m" is two minutes later, and "=row" is replaced by the tree "row" from the field "shapes".
/// </summary>
public sealed class TreePattern(long now)
{
    private readonly Dictionary<string, IEnumerable<string>> families = new()
    {
        ["unit"] = Names.Units, ["stat"] = Names.Stats, ["strategy"] = Names.Strategies, ["magic"] = Names.Magics,
        ["quality"] = Names.Qualities, ["booster"] = Names.Boosters, ["lng"] = Names.Languages, ["advancedBuff"] = Names.AdvancedBuffs,
        ["equipment"] = Names.Equipment, ["policyItem"] = Names.PolicyItems, ["equipmentItem"] = Names.EquipmentItems,
    };

    private readonly Dictionary<string, Lazy<BSONObject>> shapes = [];

    public TreePattern Family(string name, IEnumerable<string> values)
    {
        families[name] = values;
        return this;
    }

    public BSONObject Expand(string text)
    {
        var source = new BSONObject(text);
        if (source["shapes"] is { } given)
            foreach (var name in given.keys) shapes["=" + name] = new(() => Expand(given[name]));
        source.RemoveField("shapes");
        return Expand(source);
    }

    private BSONObject Expand(BSONObject source)
    {
        if (source.IsString) return Value(source.str);
        if (!source.isContainer) return source.Copy();
        var result = new BSONObject(source.type);
        if (source.IsArray)
            foreach (var element in source.list) result.Add(Expand(element));
        else
            foreach (var name in source.keys)
                foreach (var field in Expanded(name)) result.AddField(field, Expand(source[name]));
        return result;
    }

    private BSONObject Value(string text)
    {
        if (shapes.TryGetValue(text, out var shape)) return shape.Value.Copy();
        if (text == "T") return new BSONObject(now);
        if (!text.StartsWith("T+", StringComparison.Ordinal)) return BSONObject.StringObject(text);
        return new BSONObject(now + long.Parse(text.AsSpan(2..^1), CultureInfo.InvariantCulture) * (text[^1] == 'h' ? Hour : Minute));
    }

    private IEnumerable<string> Expanded(string name)
    {
        var open = name.IndexOf('{');
        if (open < 0) return [name];
        var close = name.IndexOf('}', open);
        return from value in Values(name[(open + 1)..close])
               from rest in Expanded(name[(close + 1)..])
               select name[..open] + value + rest;
    }

    private IEnumerable<string> Values(string inner)
    {
        if (inner.Contains('|')) return inner.Split('|');
        if (families.TryGetValue(inner, out var family)) return family;
        var ends = inner.Split('-');
        var first = int.Parse(ends[0], CultureInfo.InvariantCulture);
        return Enumerable.Range(first, int.Parse(ends[1], CultureInfo.InvariantCulture) - first + 1).Select(n => n.ToString(CultureInfo.InvariantCulture));
    }
}
