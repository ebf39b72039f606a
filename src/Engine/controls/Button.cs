namespace Quorvel.Engine;

public sealed class Button : Control, IPointerClick
{
    public event Action? Click;

    public void OnPointerClick(PointerEvent pointer) => Click?.Invoke();
}
