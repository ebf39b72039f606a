namespace Quorvel.Engine;

/// <summary>
/// Marks a field that is filled when its screen is built. The field then refers to the object that has the field's name. If the field's type is a
/// behavior, the field refers to that behavior of the object. A list or an array is filled from the object's children. If the object is missing,
/// this is logged as a fault of the screen, and the field stays null.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SceneAttribute(string? name = null) : Attribute
{
    /// <summary>The name of the object, or null if it is the field's name. "guideUI/councilTab" refers to an object of another screen.</summary>
    public string? Name { get; } = name;

    /// <summary>Whether the object may be missing. If it is, no fault is logged.</summary>
    public bool Optional { get; init; }
}
