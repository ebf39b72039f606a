namespace Quorvel.Bench;

/// <summary>
/// The player's books for a short time. Each deed and each event is entered with what it costs and brings. In the end, the player must have exactly what he had
/// at the beginning, plus the sum of all entries.
/// </summary>
sealed class Ledger(Goods opening)
{
    /// <summary>The number of entries for which all combinations are tried. There are hardly ever more.</summary>
    private const int MostDoubtful = 14;

    private readonly List<Entry> entries = [];

    /// <param name="IsDeed">Whether this was a deed of the player. Events, such as a raid on him, have certainly happened.</param>
    /// <param name="Order">The key of the order that the player has given with this deed, or null.</param>
    /// <param name="IsDoubtful">
    /// Whether this may not have happened, for example because the game was killed right after it. But even then, it has happened either as a whole or not at
    /// all.
    /// </param>
    private sealed record Entry(string What, Goods Change, long At, bool IsDeed = false, string Order = null, bool IsDoubtful = false);

    public void EnterEvent(string what, Goods change, long at) => entries.Add(new(what, change, at));

    public void EnterDeed(string what, Goods change, long at, string order) => entries.Add(new(what, change, at, IsDeed: true, order));

    /// <summary>Must be called when the game was killed. What the player has done since the given time may be lost.</summary>
    public void Doubt(long since) => Correct(entry => entry is { IsDeed: true, Order: null } && entry.At >= since, static entry => entry with { IsDoubtful = true });

    /// <summary>Must be called when a deed with this name has cost nothing in the end, but nobody says which.</summary>
    public void Doubt(string what) => Correct(entry => entry.What == what, static entry => entry with { IsDoubtful = true });

    /// <summary>Must be called when all orders have been answered. An order that the server hasn't carried out has cost nothing.</summary>
    public void Settle(Func<string, bool> isCarriedOut) => Correct(entry => entry.Order is { } order && !isCarriedOut(order), static entry => entry with { Change = [] });

    /// <summary>Returns how much more the player has than he should have.</summary>
    /// <param name="unreported">The goods of which some may have been lost without a report, so that he may have less of them.</param>
    public Goods Compare(Goods held, IReadOnlySet<string> unreported)
    {
        var difference = entries.Aggregate(held - opening, static (rest, entry) => rest - entry.Change);
        var doubtful = entries.Where(static entry => entry.IsDoubtful && entry.Change.Count > 0).TakeLast(MostDoubtful).ToList();
        // Each bit of the number says whether one of the doubtful deeds was undone.
        return Enumerable.Range(0, difference.Count == 0 ? 1 : 1 << doubtful.Count)
            .Select(undone => doubtful.Where((_, at) => (undone >> at & 1) == 1).Aggregate(difference, static (rest, entry) => rest + entry.Change))
            .Select(rest => new Goods(rest.Where(more => more.Value > 0 || !unreported.Contains(more.Key)).Select(static more => (more.Key, more.Value))))
            .MinBy(static rest => rest.Count);
    }

    private void Correct(Func<Entry, bool> isWrong, Func<Entry, Entry> correct)
    {
        for (var at = 0; at < entries.Count; at++)
            if (isWrong(entries[at])) entries[at] = correct(entries[at]);
    }

    public string Tell(long from) => string.Join("\n", entries.Select(entry =>
        $"    {(entry.At - from) / 1000.0,6:0.00} s  {entry.What}: {entry.Change}{(entry.IsDoubtful ? ", or nothing of it" : "")}"));
}
