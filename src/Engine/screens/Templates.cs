namespace Quorvel.Engine;

/// <summary>Objects made again and again from a packaged description.</summary>
public sealed class Templates(Stage stage)
{
    /// <summary>
    /// A new object from the template of that path ("Art/Buildings/Palace" is the resource "Templates/Art/Buildings/Palace.xml"), shown at once.
    /// Those that the parent's own screen file holds go before.
    /// </summary>
    public SceneObject Instantiate(string path, SceneObject? parent = null) => stage.Screens.Instantiate(path, parent ?? stage.Top);
}
