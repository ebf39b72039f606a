using System.Net.Sockets;
using Microsoft.Data.Sqlite;
using Quorvel.Engine;
using Quorvel.Server;
using static SQLitePCL.raw;

namespace Quorvel.Desktop;

/// <summary>The game's own server inside the program. It starts while the window opens.</summary>
public sealed class LocalServer : IDisposable
{
    private readonly Task<GameServer?> starting;

    /// <param name="ahead">How far the clock of the server's world is set ahead.</param>
    public LocalServer(string dataFolder, TimeSpan ahead = default) => starting = Task.Run(() => Start(Path.Combine(dataFolder, "world"), ahead));

    /// <summary>
    /// The address at which the game reaches the server. Null while the server is starting, so that nothing has to wait for it. Also null if it can't start.
    /// </summary>
    public string? Address => starting is { IsCompleted: true, Result: { } server } ? $"127.0.0.1:{server.Addresses.Game}" : null;

    /// <summary>The key of the text that tells the player why the server can't start, and what to do.</summary>
    public string? Fault { get; private set; }

    public void Dispose() => starting.Result?.Dispose();

    private GameServer? Start(string folder, TimeSpan ahead)
    {
        try
        {
            return new GameServer(new ServerSettings { Folder = folder, Ahead = ahead, TellsNews = true, MakesCopies = true, ForgetsNobody = true });
        }
        catch (Exception failure)
        {
            Terminal.Error($"The game's own server can't start: {failure.Message}");
            Log.Error("It failed here", failure);
            Fault = failure switch
            {
                SocketException => "ServerNotAllowed",
                SqliteException { SqliteErrorCode: SQLITE_BUSY or SQLITE_LOCKED } => "WorldInUse",
                SqliteException { SqliteErrorCode: SQLITE_CORRUPT or SQLITE_NOTADB } => "WorldDamaged",
                FileNotFoundException => "WorldDamaged",
                SqliteException or IOException or UnauthorizedAccessException => "FolderClosed",
                _ => "UnknownErrorRestart",
            };
            return null;
        }
    }
}
