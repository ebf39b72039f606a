using Microsoft.Data.Sqlite;
using Quorvel.Client;
using Quorvel.Engine;
using static SQLitePCL.raw;

namespace Quorvel.Server;

/// <summary>Logs what goes wrong in a world. On a full disk almost everything fails, so the log gets only one line a minute, which says what to do.</summary>
public sealed class Faults(string folder)
{
    /// <summary>The system's error codes for a full disk.</summary>
    private static readonly int[] full = OperatingSystem.IsWindows() ? [unchecked((int)0x80070027), unchecked((int)0x80070070)] : [28];

    private long next;
    private int ofFullDisk;

    /// <summary>How often something couldn't be done because the disk was full.</summary>
    public int OfFullDisk => ofFullDisk;

    public static bool IsFullDisk(Exception failure) => failure switch
    {
        // The second code means that there is no room for the file "world.db-shm", which SQLite makes when it opens the world.
        SqliteException sqlite => sqlite.SqliteErrorCode == SQLITE_FULL || sqlite.SqliteExtendedErrorCode == SQLITE_IOERR_SHMSIZE,
        IOException => full.Contains(failure.HResult),
        _ => false,
    };

    public void Tell(string what, Exception failure)
    {
        if (!IsFullDisk(failure))
        {
            Log.Error(what, failure);
            return;
        }
        Interlocked.Increment(ref ofFullDisk);
        var (now, due) = (Environment.TickCount64, Volatile.Read(ref next));
        if (now >= due && Interlocked.CompareExchange(ref next, now + Minute, due) == due)
            Log.Error($"The disk is full: make room for {Path.GetFullPath(folder)}. Until then, players are refused.");
    }
}
