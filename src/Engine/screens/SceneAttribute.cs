namespace Quorvel.Engine;

/// <summary>
/// Marks a field that is filled when its screen is loaded: with the object of that name or, if the field has the type of a behaviour, with
/// that behaviour on the object. A list or an array gets the children of the object. If the object is missing, this is logged as a fault of
/// the screen, and the field stays null.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SceneAttribute(string? name = null) : Attribute
{
    /// <summary>The name of the object, or null if the object is named like the field. "guideUI/councilTab" refers to an object of another screen.</summary>
    public string? Name { get; } = name;

    /// <summary>Whether the object may be missing.</summary>
    public bool Optional { get; init; }
}
