using System.Security.Cryptography;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A client that lost a reply sends the very same request again, and gets the very same reply: nothing happens twice.</summary>
public sealed partial class Player
{
    internal void Once(string service, BSONObject request, BSONObject reply, Action answer)
    {
        var sum = Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(request.Print())));
        var kind = "last " + service;
        if (this[kind] is { } last && last["sum"].str == sum)
        {
            foreach (var field in last["reply"].keys) reply.SetField(field, last["reply"][field]);
            return;
        }
        answer();
        Replace(kind, Row.Of(("sum", sum), ("reply", reply.Copy())));
    }
}
