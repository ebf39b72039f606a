/*
 * Checks that text tables with typed columns are read, joined into one JSON tree, and reported
 * with file and line when they are wrong. The tests share one valid source, and the fault tests
 * replace a piece of it to cause the fault they look for. The helper Read runs both steps, reading
 * and joining, so the errors and the JSON that a test sees are those after the join.
 */
using Quorvel.Pack;
using Xunit;

namespace Quorvel.Tests;

public sealed class RowTablesTests
{
    private const string Good = """
        table Units text
        Archer      light
        Horseman    heavy    # a remark

        table game.shop
          flag           inShop = yes
          place          order
          number         price
          time           lasts
          number?        vip
          @Units         unit
          small|large[]  sizes
          text           title = -

        package  price   lasts  vip  unit      sizes
        Horn     20_000  1d12h  -    Archer    small, large
        Drum     -5      0      3    Horseman  -
        """;

    [Fact]
    public void Rows_of_all_tables_are_joined_into_one_tree()
    {
        // Another table may add rows at the same place in the tree.
        var table = Read(Good + "\n\ntable game.shop number\nbonus  10\n\ntable game flag\nopen  no");

        Assert.Empty(table.Errors);
        // 1d12h becomes 86400 + 43200 = 129600 seconds. A "-" leaves out the optional vip, but
        // gives an empty list for sizes and an empty text for title. The column order has no
        // cells; it counts the rows from 1. The line breaks are only for reading and are removed
        // before comparing.
        Assert.Equal("""
            {"Units":{"Archer":"light","Horseman":"heavy"},"game":{"shop":{
            "Horn":{"inShop":true,"order":1,"price":20000,"lasts":129600,"unit":"Archer","sizes":["small","large"],"title":""},
            "Drum":{"inShop":true,"order":2,"price":-5,"lasts":0,"vip":3,"unit":"Horseman","sizes":[],"title":""},
            "bonus":10},"open":false}}
            """.ReplaceLineEndings(""), table.ToJson());
    }

    /// <summary>
    /// A single space doesn't end a cell: "1d12h -" is one value, so the row has four values for
    /// five columns and the last column, sizes, is the one reported. The row's name isn't counted
    /// among the values.
    /// </summary>
    [Theory]
    [InlineData("vip  unit ", "vib  unit ", 15, "game.shop has no column \"vib\", only inShop, order, price")]
    [InlineData("package  price ", "package  ", 15, "the column price is missing")]
    [InlineData("-    Archer    small", "-    small", 16, "Horn lacks a value for sizes")]
    [InlineData("1d12h  -", "1d12h -", 16, "Horn lacks a value for sizes")]
    [InlineData("small, large", "small  large", 16, "Horn has 6 values for 5 columns")]
    [InlineData("20_000", "2O", 16, "price: \"2O\" is not a whole number")]
    [InlineData("20_000", "-", 16, "price: \"-\" is not a whole number")]
    [InlineData("20_000", "99999999999999999999", 16, "is not a whole number")]
    [InlineData("1d12h", "12x", 16, "lasts: \"12x\" is not a time")]
    [InlineData("Archer    small", "Acher     small", 16, "unit: \"Acher\" isn't one of the rows of Units")]
    [InlineData("small, large", "small, big", 16, "sizes: \"big\" isn't one of small, large")]
    [InlineData("Drum ", "Horn ", 17, "Horn is already at a.txt(16)")]
    [InlineData("Drum ", "Big drum ", 17, "\"Big drum\" isn't a name")]
    [InlineData("inShop = yes", "inShop = true", 6, "inShop: \"true\" is not yes or no")]
    [InlineData("number         price", "numbr          price", 8, "declares no columns")]
    [InlineData("table game.shop", "table Units.Archer", 5, "Archer in Units.Archer is already a value")]
    [InlineData("table Units text", "Units", 1, "expected \"table\"")]
    public void Each_fault_is_reported_with_its_line(string from, string to, int line, string problem)
    {
        // Replace does nothing if the text isn't found, so a stale case is caught here rather than
        // by a confusing failure below.
        Assert.Contains(from, Good);
        Assert.Contains(Read(Good.Replace(from, to)).Errors, error => error.StartsWith($"a.txt({line}): error TABLE: ") && error.Contains(problem));
    }

    /// <summary>
    /// The three faults are a price that isn't a number, a duration that isn't a time, and a unit
    /// that isn't a row of Units. The first one must not stop the reading.
    /// </summary>
    [Fact]
    public void All_faults_are_reported_at_once() =>
        Assert.Equal(3, Read(Good.Replace("20_000", "x").Replace("1d12h", "y").Replace("Horseman  -", "Knight    -")).Errors.Count);

    private static RowTables Read(string source)
    {
        var table = new RowTables();
        table.Read("a.txt", source.Split('\n'));
        table.Join();
        return table;
    }
}
