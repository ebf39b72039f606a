/*
 * Checks how a ScrollView responds to drags, its bar, changes in its content's height and lists
 * inside it. The constructor gives every test a view 100 units high around content of 500, which
 * leaves 400 units to scroll. Tests move the list with Throw, with the action strings of Hands or
 * by setting VerticalPosition, let frames pass, and then read Offset or the content's place.
 * Clicks, scroll events and drawn rows are collected in hands.Heard.
 */
using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class ScrollViewTests
{
    private readonly Hands hands = new();
    private readonly ScrollView view;
    private readonly SceneObject content;

    public ScrollViewTests()
    {
        view = hands.Box("view", hands.Sheet, 0, 0, 200, 100).Add<ScrollView>();
        content = hands.Box("content", view.Object, 0, 0, 200, 500);
        hands.Frames(1);
    }

    /// <summary>
    /// VerticalPosition is 1 at the top and 0 at the end, so this turns it into the units scrolled
    /// down from the top. With content of 500, a position of 0.25 gives 0.75 * 400 = 300.
    /// </summary>
    private float Offset => (1 - view.VerticalPosition) * (content.Height - 100);

    /// <summary>Drags the list by 10 units per frame for a number of frames, and then lets it go.</summary>
    private void Throw(int steps, int direction = 1)
    {
        var point = hands.Place("view");
        hands.Stage.Pointer.Press(point);
        for (var i = 0; i < steps; i++)
        {
            point.Y += 10 * direction;
            hands.Stage.Pointer.Move(point);
            hands.Frames(1);
        }
        hands.Stage.Pointer.Release(point);
    }

    [Fact]
    public void A_thrown_list_glides_and_comes_to_rest()
    {
        Throw(6);
        var released = Offset;
        hands.Frames(1);
        Assert.InRange(Offset, released + 3, released + 12);
        hands.Frames(90);
        var rest = Offset;
        Assert.InRange(rest, released + 40, released + 150);
        // Drawing settles the redraw that the glide asked for. If the list were still creeping,
        // the two frames that follow would ask for another.
        using var surface = SKSurface.Create(new SKImageInfo(10, 10));
        hands.Stage.Draw(surface.Canvas);
        hands.Frames(2);
        Assert.False(hands.Stage.NeedsDrawing);
    }

    [Fact]
    public void A_thrown_list_glides_equally_far_with_slow_and_fast_mice_and_displays()
    {
        // The range grows from 400 to 1900 units, so that the end of the list doesn't cut the
        // glide short.
        content.Height = 2000;
        hands.Frames(1);
        Flick.GlidesAlike(hands.Stage, 175, Vector2.UnitY, () =>
        {
            view.VerticalPosition = 1;
            return hands.Place("view");
        }, () => Offset);
    }

    [Fact]
    public void Without_inertia_a_list_stops_where_it_is_let_go()
    {
        view.Inertia = false;
        Throw(6);
        hands.Frames(30);
        Assert.Equal(60, Offset, 0.5);
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void A_list_dragged_beyond_its_end_resists_and_comes_back(int direction)
    {
        var end = direction > 0 ? 400 : 0;
        view.VerticalPosition = direction > 0 ? 0 : 1;
        var rest = content.LocalPosition.Y;
        Throw(8, direction);
        // The pointer has moved 80 units, so a shift of 10 to 60 means that the list follows it
        // only in part.
        Assert.InRange(Math.Abs(content.LocalPosition.Y - rest), 10, 60);
        hands.Frames(60);
        Assert.Equal(rest, content.LocalPosition.Y);
        Assert.Equal(end, Offset);
    }

    [Fact]
    public void A_press_that_stops_a_gliding_list_presses_no_button_in_it()
    {
        content.Add<Button>().Click += () => hands.Say("click");
        Throw(8);
        hands.Frames(1);
        hands.Do("press view; release view");
        var stopped = Offset;
        hands.Frames(10);
        Assert.Equal(stopped, Offset);
        // The list is at rest now, so the same press counts as a click. It must be the only one
        // heard: neither the throw nor the press that stopped the glide may add another.
        hands.Do("press view; release view");
        Assert.Equal(["click"], hands.Heard);
    }

    [Fact]
    public void Bars_are_shown_when_needed_and_move_the_content()
    {
        var bar = view.VerticalBar;
        Assert.Equal((true, 0.2f, 1f), (bar.Object.ActiveInScene, bar.Share, bar.Value));
        view.Scrolled += () => hands.Say("scrolled");
        bar.Value = 0.5f;
        Assert.Equal(200, Offset);
        view.VerticalPosition = 0.25f;
        Assert.Equal(0.25f, bar.Value);
        Assert.Equal(2, hands.Heard.Count);
        content.Height = 80;
        hands.Frames(1);
        Assert.False(bar.Object.ActiveInScene);
        Assert.Equal(1, view.VerticalPosition);
    }

    [Fact]
    public void Content_that_shrinks_leaves_no_gap()
    {
        view.VerticalPosition = 0;
        content.Height = 200;
        hands.Frames(1);
        Assert.Equal(0, view.VerticalPosition);
        Assert.Equal(view.Object.ScreenPoint(0, 0).Y, content.ScreenPoint(0, 0).Y);
    }

    [Fact]
    public void The_list_scrolls_just_far_enough_to_show_a_child()
    {
        // The row spans 300 to 340, so its lower edge meets that of the view at 340 - 100 = 240.
        // The upper row then lies above the visible part, and is aligned with the view's top at
        // 20.
        var row = hands.Box("row", content, 0, 300, 200, 40);
        view.ScrollTo(row);
        Assert.Equal(240, Offset, 0.01);
        view.ScrollTo(row);
        Assert.Equal(240, Offset, 0.01);
        view.ScrollTo(hands.Box("upper", content, 0, 20, 200, 40));
        Assert.Equal(20, Offset, 0.01);
    }

    private sealed class Counted(List<string> drawn) : Graphic
    {
        public override void Draw(SKCanvas canvas, Vector2 size) => drawn.Add(Object.Name);
    }

    [Fact]
    public void Rows_out_of_sight_are_not_drawn()
    {
        for (var i = 0; i < 10; i++) hands.Box($"{i}", content, 0, i * 50, 200, 50).Add(new Counted(hands.Heard));
        // Half of the 400 units are scrolled, so the view shows 200 to 300, which is rows 4 and 5.
        view.VerticalPosition = 0.5f;
        using var surface = SKSurface.Create(new SKImageInfo(960, 640));
        hands.Stage.Draw(surface.Canvas);
        // Rows 3 and 6 touch the view's edges, so it doesn't matter whether they are drawn.
        Assert.Equal(["4", "5"], hands.Heard.Distinct().Where(name => name is not ("3" or "6")));
    }

    [Fact]
    public void A_vertical_drag_on_a_horizontal_list_scrolls_the_vertical_list_around_it()
    {
        var inner = hands.Box("inner", content, 0, 0, 200, 60).Add(new ScrollView { Horizontal = true, Vertical = false });
        hands.Box("strip", inner.Object, 0, 0, 800, 60);
        hands.Do("press inner; move view+0,60; release view+0,60; frame; wait; wait; wait");
        Assert.Equal(0, inner.HorizontalPosition);
        Assert.True(Offset > 20);
        // The outer list returns to the top, so that the last check can tell whether the sideways
        // drag moved it.
        view.VerticalPosition = 1;
        hands.Do("press inner; move inner+-60,0; release view; wait");
        Assert.True(inner.HorizontalPosition > 0);
        Assert.Equal(0, Offset);
    }
}
