namespace Quorvel.Engine;

/// <summary>Keeps the keyboard's focus on the controls inside its object while it is the topmost dialog.</summary>
public sealed class Dialog : Behaviour
{
    /// <summary>The button that Enter presses.</summary>
    public Button? Accept { get; set; }

    /// <summary>The button that Escape presses.</summary>
    public Button? Cancel { get; set; }

    /// <summary>Raised when Escape is pressed and there is no button for it.</summary>
    public event Action? Escape;

    /// <summary>The control that gets the focus when the dialog opens: the field that the player fills in first.</summary>
    public Control? First { get; set; }

    /// <summary>The control that gets the focus back when the dialog closes.</summary>
    internal Control? FocusBefore { get; set; }

    internal double OpenedAt { get; private set; }

    public override void OnEnabled()
    {
        OpenedAt = Stage.Clock.Seconds;
        Stage.Keyboard.Opened(this);
        // The dialog's controls are enabled after the dialog itself, so the focus is set later.
        if (First is not null) Stage.Post(() => { if (Running) Stage.Keyboard.Focus(First); });
    }

    internal bool PressEscape()
    {
        Escape?.Invoke();
        return Escape is not null;
    }

    public override void OnDisabled() => Stage.Keyboard.Closed(this);
}
