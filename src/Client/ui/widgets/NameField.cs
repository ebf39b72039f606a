using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Input fields for the name of a new player or brotherhood.</summary>
public static class NameField
{
    /// <summary>Removes from the field what the server refuses in names. Returns true if the name was too long, and has been cut.</summary>
    public static bool FitName(this InputField field, int longest)
    {
        var name = TextFilter.newName(field.Value);
        var isTooLong = name.Length > longest;
        field.SetSilently(isTooLong ? TextFilter.newName(name[..longest]) : name);
        return isTooLong;
    }
}
