namespace Quorvel.Engine;

public sealed class Button : Control, IPointerClick
{
    public event Action? Click;

    /// <summary>True when something handles the button's clicks.</summary>
    internal bool Bound => Click is not null;

    public void OnPointerClick(PointerEvent pointer) => Click?.Invoke();
}
