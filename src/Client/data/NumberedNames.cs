namespace Quorvel.Client;

/// <summary>
/// Names that end with a number, such as "scroll18". They are kept for the next time, because the rules ask for them often.
/// </summary>
internal sealed class NumberedNames(string beginning)
{
    /// <summary>No table has numbers this high, so names with higher ones aren't kept.</summary>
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
