namespace Quorvel.Engine;

/// <summary>Keeps the keyboard's focus among the controls below its object while it is the topmost one shown.</summary>
public sealed class Dialog : Behaviour
{
    /// <summary>Pressed by Enter.</summary>
    public Button? Accept { get; set; }

    /// <summary>Pressed by Escape.</summary>
    public Button? Cancel { get; set; }

    /// <summary>Raised by Escape where no button stands for it.</summary>
    public event Action? Escape;

    /// <summary>Has the focus when this opens: the field that the player fills first.</summary>
    public Control? First { get; set; }

    /// <summary>Gets the focus back when this closes.</summary>
    internal Control? FocusBefore { get; set; }

    internal double OpenedAt { get; private set; }

    public override void OnEnabled()
    {
        OpenedAt = Stage.Clock.Seconds;
        Stage.Keyboard.Opened(this);
        // Its controls are enabled after it.
        if (First is not null) Stage.Post(() => { if (Running) Stage.Keyboard.Focus(First); });
    }

    internal bool PressEscape()
    {
        Escape?.Invoke();
        return Escape is not null;
    }

    public override void OnDisabled() => Stage.Keyboard.Closed(this);
}
