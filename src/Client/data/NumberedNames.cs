namespace Quorvel.Client;

/// <summary>
/// Names that end with a number, such as "scroll18". Each is made only once, because the game needs the same names again and again.
/// </summary>
internal sealed class NumberedNames(string beginning)
{
    /// <summary>Names with this number or a higher one are made anew each time: no table has numbers that high.</summary>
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
