namespace Quorvel.Engine;

/// <summary>Objects made again and again from a packaged description.</summary>
public sealed class Templates(Stage stage)
{
    /// <summary>A new object from the template at that resource path ("Art/Buildings/Palace"), shown at once.</summary>
    public SceneObject Instantiate(string path, SceneObject? parent = null) => stage.Screens.Instantiate(path, parent ?? stage.Top);
}
