using Microsoft.Win32.SafeHandles;

namespace Quorvel.Server;

/// <summary>
/// Flushes the log of the world's file to the disk, while the server goes on working. All commits that come while one flush is running share the next one.
/// </summary>
internal sealed class Flushes(string log, Faults faults) : IDisposable
{
    private readonly Lock gate = new();
    private readonly SafeFileHandle file = File.OpenHandle(log, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
    private Task last = Task.CompletedTask;
    private Task? next;
    private long commits, covered;

    public long Commits { get => Volatile.Read(ref commits); set => Volatile.Write(ref commits, value); }

    /// <summary>Returns a task that finishes when all commits so far are on the disk.</summary>
    public Task Next()
    {
        lock (gate) return Commits <= covered ? last : next ??= Task.Run(() => Flush(last));
    }

    public void Dispose() => file.Dispose();

    private async Task Flush(Task before)
    {
        await before.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        lock (gate) (covered, last, next) = (Commits, next ?? last, null);
        try
        {
            RandomAccess.FlushToDisk(file);
        }
        catch (Exception failure) when (failure is not ObjectDisposedException)
        {
            lock (gate) covered = 0;
            faults.Tell("The world can't be written to the disk", failure);
            throw;
        }
    }
}
