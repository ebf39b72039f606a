using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The one scene of the game: "Root" with the game state, the interface engine and all screens.</summary>
public static class GameScene
{
    public const string Name = "Loading";

    /// <summary>Draws the first screens' pictures on other threads, so that they are ready when the screens are.</summary>
    public static void Prepare(Stage stage) => stage.Sprites.Prepare(stage.Sprites.Names.Where(static name => name.StartsWith("title", StringComparison.Ordinal)));

    /// <summary>Puts the game on the stage; it begins a few frames later. The same again is a fresh start.</summary>
    public static SceneLoad Open(Stage stage)
    {
        stage.AddScene(Name, stage.Screens.Build);
        return stage.LoadScene(Name);
    }
}
