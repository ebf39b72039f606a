using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The base of all behaviors of the game: it knows the scene's root, the game state and the interface engine.</summary>
public abstract class GameBehaviour : Behaviour
{
    public SceneObject root { get => field ??= FindRoot(); set; }

    public DataEngine i { get => field ??= root?.Get<DataEngine>(); set; }

    public UIEngine u { get => field ??= root?.Get<UIEngine>(); set; }

    /// <summary>Finds the root above this object. While a new scene replaces the old one, there are two roots.</summary>
    private SceneObject FindRoot()
    {
        for (var at = Object; at is not null; at = at.Parent)
            if (at.Name == "Root") return at;
        return Stage.Top.Child("Root");
    }
}
