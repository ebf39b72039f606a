namespace Quorvel.Engine;

/// <summary>
/// The field is filled when its screen is loaded: with the object of that name, or with a behaviour on it when the field's type is one.
/// A list or an array takes the children of that object. What isn't there is logged as a fault of the screen, and the field stays null.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SceneAttribute(string? name = null) : Attribute
{
    /// <summary>Where to look; the field's own name when it is null. "guideUI/councilTab" names an object of another screen.</summary>
    public string? Name { get; } = name;

    /// <summary>Stays null where the object is missing.</summary>
    public bool Optional { get; init; }
}
