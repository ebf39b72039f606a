namespace Quorvel.Client;

public partial class Database
{
    /// <summary>A game that never pauses long enough for a part's text waits for the last round.</summary>
    private const int MostRounds = 10;

    /// <summary>
    /// The texts of the wanted parts, numbers plain, as all of them stood at the one moment when <paramref name="then"/> runs;
    /// null for a part that isn't there or whose numbers can't be read any more. They are made beside the running game, and again
    /// as far as it changed them meanwhile: the gate is held for the two calls only. The caller disposes of them.
    /// </summary>
    internal Dictionary<string, TextBuffer> textsOf(Func<IEnumerable<string>> wanted, Action<Dictionary<string, TextBuffer>> then)
    {
        var texts = new Dictionary<string, TextBuffer>();
        var read = new Dictionary<string, long>();
        for (var round = 1; ; round++)
        {
            DatabasePart[] missing;
            lock (gate)
            {
                var parts = wanted().Select(DatabasePart.Find).ToArray();
                missing = Array.FindAll(parts, part => !read.TryGetValue(part.Name, out var changes) || changes != part.Changes);
                if (round == MostRounds) print(missing);
                if (round == MostRounds || missing.Length == 0)
                {
                    then(texts);
                    return texts;
                }
            }
            try
            {
                print(missing);
            }
            catch (Exception exception)
            {
                // A tree that is changed while it is read can look like anything. The next round reads it again.
                xDebug.Log(exception);
            }
        }

        void print(DatabasePart[] parts)
        {
            foreach (var part in parts)
            {
                read.Remove(part.Name);
                if (texts.Remove(part.Name, out var old)) old?.Dispose();
                var changes = part.Changes;
                var text = db?[part.Name] is { IsNull: false } tree ? tree.PrintPlain() : null;
                texts[part.Name] = isOutdated ? null : text;
                read[part.Name] = changes;
            }
        }
    }
}
