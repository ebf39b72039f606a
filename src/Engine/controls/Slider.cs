namespace Quorvel.Engine;

/// <summary>Lets the player set a value between two limits by dragging, pressing or using the arrow keys.</summary>
public sealed partial class Slider : Control, IPointerDown, IPointerDrag
{
    private float value;
    private float min;
    private float max = 1;
    private bool whole;
    private float grip;

    /// <summary>Raised for every change by the player or by code, except for those made by <see cref="SetSilently"/>.</summary>
    public event Action<float>? Changed;

    public float Value
    {
        get => Fitting(value);
        set => Change(value, tell: true);
    }

    public float Min
    {
        get => min;
        set => Bound(ref min, value);
    }

    public float Max
    {
        get => max;
        set => Bound(ref max, value);
    }

    /// <summary>If true, the slider takes only whole numbers.</summary>
    public bool Whole
    {
        get => whole;
        set
        {
            var before = Value;
            whole = value;
            Settle(before);
        }
    }

    bool IPointerDrag.DragsAtOnce => true;

    internal override bool TakesArrows => true;

    /// <summary>The value's place between the two ends, from 0 to 1.</summary>
    private float Place => max > min ? (Value - min) / (max - min) : 0;

    /// <summary>Changes the value without raising an event.</summary>
    public void SetSilently(float value) => Change(value, tell: false);

    public void OnPointerDown(PointerEvent pointer)
    {
        // If the player takes hold of the slider's knob, the knob doesn't jump to the pointer.
        grip = PlaceAt(pointer) - Place;
        if (Math.Abs(grip) * Track > KnobWidth / 2) grip = 0;
        OnDrag(pointer);
    }

    public void OnDrag(PointerEvent pointer) => Value = min + (PlaceAt(pointer) - grip) * (max - min);

    internal override bool OnKey(Key key, bool again)
    {
        var step = whole ? 1 : (max - min) / 20;
        switch (key)
        {
            case Key.Left or Key.Right: Value += key == Key.Right != Object.Mirrored ? step : -step; return true;
            case Key.Down: Value -= step; return true;
            case Key.Up: Value += step; return true;
            case Key.Home: Value = min; return true;
            case Key.End: Value = max; return true;
            default: return false;
        }
    }

    private float Track => Math.Max(1, Object.Width - KnobWidth);

    private float PlaceAt(PointerEvent pointer)
    {
        var x = Object.FromScreen(pointer.Position).X;
        return ((Object.Mirrored ? Object.Width - x : x) - KnobWidth / 2) / Track;
    }

    private float Fitting(float wanted)
    {
        if (float.IsNaN(wanted)) return min;
        if (whole) wanted = MathF.Round(wanted);
        return Math.Clamp(wanted, min, Math.Max(min, max));
    }

    private void Change(float wanted, bool tell)
    {
        var before = Value;
        // Before the slider is first shown, its limits may not be set yet, so the value is kept as it is.
        value = Created ? Fitting(wanted) : wanted;
        if (Value == before) return;
        Show();
        if (tell) Changed?.Invoke(Value);
    }

    private void Bound(ref float bound, float to)
    {
        if (bound == to) return;
        var before = Value;
        bound = to;
        Settle(before);
    }

    private void Settle(float before)
    {
        if (Created) value = Value;
        Show();
        if (Value != before) Changed?.Invoke(Value);
    }
}
