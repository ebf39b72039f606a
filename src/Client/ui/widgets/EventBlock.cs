using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>While the pointer holds it, nothing below moves along with the pointer.</summary>
public class EventBlock : GameBehaviour, IPointerDown, IPointerUp, IPointerHover
{
    /// <summary>The lock as of the last frame.</summary>
    public bool uguiEventLock;

    public virtual void OnPointerDown(PointerEvent pointer) => u.uguiEventLock = true;

    public virtual void OnPointerUp(PointerEvent pointer) => u.uguiEventLock = false;

    public virtual void OnPointerEnter(PointerEvent pointer) => xDebug.Log("on mouse enter");

    public virtual void OnPointerExit(PointerEvent pointer) { }

    public override void OnFrame() => uguiEventLock = u.uguiEventLock;

    /// <summary>What is hidden can no longer be released, so it gives the lock back.</summary>
    public override void OnDisabled() => u.uguiEventLock = false;
}

public partial class UIEngine
{
    /// <summary>The pointer holds something that shields what lies below.</summary>
    public bool uguiEventLock;
}
