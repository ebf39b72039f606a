using System.Runtime.InteropServices;
using System.Security.Cryptography;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Remembers the player's last heartbeat and its reply, for devices that don't number their requests. Some of what a reply contains is sent only once. So if
/// the very same heartbeat comes again, it gets the same reply, even from a restarted server.
/// </summary>
public sealed partial class Player
{
    private const string LastHeartbeat = "heartbeat";

    internal void Once(BSONObject request, BSONObject reply, Action answer)
    {
        string sum;
        using (var text = request.ToBuffer()) sum = Convert.ToBase64String(SHA256.HashData(MemoryMarshal.AsBytes(text.Text)));
        if (SectionOrNull(LastHeartbeat) is { } last && last.Text("sum") == sum)
        {
            foreach (var field in last.Keys("reply")) reply.SetField(field, last.Must("reply").Must(field).Copy());
            return;
        }
        answer();
        Replace(LastHeartbeat, Row.Of(("sum", sum), ("reply", reply.Copy())));
    }
}
