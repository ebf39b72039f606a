/*
 * Checks what changes over time: keyed motions, noise, particles, the rate of drawing and the
 * sorting by depth. The tests put a component on an object, let time pass with Advance and read
 * the result from the object or the stage. Time goes by only through these calls, so the results
 * don't depend on the speed of the computer. Several tests advance in small steps, because one
 * long step would not be played as many frames.
 */
using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class MotionTests
{
    private readonly Stage stage = new();

    /// <summary>
    /// Both motions begin and end with a key without changes, so an object is back in its own state
    /// when they are over. The peak of Pressed is at 0.1 and that of Hover at 0.5 seconds.
    /// </summary>
    private Animator Animate(SceneObject item) => item.Add(new Animator
    {
        Motions = Motions.Read("motions.xml", """
            <Motions>
              <Motion name="Pressed" length="0.2"><Key at="0" /><Key at="0.1" scale="0.9" shift="0 -4" turn="10" alpha="0.5" /><Key at="0.2" /></Motion>
              <Motion name="Hover" length="1" loop="true"><Key at="0" /><Key at="0.5" scale="1.1 1" /><Key at="1" /></Motion>
            </Motions>
            """),
    });

    [Fact]
    public void A_motion_plays_once_and_undoes_its_own_changes_but_not_those_made_meanwhile()
    {
        var item = new SceneObject(stage, "item") { LocalPosition = new(10, 20, 0), LocalScale = new(2, 2, 1) };
        var animator = Animate(item);
        stage.Advance(0.05);
        Assert.True(animator.Play("Pressed"));
        stage.Advance(0.1);
        Assert.True(animator.IsPlaying("Pressed"));
        // At the peak, the motion's scale is multiplied by the object's own, 0.9 * 2 = 1.8, while
        // the shift is added to its position, 20 - 4 = 16.
        Assert.Equal(1.8f, item.LocalScale.X, 3);
        Assert.Equal(16, item.LocalPosition.Y, 3);
        // This change comes from outside while the motion is playing. If the motion restored a
        // position saved at its start, the change would be lost and X would end as 10 instead of
        // 110.
        item.LocalPosition += new Vector3(100, 0, 0);
        stage.Advance(0.1);
        Assert.Equal("", animator.State);
        Assert.Equal(new(110, 20, 0), item.LocalPosition);
        Assert.Equal(new(2, 2, 1), item.LocalScale);
        Assert.Equal(Vector3.Zero, item.LocalEuler);
        Assert.False(animator.Play("Missing"));
    }

    [Fact]
    public void A_looping_motion_goes_on_until_another_one_begins()
    {
        var animator = Animate(new SceneObject(stage, "item"));
        stage.Advance(0.05);
        animator.Play("Hover");
        // Five seconds are five rounds of Hover, so its length alone doesn't end it.
        for (var i = 0; i < 50; i++) stage.Advance(0.1);
        Assert.Equal("Hover", animator.State);
        animator.Play("Pressed");
        for (var i = 0; i < 3; i++) stage.Advance(0.1);
        // Pressed has ended after 0.3 seconds. A scale of one also shows that the stretch by Hover
        // was taken back when Pressed replaced it.
        Assert.Equal(Vector3.One, animator.Object.LocalScale);
    }

    /// <summary>A looping motion looks good enough with few frames. One that plays once, such as a press, would look jerky.</summary>
    [Fact]
    public void The_window_rests_during_a_looping_motion_but_not_during_one_that_plays_once()
    {
        var animator = Animate(new SceneObject(stage, "item"));
        for (var i = 0; i < 10; i++) stage.Advance(0.05);
        animator.Play("Hover");
        stage.Advance(0.05);
        for (var i = 0; i < 10; i++)
        {
            stage.Advance(0.05);
            Assert.Equal((false, true), (stage.Glides, stage.Rests));
        }
        animator.Play("Pressed");
        stage.Advance(0.05);
        Assert.Equal((true, false), (stage.Glides, stage.Rests));
    }

    [Fact]
    public void Noise_is_smooth_and_between_0_and_1_but_not_flat()
    {
        // The lowest and highest values start at the wrong ends of the range, so that the first
        // sample replaces both. The last value starts as the first sample, which makes the first
        // difference zero.
        var (low, high, last) = (1f, 0f, Noise.Perlin(0, 3.3f));
        for (var x = 0f; x < 300; x += 0.01f)
        {
            var value = Noise.Perlin(x, 3.3f);
            Assert.InRange(value - last, -0.05f, 0.05f);
            (low, high, last) = (Math.Min(low, value), Math.Max(high, value), value);
        }
        Assert.InRange(low, 0, 0.25f);
        Assert.InRange(high, 0.75f, 1);
        // Perlin noise has no deflection where both coordinates are whole numbers, which is the
        // middle of the range from 0 to 1.
        Assert.Equal(0.5f, Noise.Perlin(7, -4));
    }

    [Fact]
    public void Particles_count_as_spent_only_when_those_of_child_objects_are_gone_too()
    {
        var item = new SceneObject(stage, "explosion");
        var own = item.Add(new Particles { Burst = 20, Life = 0.5f });
        // The child emits for 1 second and its particles live for up to half a second more, so it
        // outlasts the burst of its parent.
        new SceneObject(stage, "smoke", item).Add(new Particles { Rate = 100, Duration = 1, Life = 0.5f, Limit = 30 });
        stage.Advance(0.05);
        Assert.Equal(20, own.Alive);
        Assert.False(own.Spent);
        for (var i = 0; i < 8; i++) stage.Advance(0.1);
        Assert.Equal(0, own.Alive);
        // After 0.85 seconds the burst is gone, but the child still emits. After 2.05 seconds its
        // last particles are gone too.
        Assert.False(own.Spent);
        for (var i = 0; i < 12; i++) stage.Advance(0.1);
        Assert.True(own.Spent);
    }

    /// <summary>
    /// The expected numbers follow 30 * (quality + 1) / 6: quality 5 gives the 30 that were asked
    /// for, 6 gives 35 and 0 gives 5.
    /// </summary>
    [Theory]
    [InlineData(6, 35)]
    [InlineData(5, 30)]
    [InlineData(2, 15)]
    [InlineData(0, 5)]
    public void Lower_quality_means_fewer_particles(int quality, int expected)
    {
        stage.Platform.Quality = quality;
        var spring = new SceneObject(stage, "spring").Add(new Particles { Rate = 30, Life = 9 });
        for (var i = 0; i < 11; i++) stage.Advance(0.1);
        // With a life of 9 seconds, the particles outlast the 1.1 seconds of this test. The extra
        // tenth of a second explains the factor 1.1 in the upper bound.
        Assert.InRange(spring.Alive, expected - 1, expected * 1.1 + 1);
        // A burst is there as soon as the component has been added, without any Advance.
        Assert.Equal(expected, new SceneObject(stage, "burst").Add(new Particles { Burst = 30 }).Alive);
    }

    /// <summary>
    /// Smoke always rises at the same speed. While the player uses the mouse, every second frame is drawn. When he hasn't touched it for a while, only every
    /// fourth one is.
    /// </summary>
    [Fact]
    public void Smoke_is_drawn_in_fewer_frames_while_the_player_is_away()
    {
        // Each cloud lasts for a random time, so that by chance there may be far fewer of them.
        stage.Random = new Random(1);
        new SceneObject(stage, "sheet").Add<Layer>();
        var smoke = new SceneObject(stage, "smoke", stage.Find("sheet")).Add(new Particles { Rate = 3, Life = 5, Limit = 60 });
        using var surface = SKSurface.Create(new SKImageInfo(960, 640));
        // Lets the number of clouds settle, so that the counts taken later can be compared with
        // this one.
        Pass(10);
        var alive = smoke.Alive;
        stage.Pointer.Move(new(480, 320));
        // Ten seconds have 300 frames, and half of them are drawn after the pointer has moved.
        Assert.InRange(Pass(10), 149, 151);
        Assert.InRange(smoke.Alive, alive - 5, alive + 5);
        // These seconds use up the time for which the movement of the pointer still counts as
        // activity. Without them, the next count would mix both rates.
        Pass(6);
        // A quarter of 300 frames is 75.
        Assert.InRange(Pass(10), 74, 76);
        Assert.InRange(smoke.Alive, alive - 5, alive + 5);

        // Returns how many frames were drawn.
        int Pass(int seconds)
        {
            var drawn = 0;
            for (var i = 0; i < seconds * 30; i++)
            {
                stage.Advance(Clock.FrameLength);
                if (!stage.NeedsDrawing) continue;
                stage.DrawChanges(surface.Canvas);
                drawn++;
            }
            return drawn;
        }
    }

    [Fact]
    public void Objects_lower_on_the_screen_are_drawn_later()
    {
        var ground = new SceneObject(stage, "ground");
        ground.Add<DepthOrder>();
        foreach (var (name, y) in new[] { ("near", -50f), ("far", 80f), ("middle", 10f) })
            new SceneObject(stage, name, ground) { LocalPosition = new(0, y, 0) };
        stage.Advance(0.05);
        // Y grows upwards, so the children are sorted from the highest Y to the lowest: 80, 10,
        // -50. They were added in another order to make the sorting visible.
        Assert.Equal(["far", "middle", "near"], ground.Children.Select(c => c.Name));
    }
}
