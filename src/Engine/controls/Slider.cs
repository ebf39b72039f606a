namespace Quorvel.Engine;

public sealed class Slider : Control
{
    /// <summary>Told of every change, by hand or by code.</summary>
    public event Action<float>? Changed;

    public float Value { get; set; }

    public float Min { get; set; }

    public float Max { get; set; } = 1;

    /// <summary>Takes whole numbers only.</summary>
    public bool Whole { get; set; }

    public void SetSilently(float value) => Changed?.Invoke(value);
}
