using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>A switch, or one of several tabs.</summary>
public sealed class Toggle : Control, IPointerClick
{
    private bool value;

    /// <summary>Raised for every change by the player or by code, except for those made by <see cref="SetSilently"/>.</summary>
    public event Action<bool>? Changed;

    public bool Value
    {
        get => value;
        set
        {
            if (this.value == value) return;
            SetSilently(value);
            Changed?.Invoke(value);
        }
    }

    /// <summary>Changes the value without raising an event.</summary>
    public void SetSilently(bool value)
    {
        if (this.value == value) return;
        this.value = value;
        Show();
    }

    /// <summary>
    /// Keeps a switch from being mirrored in languages that are read from right to left. It is always drawn at the
    /// left edge of its box, with its label to the right.
    /// </summary>
    public override void OnCreated()
    {
        if (IsSwitch) Object.Mirrors = false;
    }

    public void OnPointerClick(PointerEvent pointer) => Value = !value;

    protected override string DefaultStyle => "toggle";

    private protected override string DefaultSound => IsSwitch ? "toggle" : base.DefaultSound;

    internal override SKRect LabelRoom => IsSwitch ? new SKRect(Switch(default).Right + 10, 0, 0, 0) : base.LabelRoom;

    internal override Align LabelAlign => IsSwitch ? Align.Left : base.LabelAlign;

    private bool IsSwitch => Look?.Normal is { NineSlice: null };

    private protected override void DrawBack(SKCanvas canvas, Vector2 size, Style style, SKColor tint) =>
        ((value ? style.On : null) ?? style.Background(State))?.Draw(canvas, Switch(size), tint);

    private protected override SKRect FocusBox(Vector2 size) => Switch(size);

    /// <summary>
    /// The part of the box in which the toggle is drawn. A switch keeps its own size at the left edge and leaves
    /// the rest to its label, and a tab fills the box.
    /// </summary>
    private SKRect Switch(Vector2 size) => Look?.Normal is { NineSlice: null } sprite
        ? SKRect.Create(0, (size.Y - sprite.Height) / 2, sprite.Width, sprite.Height)
        : new SKRect(0, 0, size.X, size.Y);
}
