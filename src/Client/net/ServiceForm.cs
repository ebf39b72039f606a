using System.Runtime.CompilerServices;

namespace Quorvel.Client;

public partial class RemoteDatabaseX
{
    /// <summary>Queues the command, unless the same one is already waiting or in flight.</summary>
    private void Once(BSONObject par, [CallerMemberName] string command = "") => EnqueueOnce(command, cloneRequest(par));

    /// <summary>Queues the command, even if the same one is already waiting.</summary>
    private void Each(BSONObject par, [CallerMemberName] string command = "") => Enqueue(command, cloneRequest(par));
}

// Each part of the game defines its services in a file of its own. A definition consists of the command, the request with its fields in
// the order in which they are sent, and the handler of the reply. Replies that nobody needs go to an empty handler.
public partial class SocketCallbackHandler
{
    private ServiceField Uuid => ("uuid", i.d.uuid);
    private ServiceField Password => ("password", i.d.password);
    private ServiceField Username => ("username", i.d.username);

    /// <summary>The id of the player's brotherhood.</summary>
    private ServiceField Ubid => ("ubid", i.getUBID());

    private static BSONObject Request(string serviceClass, BSONObject par, params ReadOnlySpan<ServiceField> fields) =>
        Fill(Request(serviceClass), par, fields);

    /// <summary>Builds a request that begins with all fields of the command's parameter.</summary>
    private static BSONObject Extend(BSONObject par, string serviceClass, params ReadOnlySpan<ServiceField> fields) =>
        Fill(Extend(par, serviceClass), par, fields);

    private static BSONObject Fill(BSONObject request, BSONObject par, params ReadOnlySpan<ServiceField> fields)
    {
        foreach (var field in fields)
            request.SetField(field.Name, field.FromParameter ? Required(par, field.Name) : field.Value);
        return request;
    }
}
