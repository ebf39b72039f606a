namespace Quorvel.Engine;

/// <summary>Makes new objects from packaged templates.</summary>
public sealed class Templates(Stage stage)
{
    /// <summary>
    /// Makes an object from the template at a path. The object is visible unless the template has active="false". The path "Particles/FireSpark" means the
    /// resource "Templates/Particles/FireSpark.xml". Templates in the parent's own screen file take precedence.
    /// </summary>
    public SceneObject Instantiate(string path, SceneObject? parent = null) => stage.Screens.Instantiate(path, parent ?? stage.Top);
}
