/*
 * Checks that XSONObject holds its numbers XORed with a key and that reading, converting or
 * copying a tree gives the plain numbers back. The constructor sets both static keys before each
 * test and Dispose clears them, since xUnit makes a new instance per test while the keys outlive
 * it. Nodes marked svr use svrkey and the others memkey, so the raw values expected below are
 * written as number ^ S or number ^ K.
 */
using Quorvel.Client;
using Xunit;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class MaskTests : IDisposable
{
    /// <summary>
    /// K is positive and S negative, so masking with S also flips the sign of a number.
    /// </summary>
    private const long K = 0x1234_5678_9ABC_DEF1, S = -0x7654_3210_0FED_CBA9;

    public MaskTests() => (XSONObject.memkey, XSONObject.svrkey) = (K, S);

    public void Dispose() => (XSONObject.memkey, XSONObject.svrkey) = (0, 0);

    [Fact]
    public void Numbers_are_masked_everywhere_except_in_GetNumber_and_the_log()
    {
        var client = new XSONObject("""{"a":12,"b":[-1]}""");
        long stored = 0;
        client.GetField(ref stored, "a");
        Assert.Equal(12 ^ K, stored);
        Assert.Equal(12 ^ K, client["a"].n);
        Assert.Equal($$"""{"a":{{12 ^ K}},"b":[{{-1 ^ K}}]}""", client.ToString());
        Assert.Equal("""{"a":12,"b":[-1]}""", client.ToLogString());
        Assert.Equal(12, (long)client["a"].GetNumber());
        Assert.Equal(-1, (long)client["b"][0].GetNumber());

        client.SetField("a", 7);
        client["b"].Add(8);
        Assert.Equal((7 ^ K, 8 ^ K), (client["a"].n, client["b"][1].n));

        var node = new XSONObject(2.5);
        // A node rounds halves to the nearest even number before it masks them: 2.5 gives 2, 3.5
        // gives 4 and -2.5 gives -2.
        Assert.Equal((2 ^ K, 4 ^ K, -2 ^ K), (node.n, node.encode(3.5), node.encode(-2.5f)));
        node.SetNumber(-1);
        Assert.Equal(-1, (long)node.GetNumber());
        Assert.Equal(0, (long)XSONObject.Create(XSONObject.Type.NUMBER).GetNumber());
    }

    [Fact]
    public void Trees_from_the_server_are_masked_with_its_key()
    {
        var server = new XSONObject("""{"a":9,"b":{"c":[5]}}""", S);
        Assert.True(server["b"]["c"][0] is { svr: true });
        Assert.Equal(5 ^ S, server["b"]["c"][0].n);
        // A number added to a server node, or made by its Create, must take that node's key, or
        // GetNumber would decode it with the wrong one.
        server["b"].AddField("d", 6);
        server["b"].AddField("e", server.Create(7));
        Assert.Equal((6 ^ S, 7 ^ S), (server["b"]["d"].n, server["b"]["e"].n));

        Assert.Equal("""{"a":9,"b":{"c":[5],"d":6,"e":7}}""", server.ToBSONObject().ToString());
        Assert.Equal(S, XSONObject.svrkey);
        Assert.Equal(server.ToString(), server.Copy().ToString());
        Assert.True(server.Copy()["b"].svr);

        // This tree holds both masks, K on "own" and S below "table", so a conversion has to pick
        // the key node by node.
        var mixed = new XSONObject("""{"own":1}""");
        mixed.AddField("table", server);
        Assert.Equal("""{"own":1,"table":{"a":9,"b":{"c":[5],"d":6,"e":7}}}""", mixed.ToBSONObject().ToString());
        Assert.Equal(9, (long)mixed.deepClone()["table"]["a"].GetNumber());
        Assert.Equal(9, (long)mixed.Copy()["table"]["a"].GetNumber());
    }

    [Fact]
    public void A_quantity_keeps_all_its_bits_in_every_conversion()
    {
        // Needs more than 32 bits, so a detour through int or float in one of the calls below
        // would change it.
        const long time = 1_798_600_000_123;
        var quantity = new Value(time);
        var node = new XSONObject(quantity);
        node.SetNumber(quantity);
        node.IncNumber(quantity);
        var list = new XSONObject(new[] { node, node.Create(quantity), new XSONObject("null") });
        list[2].Absorb(new XSONObject($"{time}", S));
        list.Add(quantity);
        list.AddField("a", quantity);
        list.SetField("b", quantity);
        // The first number is 2 * time because IncNumber added the quantity once more. The last
        // two come from AddField and SetField, which leave the earlier elements in their places.
        Assert.Equal([2 * time, time, time, time, time, time], list.list.Select(number => (long)number.GetNumber()));
        Assert.Equal((time, time, time), (new BSONObject(quantity).n, BSONObject.Create(quantity).n, (long)XSONObject.Decode(XSONObject.Encode(quantity))));
    }

    [Fact]
    public void Trees_keep_their_numbers_when_they_are_converted_or_copied()
    {
        var random = new Random(5);
        for (var round = 0; round < 300; round++)
        {
            var plain = TreeTextTests.RandomTree(random, 0);
            var masked = plain.ToXSONObject();
            Assert.Equal(plain.ToString(), masked.ToBSONObject().ToString());
            Assert.Equal(new XSONObject(plain.ToString()).ToString(), masked.ToString());
            Assert.Equal(masked.ToString(), masked.deepClone().ToString());
            Assert.Equal(masked.ToString(), XSONObject.binaryToObject(masked.toBinary()).ToString());
            Assert.Equal(masked.GetHashCode(), masked.Copy().GetHashCode());
        }
        Assert.Null(XSONObject.binaryToObject(new BSONObject("1").toBinary()));

        var baked = new XSONObject("""{"a":[3]}""");
        baked["a"].Bake();
        Assert.Equal("""{"a":[3]}""", baked.ToBSONObject().ToString());
        Assert.Equal(3, (long)baked.Copy()["a"][0].GetNumber());
    }

    [Theory]
    [InlineData(3, 2, 5)]
    [InlineData(3, -10, 0)]
    [InlineData(long.MaxValue, 1, 0)]
    [InlineData(-4, 0, 0)]
    public void Adding_to_a_number_never_makes_it_negative(long number, int by, long result)
    {
        // The sum may wrap: long.MaxValue + 1 becomes negative and therefore ends at 0, just as 3
        // - 10 does.
        var node = new XSONObject(number);
        node.IncNumber(by);
        Assert.Equal(result, (long)node.GetNumber());
    }

    [Fact]
    public void Masking_keeps_whole_numbers_and_rounds_fractions_toward_zero()
    {
        // XOR treats each bit separately, so 32 masked bits are enough to get -77 back, provided
        // the decoded result is cut to an int as well.
        int kept = XSONObject.Encode(-77);
        Assert.Equal(-77, (int)XSONObject.Decode(kept));
        Assert.Equal(2 ^ K, (long)XSONObject.Encode(2.7));
        Assert.Equal(-2 ^ K, (long)XSONObject.Encode(-2.7f));
    }

    [Fact]
    public void Stored_numbers_keep_their_old_mask_when_the_key_changes()
    {
        var node = new XSONObject(5);
        XSONObject.memkey = S;
        // The node still holds 5 ^ K, and GetNumber applies whatever key is set now. A key must
        // therefore be in place before the trees that use it are built.
        Assert.Equal(5 ^ K ^ S, (long)node.GetNumber());
    }
}
