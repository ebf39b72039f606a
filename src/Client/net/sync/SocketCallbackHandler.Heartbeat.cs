namespace Quorvel.Client;

public partial class SocketCallbackHandler
{
    public virtual BSONObject heartbeatEncodeRequest(BSONObject result)
    {
        var request = Heartbeat(result);
        request.SetField("uuid", i.d.uuid);
        request.SetField("password", i.d.password);
        request.SetField("sessionID", i.r.sessionID);
        request.SetField("gameSettingsVersion", i.getGameSettingsVersion());
        return request;
    }

    public virtual void heartbeatSucceeded(BSONObject result) => Queue(result, "heartbeatCallback");

    public virtual BSONObject heartbeatInitEncodeRequest(BSONObject result)
    {
        var request = Heartbeat(result);
        request.SetField("uuid", i.d.uuid);
        request.SetField("heartbeatInitSession", i.r.sessionID);
        request.SetField("password", i.d.password);
        request.SetField("gameSettingsVersion", i.getGameSettingsVersion());
        return request;
    }

    public virtual void heartbeatInitSucceeded(BSONObject result) => Queue(result, "heartbeatInitCallback");

    /// <summary>A request of its own, so that the next attempt finds the parameter as it was.</summary>
    private static BSONObject Heartbeat(BSONObject content)
    {
        var request = BSONObject.obj;
        foreach (var name in content.keys) request.SetField(name, content[name]);
        return Extend(request, "ServiceHeartbeat");
    }
}
