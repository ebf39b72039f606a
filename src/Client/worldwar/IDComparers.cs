namespace Quorvel.Client;

// Each comparer orders ids by their numbers in its static table. Every thread has a table of its own, which the caller has to fill right
// before it sorts.

/// <summary>Players who fight for a city, highest score first.</summary>
public sealed class IDValueComparer : Comparer<object>
{
    [ThreadStatic] public static Dictionary<string, int> values;

    public override int Compare(object a, object b) => values[(string)b].CompareTo(values[(string)a]);
}

/// <summary>Scrolls, lowest phase first.</summary>
public sealed class ScrollPhaseComparer : Comparer<object>
{
    [ThreadStatic] public static Dictionary<string, int> phases;

    public override int Compare(object a, object b) => phases[(string)a].CompareTo(phases[(string)b]);
}

/// <summary>A shop's items, lowest weight first.</summary>
public sealed class ShopOrderComparer : Comparer<object>
{
    [ThreadStatic] public static Dictionary<string, int> weight;

    public override int Compare(object a, object b) => weight[(string)a].CompareTo(weight[(string)b]);
}

/// <summary>World cities, nearest first.</summary>
public sealed class UCIDDistanceComparer : Comparer<object>
{
    [ThreadStatic] public static Dictionary<string, float> distances;

    public override int Compare(object a, object b) => distances[(string)a].CompareTo(distances[(string)b]);
}

/// <summary>World cities by the end of their protection ("pu2"), earliest first.</summary>
public sealed class UCIDPUComparer : Comparer<object>
{
    [ThreadStatic] public static Dictionary<string, long> pus;

    public override int Compare(object a, object b) => pus[(string)a].CompareTo(pus[(string)b]);
}

/// <summary>World cities, towns first. In the table of cities, "st2" is 11 for towns and 10 for great cities.</summary>
public sealed class UCIDStarComparer : Comparer<object>
{
    [ThreadStatic] public static Dictionary<string, int> stars;

    public override int Compare(object a, object b) => stars[(string)b].CompareTo(stars[(string)a]);
}

/// <summary>Unit types, largest population first.</summary>
public sealed class UnitComparer : Comparer<object>
{
    [ThreadStatic] public static Dictionary<string, int> values;

    public override int Compare(object a, object b) => values[(string)b].CompareTo(values[(string)a]);
}
