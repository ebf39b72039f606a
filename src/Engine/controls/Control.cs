namespace Quorvel.Engine;

public enum ControlState
{
    Normal,
    Hover,
    Pressed,
    Disabled,
}

/// <summary>A part of the screen that the player presses, moves or types into.</summary>
public abstract partial class Control : Graphic, IPointerHover
{
    private bool interactable = true;
    private bool hovered;
    private bool held;
    private string? sound;

    /// <summary>If false, the control looks disabled. Presses on it do nothing, and don't reach what is behind it.</summary>
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value) return;
            interactable = value;
            if (!value && HasFocus) Stage.Keyboard.Focus(null);
            Show();
        }
    }

    /// <summary>Name of the sound of a press; empty for none.</summary>
    public string Sound { get => sound ?? DefaultSound; set => sound = value; }

    private protected virtual string DefaultSound => "click";

    public ControlState State =>
        !interactable ? ControlState.Disabled : held ? ControlState.Pressed : hovered ? ControlState.Hover : ControlState.Normal;

    public bool HasFocus => Object is not null && Stage.Keyboard.Focused == this;

    /// <summary>True when the player moved the focus here with the keyboard and so has to see where it is.</summary>
    public bool ShowsFocus => HasFocus && Stage.Keyboard.ShowsFocus;

    /// <summary>True while the control looks pressed.</summary>
    internal bool Held
    {
        get => held;
        set
        {
            if (held == value) return;
            held = value;
            Show();
        }
    }

    internal bool CanFocus => interactable && Running;

    internal virtual bool IsTabStop => true;

    /// <summary>True when the arrow keys change the control's value.</summary>
    internal virtual bool TakesArrows => false;

    public override void OnEnabled()
    {
        greyLabels = false;
        Show();
    }

    public override void OnDisabled()
    {
        if (HasFocus) Stage.Keyboard.Focus(null);
        hovered = held = false;
        Show();
    }

    void IPointerHover.OnPointerEnter(PointerEvent pointer)
    {
        hovered = true;
        Show();
    }

    void IPointerHover.OnPointerExit(PointerEvent pointer)
    {
        hovered = false;
        Show();
    }

    internal void PlaySound()
    {
        if (Sound != "") Stage.Sound.PlayOnce(Sound);
    }

    /// <summary>Does what a click on the control does.</summary>
    public void PressByKey()
    {
        Stage.Keyboard.Sink(this);
        Stage.Pointer.PressByKey(this);
    }

    /// <summary>Handles a key, and returns true if the control has a use for it.</summary>
    internal virtual bool OnKey(Key key, bool again)
    {
        if (key is not (Key.Enter or Key.Space)) return false;
        if (!again) PressByKey();
        return true;
    }

    internal virtual void OnFocusGot() => Show();

    internal virtual void OnFocusLost() => Show();
}
