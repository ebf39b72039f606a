/*
 * Moves, hides, destroys and turns objects that have an OverlapBox, and checks what their IOverlap
 * behaviours are told. Each object carries a Meets, which writes its events to hands.Heard. News
 * advances the stage by fixed steps, returns the events and empties the list for the next call.
 */
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class OverlapTests
{
    private readonly Hands hands = new();

    private sealed class Meets(Hands hands) : Behaviour, IOverlap
    {
        public void OnOverlapBegin(SceneObject other) => hands.Say($"{Object.Name} meets {other.Name}");
        public void OnOverlapStay(SceneObject other) => hands.Say("stays");
        public void OnOverlapEnd(SceneObject other) => hands.Say($"{Object.Name} leaves {other.Name}");
    }

    private SceneObject Add(string name, float x)
    {
        var house = new SceneObject(hands.Stage, name) { LocalPosition = new Vector3(x, 0, 0), Size = new Vector2(100, 60) };
        house.Add<OverlapBox>();
        house.Add(new Meets(hands));
        return house;
    }

    private string News(int steps = 1)
    {
        for (var i = 0; i < steps; i++) hands.Stage.Advance(Clock.FixedLength);
        // Sorting makes the result independent of which object is told first, and "stays" is left
        // out because it comes in each step.
        var news = string.Join(", ", hands.Heard.Where(line => line != "stays").Order(StringComparer.Ordinal));
        hands.Heard.Clear();
        return news;
    }

    [Fact]
    public void Both_objects_are_notified_when_they_start_and_stop_overlapping()
    {
        var a = Add("a", 0);
        var b = Add("b", 100);
        // At 0 and 100, boxes that are 100 wide only touch, which is no overlap. At 99 they share
        // a strip 1 wide.
        Assert.Equal("", News());
        b.LocalPosition = new Vector3(99, 0, 0);
        Assert.Equal("a meets b, b meets a", News());
        Assert.Equal("", News(3));
        Assert.True(a.Get<OverlapBox>().Overlapping);
        b.LocalPosition = new Vector3(99, 60, 0);
        Assert.Equal("a leaves b, b leaves a", News());
        Assert.False(a.Get<OverlapBox>().Overlapping);
    }

    [Fact]
    public void OnOverlapStay_is_called_in_each_step_even_if_nothing_moves()
    {
        Add("a", 0);
        Add("b", 50);
        News();
        hands.Stage.Advance(3 * Clock.FixedLength);
        // One Advance covers three steps, and each step tells both objects: 3 * 2 = 6.
        Assert.Equal(6, hands.Heard.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_overlap_ends_when_an_object_is_hidden_or_destroyed(bool destroyed)
    {
        Add("a", 0);
        var b = Add("b", 50);
        News();
        if (destroyed) b.Destroy();
        else b.Active = false;
        // Only the start is compared, since the sorted news may go on with an event of b.
        Assert.StartsWith("a leaves b", News());
        Assert.Equal("", News());
    }

    [Fact]
    public void The_extents_of_a_turned_box_are_those_of_the_upright_box_that_contains_it()
    {
        var a = Add("a", 0);
        var box = a.Get<OverlapBox>();
        Assert.Equal(new Vector2(50, 30), box.Extents);
        a.LocalScale = new Vector3(2, 2, 1);
        a.LocalEuler = new Vector3(0, 0, 90);
        // Scaled by two, the box is 200 by 120, and the quarter turn makes it 120 by 200. The
        // extents are half of that.
        Assert.Equal(60, box.Extents.X, 0.01);
        Assert.Equal(100, box.Extents.Y, 0.01);
        box.Size = new Vector2(10, 20);
        // 10 by 20 becomes 40 by 20 once scaled and turned.
        Assert.Equal(20, box.Extents.X, 0.01);
    }
}
