using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What every behaviour of the game starts from: it knows the scene's root, the game state and the interface engine.</summary>
public abstract class GameBehaviour : Behaviour
{
    public SceneObject root { get => field ??= FindRoot(); set; }

    public DataEngine i { get => field ??= root?.Get<DataEngine>(); set; }

    public UIEngine u { get => field ??= root?.Get<UIEngine>(); set; }

    /// <summary>While a new scene replaces the old one there are two of that name: what stands below one belongs to it.</summary>
    private SceneObject FindRoot()
    {
        for (var at = Object; at is not null; at = at.Parent)
            if (at.Name == "Root") return at;
        return Stage.Top.Child("Root");
    }
}
