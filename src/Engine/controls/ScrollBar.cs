namespace Quorvel.Engine;

public sealed class ScrollBar : Control
{
    /// <summary>Told of every change, by hand or by code.</summary>
    public event Action<float>? Changed;

    /// <summary>0 is the left or lower end, 1 the right or upper one.</summary>
    public float Value { get; set; }

    /// <summary>How much of the whole is in view, 0 to 1: the length of its grip.</summary>
    public float Share { get; set; } = 1;

    public bool Vertical { get; set; } = true;

    public void SetSilently(float value) => Changed?.Invoke(value);
}
