using Microsoft.Data.Sqlite;

namespace Quorvel.Server;

/// <summary>
/// Each commit first goes to the log of the world's file. When the log is long, it's moved into the file while the server goes on answering requests. What was
/// added in the meantime is then moved while all requests wait: the log can start over only if nobody writes to it until all of it has been moved.
/// </summary>
internal sealed class Checkpoints(World world)
{
    /// <summary>How many pages are written to the log before it's moved. A page that has changed several times by then is moved only once.</summary>
    private const int Longest = 4000;

    /// <summary>
    /// The log is moved in rounds, each of which leaves less to do than the one before. The rounds end as soon as one of them has taken no more than this
    /// many milliseconds. There are never more than <see cref="MostRounds"/>.
    /// </summary>
    private const int Short = 10;
    private const int MostRounds = 8;

    private const int BetweenFailures = 1000;

    private Task running = Task.CompletedTask;
    private long moved, failed;
    private bool ended;

    /// <summary>Must be called in one of the world's turns (see <see cref="World.Do{T}"/>).</summary>
    /// <param name="atOnce">
    /// Whether to move the log even if it's short. This helps when the disk is full: the log can't grow then, but once moved, it's written over from the start.
    /// </param>
    public void ComeWhenDue(bool atOnce = false)
    {
        if (ended || !running.IsCompleted || !atOnce && world.Store.PagesWritten - moved < Longest || Environment.TickCount64 - failed < BetweenFailures) return;
        running = Task.Run(Move);
    }

    /// <summary>Moves everything that has been committed so far.</summary>
    public Task Come() => world.Do(() =>
    {
        ComeWhenDue(atOnce: true);
        return running;
    });

    /// <summary>Must be called before the world's file is closed.</summary>
    public void End()
    {
        world.Do(() => ended = true);
        running.Wait();
    }

    private void Move()
    {
        try
        {
            for (var (round, begun) = (0, 0L); round < MostRounds && Environment.TickCount64 - begun > Short; round++)
            {
                begun = Environment.TickCount64;
                world.Store.CheckpointBeside();
                world.Store.FlushFile();
            }
            world.Do(() =>
            {
                world.Store.Checkpoint();
                moved = world.Store.PagesWritten;
            });
        }
        catch (Exception failure) when (failure is SqliteException or IOException)
        {
            failed = Environment.TickCount64;
            world.Store.Faults.Tell("The world's log can't be moved into its file", failure);
        }
    }
}
