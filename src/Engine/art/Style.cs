using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>The look of a kind of control: its sprites for each state, its text, and the space around its content.</summary>
public sealed class Style(string name, TextLook text)
{
    public string Name => name;

    /// <summary>The background, or null if there is none. A state that has no sprite of its own shows this one.</summary>
    public Sprite? Normal { get; init; }
    public Sprite? Hover { get; init; }
    public Sprite? Pressed { get; init; }
    public Sprite? Disabled { get; init; }

    /// <summary>The background of a toggle or tab that is switched on.</summary>
    public Sprite? On { get; init; }

    /// <summary>The part of a bar or slider that is filled.</summary>
    public Sprite? Fill { get; init; }

    /// <summary>The knob of a slider or scroll bar.</summary>
    public Sprite? Thumb { get; init; }

    /// <summary>Drawn over a control that has the keyboard's focus. The focus doesn't change the background.</summary>
    public Sprite? Focus { get; init; }

    /// <summary>The text's look while the control is disabled, or null if it stays the same.</summary>
    public TextLook? DisabledText { get; init; }

    /// <summary>The space between the edges and the content, in logical units.</summary>
    public SKRect Padding { get; init; }

    /// <summary>How far the content moves down while the control is pressed.</summary>
    public float Sinks { get; init; }

    public Sprite? Background(ControlState state) => state switch
    {
        ControlState.Hover => Hover,
        ControlState.Pressed => Pressed,
        ControlState.Disabled => Disabled,
        _ => null,
    } ?? Normal;

    public TextLook Text(ControlState state = ControlState.Normal) => state == ControlState.Disabled && DisabledText is { } disabled ? disabled : text;
}
