using Microsoft.Data.Sqlite;

namespace Quorvel.Server;

/// <summary>
/// What is committed lies in the file's log first. Once that is long, it's moved into the file while the world's turns go on. Only what has come in the
/// meantime is moved in a turn: nobody may write until the log begins anew.
/// </summary>
internal sealed class Checkpoints(World world)
{
    /// <summary>In pages. What changes often is moved only once.</summary>
    private const int Longest = 4000;

    /// <summary>Each round leaves less than the one before, until it takes no longer than this. In milliseconds, and not without end.</summary>
    private const int Short = 10;
    private const int MostRounds = 8;

    private const int BetweenFailures = 1000;

    private Task running = Task.CompletedTask;
    private long moved, failed;
    private bool ended;

    /// <summary>Must be called in one of the world's turns.</summary>
    /// <param name="atOnce">Moves the log however short it is: on a full disk it can't grow, and begun anew it needn't.</param>
    public void ComeWhenDue(bool atOnce = false)
    {
        if (ended || !running.IsCompleted || !atOnce && world.Store.PagesWritten - moved < Longest || Environment.TickCount64 - failed < BetweenFailures) return;
        running = Task.Run(Move);
    }

    /// <summary>Moves everything that was committed until now.</summary>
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
            using (var beside = world.Store.Beside())
                for (var (round, begun) = (0, 0L); round < MostRounds && Environment.TickCount64 - begun > Short; round++)
                {
                    begun = Environment.TickCount64;
                    Store.Checkpoint(beside);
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
