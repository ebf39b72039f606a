using Microsoft.Data.Sqlite;
using Quorvel.Engine;
using static SQLitePCL.raw;

namespace Quorvel.Server;

/// <summary>
/// The world's two files each have a copy, made anew once a day while somebody plays. If one of them gets lost, its copy takes its place;
/// the other one stays as it is.
/// </summary>
internal sealed class Copies
{
    private const string Unfinished = ".unfinished";
    private const int PagesAtOnce = 256;
    private static readonly TimeSpan Age = TimeSpan.FromDays(1);

    private readonly Store store;
    private readonly string database, key;
    private Task running = Task.CompletedTask;
    private volatile bool ended;
    private DateTime last;

    public Copies(Store store, string folder)
    {
        (this.store, database, key) = (store, Path.Combine(folder, World.Database), Path.Combine(folder, World.Key));
        last = File.GetLastWriteTimeUtc(CopyOf(database));
    }

    /// <summary>Puts a lost file's copy in its place. Without one, nothing is begun anew beside what is left.</summary>
    public static void Restore(string file)
    {
        var copy = CopyOf(file);
        if (!File.Exists(copy)) throw new FileNotFoundException($"{file} is missing, and there is no copy of it. Put it back, or move the whole folder away to begin a new world.");
        Log.Error($"{file} was missing. Its copy of {File.GetLastWriteTimeUtc(copy):u} took its place.");
        File.Copy(copy, file + Unfinished, overwrite: true);
        Finish(file);
    }

    public void MakeWhenDue()
    {
        // A copy of tomorrow was made by a clock that ran ahead.
        if (DateTime.UtcNow - last is var age && age >= TimeSpan.Zero && age < Age) return;
        last = DateTime.UtcNow;
        running = Task.Run(Make);
    }

    /// <summary>The world's file is about to be closed.</summary>
    public void End()
    {
        ended = true;
        running.Wait();
    }

    private static string CopyOf(string file) => Path.Combine(Path.GetDirectoryName(file)!, "copies", Path.GetFileName(file));

    private async Task Make()
    {
        var copy = CopyOf(database);
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            SafeFile.Write(CopyOf(key), SafeFile.Read(key));
            // Players need room, too.
            if (new DriveInfo(Path.GetFullPath(database)).AvailableFreeSpace / 2 < new FileInfo(database).Length) throw new IOException("It would take more than half of the disk's free room");
            try
            {
                if (await Copy(copy + Unfinished)) Finish(copy);
            }
            finally
            {
                File.Delete(copy + Unfinished);
            }
        }
        catch (Exception failure)
        {
            Log.Error("The world's daily copy can't be made", failure);
        }
    }

    /// <summary>The world as it is now, while it goes on. Most of the time is left to those who wait for the disk.</summary>
    /// <returns>False when the world has ended before.</returns>
    private async Task<bool> Copy(string path)
    {
        File.Delete(path);
        using var target = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        target.Open();
        Store.Run(target, "PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF");
        using var written = File.OpenHandle(path, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
        using var source = store.Beside();
        Store.Run(source, "BEGIN; SELECT count(*) FROM sqlite_schema");
        using var copying = sqlite3_backup_init(target.Handle, "main", source.Handle, "main");
        while (!ended)
        {
            var begun = Environment.TickCount64;
            var state = sqlite3_backup_step(copying, PagesAtOnce);
            if (state == SQLITE_DONE) return true;
            SqliteException.ThrowExceptionForRC(state, target.Handle);
            RandomAccess.FlushToDisk(written);
            await Task.Delay(5 + 3 * (int)(Environment.TickCount64 - begun));
        }
        return false;
    }

    /// <summary>Puts the unfinished file in the place of the one that it's to be, once it is on the disk.</summary>
    private static void Finish(string file)
    {
        using (var written = File.OpenHandle(file + Unfinished, FileMode.Open, FileAccess.ReadWrite)) RandomAccess.FlushToDisk(written);
        SafeFile.Replace(file + Unfinished, file);
    }
}
