namespace Quorvel.Client;

/// <summary>
/// Names that end with a number, such as "scroll18", for any number that a table may have.
/// Each name is built only once, because the rules ask for it often.
/// </summary>
internal sealed class NumberedNames(string beginning)
{
    /// <summary>No table has numbers beyond this.</summary>
    private const int Most = 10_000;

    private string[] made = [];

    public string this[int number]
    {
        get
        {
            if (number is < 0 or >= Most) return beginning + number;
            var names = made;
            if (number >= names.Length) made = names = [.. names, .. Enumerable.Range(names.Length, number + 1).Select(next => beginning + next)];
            return names[number];
        }
    }
}
