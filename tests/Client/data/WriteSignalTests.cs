/*
 * Checks which database parts are marked for saving when an XSONObject tree changes. The marks are
 * flags in the static XSONObject.writeSignals, so each test starts from initWriteSignals, and
 * Marks resets them again before it runs a change and reads the raised ones through Raised. The
 * tests go from marking by path to changes in attached, shared and cyclic trees, and end with
 * copies, which must keep paths and sharing.
 */
using Quorvel.Client;
using Xunit;

namespace Quorvel.Tests;

/// <summary>
/// Classes of one xUnit collection don't run in parallel, which matters here because the signals
/// are static.
/// </summary>
[Collection(ClientTrees.Name)]
public class WriteSignalTests
{
    public WriteSignalTests() => XSONObject.initWriteSignals();

    /// <summary>
    /// Names come in the order of DatabasePart.All, not in the order of marking, so an expected
    /// "units items" depends on that order.
    /// </summary>
    private static string Raised => string.Join(' ', DatabasePart.All.Where(part => XSONObject.writeSignals[part.Name + "Writable"]).Select(part => part.Name));

    /// <summary>The database parts that the change marks for the next save, without those that were marked before.</summary>
    private static string Marks(Action change)
    {
        XSONObject.initWriteSignals();
        change();
        return Raised;
    }

    private static XSONObject Database(string text)
    {
        // The root path "$" is set before the merge, so that the merged nodes get paths such as
        // "$.units.list.0.health".
        var db = new XSONObject(XSONObject.Type.OBJECT) { path = "$" };
        db.Merge(new XSONObject(text));
        return db;
    }

    [Theory]
    [InlineData("$.playerInfo.gold", false, "playerInfo")]
    [InlineData("playerInfo", false, "playerInfo")]
    [InlineData("$.Units.lightInfantry", false, "")]
    [InlineData("$.Units.lightInfantry", true, "Units")]
    [InlineData("$.citiesCache.12", false, "")]
    [InlineData("citiesCache", true, "citiesCache")]
    [InlineData("$", true, "")]
    [InlineData("", true, "")]
    [InlineData("$.nosuchpart.x", true, "")]
    public void A_path_marks_the_database_part_that_it_belongs_to(string path, bool force, string marked)
    {
        Assert.Equal(marked, Marks(() => XSONObject.setWritable(path, force)));
        // The number of signals stays the same even for an unknown part such as "nosuchpart", so a
        // wrong path must not add a key.
        Assert.Equal(56, XSONObject.writeSignals.Count);
    }

    [Fact]
    public void One_call_can_mark_or_clear_a_whole_group_of_parts()
    {
        XSONObject.setPlayerDataWritable();
        Assert.Equal(20, Raised.Split(' ').Length);
        XSONObject.setAllWritable();
        Assert.Equal(28, Raised.Split(' ').Length);
        XSONObject.resetAllWritable();
        // The reset spares civilizations. It also leaves the separate SourceWritable flags alone,
        // which resetSourceWritable clears by path.
        Assert.Equal("civilizations", Raised);
        Assert.True(XSONObject.writeSignals["unitsSourceWritable"]);
        XSONObject.resetSourceWritable("$.units.0");
        Assert.False(XSONObject.writeSignals["unitsSourceWritable"]);
        Assert.Equal("ab", XSONObject.getKey("$.a$.b.c"));
    }

    [Fact]
    public void Every_change_below_the_root_marks_its_part()
    {
        var db = Database("""{"units":{"list":[{"health":1},2],"name":"x"},"items":{}}""");
        // This reference is kept because later changes take the node out of the list, and the last
        // assertion needs the detached node.
        var unit = db["units"]["list"][0];
        Assert.Equal("$.units.list.0.health", unit["health"].path);

        // The order matters, since all changes work on the same tree: "new" must be added before
        // it is removed, and the removal of units comes last.
        Action[] changes =
        [
            () => unit["health"].SetNumber(5), () => unit["health"].IncNumber(1), () => unit.SetField("health", 2), () => unit.AddField("new", "x"),
            () => unit.RemoveField("new"), () => db["units"]["list"].Add(3), () => db["units"]["list"].Remove(unit), () => db["units"]["name"].str = "y",
            () => db["units"]["list"][0] = new XSONObject(true), () => db["units"]["list"][0].b = false, () => db["units"]["name"].Bake(),
            () => db["units"].Merge(new XSONObject("""{"more":1}""")), () => db["units"]["list"].Clear(), () => db["units"] = new XSONObject("{}"), () => db.RemoveField("units"),
        ];
        Assert.All(changes, change => Assert.Equal("units", Marks(change)));
        // By now the unit has been removed from the tree, so changing it marks nothing.
        Assert.Equal("", Marks(() => unit.SetField("health", 3)));
    }

    [Fact]
    public void A_change_marks_the_part_that_its_tree_belongs_to_even_if_the_tree_was_attached_later()
    {
        var deep = new XSONObject("""[[{"a":1}]]""");
        var node = deep[0][0];
        // The part is filled before it has a place in the database. Attaching it must therefore
        // reach down to the node three levels below.
        var part = XSONObject.obj;
        part.AddField("deep", deep);
        var db = new XSONObject(XSONObject.Type.OBJECT) { path = "$" };
        Assert.Equal("items", Marks(() => db.AddField("items", part)));
        Assert.Equal("items", Marks(() => node["a"].SetNumber(2)));

        var reply = new XSONObject("""{"player":{"units":{"a":1}}}""");
        var player = reply["player"];
        // Setting the path by hand makes this node a root, so the part is "units" although the
        // node still sits inside the reply.
        player.path = "$";
        Assert.Equal("units", Marks(() => player["units"]["a"].SetNumber(2)));
        Assert.Equal("$.units.a", player["units"]["a"].path);
    }

    [Fact]
    public void A_change_in_a_node_that_two_parts_share_marks_both_parts()
    {
        var db = Database("""{"units":{"a":{"n":1}},"items":{}}""");
        var node = db["units"]["a"];
        // The record isn't in the database yet, so the node's second parent adds no mark until the
        // record is put into items.
        var record = XSONObject.obj;
        record.AddField("sent", node);
        Assert.Equal("units", Marks(() => node["n"].SetNumber(2)));

        db["items"].AddField("record", record);
        Assert.Equal("units items", Marks(() => node["n"].SetNumber(3)));
        db["units"].RemoveField("a");
        Assert.Equal("items", Marks(() => node["n"].SetNumber(4)));

        // The node is added twice and removed once. The entry that is left must still lead to
        // units.
        db["units"].Add(node);
        db["units"].Add(node);
        db["units"].Remove(node);
        Assert.Equal("units items", Marks(() => node["n"].SetNumber(5)));
    }

    [Fact]
    public void A_tree_that_contains_itself_can_be_changed_without_an_endless_loop()
    {
        // Here a holds b, and b holds a twice. A walk through the parents that doesn't notice
        // nodes it has already visited would never end.
        var (a, b) = (new XSONObject("{}"), new XSONObject("{}"));
        a.AddField("b", b);
        b.AddField("a", a);
        b.AddField("again", a);
        a.SetField("x", 1);
        Assert.NotNull(a.path);
    }

    [Fact]
    public void Copying_a_part_keeps_its_path_and_copies_each_shared_node_only_once()
    {
        var db = Database("""{"units":{"a":{"n":1}}}""");
        db["units"].AddField("b", db["units"]["a"]);
        var copy = db["units"].deepClone();
        Assert.Equal("$.units", copy.path);
        // Both names must lead to one node in the copy as in the source, but not to the source's
        // own node. The change to 2 below therefore leaves the source at 1.
        Assert.Same(copy["a"], copy["b"]);
        Assert.NotSame(copy["a"], db["units"]["a"]);
        copy["a"]["n"].SetNumber(2);
        Assert.Equal(1, (long)db["units"]["a"]["n"].GetNumber());

        // The binary form must keep the path and the sharing, too.
        copy = XSONObject.binaryToObject(db["units"].toBinary());
        Assert.Equal("$.units", copy.path);
        Assert.Same(copy["a"], copy["b"]);
    }
}
