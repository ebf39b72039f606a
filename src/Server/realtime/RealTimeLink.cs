using System.Collections.Concurrent;
using System.Security.Cryptography;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>The lasting link of the real-time arenas. It belongs to an account whose session opened it, and tells what changes there.</summary>
internal sealed class RealTimeLink : IDisposable
{
    private static readonly TimeSpan silence = TimeSpan.FromMinutes(2), pace = TimeSpan.FromSeconds(1);

    private readonly World world;
    private readonly ConcurrentDictionary<Connection, (string Player, byte[] Key)> open = [];
    private readonly Timer timer;

    public RealTimeLink(World world)
    {
        this.world = world;
        timer = new Timer(_ => TellAll(), null, pace, pace);
    }

    public async Task Serve(Connection connection)
    {
        try
        {
            while (await connection.Read(silence) is { } body)
            {
                var (naked, secret) = Frame.Split(body);
                var player = naked["u"]?.str;
                if (world.Do(() => KeyOf(player)) is not { } key) return;
                var (request, _) = TypedText.Open(secret, key);
                open[connection] = (player, key);
                await connection.Write(Seal(Answer(request["ServiceName"]?.str ?? ""), key));
            }
        }
        catch (CryptographicException)
        {
            // Somebody who doesn't have the key.
        }
        finally
        {
            open.TryRemove(connection, out _);
        }
    }

    public void Dispose() => timer.Dispose();

    private byte[] KeyOf(string player) =>
        world.Players.Find(player) is { RealTimeSession: { } id } ? world.Sessions.Find(id)?.Key : null;

    private static BSONObject Answer(string service) =>
        Row.Of(("ServiceName", service), ("request", service is "InitRTSSessionPhase2" or "Heartbeat" ? "success" : "failed"));

    private void TellAll()
    {
        try
        {
            foreach (var (connection, (player, key)) in open)
                foreach (var news in world.Do(() => world.RealTimeArenas.News(player)))
                    _ = Tell(connection, Seal(news, key));
        }
        catch (Exception failure) when (failure is not ObjectDisposedException)
        {
            Log.Error("The arenas' news can't be told", failure);
        }
    }

    private static async Task Tell(Connection connection, byte[] frame)
    {
        try
        {
            await connection.Write(frame);
        }
        catch (Exception failure) when (failure is IOException or ObjectDisposedException or OperationCanceledException)
        {
            connection.Dispose();
        }
    }

    private static byte[] Seal(BSONObject message, byte[] key) => Frame.Join(Row.Of(("c", "valor")), Frame.Seal(message, key));
}
