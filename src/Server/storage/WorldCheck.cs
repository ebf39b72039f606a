using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Quorvel.Server;

/// <summary>Checks whether a world's file and its log can be read completely. This takes about a second per gigabyte.</summary>
internal static class WorldCheck
{
    private const int PagesAtOnce = 1000;

    /// <param name="goesOn">
    /// Needed only if people are playing in the world. The check then pauses most of the time, so that the game can use the disk. It ends as soon as this
    /// function returns false.
    /// </param>
    /// <returns>The first fault found. Null if there is none, or if <paramref name="goesOn"/> has ended the check.</returns>
    public static string? FaultOf(string path, Func<bool>? goesOn = null)
    {
        var (hasLog, begun) = (File.Exists(path + "-wal"), Environment.TickCount64);
        using var file = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        try
        {
            file.Open();
            // Without this setting, closing the connection would move the log into a file that may be damaged.
            if (hasLog) sqlite3_db_config(file.Handle, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, out _);
            if (goesOn is not null) sqlite3_progress_handler(file.Handle, PagesAtOnce, _ => Pause() ? 0 : 1, null);
            if (Ask("PRAGMA quick_check(1)") is string found and not "ok") return $"is damaged ({found.Split('\n')[^1]})";
            return Ask("SELECT 1 FROM sqlite_schema WHERE name = 'trees'") is null || Ask("SELECT 1 FROM trees LIMIT 1") is null ? "no longer holds anything" : null;
        }
        catch (SqliteException failure) when (failure.SqliteErrorCode is SQLITE_CORRUPT or SQLITE_NOTADB)
        {
            return $"is damaged ({failure.Message})";
        }
        catch (SqliteException failure) when (failure.SqliteErrorCode == SQLITE_INTERRUPT)
        {
            return null;
        }

        bool Pause()
        {
            Thread.Sleep(5 + 3 * (int)(Environment.TickCount64 - begun));
            begun = Environment.TickCount64;
            return goesOn();
        }

        object? Ask(string question)
        {
            using var command = file.CreateCommand();
            command.CommandText = question;
            return command.ExecuteScalar();
        }
    }
}
