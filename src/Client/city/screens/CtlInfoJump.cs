using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens the help at one of its pages.</summary>
public class CtlInfoJump : GameBehaviour, IPointerDown
{
    /// <summary>The tab and the page to open.</summary>
    public SceneObject jumpTab, jumpUI;

    /// <summary>The containers of all tabs and all pages of the help.</summary>
    public CtlMutexContainer mutexContainer, MainContainer;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        (mutexContainer.activeChild, MainContainer.activeChild) = (jumpTab, jumpUI);
        u.goOnTo(u.guideUI, Object);
    }
}
