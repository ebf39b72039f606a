namespace Quorvel.Client;

/// <summary>
/// Two methods for each command: the command's name with "EncodeRequest" builds the request, and the name with "Succeeded" takes the reply.
/// Both run on the link's threads, so they should read only single values of the game state, and leave changes to the main thread (see
/// <see cref="Queue"/>). A reply is never null. If the whole request was refused, the reply's field "request" is "failed".
/// </summary>
public partial class SocketCallbackHandler
{
    public const string ServerName = "StonevaleGeneric";

    public DataEngine i;

    private static BSONObject Request(string serviceClass) => Extend(BSONObject.obj, serviceClass);

    /// <summary>Turns the parameter itself into the request, so that its fields come first.</summary>
    private static BSONObject Extend(BSONObject param, string serviceClass)
    {
        param.Set(("serviceClass", serviceClass), ("serverName", ServerName));
        return param;
    }

    /// <summary>Returns a field that the request needs. If it is missing, the exception makes the link drop the command.</summary>
    private static BSONObject Required(BSONObject param, string name) =>
        param.GetField(name) is { } field ? field : throw new MissingParameterException(name);

    /// <summary>Makes the main thread call the method of <see cref="DataEngine"/> with the given name, and pass it the reply.</summary>
    private void Queue(BSONObject result, string operation)
    {
        result.SetField("cmd", operation);
        i.r.nonBlockingResults.Enqueue(result);
    }

    /// <summary>
    /// Like <see cref="Queue"/>, but passes on only replies to orders (see <see cref="DataEngine.order"/>). If the command was called
    /// directly, nobody needs its reply.
    /// </summary>
    private void Answer(BSONObject result, string operation)
    {
        if (result.HasField("syncKey")) Queue(result, operation);
    }
}

/// <summary>Thrown when a command's parameter lacks a field that the request needs.</summary>
public sealed class MissingParameterException(string name) : Exception($"The parameter lacks \"{name}\"");
