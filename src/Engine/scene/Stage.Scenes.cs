using System.Diagnostics;

namespace Quorvel.Engine;

/// <summary>A scene that is being loaded.</summary>
public sealed class SceneLoad
{
    internal SceneLoad(string name) => Name = name;

    public string Name { get; }

    /// <summary>From 0 to 0.9 while the scene is being built, and 1 when it has replaced the old one.</summary>
    public float Progress { get; internal set; }

    /// <summary>If false, the old scene stays until this is set to true.</summary>
    public bool Activate { get; set; } = true;

    public bool Finished { get; internal set; }

    /// <summary>Why the scene couldn't be built, or null if nothing has failed. After a failure, the old scene stays.</summary>
    public Exception? Failure { get; internal set; }
}

public sealed partial class Stage
{
    /// <summary>How much time in each frame may be spent on building a scene while an old one is running, and while there is none.</summary>
    private static readonly TimeSpan BuildingShare = TimeSpan.FromMilliseconds(6), FirstBuildingShare = TimeSpan.FromMilliseconds(100);

    private readonly Dictionary<string, Func<SceneObject, IEnumerable<float>>> scenes = [];

    /// <summary>
    /// Registers a scene by name, with the steps that build it below a new, still hidden "Root". Each step returns how much of the
    /// scene is built, from 0 to 1.
    /// </summary>
    public void AddScene(string name, Func<SceneObject, IEnumerable<float>> build) => scenes[name] = build;

    /// <summary>
    /// Builds a scene while the old one goes on, and spends only a few milliseconds of each frame on it. Then the new "Root"
    /// replaces the old one, of which nothing is kept.
    /// </summary>
    public SceneLoad LoadScene(string name, bool activate = true)
    {
        if (!scenes.TryGetValue(name, out var build)) throw new ArgumentException($"there is no scene \"{name}\"");
        var load = new SceneLoad(name) { Activate = activate };
        Routines.Run(Top, Load(load, build));
        return load;
    }

    private IEnumerator<object?> Load(SceneLoad load, Func<SceneObject, IEnumerable<float>> build)
    {
        var root = new SceneObject(this, "Root") { Active = false };
        using var steps = build(root).GetEnumerator();
        var share = Top.Children.Any(c => c != root && c.Name == "Root") ? BuildingShare : FirstBuildingShare;
        while (Step(steps, load, share)) yield return null;
        if (load.Failure is not null)
        {
            root.Destroy();
            load.Finished = true;
            yield break;
        }
        load.Progress = 0.9f;
        while (!load.Activate) yield return null;
        foreach (var old in Top.Children.Where(c => c != root && c.Name == "Root").ToList()) old.Destroy();
        Pointer.Forget();
        Keyboard.Forget();
        root.Active = true;
        load.Progress = 1;
        load.Finished = true;
    }

    private static bool Step(IEnumerator<float> steps, SceneLoad load, TimeSpan share)
    {
        var start = Stopwatch.GetTimestamp();
        try
        {
            while (steps.MoveNext())
            {
                load.Progress = Math.Clamp(steps.Current, 0, 1) * 0.9f;
                if (Stopwatch.GetElapsedTime(start) > share) return true;
            }
        }
        catch (Exception exception)
        {
            load.Failure = exception;
            Log.Error($"The scene \"{load.Name}\" can't be built", exception);
        }
        return false;
    }
}
