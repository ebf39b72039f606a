namespace Quorvel.Client;

/// <summary>Finds, by name, the operations that build a command's request and process its reply.</summary>
public partial class RemoteDatabaseX
{
    public virtual BSONObject socketEncode(string method, BSONObject result) => EncodeFunc(socketCallbackHandler, method, result);

    public virtual void socketCallback(string method, BSONObject result) => CallbackFunc(socketCallbackHandler, method, result);

    public virtual void socketCallback(string method, ResponseData result) => CallbackFunc(socketCallbackHandler, method, result);

    public virtual BSONObject EncodeFunc(object obj, string method, BSONObject result) =>
        NamedOperation.Find<Func<BSONObject, BSONObject>>(obj, method)?.Invoke(result);

    public virtual void CallbackFunc(object obj, string method, BSONObject result) =>
        NamedOperation.Find<Action<BSONObject>>(obj, method)?.Invoke(result);

    public virtual void CallbackFunc(object obj, string method, ResponseData result) =>
        NamedOperation.Find<Action<ResponseData>>(obj, method)?.Invoke(result);

    private void HandOver(Exchange talk, ResponseData response)
    {
        if (!response.naked.HasField("b")) HandOver(talk, response.secret ?? Refusal().With(("failReason", "serviceUnavailable")));
        else if (response.naked["fileName"]?.str == talk.param["fileName"]?.str) socketCallback(talk.command + "Succeeded", response);
        else throw new InvalidDataException("A file that nobody asked for");
    }

    private void HandOver(Exchange talk, BSONObject reply)
    {
        if (i.showResponse) xDebug.LogRError("服务器返回原始数据 " + reply.ToLogString());
        // An order stays in the player's record until the server has answered it. The game finds it there by this key.
        if (talk.param["syncKey"] is { } key) reply.SetField("syncKey", key);
        UndoDeed(talk.command, reply);
        if (talk.command == nameof(getKeys)) TakeKeys(reply);
        else if (talk.command == nameof(getFile)) MissFile(talk.param["fileName"].str);
        else socketCallback(talk.command + "Succeeded", reply);
    }

    /// <summary>The reply that a command gets if it can't be sent, or if the server's reply has no secret part.</summary>
    private static BSONObject Refusal() => Row.Of(("request", "failed"));
}
