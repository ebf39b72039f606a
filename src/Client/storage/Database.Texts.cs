namespace Quorvel.Client;

public partial class Database
{
    /// <summary>
    /// If the game keeps changing a part, the part is turned into text up to this many times. The last time, <see cref="gate"/> is locked, so the
    /// game has to wait.
    /// </summary>
    private const int MostRounds = 10;

    /// <summary>
    /// Turns the wanted parts into text while the game goes on. A part that the game changes in the meantime is turned into text again, so that all
    /// texts show the content at the moment when <paramref name="then"/> is called. Except in the last round, <see cref="gate"/> is locked only
    /// during the calls of <paramref name="wanted"/> and <paramref name="then"/>. The text is null for a part that doesn't exist, or if the
    /// account's keys have changed, so that the numbers can't be read anymore.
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
                    // Reading a tree can fail while the game changes it. The next round reads it again.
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
