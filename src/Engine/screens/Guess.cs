namespace Quorvel.Engine;

/// <summary>Guesses which name was meant by a misspelled one.</summary>
internal static class Guess
{
    /// <summary>Returns ": did you mean ...?" with the most similar of the known names, or nothing if none is similar.</summary>
    public static string Of(string wrong, IEnumerable<string> known)
    {
        var best = known.Distinct().Select(name => (Name: name, Distance: Distance(wrong.ToLowerInvariant(), name.ToLowerInvariant())))
            .OrderBy(entry => entry.Distance).ThenBy(entry => entry.Name, StringComparer.Ordinal).FirstOrDefault();
        return best.Name is not null && best.Distance <= Math.Max(2, wrong.Length / 3) && best.Distance < wrong.Length ? $": did you mean \"{best.Name}\"?" : "";
    }

    /// <summary>The number of letters that must be changed, added or removed to turn one word into the other.</summary>
    private static int Distance(string a, string b)
    {
        var row = Enumerable.Range(0, b.Length + 1).ToArray();
        for (var i = 1; i <= a.Length; i++)
        {
            var diagonal = row[0];
            row[0] = i;
            for (var j = 1; j <= b.Length; j++)
                (diagonal, row[j]) = (row[j], Math.Min(Math.Min(row[j], row[j - 1]) + 1, diagonal + (a[i - 1] == b[j - 1] ? 0 : 1)));
        }
        return row[^1];
    }
}
