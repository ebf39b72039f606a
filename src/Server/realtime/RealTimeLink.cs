using System.Collections.Concurrent;
using System.Security.Cryptography;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Keeps a connection open to each device that plays in the real-time arenas, and sends it what changes on the maps.</summary>
internal sealed class RealTimeLink : IDisposable
{
    private static readonly TimeSpan silence = TimeSpan.FromMinutes(2), pace = TimeSpan.FromMilliseconds(100), calmPace = TimeSpan.FromSeconds(1);

    private readonly World world;
    private readonly ConcurrentDictionary<Connection, (string Player, byte[] Key)> open = [];
    private readonly Timer timer;
    private readonly Lock telling = new();
    private volatile bool ended;

    public RealTimeLink(World world)
    {
        this.world = world;
        timer = new Timer(_ => Look(), null, pace, Timeout.InfiniteTimeSpan);
    }

    public async Task Serve(Connection connection)
    {
        try
        {
            while (await connection.Read(silence, Bounds.Message.Packed) is { } body)
            {
                var (naked, secret) = Frame.Split(body);
                var player = naked.Text("u");
                if (world.Do(() => KeyOf(player)) is not { } key) return;
                var (request, _) = TypedText.Open(secret, key, Bounds.Message);
                var service = request.Text("ServiceName");
                if (service is not ("InitRTSSessionPhase2" or "Heartbeat")) continue;
                // Waits until no news is being sent. Otherwise, this connection could get news that was meant for the player's earlier one.
                lock (telling)
                {
                    if (service != "Heartbeat") world.Do(() => world.RealTimeArenas.News.Greet(player));
                    open[connection] = (player, key);
                }
                var brotherhood = world.Do(() => world.Players.Find(player)?.Brotherhood ?? "");
                connection.Send(Seal(Row.Of(("ServiceName", service), ("request", "success"), ("serverTime", world.Now), ("ubid", brotherhood)).Print(), key));
            }
        }
        catch (CryptographicException)
        {
            // The frame comes from somebody who doesn't have the player's key.
        }
        finally
        {
            // Without the lock, a player who comes back at the same moment could be forgotten after he has been sent his map.
            lock (telling)
                if (open.TryRemove(connection, out var left) && !ended && open.Values.All(other => other.Player != left.Player))
                    world.Do(() => world.RealTimeArenas.News.Forget(left.Player));
        }
    }

    /// <summary>Tells all devices what has changed since the last time. The timer calls this ten times a second while somebody looks at a map.</summary>
    public void Tell()
    {
        if (open.IsEmpty || !world.RealTimeArenas.News.IsAwaited) return;
        lock (telling)
        {
            var news = world.Do(world.RealTimeArenas.News.Collect);
            if (news.Count == 0) return;
            world.Store.OnDisk().Wait();
            // Most devices get the same text, which is packed only once.
            var packed = new Dictionary<string, byte[]>();
            foreach (var (connection, (player, key)) in open)
                foreach (var (_, message) in news.Where(entry => entry.Player == player))
                    if (message is null) connection.Dispose();
                    else
                    {
                        if (!packed.TryGetValue(message, out var bytes)) packed[message] = bytes = Gzip.Pack(message);
                        connection.Send(Join(bytes, key));
                    }
        }
    }

    public void Dispose()
    {
        ended = true;
        timer.Dispose();
    }

    private void Look()
    {
        try
        {
            Tell();
        }
        catch (Exception failure)
        {
            if (!ended) world.Store.Faults.Tell("The arenas' news can't be told", failure);
        }
        finally
        {
            if (!ended) timer.Change(world.RealTimeArenas.News.IsAwaited ? pace : calmPace, Timeout.InfiniteTimeSpan);
        }
    }

    private byte[]? KeyOf(string player) =>
        world.Players.Find(player) is { RealTimeSession: { } id } ? world.Sessions.Find(id)?.Key : null;

    private static byte[] Seal(string message, byte[] key) => Join(Gzip.Pack(message), key);

    private static byte[] Join(byte[] packed, byte[] key) => Frame.Join(Row.Of(("c", "valor")), Cipher.Encrypt(packed, key));
}
