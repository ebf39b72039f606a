using Microsoft.Data.Sqlite;
using Quorvel.Engine;
using static SQLitePCL.raw;

namespace Quorvel.Server;

/// <summary>
/// The world's copies, made every hour while somebody plays. The newest has the world's own name. Of the older ones, only the last of each day is kept, with
/// the date in its name. A copy that can't be read completely never replaces another one. The file "server.key" has only one copy.
/// </summary>
internal sealed class Copies
{
    private const int MostDays = 7;

    /// <summary>In addition to the copies of earlier days, there are the newest one and the one before it, which usually has today's date in its name.</summary>
    private const int MostCopies = 2 + MostDays;

    private const int PagesAtOnce = 256;

    /// <summary>The position of the two bytes in a world's file that say whether the world has a log.</summary>
    private const int LogAt = 18;
    private const byte WithoutLog = 1;

    /// <summary>
    /// How much may be copied in a day, in bytes: a large world is copied less often than every hour, but at least once a day. Copying a gigabyte takes a
    /// minute, and during that time everybody waits a little longer for each reply.
    /// </summary>
    private const double MostADay = 10e9;

    private readonly Store store;
    private readonly Vault vault;
    private readonly Checkpoints checkpoints;
    private readonly string database, copy, keyCopy;
    private Task running = Task.CompletedTask;
    private volatile bool ended;
    private DateTime last;
    private TimeSpan pause;

    public Copies(Store store, Vault vault, Checkpoints checkpoints, string folder)
    {
        (this.store, this.vault, this.checkpoints, database) = (store, vault, checkpoints, Path.Combine(folder, World.Database));
        (copy, keyCopy) = (CopyOf(database), CopyOf(Path.Combine(folder, World.Key)));
        (last, pause) = (File.GetLastWriteTimeUtc(copy), PauseOf(database));
        Of(database).ForEach(SafeFile.HideFromOthers);
    }

    private long Free => new DriveInfo(Path.GetFullPath(database)).AvailableFreeSpace;

    /// <summary>
    /// A file's copies, the newest first. When names are sorted in descending order, the one without a date comes before those with dates. Copies with a date in
    /// the future come last: they were made while the clock ran ahead, and would otherwise push out those of every day until then.
    /// </summary>
    public static List<string> Of(string file)
    {
        var (newest, extension) = (CopyOf(file), Path.GetExtension(file));
        var (folder, today) = (Path.GetDirectoryName(newest)!, Dated(newest, DateTime.UtcNow));
        return Directory.Exists(folder)
            ? [.. Directory.GetFiles(folder, Path.GetFileNameWithoutExtension(file) + "*" + extension).OrderDescending(StringComparer.Ordinal).OrderBy(isFromFuture)]
            : [];

        // Copies that somebody has made by hand may have other names.
        bool isFromFuture(string copy) => copy.Length == today.Length && string.CompareOrdinal(copy, today) > 0;
    }

    /// <summary>Whether the file exists and is a copy in which nobody has played yet. Such a copy has no log.</summary>
    public static bool IsCopy(string world)
    {
        if (!File.Exists(world)) return false;
        using var file = File.OpenHandle(world);
        var log = new byte[1];
        return RandomAccess.Read(file, log, LogAt) > 0 && log[0] == WithoutLog;
    }

    /// <summary>The path at which a file's replacement is written before it takes the file's place.</summary>
    public static string Unfinished(string file) => file + ".unfinished";

    /// <summary>Makes sure that the unfinished file is on the disk, and then puts it in the file's place.</summary>
    public static void Finish(string file)
    {
        using (var written = File.OpenHandle(Unfinished(file), FileMode.Open, FileAccess.ReadWrite)) RandomAccess.FlushToDisk(written);
        SafeFile.Replace(Unfinished(file), file);
    }

    public void MakeWhenDue()
    {
        // A copy with a date in the future was made while the clock ran ahead, and mustn't delay the next one.
        if (!running.IsCompleted || DateTime.UtcNow - last is var age && age >= TimeSpan.Zero && age < pause) return;
        last = DateTime.UtcNow;
        running = Task.Run(Make);
    }

    /// <summary>Must be called before the world's file is closed.</summary>
    public void End()
    {
        ended = true;
        running.Wait();
    }

    private static TimeSpan PauseOf(string world) => TimeSpan.FromDays(Math.Clamp(new FileInfo(world).Length / MostADay, 1 / 24.0, 1));

    private static string CopyOf(string file) => Path.Combine(Path.GetDirectoryName(file)!, "copies", Path.GetFileName(file));

    /// <summary>The name that a copy gets when a newer one takes its place.</summary>
    private static string Dated(string copy, DateTime day) => Path.ChangeExtension(copy, null) + $"-{day:yyyy-MM-dd}" + Path.GetExtension(copy);

    private async Task Make()
    {
        var unfinished = Unfinished(copy);
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            vault.Save(keyCopy);
            // First everything is moved from the log into the world's file. Even if the log is lost later, the world is no older than this copy.
            await checkpoints.Come();
            var size = new FileInfo(database).Length;
            pause = PauseOf(database);
            MakeRoom(size);
            // The players' data needs disk space, too.
            if (Free / 2 < size) throw new IOException($"A new one would take more than half of the disk's free space. Make room for {Path.GetFullPath(Path.GetDirectoryName(copy)!)}.");
            try
            {
                if (!await Copy(unfinished)) return;
                if (WorldCheck.FaultOf(unfinished, () => !ended) is { } fault) throw new InvalidDataException($"The new copy {fault}");
                if (!ended) Keep();
            }
            finally
            {
                File.Delete(unfinished);
            }
        }
        catch (Exception failure)
        {
            Log.Error($"The world can't be copied, {(File.Exists(copy) ? "so its last copy stays" : "and it has no copy yet")}: {failure.Message}");
            TellDamage();
        }
    }

    /// <summary>
    /// Deletes the oldest copies while there are too many, or while they take up more space than is left free on the disk. The newest one always stays.
    /// </summary>
    /// <param name="size">The size of a copy that is about to be made. Its space counts as taken already.</param>
    private void MakeRoom(long size = 0)
    {
        var copies = Of(database).ConvertAll(static path => new FileInfo(path));
        while (copies.Count > 1 && (copies.Count > MostCopies || copies.Sum(static copy => copy.Length) + size > Free - size))
        {
            copies[^1].Delete();
            copies.RemoveAt(copies.Count - 1);
        }
    }

    private void Keep()
    {
        if (File.Exists(copy)) SafeFile.Replace(copy, Dated(copy, File.GetLastWriteTimeUtc(copy)));
        Finish(copy);
        MakeRoom();
    }

    private void TellDamage()
    {
        try
        {
            if (Rescue.FaultOf(database, path => WorldCheck.FaultOf(path, () => !ended)) is not { } fault) return;
            Log.Error($"THE WORLD IS DAMAGED: {database} {fault}. Restart the server soon: it will go on from the newest copy, and whatever was done since then is lost.");
        }
        catch (SqliteException failure)
        {
            Log.Error("The world can't be checked for damage", failure);
        }
    }

    /// <summary>Copies the world as it is now, while players go on playing in it. The work pauses most of the time, so that others can use the disk.</summary>
    /// <returns>False if the world is being closed before the copy is complete.</returns>
    private async Task<bool> Copy(string path)
    {
        File.Delete(path);
        using var target = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        target.Open();
        SafeFile.HideFromOthers(path);
        Store.Run(target, "PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF");
        using var written = File.OpenHandle(path, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
        using var source = store.Beside();
        Store.Run(source, "BEGIN; SELECT count(*) FROM sqlite_schema");
        using var copying = sqlite3_backup_init(target.Handle, "main", source.Handle, "main");
        while (!ended)
        {
            var begun = Environment.TickCount64;
            var state = sqlite3_backup_step(copying, PagesAtOnce);
            if (state == SQLITE_DONE)
            {
                RandomAccess.Write(written, [WithoutLog, WithoutLog], LogAt);
                return true;
            }
            SqliteException.ThrowExceptionForRC(state, target.Handle);
            RandomAccess.FlushToDisk(written);
            await Task.Delay(5 + 3 * (int)(Environment.TickCount64 - begun));
        }
        return false;
    }
}
