using System.Security.Cryptography;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The lasting link of the real-time arenas. It belongs to an account whose session opened it.</summary>
internal sealed class RealTimeLink(World world)
{
    private static readonly TimeSpan silence = TimeSpan.FromMinutes(2);

    public async Task Serve(Connection connection)
    {
        while (await connection.Read(silence) is { } body)
        {
            var (naked, secret) = Frame.Split(body);
            if (world.Do(() => KeyOf(naked["u"]?.str)) is not { } key) return;
            BSONObject request;
            try
            {
                request = TypedText.Open(secret, key);
            }
            catch (CryptographicException)
            {
                return;
            }
            await connection.Write(Frame.Join(Row.Of(("c", "valor")), Frame.Seal(Answer(request), key)));
        }
    }

    private byte[] KeyOf(string player) =>
        world.Players.Find(player) is { RealTimeSession: { } id } ? world.Sessions.Find(id)?.Key : null;

    private static BSONObject Answer(BSONObject request)
    {
        var service = request["ServiceName"]?.str ?? "";
        return Row.Of(("ServiceName", service), ("request", service is "InitRTSSessionPhase2" or "Heartbeat" ? "success" : "failed"));
    }
}
