using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>One of the states in which players see a screen.</summary>
/// <param name="Screen">The screen's name.</param>
/// <param name="Name">What sets this look apart: "empty", "full", "locked", "waiting"…</param>
/// <param name="Dress">Brings the game into this state before the screen opens. The game always starts with the city of <see cref="SampleCity"/>,
/// whatever other looks have changed.</param>
/// <param name="Then">What happens after the screen has opened, such as a press on a tab.</param>
public sealed record Look(string Screen, string Name, Action<DataEngine> Dress = null, Action<DataEngine> Then = null)
{
    public override string ToString() => $"{Screen} {Name}";
}

/// <summary>
/// The looks of the screens of one part of the game, in a class such as <c>ShopLooks</c> next to its tests. Such classes are found automatically.
/// </summary>
public abstract class Looks(IEnumerable<Look> all)
{
    public static readonly Looks[] Themes = [.. typeof(Looks).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Looks)))
        .OrderBy(type => type.Name, StringComparer.Ordinal).Select(type => (Looks)Activator.CreateInstance(type))];

    public string Theme => GetType().Name[..^nameof(Looks).Length].ToLowerInvariant();

    public IReadOnlyList<Look> All { get; } = [.. all];
}

public static class LookParts
{
    /// <summary>Presses an object by its name ("messageUI/mailTab"). Fails if a player couldn't press it.</summary>
    public static void Press(this DataEngine game, string path)
    {
        var item = game.Stage.Screens.Find(path) ?? throw new ArgumentException($"there is no {path}");
        if (item.OutOfReach is { } reason) throw new InvalidOperationException($"{path} {reason}");
        // If an object has just disappeared under the pointer, a press there is ignored until the pointer has moved.
        game.Stage.Pointer.Move(default);
        game.Stage.Pointer.Press(item.ScreenPoint());
        game.Stage.Advance(Clock.FrameLength);
        game.Stage.Pointer.Release(item.ScreenPoint());
        game.Stage.Advance(Clock.FrameLength);
    }

    /// <summary>Finds a behavior by its object's name ("loginUI/userNameObj").</summary>
    public static T On<T>(this DataEngine game, string path) where T : Behaviour => game.Stage.Screens.Find(path)?.Get<T>() ?? throw new ArgumentException($"there is no {typeof(T).Name} on {path}");
}
