using System.Net;

namespace Quorvel.Server;

/// <summary>
/// The game server, which listens on three ports. Inside the game's own process, it uses any free ports. When it is started again with the same folder,
/// it continues where it stopped, even after a crash.
/// </summary>
public sealed class GameServer : IDisposable
{
    private readonly Connections connections = new();
    private readonly Listener game;
    private readonly Listener chat;
    private readonly Listener realTime;
    private readonly RealTimeLink arenas;

    public GameServer(ServerSettings settings)
    {
        World = World.Open(settings);
        try
        {
            game = new Listener(settings.Listen, settings.GamePort, connections, World.Store.Faults);
            chat = new Listener(settings.Listen, settings.ChatPort, connections, World.Store.Faults);
            realTime = new Listener(settings.Listen, settings.RealTimePort, connections, World.Store.Faults);
            Addresses = new Addresses(game.Port, chat.Port, realTime.Port) { Host = settings.PublicHost };
            game.Start(new GameLink(World, Addresses, Notices).Serve);
            chat.Start(World.Chat.Serve);
            arenas = new RealTimeLink(World);
            realTime.Start(arenas.Serve);
            // In a new world, this makes the computer players, which takes a while. Clients can already connect in the meantime.
            Task.Run(() => World.Do(() =>
            {
                World.Council.Advance();
                World.Cities.Advance();
            }));
            if (settings.TellsNews) Task.Run(() => Notices.News = News.Settings());
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>Everything that the server knows, for services and tests in the same process.</summary>
    public World World { get; }

    /// <summary>The addresses that clients are sent to. The game's port is also the one that they contact first.</summary>
    public Addresses Addresses { get; }

    public Notices Notices { get; } = new();

    /// <summary>Does what the timers do: all battle maps send their news, and computer players speak if it's time. For tests whose time runs faster.</summary>
    public void TellNews()
    {
        arenas.Tell();
        World.SmallTalk.SpeakWhenDue();
    }

    public void Dispose()
    {
        game?.Dispose();
        chat?.Dispose();
        realTime?.Dispose();
        connections.Dispose();
        arenas?.Dispose();
        World.Dispose();
    }
}
