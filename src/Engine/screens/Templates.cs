namespace Quorvel.Engine;

/// <summary>Objects made again and again from a packaged description.</summary>
public sealed class Templates(Stage stage)
{
    /// <summary>
    /// A new object from the template at that path ("Art/Buildings/Palace" is the resource "Templates/Art/Buildings/Palace.xml"), shown at once.
    /// Templates in the parent's own screen file take precedence.
    /// </summary>
    public SceneObject Instantiate(string path, SceneObject? parent = null) => stage.Screens.Instantiate(path, parent ?? stage.Top);
}
