namespace Quorvel.Client;

public partial class Database
{
    /// <summary>After this many rounds, a game that never pauses long enough for a part's text has to wait for it.</summary>
    private const int MostRounds = 10;

    /// <summary>
    /// The texts of the wanted parts as all of them stood at the one moment when <paramref name="then"/> runs; null for a part that
    /// isn't there or whose numbers can't be read anymore. They are printed while the game goes on, and printed again if it has
    /// changed them meanwhile: the gate is held only for the other two calls.
    /// </summary>
    internal Dictionary<string, T> textsOf<T>(Func<IEnumerable<string>> wanted, Func<XSONObject, T> print, Action<Dictionary<string, T>> then) where T : class
    {
        var texts = new Dictionary<string, T>();
        var versions = new Dictionary<string, long>();
        for (var round = 1; ; round++)
        {
            DatabasePart[] missing;
            lock (gate)
            {
                var parts = wanted().Select(DatabasePart.Find).ToArray();
                missing = Array.FindAll(parts, part => !versions.TryGetValue(part.Name, out var changes) || changes != part.Changes);
                if (round == MostRounds) Array.ForEach(missing, read);
                if (round == MostRounds || missing.Length == 0)
                {
                    then(texts);
                    return texts;
                }
            }
            foreach (var part in missing)
                try
                {
                    read(part);
                }
                catch (Exception exception)
                {
                    // A tree that is changed while it is read can look like anything. The next round reads it again.
                    xDebug.Log(exception);
                }
        }

        void read(DatabasePart part)
        {
            versions.Remove(part.Name);
            if (texts.Remove(part.Name, out var old)) (old as IDisposable)?.Dispose();
            var changes = part.Changes;
            var text = db?[part.Name] is { IsNull: false } tree ? print(tree) : null;
            texts[part.Name] = isOutdated ? null : text;
            versions[part.Name] = changes;
        }
    }
}
