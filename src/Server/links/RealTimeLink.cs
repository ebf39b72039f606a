/*
 * Answers frame after frame on one connection until nothing more arrives, the player has no key or
 * a body can't be decrypted. The key is looked up again for each frame, so a session that has
 * ended also ends the link at the next one. Replies only report success or failure by the
 * service's name.
 */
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
            await connection.Write(Frame.Join(Naked(), Frame.Seal(Answer(request), key)));
        }
    }

    /// <summary>
    /// Null if the player is unknown, has no real-time session or that session is gone; Serve then
    /// stops without a reply.
    /// </summary>
    private byte[] KeyOf(string player) =>
        world.Players.Find(player) is { RealTimeSession: { } id } ? world.Sessions.Find(id)?.Key : null;

    private static BSONObject Answer(BSONObject request)
    {
        var reply = new BSONObject(TreeNode.Type.OBJECT);
        reply.AddField("ServiceName", request["ServiceName"]?.str ?? "");
        reply.AddField("request", request["ServiceName"]?.str is "InitRTSSessionPhase2" or "Heartbeat" ? "success" : "failed");
        return reply;
    }

    private static BSONObject Naked()
    {
        var naked = new BSONObject(TreeNode.Type.OBJECT);
        naked.AddField("c", "valor");
        return naked;
    }
}
