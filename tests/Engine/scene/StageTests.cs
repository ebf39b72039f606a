/*
 * Checks the core of the engine: the order of a behaviour's events, the clock, routines,
 * positions, lookup by name, cameras and work from other threads. Most tests let time pass with
 * Frames or Advance and then read the shared log, to which Recorder writes one line for each
 * event. Others set a property on an object and read back what follows from it. Expected logs are
 * compared in full where the order matters, so a new event in Recorder changes them.
 */
using System.Collections;
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class StageTests
{
    private readonly Stage stage = new();
    private readonly List<string> log = [];

    private sealed class Recorder(List<string> log, string name) : Behaviour
    {
        public Action<string>? Also { get; init; }

        private void Say(string moment)
        {
            // The line is written before Also is called, so the log has the event even if Also
            // throws.
            log.Add($"{name} {moment}");
            Also?.Invoke(moment);
        }

        public override void OnCreated() => Say("created");
        public override void OnEnabled() => Say("enabled");
        public override void OnStarted() => Say("started");
        public override void OnFrame() => Say("frame");
        public override void OnDisabled() => Say("disabled");
        public override void OnDestroyed() => Say("destroyed");
    }

    private SceneObject Add(string name, SceneObject? parent = null, Action<string>? also = null)
    {
        var item = new SceneObject(stage, name, parent);
        item.Add(new Recorder(log, name) { Also = also });
        return item;
    }

    private void Frames(int count)
    {
        for (var i = 0; i < count; i++) stage.Advance(Clock.FrameLength);
    }

    [Fact]
    public void Parents_are_created_enabled_started_and_destroyed_before_their_children()
    {
        var parent = new SceneObject(stage, "holder") { Active = false };
        var a = Add("a", parent);
        Add("b", a);
        // Creation waits too: a behaviour on an inactive object gets no OnCreated until the object
        // is first shown.
        Assert.Empty(log);

        parent.Active = true;
        Frames(1);
        // Hiding and showing repeats only the disabled and enabled events. The objects aren't
        // created or started a second time.
        a.Active = false;
        a.Active = true;
        // Destroying first disables the whole branch, and only then are the destroyed events sent,
        // so no object is destroyed while its child is still enabled.
        a.Destroy();

        Assert.Equal(
            ["a created", "a enabled", "b created", "b enabled", "a started", "b started", "a frame", "b frame",
             "a disabled", "b disabled", "a enabled", "b enabled", "a disabled", "b disabled", "a destroyed", "b destroyed"], log);
    }

    [Fact]
    public void An_exception_in_a_handler_ends_only_that_call()
    {
        // This handler throws at every event, including created and enabled, yet the object still
        // gets its frames.
        Add("bad", also: _ => throw new InvalidOperationException("expected by this test"));
        Add("good");
        Frames(2);
        Assert.Equal(2, log.Count(l => l == "bad frame"));
        Assert.Equal(2, log.Count(l => l == "good frame"));
    }

    [Fact]
    public void An_object_may_hide_itself_in_its_own_OnEnabled()
    {
        // The variable is declared first, because the handler below refers to the object that it
        // belongs to.
        SceneObject? shy = null;
        shy = new SceneObject(stage, "shy") { Active = false };
        shy.Add(new Recorder(log, "shy") { Also = moment => { if (moment == "enabled") shy.Active = false; } });
        Add("child", shy);
        shy.Active = true;
        Frames(2);
        // The object is hidden again before its children have had their turn, so the child isn't
        // even created, and the object itself isn't started.
        Assert.Equal(["shy created", "shy enabled", "shy disabled"], log);
    }

    [Fact]
    public void Frames_and_fixed_steps_each_have_their_own_rate()
    {
        var counter = new SceneObject(stage, "counter").Add<Counter>();
        for (var i = 0; i < 600; i++) stage.Advance(1.0 / 60);
        // Ten seconds give 300 frames, 30 a second, and 500 fixed steps, 50 a second, though
        // Advance was called 60 times a second.
        Assert.InRange(counter.Frames, 299, 301);
        Assert.InRange(counter.Steps, 499, 501);
        // About 900 frames would be due after this gap, as when a computer wakes up. The stage
        // makes up for just a few of them.
        stage.Advance(30);
        Assert.InRange(counter.Frames, 302, 304);
    }

    private sealed class Counter : Behaviour
    {
        public int Frames, Steps;

        public override void OnFrame() => Frames++;

        public override void OnFixedStep() => Steps++;
    }

    [Fact]
    public void Other_threads_never_see_half_finished_changes()
    {
        var entered = new List<bool>();
        stage.Post(() =>
        {
            // The attempt has to come from another thread, since the thread that holds the lock
            // could enter it again. It tries once without waiting, so joining it here can't cause
            // a deadlock.
            var other = new Thread(() => entered.Add(stage.Gate.TryEnter()));
            other.Start();
            other.Join();
        });
        Frames(1);
        Assert.Equal([false], entered);
        // Advance must also let go of the lock when it returns.
        Assert.False(stage.Gate.IsHeldByCurrentThread);
    }

    [Fact]
    public void Routines_run_one_step_a_frame_even_on_hidden_objects_and_end_with_the_object()
    {
        var steps = 0;
        IEnumerator Inner() { steps++; yield return null; }
        IEnumerator Count()
        {
            yield return Inner();
            yield return Wait.Seconds(1);
            while (true) { steps++; yield return null; }
        }
        var item = Add("runner");
        var routine = item.Get<Recorder>()!.Run(Count());
        // Run carries out the routine up to its first pause at once, and that includes the nested
        // routine.
        Assert.Equal(1, steps);
        item.Active = false;
        // 25 frames are about 0.83 seconds, less than the wait of one second. Ten more make about
        // 1.17, so the loop has begun by then, although the object is hidden.
        Frames(25);
        Assert.Equal(1, steps);
        Frames(10);
        Assert.InRange(steps, 3, 7);
        item.Destroy();
        var before = steps;
        Frames(3);
        // The loop has no end of its own. Destroying its object is what finishes it.
        Assert.Equal(before, steps);
        Assert.True(routine.Finished);
    }

    [Fact]
    public void An_objects_world_position_depends_on_its_parents_position_scale_and_rotation()
    {
        var parent = new SceneObject(stage, "parent") { LocalPosition = new(100, 50, 0), LocalScale = new(2, 2, 1), LocalEuler = new(0, 0, 90) };
        var child = new SceneObject(stage, "child", parent) { LocalPosition = new(10, 0, 5) };
        // The child's 10 are doubled by the scale and turned from X to Y by 90 degrees: (100, 50 +
        // 20), with Z left at 5.
        Assert.True(Vector3.Distance(new(100, 70, 5), child.Position) < 0.001f, child.Position.ToString());
        child.Position = new(100, 70, 0);
        // Setting the world position goes the same way backwards and gives the local position that
        // leads there.
        Assert.True(Vector3.Distance(new(10, 0, 0), child.LocalPosition) < 0.001f, child.LocalPosition.ToString());
    }

    [Fact]
    public void Boxes_keep_their_distance_from_their_anchors()
    {
        // This is the size for which the boxes are placed. The distances to the right and lower
        // edges are worked out from it: 960 - 280 - 400 = 280 and 640 - 140 - 320 = 180.
        var sheet = new SceneObject(stage, "sheet") { Size = new(960, 640) };
        SceneObject Box(Anchor anchor)
        {
            var box = new SceneObject(stage, "box", sheet);
            box.PlaceBox(280, 140, 400, 320, anchor);
            return box;
        }
        var (center, right, fill) = (Box(Anchor.Center), Box(Anchor.BottomRight), Box(Anchor.Fill));
        sheet.Size = new(1200, 700);
        // The box's centre was 480 from the left and 300 from the top, 20 above the middle of the
        // sheet, and it stays there.
        Assert.Equal(new Vector3(0, 20, 0), center.LocalPosition);
        Assert.Equal(new Vector2(400, 320), center.Size);
        // The box was designed to be 280 from the right edge and 180 from the lower one.
        Assert.Equal(new Vector3(600 - 280 - 200, -350 + 180 + 160, 0), right.LocalPosition);
        // Filling keeps all four distances, so the size takes up the change: 1200 - 560 = 640 and
        // 700 - 320 = 380.
        Assert.Equal(new Vector2(640, 380), fill.Size);
    }

    [Fact]
    public void A_name_finds_only_active_objects_and_a_path_finds_hidden_ones_too()
    {
        var hidden = Add("panel");
        var title = Add("title", hidden);
        hidden.Active = false;
        Assert.Null(stage.Find("title"));
        // The path is followed from the top down, so it doesn't matter that the panel is hidden.
        Assert.Same(title, stage.Find("panel/title"));
        hidden.Active = true;
        Assert.Same(title, stage.Find("title"));
    }

    [Fact]
    public void Cameras_convert_world_points_to_screen_points_and_back()
    {
        stage.View.Resize(1920, 1280);
        var camera = new SceneObject(stage, "camera") { LocalPosition = new(100, 0, -10) }.Add<Camera>();
        camera.Zoom = 0.5f;
        var screen = camera.WorldToScreen(new(100, 40, 0));
        // The window of 1920 by 1280 is measured as 960 by 640, with its middle at (480, 320). The
        // point is 40 above the camera, which is 20 at half zoom, and 10 in front of it.
        Assert.Equal(new Vector3(480, 340, 10), screen);
        // The depth in Z is needed on the way back: it is what brings the point to Z 0 again.
        Assert.Equal(new Vector3(100, 40, 0), camera.ScreenToWorld(screen));
    }

    /// <summary>
    /// The cases include straight back and straight up, where a rotation worked out from a fixed up
    /// direction easily breaks down. The lengths differ from one, since only the direction counts.
    /// </summary>
    [Theory]
    [InlineData(0, 0, -2)]
    [InlineData(3, 0, 4)]
    [InlineData(-1, 2, 2)]
    [InlineData(0, 5, 0)]
    [InlineData(4, -3, 0)]
    public void An_object_faces_the_direction_that_was_set_as_Forward(float x, float y, float z)
    {
        var direction = new Vector3(x, y, z);
        var item = new SceneObject(stage, "missile") { Forward = direction };
        Assert.True(Vector3.Distance(Vector3.Normalize(direction), item.Forward) < 0.0001f, item.Forward.ToString());
        Assert.True(Vector3.Distance(item.Forward, Vector3.TransformNormal(Vector3.UnitZ, item.World)) < 0.0001f);
    }

    /// <summary>
    /// For the last case, adding 360 to so small a negative number gives exactly 360 as a float,
    /// which must still be returned as 0.
    /// </summary>
    [Theory]
    [InlineData(-10, 350)]
    [InlineData(360, 0)]
    [InlineData(725, 5)]
    [InlineData(-1e-9f, 0)]
    public void Angles_are_returned_as_less_than_one_full_turn(float set, float read) =>
        Assert.Equal(new Vector3(read, 0, read), new SceneObject(stage, "wheel") { LocalEuler = new(set, 0, set) }.LocalEuler);

    [Fact]
    public void A_newly_shown_object_isnt_drawn_before_its_first_frame()
    {
        var popup = Add("popup");
        popup.Active = false;
        Frames(2);
        popup.Active = true;
        // A millisecond is too short for a frame, so the popup is active but hasn't had its first
        // OnFrame. Drawing it now could show it with contents that aren't up to date.
        stage.Advance(0.001);
        Assert.False(stage.NeedsDrawing);
        Frames(1);
        Assert.True(stage.NeedsDrawing);
    }

    [Fact]
    public void An_object_that_is_shown_during_a_frame_has_its_first_frame_at_once()
    {
        var popup = new SceneObject(stage, "holder") { Active = false };
        Add("popup", popup);
        // The operator keeps the popup active once it has been shown, whatever event comes next.
        Add("opener", also: moment => popup.Active |= moment == "frame");
        Frames(1);
        // Skip leaves out the created event. The other three must come within the single frame in
        // which the popup was shown.
        Assert.Equal(["popup enabled", "popup started", "popup frame"], log.Where(l => l.StartsWith("popup")).Skip(1));
        Assert.True(stage.NeedsDrawing);
    }

    [Fact]
    public void Work_from_other_threads_runs_when_the_stage_next_advances()
    {
        var ran = 0;
        var thread = new Thread(() => stage.Post(() => ran = Environment.CurrentManagedThreadId));
        thread.Start();
        thread.Join();
        // The other thread has ended by now, so this shows that Post puts the work in a queue and
        // doesn't run it.
        Assert.Equal(0, ran);
        // Posted work runs even if no time passes, and on the thread that calls Advance.
        stage.Advance(0);
        Assert.Equal(Environment.CurrentManagedThreadId, ran);
    }
}
