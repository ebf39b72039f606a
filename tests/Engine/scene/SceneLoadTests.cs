/*
 * Checks how a scene that is built in steps takes the place of the running one. Build is a lazy
 * iterator that yields its progress, so its code runs while the stage advances, and an exception
 * in it ends up in the load's Failure. The old root must stay until the new scene is complete and
 * activated.
 */
using Quorvel.Engine;

namespace Quorvel.Tests;

public class SceneLoadTests
{
    private readonly Stage stage = new();

    [Fact]
    public void A_new_scene_replaces_the_old_one_when_it_is_activated()
    {
        var old = new SceneObject(stage, "Root");
        stage.AddScene("city", root => Build(root, fail: false));
        var load = stage.LoadScene("city", activate: false);
        for (var i = 0; i < 10; i++) stage.Advance(0.1);
        // Progress stops at 0.9 until the scene may be activated, even though the builder has
        // yielded 1.
        Assert.Equal(0.9f, load.Progress);
        Assert.Same(old, stage.Find("Root"));

        load.Activate = true;
        stage.Advance(0.1);
        Assert.True(load.Finished);
        Assert.True(old.Destroyed);
        Assert.NotNull(stage.Find("third"));
        Assert.Single(stage.Top.Children);
    }

    [Fact]
    public void A_scene_that_fails_to_load_leaves_the_old_one_running()
    {
        var old = new SceneObject(stage, "Root");
        stage.AddScene("city", root => Build(root, fail: true));
        var load = stage.LoadScene("city");
        for (var i = 0; i < 5; i++) stage.Advance(0.1);
        Assert.True(load.Finished);
        Assert.IsType<InvalidOperationException>(load.Failure);
        Assert.True(old.ActiveInScene);
        Assert.Single(stage.Top.Children);
    }

    private static IEnumerable<float> Build(SceneObject root, bool fail)
    {
        _ = new SceneObject(root.Stage, "first", root);
        yield return 0.5f;
        // By now one object exists, so the load also has a half-built scene to remove.
        if (fail) throw new InvalidOperationException("expected by this test");
        _ = new SceneObject(root.Stage, "third", root);
        yield return 1;
    }
}
