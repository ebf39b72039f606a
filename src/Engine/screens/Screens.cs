namespace Quorvel.Engine;

/// <summary>The objects described by the packaged screen files.</summary>
public sealed class Screens(Stage stage)
{
    /// <summary>Builds every packaged screen, hidden until somebody shows it.</summary>
    public void Load() { }

    /// <summary>An object by its screen and name ("loginUI/loginBtn"), hidden or not, or null.</summary>
    public SceneObject? Find(string path) => stage.Find(path);
}
