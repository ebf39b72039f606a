/*
 * Builds the requests of the two heartbeat commands and passes their replies to Queue with the
 * name of the callback. Both requests start from the same copy of the content, to which the
 * account's credentials and the settings version are added.
 */
namespace Quorvel.Client;

public partial class SocketCallbackHandler
{
    public virtual BSONObject heartbeatEncodeRequest(BSONObject result)
    {
        var request = Heartbeat(result);
        request.Set(
            ("uuid", i.d.uuid), ("password", i.d.password), ("sessionID", i.r.sessionID), ("gameSettingsVersion", i.getGameSettingsVersion()));
        return request;
    }

    public virtual void heartbeatSucceeded(BSONObject result) => Queue(result, "heartbeatCallback");

    /// <summary>
    /// Differs from the ordinary heartbeat in the field that carries the session's id:
    /// "heartbeatInitSession" instead of "sessionID".
    /// </summary>
    public virtual BSONObject heartbeatInitEncodeRequest(BSONObject result)
    {
        var request = Heartbeat(result);
        request.Set(
            ("uuid", i.d.uuid), ("heartbeatInitSession", i.r.sessionID), ("password", i.d.password),
            ("gameSettingsVersion", i.getGameSettingsVersion()));
        return request;
    }

    public virtual void heartbeatInitSucceeded(BSONObject result) => Queue(result, "heartbeatInitCallback");

    /// <summary>Builds a separate request, so that the parameter stays unchanged for another attempt.</summary>
    private static BSONObject Heartbeat(BSONObject content)
    {
        var request = BSONObject.obj;
        // Only the top level is walked, so the credentials set later land in the new object and
        // not in the caller's content.
        foreach (var name in content.keys) request.SetField(name, content[name]);
        return Extend(request, "ServiceHeartbeat");
    }
}
