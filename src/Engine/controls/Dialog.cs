namespace Quorvel.Engine;

/// <summary>Keeps the keyboard's focus among the controls below its object while it is the topmost one shown.</summary>
public sealed class Dialog : Behaviour
{
    /// <summary>Pressed by Enter.</summary>
    public Button? Accept { get; set; }

    /// <summary>Pressed by Escape.</summary>
    public Button? Cancel { get; set; }

    /// <summary>Gets the focus back when this closes.</summary>
    internal Control? FocusBefore { get; set; }

    public override void OnEnabled() => Stage.Keyboard.Opened(this);

    public override void OnDisabled() => Stage.Keyboard.Closed(this);
}
