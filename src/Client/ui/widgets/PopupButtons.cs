using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Closes the open popup. A button on the battle map closes the map's own popup.</summary>
public class BtnClosePopupUI : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (Object.IsBelow(u.RTSUI)) u.rtsMap.unsetPopupUI();
        else u.leavePopupUI();
    }
}

/// <summary>The area around a window, if the window doesn't darken the game behind it. A press there only closes the window.</summary>
public class PressBeside : GameBehaviour, IPointerClick
{
    public virtual void OnPointerClick(PointerEvent pointer) => Object.Parent.Get<Dialog>().Cancel?.PressByKey();
}

/// <summary>Opens a popup in place of the previous one.</summary>
public class BtnSwitchPopupUI : GameBehaviour, IPointerDown
{
    public SceneObject targetUI;

    public virtual void OnPointerDown(PointerEvent pointer) => u.goOnTo(targetUI, Object);
}

/// <summary>Opens a popup. A review button asks for a review of the game instead, as long as that is allowed.</summary>
public class BtnPopupUISwitch : BtnSwitchPopupUI
{
    public bool reviewButton;

    public override void OnPointerDown(PointerEvent pointer)
    {
        if (reviewButton && i.isReviewAllowed() != 0) u.reviewStartUI.Active = true;
        else base.OnPointerDown(pointer);
    }
}

/// <summary>Opens a popup at one of its tabs.</summary>
public class BtnJumpTab : BtnSwitchPopupUI
{
    public CtlMutexElement tabContainer;

    public override void OnPointerDown(PointerEvent pointer)
    {
        tabContainer.OnPointerDown(pointer);
        base.OnPointerDown(pointer);
    }
}

public class BtnOpenTarget : GameBehaviour, IPointerDown
{
    public SceneObject targetUI;

    public virtual void OnPointerDown(PointerEvent pointer) => targetUI.Active = true;
}

public class BtnCloseTarget : GameBehaviour, IPointerDown
{
    public SceneObject targetUI;

    public virtual void OnPointerDown(PointerEvent pointer) => targetUI.Active = false;
}
