namespace Quorvel.Client;

/// <summary>
/// A field of a request. If only a name is given, the field is copied from the command's parameter,
/// which must have it. If the given <see cref="BSONObject"/> is null, the field is left out.
/// </summary>
public readonly record struct ServiceField(string Name, BSONObject Value, bool FromParameter = false)
{
    public static implicit operator ServiceField(string name) => new(name, null, true);
    public static implicit operator ServiceField((string Name, BSONObject Value) field) => new(field.Name, field.Value);
    public static implicit operator ServiceField((string Name, string Value) field) => new(field.Name, BSONObject.StringObject(field.Value));
    public static implicit operator ServiceField((string Name, bool Value) field) => new(field.Name, new BSONObject(field.Value));
    public static implicit operator ServiceField((string Name, long Value) field) => new(field.Name, new BSONObject(field.Value));
}
