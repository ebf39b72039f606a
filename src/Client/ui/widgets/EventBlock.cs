using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>While the player holds the pointer down on this object, the battle map below it doesn't move with the pointer.</summary>
public class EventBlock : GameBehaviour, IPointerDown, IPointerUp, IPointerHover
{
    /// <summary>The state of <see cref="UIEngine.uguiEventLock"/> in the last frame.</summary>
    public bool uguiEventLock;

    public virtual void OnPointerDown(PointerEvent pointer) => u.uguiEventLock = true;

    public virtual void OnPointerUp(PointerEvent pointer) => u.uguiEventLock = false;

    public virtual void OnPointerEnter(PointerEvent pointer) => xDebug.Log("on mouse enter");

    public virtual void OnPointerExit(PointerEvent pointer) { }

    public override void OnFrame() => uguiEventLock = u.uguiEventLock;

    /// <summary>Ends the lock, because nobody can release the pointer on a hidden object.</summary>
    public override void OnDisabled() => u.uguiEventLock = false;
}

public partial class UIEngine
{
    /// <summary>Whether the player is holding the pointer down on an <see cref="EventBlock"/>. The battle map must not move then.</summary>
    public bool uguiEventLock;
}
