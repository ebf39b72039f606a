using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Desktop;

/// <summary>The game's own server inside the program. It starts while the window opens.</summary>
internal sealed class LocalServer(string dataFolder) : IDisposable
{
    private readonly Task<GameServer?> starting = Task.Run(() => Start(Path.Combine(dataFolder, "world")));

    /// <summary>
    /// Where the game reaches it; null while it starts, so that nothing waits for it. Without a server nothing answers there,
    /// and the game says so as it does of any other.
    /// </summary>
    public string? Address => starting.IsCompleted ? $"127.0.0.1:{starting.Result?.Addresses.Game ?? 1}" : null;

    public void Dispose() => starting.Result?.Dispose();

    private static GameServer? Start(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            return new GameServer(new ServerSettings { Folder = folder });
        }
        catch (Exception failure)
        {
            Terminal.Error($"The game's own server can't start: {failure.Message}");
            Log.Error("It failed here", failure);
            return null;
        }
    }
}
