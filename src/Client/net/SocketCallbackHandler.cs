namespace Quorvel.Client;

/// <summary>
/// Has two operations for each command, which begin with its name. The one that ends with "EncodeRequest" builds the request, and the one
/// that ends with "Succeeded" takes the reply. Both run on the link's threads: they read single values of the game state, and change it
/// only through <see cref="Queue"/>. A reply is never null; if the whole request was refused, its field "request" is "failed".
/// </summary>
public partial class SocketCallbackHandler
{
    public const string ServerName = "StonevaleGeneric";

    public DataEngine i;

    /// <summary>A new request for this service, to be filled with the fields that the service needs.</summary>
    private static BSONObject Request(string serviceClass) => Extend(BSONObject.obj, serviceClass);

    /// <summary>Turns the parameter itself into the request, so that its fields come first.</summary>
    private static BSONObject Extend(BSONObject param, string serviceClass)
    {
        param.Set(("serviceClass", serviceClass), ("serverName", ServerName));
        return param;
    }

    /// <summary>A field without which the request makes no sense: when it is missing, the command is dropped.</summary>
    private static BSONObject Required(BSONObject param, string name) =>
        param.GetField(name) is { } field ? field : throw new MissingParameterException(name);

    /// <summary>Hands the reply to the game state's operation of that name, on the main thread.</summary>
    private void Queue(BSONObject result, string operation)
    {
        result.SetField("cmd", operation);
        i.r.nonBlockingResults.Enqueue(result);
    }

    /// <summary>
    /// Like <see cref="Queue"/>, for commands whose reply only matters when it answers an
    /// order. A command that was called directly gets no callback.
    /// </summary>
    private void Answer(BSONObject result, string operation)
    {
        if (result.HasField("syncKey")) Queue(result, operation);
    }
}

/// <summary>A command was called without something that its request needs.</summary>
public sealed class MissingParameterException(string name) : Exception($"The parameter lacks \"{name}\"");
