namespace Quorvel.Client;

/// <summary>
/// A field of a request. A name alone stands for the command's parameter of that name, which must be there;
/// a given value that is null leaves the field out.
/// </summary>
public readonly record struct ServiceField(string Name, BSONObject Value, bool FromParameter = false)
{
    public static implicit operator ServiceField(string name) => new(name, null, true);
    public static implicit operator ServiceField((string Name, BSONObject Value) field) => new(field.Name, field.Value);
    public static implicit operator ServiceField((string Name, string Value) field) => new(field.Name, BSONObject.StringObject(field.Value));
    public static implicit operator ServiceField((string Name, bool Value) field) => new(field.Name, new BSONObject(field.Value));
    public static implicit operator ServiceField((string Name, long Value) field) => new(field.Name, new BSONObject(field.Value));
}
