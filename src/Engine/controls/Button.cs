namespace Quorvel.Engine;

public sealed class Button : Control, IPointerClick
{
    public event Action? Click;

    /// <summary>Name of the sound that a press makes.</summary>
    public string Sound { get; set; } = "click";

    public void OnPointerClick(PointerEvent pointer) => Click?.Invoke();
}
