using Microsoft.Data.Sqlite;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>
/// Before the server begins with a file: when it's lost or damaged, its newest intact copy takes its place. Nothing is deleted: what was there is moved to
/// the folder "damaged".
/// </summary>
internal static class Rescue
{
    /// <summary>Among the settings of a world that is about to go on from a copy: it notes the rest itself.</summary>
    internal const string FromCopy = "fromCopy";

    /// <summary>Puts nothing in the place of a world that was never begun.</summary>
    public static void MendWorld(string file)
    {
        string[] log = [file + "-wal", file + "-shm"];
        // A log belongs to the world that wrote it. Played over a copy that somebody has put there, it would destroy it.
        if (File.Exists(file) && Copies.IsCopy(file) && MoveAway(log) is { } place) Log.Error($"{file} is a copy that was put there. The log of the world before it is now in {place}.");
        Mend(file, [.. log, file + "-journal"], static path => WorldCheck.FaultOf(path));
        if (!Copies.IsCopy(file)) return;
        // From its first moment as a world, the file looks like any other.
        using var world = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        world.Open();
        Store.Run(world, $"INSERT OR REPLACE INTO trees VALUES('setting', '{FromCopy}', '{{}}')");
    }

    /// <param name="parts">What else belongs to the file.</param>
    /// <param name="faultOf">What is wrong with a file that is there; null for an intact one.</param>
    public static void Mend(string file, string[] parts, Func<string, string?> faultOf)
    {
        if (FaultOf(file) is not { } fault) return;
        var candidate = Copies.Unfinished(file);
        foreach (var copy in Copies.Of(file))
        {
            File.Copy(copy, candidate, overwrite: true);
            if (FaultOf(candidate) is { } other)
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

        string? FaultOf(string path) => !File.Exists(path) ? "is missing" : new FileInfo(path).Length == 0 ? "is empty" : faultOf(path);
    }

    /// <returns>Where they lie now; null when there were none.</returns>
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
