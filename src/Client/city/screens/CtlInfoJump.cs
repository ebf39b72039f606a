using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens the guide to the rules at one of its pages.</summary>
public class CtlInfoJump : GameBehaviour, IPointerDown
{
    /// <summary>The tab and the page to open.</summary>
    public SceneObject jumpTab, jumpUI;

    /// <summary>The container of all the guide's tabs, and the container of all its pages.</summary>
    public CtlMutexContainer mutexContainer, MainContainer;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        mutexContainer.Visit(jumpTab);
        MainContainer.Visit(jumpUI);
        u.goOnTo(u.guideUI, Object);
    }
}
