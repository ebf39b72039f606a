using System.Security.Cryptography;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The last heartbeat with its reply, which takes things along that go only once: the very same heartbeat gets it again, even from a server started anew.</summary>
public sealed partial class Player
{
    private const string LastHeartbeat = "heartbeat";

    internal void Once(BSONObject request, BSONObject reply, Action answer)
    {
        var sum = Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(request.Print())));
        if (this[LastHeartbeat] is { } last && last["sum"].str == sum)
        {
            foreach (var field in last["reply"].keys) reply.SetField(field, last["reply"][field]);
            return;
        }
        answer();
        Replace(LastHeartbeat, Row.Of(("sum", sum), ("reply", reply.Copy())));
    }
}
