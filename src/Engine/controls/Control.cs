namespace Quorvel.Engine;

public enum ControlState
{
    Normal,
    Hover,
    Pressed,
    Focused,
    Disabled,
}

/// <summary>Something that the player presses, moves or types into.</summary>
public abstract class Control : Behaviour
{
    /// <summary>False: it takes the press, but nothing happens, and it looks so.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>Name of a look in the theme; empty leaves the look to the object's own image, tinted by state.</summary>
    public string Style { get; set; } = "";

    public ControlState State { get; private set; }
}
