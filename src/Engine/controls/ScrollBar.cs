namespace Quorvel.Engine;

/// <summary>Shows which part of a long list or text is in view, and scrolls it.</summary>
public sealed partial class ScrollBar : Control, IPointerDown, IPointerDrag
{
    private const float ShortestGrip = 24;

    private float value;
    private float share = 1;
    private bool vertical = true;
    private float grip;

    public ScrollBar() => Sound = "";

    /// <summary>Raised for every change by the player or by code, except for those made by <see cref="SetSilently"/>.</summary>
    public event Action<float>? Changed;

    /// <summary>0 is the left or lower end, 1 the right or upper one.</summary>
    public float Value
    {
        get => value;
        set
        {
            var before = this.value;
            SetSilently(value);
            if (before != this.value) Changed?.Invoke(this.value);
        }
    }

    /// <summary>How much of the content is in view, from 0 to 1. The grip, the part that the player drags, takes up the same share of the bar.</summary>
    public float Share
    {
        get => share;
        set
        {
            if (share == value) return;
            share = value;
            Show();
        }
    }

    public bool Vertical
    {
        get => vertical;
        set
        {
            if (vertical == value) return;
            vertical = value;
            Show();
        }
    }

    bool IPointerDrag.DragsAtOnce => true;

    internal override bool IsTabStop => false;

    private float Length => vertical ? Object.Height : Object.Width;

    private float Grip => Math.Min(Length, Math.Max(ShortestGrip, Length * share));

    /// <summary>The distance of the grip from the left or upper end.</summary>
    private float GripStart => (Length - Grip) * (vertical ? 1 - value : value);

    /// <summary>Changes the value without raising an event.</summary>
    public void SetSilently(float value)
    {
        value = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1);
        if (this.value == value) return;
        this.value = value;
        Show();
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        grip = Along(pointer) - GripStart;
        if (grip < 0 || grip > Grip) grip = Grip / 2;
        OnDrag(pointer);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (Length <= Grip) return;
        var place = (Along(pointer) - grip) / (Length - Grip);
        Value = vertical ? 1 - place : place;
    }

    private float Along(PointerEvent pointer)
    {
        var place = Object.FromScreen(pointer.Position);
        return vertical ? place.Y : place.X;
    }
}
