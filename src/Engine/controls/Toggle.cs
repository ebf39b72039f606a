namespace Quorvel.Engine;

public sealed class Toggle : Control
{
    /// <summary>Told of every change, by hand or by code.</summary>
    public event Action<bool>? Changed;

    public bool Value { get; set; }

    public void SetSilently(bool value) => Changed?.Invoke(value);
}
