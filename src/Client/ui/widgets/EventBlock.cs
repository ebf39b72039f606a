using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>As long as it is held, nothing below moves along with the pointer.</summary>
public class EventBlock : GameBehaviour, IPointerDown, IPointerUp, IPointerHover
{
    /// <summary>The lock as this saw it last.</summary>
    public bool uguiEventLock;

    public virtual void OnPointerDown(PointerEvent pointer) => u.uguiEventLock = true;

    public virtual void OnPointerUp(PointerEvent pointer) => u.uguiEventLock = false;

    public virtual void OnPointerEnter(PointerEvent pointer) => xDebug.Log("on mouse enter");

    public virtual void OnPointerExit(PointerEvent pointer) { }

    public override void OnFrame() => uguiEventLock = u.uguiEventLock;

    /// <summary>Who can't be released any more holds nothing.</summary>
    public override void OnDisabled() => u.uguiEventLock = false;
}

public partial class UIEngine
{
    /// <summary>The pointer is held on something that keeps it from what lies below.</summary>
    public bool uguiEventLock;
}
