/*
 * Checks the sort orders of brotherhood members and of ids. The member comparers take their
 * numbers from the records themselves, while the id comparers look them up in static tables, which
 * must be filled before the sort.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class ComparerTests
{
    [Fact]
    public void The_president_comes_first_and_the_members_with_the_most_points_come_next()
    {
        // X gives way to the field's name below. The value of b is too big for an int, and d lacks
        // the field, so it must come last.
        var members = new[] { "{\"id\":\"a\",\"X\":5}", "{\"id\":\"b\",\"X\":5000000000}", "{\"id\":\"c\",\"X\":7}", "{\"id\":\"d\"}" };
        var president = "{\"id\":\"p\",\"X\":1,\"president\":1}";

        foreach (var (field, comparer) in new (string, MemberComparer)[]
        {
            ("contribution", new MemberContributionComparer()), ("gloryMedals", new MemberHonorComparer()), ("warPoints", new MemberWarPointsComparer()),
        })
        {
            var list = members.Append(president).Select(text => new XSONObject(text.Replace("X", field))).ToList();
            list.Sort(comparer);

            Assert.Equal("pbcad", string.Concat(list.Select(member => member["id"].str)));
            Assert.Equal(0, comparer.Compare(list[0], list[0]));
            // This president still has the key X, so his points are missing, yet the two must tie.
            Assert.Equal(0, comparer.Compare(list[0], new XSONObject(president)));
        }
    }

    [Fact]
    public void Ids_are_sorted_by_the_values_that_a_table_gives_them()
    {
        IDValueComparer.values = UCIDStarComparer.stars = UnitComparer.values = ScrollPhaseComparer.phases = ShopOrderComparer.weight =
            new() { ["a"] = 2, ["b"] = 3, ["c"] = 1 };
        // The values of a and b differ by 0.25, so a difference cut to an int would make them
        // equal.
        UCIDDistanceComparer.distances = new() { ["a"] = 2.5f, ["b"] = 2.75f, ["c"] = 0 };
        UCIDPUComparer.pus = new() { ["a"] = 1, ["b"] = 3_000_000_000, ["c"] = -1 };

        Assert.All(new Comparer<object>[] { new IDValueComparer(), new UCIDStarComparer(), new UnitComparer() }, largest => Assert.Equal("bac", order(largest)));
        Assert.All(new Comparer<object>[] { new ScrollPhaseComparer(), new ShopOrderComparer(), new UCIDDistanceComparer(), new UCIDPUComparer() },
            smallest => Assert.Equal("cab", order(smallest)));
    }

    private static string order(Comparer<object> comparer)
    {
        var ids = new List<string> { "a", "b", "c" };
        ids.Sort(comparer);
        return string.Concat(ids);
    }
}
