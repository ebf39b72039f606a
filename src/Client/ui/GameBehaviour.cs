using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What every behaviour of the game starts from: it knows the scene's root, the game state and the interface engine.</summary>
public abstract class GameBehaviour : Behaviour
{
    public SceneObject root { get => field ??= Stage.Top.Child("Root"); set; }

    public DataEngine i { get => field ??= root?.Get<DataEngine>(); set; }

    public UIEngine u { get => field ??= root?.Get<UIEngine>(); set; }
}
