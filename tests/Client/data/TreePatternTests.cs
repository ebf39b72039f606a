using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class TreePatternTests
{
    [Fact]
    public void A_name_stands_for_several_fields_in_order()
    {
        var tree = TreePattern.Unfold("""{"all{Atk|Health}{1|7}Day":0,"n{9-11}":{"list":[],"{a|b}":true},"last":"x"}""");

        Assert.Equal("""{"allAtk1Day":0,"allAtk7Day":0,"allHealth1Day":0,"allHealth7Day":0,"n9":{"list":[],"a":true,"b":true},"n10":{"list":[],"a":true,"b":true},"n11":{"list":[],"a":true,"b":true},"last":"x"}""", tree.ToString());
    }

    [Fact]
    public void Fields_of_one_name_have_records_of_their_own()
    {
        var tree = TreePattern.Unfold("""{"slot{1-2}":{"items":[]}}""");
        tree["slot1"]["items"].Add(5);
        Assert.Equal("""{"slot1":{"items":[5]},"slot2":{"items":[]}}""", tree.ToString());
    }
}
