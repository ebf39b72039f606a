/*
 * Runs one set of tests on both tree classes: the abstract generic class holds the shared tests,
 * and a sealed-off Parse in each subclass turns text into its own node type. Most tests build a
 * tree, change it and compare its printed text, which shows names, order and values at once. The
 * XSONObject subclass joins the collection that starts with both keys at 0, so that masked numbers
 * print like plain ones and the same expected texts fit both classes.
 */
using Quorvel.Client;
using Xunit;

namespace Quorvel.Tests;

public abstract class TreeFieldTests<T> where T : TreeNode<T>, new()
{
    /// <summary>
    /// The new() constraint offers only a constructor without arguments, so the shared tests need
    /// this method to build a node from text.
    /// </summary>
    protected abstract T Parse(string text);

    private static string Keys(T node) => string.Join(' ', node.keys);

    [Fact]
    public void Each_kind_of_node_says_whether_it_has_children()
    {
        var empty = TreeNode<T>.obj;
        Assert.True(empty is { Count: 0, IsObject: true, isContainer: true });
        // Changing one result of obj must not show up in the next, so each read has to give a new
        // node.
        empty.AddField("a", 1);
        Assert.Equal(0, TreeNode<T>.obj.Count);

        // A Count of -1 means that the node has no list of children, unlike 0 for an empty object.
        Assert.Equal(-1, TreeNode<T>.Create(TreeNode.Type.NUMBER).Count);
        Assert.Equal("0", TreeNode<T>.Create(TreeNode.Type.NUMBER).ToString());
        Assert.Empty(TreeNode<T>.nullJO.list);
        Assert.Empty(((T)null)?.list ?? []);
        Assert.NotSame(TreeNode<T>.nullJO, TreeNode<T>.nullJO);
        Assert.True(TreeNode<T>.CreateBakedObject("[1,2]") is { IsObject: true, isContainer: false });
        Assert.Equal(-1, TreeNode<T>.CreateBakedObject("[1,2]").Count);
        Assert.Equal("[1,2]", TreeNode<T>.CreateBakedObject("[1,2]").ToString());
    }

    [Fact]
    public void Fields_keep_their_order_and_a_search_finds_the_first_of_two_with_the_same_name()
    {
        // AddField leaves an existing name alone, so "b" stays 2, while SetField replaces the
        // first match in place and appends a missing name. Removing "a" takes only the first, and
        // the lookup then finds the second, 3.
        var node = Parse("""{"a":1,"b":2,"a":3}""");
        node.AddField("b", 9);
        node.SetField("a", 4);
        node.SetField("c", true);
        Assert.Equal("""{"a":4,"b":2,"a":3,"c":true}""", node.ToString());
        node.RemoveField("a");
        Assert.Equal("3", node["a"].ToString());
        node.RemoveField("b");
        node.RemoveField("missing");
        Assert.Equal("""{"a":3,"c":true}""", node.ToString());

        // A null reference empties an existing field but keeps its name, and printing skips it.
        // For a missing name, neither AddField nor SetField creates a field from null.
        node.SetField("a", (T)null);
        Assert.True(node.HasField("a"));
        Assert.True(node["a"] is null);
        Assert.Equal("""{"c":true}""", node.ToString());
        node.AddField("d", (T)null);
        node.SetField("d", (T)null);
        Assert.False(node.HasField("d"));
    }

    [Fact]
    public void An_array_that_gets_a_field_becomes_an_object_and_an_object_that_gets_an_element_becomes_an_array()
    {
        // AddField names the existing elements by position. Add drops the names again, so "x" is
        // lost and a later AddField calls that element "2".
        var node = Parse("[1,2]");
        node.AddField("x", 3);
        Assert.Equal("""{"0":1,"1":2,"x":3}""", node.ToString());
        node.Add("y");
        Assert.Equal("""[1,2,3,"y"]""", node.ToString());
        Assert.False(node.HasField("0"));
        Assert.True(node["0"] is null);
        node.AddField("z", 1.5);
        Assert.Equal("0 1 2 3 z", Keys(node));

        node.Clear();
        Assert.True(node is { IsNull: true, Count: 0 });
        node.SetField("a", "b");
        Assert.Equal("""{"a":"b"}""", node.ToString());
    }

    [Fact]
    public void Positions_outside_the_list_hold_null()
    {
        var node = Parse("[1,2,3]");
        // Writing at 5 is ignored rather than filling the gap; only an existing position can be
        // replaced.
        node[5] = TreeNode<T>.Create(true);
        node[1] = TreeNode<T>.Create(true);
        Assert.Equal("[1,true,3]", node.ToString());
        Assert.True(node[3] is null && node[-1] is null && TreeNode<T>.Create(true)[0] is null);
    }

    [Fact]
    public void Typed_lookups_say_whether_the_field_was_found()
    {
        var node = Parse("""{"big":4294967297,"text":"x","flag":true}""");
        var missing = new List<string>();
        int i = 0; long l = 0; uint u = 0; double d = 0; string s = "kept"; bool b = false;
        Assert.True(node.GetField(ref i, "big", 5) && node.GetField(ref l, "big") && node.GetField(ref u, "big") && node.GetField(ref d, "big"));
        // 4294967297 is 2^32 + 1, so int and uint keep just the low 32 bits, 1, and GetField still
        // returns true.
        Assert.Equal((1, 4294967297, 1u, 4294967297d), (i, l, u, d));
        Assert.True(node.GetField(ref b, "flag") && b);
        Assert.False(node.GetField(ref i, "none", 5));
        Assert.Equal(5, i);
        Assert.False(node.GetField(ref s, "none", missing.Add));
        Assert.Equal("kept", s);
        // The field exists, hence true, but it isn't a text, so the variable is overwritten with
        // null. A missing field leaves it untouched.
        Assert.True(node.GetField(ref s, "big"));
        Assert.Null(s);
        Assert.False(Parse("[1]").GetField(ref l, "0", missing.Add));

        T found = null;
        node.GetField("text", it => found = it, missing.Add);
        Assert.Same(node["text"], found);
        // Without a callback for success, the one for failure is called even though "text" exists,
        // which is why it ends up in the list.
        node.GetField("text", null, missing.Add);
        Assert.Equal(["none", "0", "text"], missing);

        Assert.True(node.HasFields(["flag", "big"]) && node.HasFields([]));
        Assert.False(node.HasFields(["flag", "none"]) || node["text"].HasFields([]));
    }

    [Fact]
    public void Objects_with_hundreds_of_fields_find_each_name()
    {
        var random = new Random(3);
        var node = TreeNode<T>.obj;
        // A plain list serves as the model: each step changes both and they must agree. Adding or
        // setting is twice as likely as removing, so about 200 of the 300 names exist at a time.
        var expected = new List<(string Name, long Number)>();
        for (var step = 0; step < 20_000; step++)
        {
            var name = "n" + random.Next(300);
            var at = expected.FindIndex(field => field.Name == name);
            switch (random.Next(4))
            {
                case 0:
                    node.AddField(name, step);
                    if (at < 0) expected.Add((name, step));
                    break;
                case 1:
                    node.SetField(name, step);
                    if (at < 0) expected.Add((name, step));
                    else expected[at] = (name, step);
                    break;
                case 2:
                    node.RemoveField(name);
                    if (at >= 0) expected.RemoveAt(at);
                    break;
                default:
                    Assert.Equal(at < 0 ? null : expected[at].Number.ToString(), node[name]?.ToString());
                    break;
            }
        }
        Assert.Equal("{" + string.Join(',', expected.Select(field => $"\"{field.Name}\":{field.Number}")) + "}", node.ToString());
    }

    [Fact]
    public void Objects_with_the_same_fields_change_independently()
    {
        // All three objects have the same names in the same order, so a lookup table shared
        // between them, or with the copy, would show up as a change in the wrong object.
        var node = Parse("""[{"a":1,"b":2},{"a":3,"b":4},{"a":5,"b":6}]""");
        var copy = node.Copy();
        node[0].RemoveField("a");
        node[1].AddField("c", 1);
        Assert.Equal("""[{"b":2},{"a":3,"b":4,"c":1},{"a":5,"b":6}]""", node.ToString());
        Assert.Equal("""[{"a":1,"b":2},{"a":3,"b":4},{"a":5,"b":6}]""", copy.ToString());
    }

    [Theory]
    [InlineData("""{"a":1,"b":{"c":1}}""", """{"b":{"d":2},"e":3}""", """{"a":1,"b":{"c":1,"d":2},"e":3}""")]
    [InlineData("""{"a":1,"b":{"c":1},"n":1,"z":null}""", """{"a":"x","b":2,"n":{"c":1},"z":{"y":1}}""", """{"a":"x","b":2,"n":1,"z":{"y":1}}""")]
    [InlineData("[1,2,3]", """[9,"x"]""", "[9,2,3]")]
    [InlineData("[1,2]", "[1,2,3,4]", "[1,2]")]
    [InlineData("null", """{"a":[1]}""", """{"a":[1]}""")]
    [InlineData("5", """{"a":1}""", "5")]
    [InlineData("""{"a":1}""", "[1]", """{"a":1}""")]
    public void Trees_merge(string left, string right, string merged)
    {
        // In an object, a plain value replaces whatever the left field holds, so 1 becomes "x" and
        // {"c":1} becomes 2, but an object replaces only null, so "n" stays 1. Arrays merge by
        // position and want the same kind: 9 replaces 1, "x" doesn't replace 2, and extra elements
        // on the right are dropped.
        var node = Parse(left);
        node.Merge(Parse(right));
        Assert.Equal(merged, node.ToString());
    }

    [Fact]
    public void Merged_nodes_belong_to_both_trees()
    {
        var (left, right) = (Parse("{}"), Parse("""{"a":1,"b":[2]}"""));
        left.Merge(right);
        // Merge takes over the nodes themselves, so a later change through one tree shows in the
        // other. Merge a copy if they must stay apart.
        Assert.Same(left["a"], right["a"]);
        right["b"].Add(3);
        Assert.Equal("""{"a":1,"b":[2,3]}""", left.ToString());
    }

    [Fact]
    public void Equals_compares_the_texts_of_trees_and_the_equality_operator_compares_references()
    {
        var (a, b) = (Parse("""{"a":1,"b":"1"}"""), Parse("""{"a":1,"b":"1"}"""));
        Assert.True(a.Equals(b) && a.Equals((object)b));
        Assert.False(a == b);
        Assert.False(a.Equals(Parse("""{"b":"1","a":1}""")) || a["a"].Equals(a["b"]));

        var none = TreeNode<T>.nullJO;
        // A null node counts as null only on the left of the operator: none == null is true, null
        // == none is false. Likewise, Equals with a typed null is true, but two null nodes
        // compared as objects are not equal.
        Assert.True(none == null && none.Equals((T)null) && a != null && a);
        Assert.False(none || null == none || none.Equals((object)TreeNode<T>.nullJO) || a.Equals((object)none));
    }

    [Fact]
    public void A_baked_node_keeps_its_text_when_its_fields_change()
    {
        var node = Parse("""{"a":[1]}""");
        // Bake fixes the printed text but keeps the children, which can still be read and changed.
        // A second Bake doesn't renew the text, and Copy reads its children from that text, not
        // from the live ones.
        node.Bake();
        node["a"].Add(2);
        node.AddField("b", 3);
        node.Bake();
        Assert.Equal("""{"a":[1]}""", node.ToString());
        Assert.Equal("[1,2]", node["a"].ToString());
        Assert.Equal("[1]", node.Copy()["a"].ToString());
    }

    [Fact]
    public void A_dictionary_contains_only_texts_numbers_and_booleans()
    {
        var fields = Parse("""{"s":"x","n":5,"t":true,"o":{},"z":null}""").ToDictionary();
        // Booleans appear as .NET writes them, "True", not as in the tree's text.
        Assert.Equal(new() { ["s"] = "x", ["n"] = "5", ["t"] = "True" }, fields);
        Assert.Null(Parse("[1]").ToDictionary());
        Assert.Throws<ArgumentException>(() => Parse("""{"a":1,"a":2}""").ToDictionary());
    }

    [Fact]
    public void Reading_while_another_thread_changes_the_node_never_fails()
    {
        var node = Parse("{" + string.Join(',', Enumerable.Range(0, 20).Select(i => $"\"n{i}\":{i}")) + "}");
        var writing = Task.Run(() =>
        {
            var random = new Random(4);
            // Names to remove start at n1, so n0 always stays and the object never becomes empty
            // while it is being read.
            for (var step = 0; step < 100_000; step++)
                if (random.Next(2) == 0) node.SetField("n" + random.Next(100), step);
                else node.RemoveField("n" + (1 + random.Next(99)));
        });
        while (!writing.IsCompleted)
            for (var i = 0; i < 100; i++)
                _ = node["n" + i];
        // Nobody awaits the writer, so an exception on its thread would go unnoticed without this
        // check.
        Assert.True(writing.IsCompletedSuccessfully);
        for (var i = 0; i < 100; i++) Assert.Equal(node.keys.Contains("n" + i), node["n" + i] is not null);
    }
}

public class BSONFieldTests : TreeFieldTests<BSONObject>
{
    protected override BSONObject Parse(string text) => new(text);

    [Fact]
    public void An_object_of_a_different_class_is_never_equal() => Assert.False(new BSONObject("1").Equals("1"));

    [Fact]
    public void A_copy_has_no_null_elements_and_its_baked_texts_have_become_subtrees()
    {
        var node = new BSONObject("[1,null,2]");
        node.Add(BSONObject.CreateBakedObject("""{"a":[null,2.5]}"""));
        // The null element is gone, which puts the baked one at position 2. Inside it null
        // vanishes as well, so 2.5 comes first, rounded to 2.
        var copy = node.deepClone();
        Assert.Equal(3, copy.Count);
        Assert.Equal(2, copy[2]["a"][0].n);
        Assert.Equal(BSONObject.Type.OBJECT, copy[2].type);
    }
}

[Collection(ClientTrees.Name)]
public class XSONFieldTests : TreeFieldTests<XSONObject>
{
    protected override XSONObject Parse(string text) => new(text);

    /// <summary>
    /// BSONObject answers false here, so code that handles both classes must check the type before
    /// it compares.
    /// </summary>
    [Fact]
    public void Comparing_with_a_different_class_is_an_error() => Assert.Throws<InvalidCastException>(() => new XSONObject("1").Equals("1"));

    [Fact]
    public void An_array_takes_over_the_elements_of_another()
    {
        var (node, other) = (new XSONObject("[1]"), new XSONObject("""[{"a":2},3]"""));
        node.AbsorbArray(other);
        // A node that isn't an array has no elements to give, so the 4 is ignored.
        node.AbsorbArray(new XSONObject(4));
        Assert.Equal("""[1,{"a":2},3]""", node.ToString());
        Assert.Same(other[0], node[1]);
    }

    [Fact]
    public void The_first_equal_element_is_removed()
    {
        var node = new XSONObject("""["x","y","x",{"a":1}]""");
        node.Remove("x");
        node.Remove(new XSONObject("""{"a":1}"""));
        node.Remove(XSONObject.nullJO);
        Assert.Equal("""["y","x"]""", node.ToString());
    }
}
