/*
 * Checks where layout groups put their children and how large they become. The tests build trees
 * of boxes with Box, add a layout, call Arrange on the stage and compare the corners that Corner
 * measures from the top left. Positions are read after Arrange, since changes to size or
 * visibility are followed by another call to it before the next check. Restless is a layout group
 * that can't settle, which puts the limit on repeated passes to the test.
 */
using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class LayoutTests
{
    private readonly Stage stage = new();

    private SceneObject Box(SceneObject? parent, float width, float height)
    {
        var box = new SceneObject(stage, "box", parent);
        box.PlaceBox(0, 0, width, height, Anchor.TopLeft);
        return box;
    }

    /// <summary>The upper left corner of a child, measured to the right and downward from that of its parent.</summary>
    private static Vector2 Corner(SceneObject child) =>
        new(child.LocalPosition.X - child.Width / 2 + child.Parent!.Width / 2, child.Parent.Height / 2 - child.LocalPosition.Y - child.Height / 2);

    [Fact]
    public void Hidden_children_take_no_space()
    {
        var list = Box(null, 200, 300);
        list.Add(new VerticalLayout { Padding = new Padding(10, 20, 10, 0), Spacing = 5 });
        var rows = Enumerable.Range(0, 3).Select(_ => Box(list, 50, 30)).ToArray();
        stage.Arrange();
        // The top padding is 20 and a row takes 30 plus a gap of 5, so the rows begin at 20, 55
        // and 90.
        Assert.Equal([new(10, 20), new(10, 55), new(10, 90)], rows.Select(Corner));
        rows[1].Active = false;
        stage.Arrange();
        // The hidden row gives up its gap as well as its height, so the third row moves up to 55,
        // where the second one was.
        Assert.Equal(new Vector2(10, 55), Corner(rows[2]));
        rows[1].Active = true;
        rows[0].Height = 50;
        stage.Arrange();
        // With the first row now 50 high, the third begins at 20 + 50 + 5 + 30 + 5 = 110.
        Assert.Equal(new Vector2(10, 110), Corner(rows[2]));
    }

    [Theory]
    [InlineData(Align.TopLeft, 0, 0)]
    [InlineData(Align.Center, 35, 40)]
    [InlineData(Align.BottomRight, 70, 80)]
    public void Children_are_aligned_as_chosen(Align align, float x, float y)
    {
        var row = Box(null, 100, 100);
        row.Add(new HorizontalLayout { Align = align });
        var first = Box(row, 10, 20);
        Box(row, 20, 20);
        stage.Arrange();
        // The two children take 30 of the width and 20 of the height, which leaves 70 and 80.
        // Centering puts half of that, 35 and 40, before the first child.
        Assert.Equal(new Vector2(x, y), Corner(first));
    }

    [Fact]
    public void A_grid_fills_row_after_row_and_grows_downwards()
    {
        var grid = Box(null, 400, 10);
        // Three cells and two gaps take 320 of the 400, and a fourth cell would need 430. Seven
        // cells therefore make three rows.
        grid.Add(new GridLayout { CellSize = new(100, 80), Spacing = new(10, 10), Padding = new Padding(0, 5, 0, 5), FitToContent = true });
        var cells = Enumerable.Range(0, 7).Select(_ => Box(grid, 1, 1)).ToArray();
        stage.Arrange();
        Assert.Equal(3 * 80 + 2 * 10 + 10, grid.Height);
        // Cell 4 is the second in the second row: 100 + 10 across, and 5 + 80 + 10 down.
        Assert.Equal(new Vector2(110, 95), Corner(cells[4]));
        Assert.Equal(new Vector2(100, 80), cells[6].Size);
    }

    [Fact]
    public void A_centered_grid_doesnt_leave_a_single_cell_in_the_last_row()
    {
        var grid = Box(null, 400, 200);
        grid.Add(new GridLayout { CellSize = new(100, 80), Align = Align.Top });
        var cells = Enumerable.Range(0, 5).Select(_ => Box(grid, 1, 1)).ToArray();
        stage.Arrange();
        // Four columns would fit, but would leave the fifth cell alone. With three, the first row
        // is 300 wide and begins at 50, and the remaining two cells are centered from 100.
        Assert.Equal([(50, 0), (150, 0), (250, 0), (100, 80), (200, 80)], cells.Select(cell => ((int)Corner(cell).X, (int)Corner(cell).Y)));
    }

    [Fact]
    public void Nested_layout_groups_agree_on_all_sizes()
    {
        var list = Box(null, 200, 10);
        list.Add(new VerticalLayout { FitToContent = true, Stretch = true });
        var texts = Enumerable.Range(0, 3).Select(_ =>
        {
            var row = Box(list, 1, 1);
            row.Add(new VerticalLayout { FitToContent = true, Stretch = true, Padding = new Padding(10) });
            return Box(row, 1, 1).Add(new Text
            {
                Value = "a message of some length that needs several lines",
                Look = new TextLook("", FontRole.Regular, 13, SKColors.Black, SKColors.Transparent),
                Grow = Grow.Height,
            });
        }).ToArray();
        stage.Arrange();
        // The width passes down from the list, less a padding of 10 on both sides: 200 - 20 = 180.
        Assert.All(texts, text => Assert.Equal(180, text.Object.Width));
        Assert.InRange(texts[0].PreferredHeight, 20, 60);
        // Heights pass the other way: a text wraps at its final width, its row adds 20 of padding,
        // and the list adds up its three rows. One pass from the top down couldn't know these
        // heights.
        Assert.Equal(3 * (MathF.Ceiling(texts[0].PreferredHeight) + 20), list.Height);
        Assert.Equal(new Vector2(0, list.Height / 3), Corner(texts[1].Object.Parent!));
    }

    [Fact]
    public void Layout_groups_that_never_agree_on_a_size_dont_freeze_the_game()
    {
        var item = Box(null, 10, 10);
        var (one, other) = (item.Add<Restless>(), item.Add<Restless>());
        stage.Arrange();
        // Both groups must have had a chance to run, but Arrange has to give up after a bounded
        // number of passes. The upper bound is for the two together.
        Assert.InRange(one.Runs + other.Runs, 2, 40);
    }

    private sealed class Restless : LayoutGroup
    {
        public int Runs { get; private set; }

        protected override void Arrange(List<SceneObject> children)
        {
            Runs++;
            // Each run changes the size that it has just been given, so there is always a reason
            // for another pass.
            Object.Width += 1;
        }
    }
}
