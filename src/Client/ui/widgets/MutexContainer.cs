using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows only one object of a list at a time, and hides the others.</summary>
public class MutexContainer : GameBehaviour
{
    public SceneObject[] childrenList = [];
    public SceneObject activeChild;

    public override void OnFrame()
    {
        foreach (var child in childrenList) child.Active = child == activeChild;
    }

    public virtual void setActiveChild(SceneObject activeOne)
    {
        activeChild = activeOne;
        activeOne.Active = true;
    }

    /// <summary>Chooses none of the objects, so that the next frame hides them all.</summary>
    public virtual void removeActiveChild() => activeChild = null;
}
