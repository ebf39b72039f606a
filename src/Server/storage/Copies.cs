using Microsoft.Data.Sqlite;
using Quorvel.Client;
using Quorvel.Engine;
using SQLitePCL;
using static SQLitePCL.raw;

namespace Quorvel.Server;

/// <summary>
/// The world's two files each have a copy, made anew once a day while somebody plays. If one of them gets lost, its copy takes its place;
/// the other one stays as it is.
/// </summary>
internal sealed class Copies
{
    private const int PagesAtOnce = 256;
    private static readonly TimeSpan Age = TimeSpan.FromDays(1);

    private readonly World world;
    private readonly string folder;
    private sqlite3_backup running;
    private DateTime last;

    public Copies(World world, string folder)
    {
        (this.world, this.folder) = (world, folder);
        last = File.GetLastWriteTimeUtc(CopyOf(Path.Combine(folder, World.Database)));
    }

    /// <summary>Puts a lost file's copy in its place. Without one, nothing is begun anew beside what is left.</summary>
    public static void Restore(string file)
    {
        var copy = CopyOf(file);
        if (!File.Exists(copy)) throw new FileNotFoundException($"{file} is missing, and there is no copy of it. Put it back, or move the whole folder away to begin a new world.");
        Log.Error($"{file} was missing. Its copy of {File.GetLastWriteTimeUtc(copy):u} took its place.");
        SafeFile.Write(file, File.ReadAllBytes(copy));
    }

    public void MakeWhenDue()
    {
        // A copy of tomorrow was made by a clock that ran ahead.
        if (DateTime.UtcNow - last is var age && age >= TimeSpan.Zero && age < Age) return;
        last = DateTime.UtcNow;
        Task.Run(Make);
    }

    /// <summary>The world's file is about to be closed.</summary>
    public void End()
    {
        running?.Dispose();
        running = null;
    }

    private static string CopyOf(string file) => Path.Combine(Path.GetDirectoryName(file)!, "copies", Path.GetFileName(file));

    private async Task Make()
    {
        var copy = CopyOf(Path.Combine(folder, World.Database));
        var unfinished = copy + ".unfinished";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Delete(unfinished);
            var key = Path.Combine(folder, World.Key);
            SafeFile.Write(CopyOf(key), SafeFile.Read(key));
            using (var target = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = unfinished, Pooling = false }.ToString()))
            {
                target.Open();
                world.Do(() => running = world.Store.CopyTo(target));
                try
                {
                    // A few pages each turn: others wait a moment at most.
                    while (world.Do(() => running is null ? SQLITE_ABORT : sqlite3_backup_step(running, PagesAtOnce)) is not SQLITE_DONE and var state)
                    {
                        if (state == SQLITE_ABORT) return;
                        if (state != SQLITE_OK) throw new IOException($"The world's file can't be copied ({state}).");
                        await Task.Delay(5);
                    }
                }
                finally
                {
                    world.Do(End);
                }
            }
            SafeFile.Replace(unfinished, copy);
        }
        catch (Exception failure)
        {
            Log.Error("The world's daily copy can't be made", failure);
        }
    }
}
