using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens the help at one of its pages. There is no such button while there is no help.</summary>
public class CtlInfoJump : GameBehaviour, IPointerDown
{
    /// <summary>The tab and its page.</summary>
    public SceneObject jumpTab, jumpUI;

    /// <summary>The help's tabs, and its pages.</summary>
    public CtlMutexContainer mutexContainer, MainContainer;

    public override void OnEnabled() => Object.Active = u.guideUI is not null;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        (mutexContainer.activeChild, MainContainer.activeChild) = (jumpTab, jumpUI);
        u.setPopupUI(u.guideUI, "");
    }
}
