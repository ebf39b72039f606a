using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens and closes screens and turns the game state into texts and images. It stands on "Root", beside the game state.</summary>
public partial class UIEngine : GameBehaviour
{
    [Scene] public SceneObject startUI;

    /// <summary>The player must wait for a reply.</summary>
    public bool waiting;

    // Until the game state looks for accounts itself, every start is a first one.
    public override void OnStarted() => manualLoad();

    /// <summary>No account is stored: the player chooses how to get one.</summary>
    public virtual void manualLoad()
    {
        waiting = false;
        startUI.Active = true;
    }

    /// <summary>Shows a short message that passes by itself.</summary>
    public virtual void toast(string msg, string color)
    {
    }
}
