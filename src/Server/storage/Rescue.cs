using Microsoft.Data.Sqlite;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>
/// Checks a file before the server uses it. If it's lost or damaged, its newest intact copy takes its place. Nothing is deleted: what was there is moved to the
/// folder "damaged".
/// </summary>
internal static class Rescue
{
    /// <summary>The setting that marks a world that was replaced by a copy. The server removes this mark when it opens the world.</summary>
    internal const string FromCopy = "fromCopy";

    /// <summary>Mends the file of a world. Must not be called for a new world, which has no file yet.</summary>
    public static void MendWorld(string file)
    {
        string[] log = [file + "-wal", file + "-shm"];
        // Somebody may have put a copy in the world's place. The old world's database log may still be there, and would destroy the copy.
        if (Copies.IsCopy(file) && MoveAway(log) is { } place) Log.Error($"{file} is a copy that was put there. The log of the world before it is now in {place}.");
        Mend(file, [.. log, file + "-journal"], static path => WorldCheck.FaultOf(path));
        if (!Copies.IsCopy(file)) return;
        // As soon as the server has opened the copy, it looks like any other world. So it's marked now.
        using var world = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        world.Open();
        Store.Run(world, $"INSERT OR REPLACE INTO trees VALUES('setting', '{FromCopy}', '{{}}')");
    }

    /// <param name="parts">The other files that belong to this one.</param>
    /// <param name="check">Returns what is wrong with a file that has some content, or null if it's intact.</param>
    public static void Mend(string file, string[] parts, Func<string, string?> check)
    {
        if (FaultOf(file, check) is not { } fault) return;
        var candidate = Copies.Unfinished(file);
        foreach (var copy in Copies.Of(file))
        {
            File.Copy(copy, candidate, overwrite: true);
            if (FaultOf(candidate, check) is { } other)
            {
                Log.Error($"{copy} {other}.");
                continue;
            }
            var place = MoveAway([file, .. parts]);
            Copies.Finish(file);
            Log.Error($"{file} {fault}. Its copy of {File.GetLastWriteTimeUtc(copy):u} took its place.{(place is null ? "" : $" What was left of it is now in {place}.")}");
            return;
        }
        File.Delete(candidate);
        throw new FileNotFoundException($"{file} {fault}, and there is no intact copy of it. Put one there, or move the whole folder away to begin a new world.");
    }

    /// <summary>What is wrong with a file; null if it's intact. The given check is only made if the file has some content.</summary>
    public static string? FaultOf(string path, Func<string, string?> check) => !File.Exists(path) ? "is missing" : new FileInfo(path).Length == 0 ? "is empty" : check(path);

    /// <returns>The folder where the files are now; null if there were none.</returns>
    private static string? MoveAway(string[] files)
    {
        var there = files.Where(File.Exists).ToList();
        if (there.Count == 0) return null;
        var place = Path.Combine(Path.GetDirectoryName(there[0])!, "damaged", $"{DateTime.UtcNow:yyyy-MM-dd-HHmmss.fff}");
        Directory.CreateDirectory(place);
        foreach (var file in there) File.Move(file, Path.Combine(place, Path.GetFileName(file)));
        return place;
    }
}
