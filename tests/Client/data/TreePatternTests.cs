/*
 * Checks how TreePattern expands a short pattern into a full tree: choices and ranges in names,
 * references to shapes, and times relative to the number given to the constructor.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class TreePatternTests
{
    /// <summary>
    /// With two choices in a name the left one changes slowest. T is 5000 milliseconds here, so
    /// T+2m gives 5000 + 120,000 = 125,000.
    /// </summary>
    [Theory]
    [InlineData("""{"all{Atk|Health}{1|7}Day":0,"last":"x"}""", """{"allAtk1Day":0,"allAtk7Day":0,"allHealth1Day":0,"allHealth7Day":0,"last":"x"}""")]
    [InlineData("""{"n{9-11}":{"list":[],"{a|b}":true}}""", """{"n9":{"list":[],"a":true,"b":true},"n10":{"list":[],"a":true,"b":true},"n11":{"list":[],"a":true,"b":true}}""")]
    [InlineData("""{"{unit}":0}""", """{"lightInfantry":0,"heavyInfantry":0,"cavalry":0,"longRange":0,"airForce":0,"navy":0}""")]
    [InlineData("""{"shapes":{"row":{"lv":1}},"{a|b}":"=row"}""", """{"a":{"lv":1},"b":{"lv":1}}""")]
    [InlineData("""{"from":"T","soon":"T+2m","later":"T+23h"}""", """{"from":5000,"soon":125000,"later":82805000}""")]
    public void A_pattern_expands_to_all_its_fields_in_the_order_in_which_it_lists_them(string pattern, string tree) =>
        Assert.Equal(tree, new TreePattern(5000).Expand(pattern).ToString());

    [Theory]
    [InlineData("""{"slot{1-2}":{"items":[]}}""")]
    [InlineData("""{"shapes":{"slot":{"items":[]}},"slot{1-2}":"=slot"}""")]
    public void Fields_expanded_from_one_pattern_dont_share_their_content(string pattern)
    {
        var tree = new TreePattern(0).Expand(pattern);
        // If the fields shared one array, the 5 would appear in slot2 too.
        tree["slot1"]["items"].Add(5);
        Assert.Equal("""{"slot1":{"items":[5]},"slot2":{"items":[]}}""", tree.ToString());
    }
}
