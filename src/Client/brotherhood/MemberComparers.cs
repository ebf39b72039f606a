namespace Quorvel.Client;

/// <summary>Sorts the member records of a brotherhood: first the president, then the others by one field, from the largest number to the smallest.</summary>
public abstract class MemberComparer(string field) : Comparer<object>
{
    public override int Compare(object a, object b)
    {
        var (x, y) = ((XSONObject)a, (XSONObject)b);
        var (leads, follows) = (numberOf(x, "president") == 1, numberOf(y, "president") == 1);
        if (leads || follows) return follows.CompareTo(leads);
        return numberOf(y, field).CompareTo(numberOf(x, field));
    }

    private static long numberOf(XSONObject member, string name) => member[name] is { } number ? number.GetNumber() : 0L;
}

public sealed class MemberContributionComparer() : MemberComparer("contribution");

public sealed class MemberHonorComparer() : MemberComparer("gloryMedals");

public sealed class MemberWarPointsComparer() : MemberComparer("warPoints");
