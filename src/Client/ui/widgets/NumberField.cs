using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Input fields for a number that the game may also change while the player is typing.</summary>
public static class NumberField
{
    /// <summary>Shows the number. A field that the player has just emptied stays empty, ready for what he types next.</summary>
    public static void ShowCount(this InputField field, int count)
    {
        if (!field.HasFocus || field.Value != "") field.SetSilently(count.ToString());
    }
}
