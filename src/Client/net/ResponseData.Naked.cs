using System.Globalization;

namespace Quorvel.Client;

/// <summary>
/// Reads the "naked" part of a reply, which isn't enciphered: the servers' addresses, the session, and whether this client may play.
/// </summary>
public partial class ResponseData
{
    private void TakeGateway()
    {
        xDebug.LogError($"pelmo 数据包 {naked.ToLogString()}");
        r.msgServerURI = Field("msgServerURI").str ?? "";
        r.xioServerURI = Field("xioServerURI").str ?? "";
        if (r.msgServerURI != "") TakeChatServer();
        if (r.xioServerURI == "") r.StopForMaintenance();
        else
        {
            TakeGameServer();
            r.globalStatus = true;
        }
    }

    private void TakeSession()
    {
        xDebug.LogError($"握手回复 {naked.ToLogString()}");
        r.sessionID = Field("sessionID").str;
        r.publicKey = Field("xmlPubicKey").str;
        xDebug.Log("server pub key" + r.publicKey);
        if (naked["versionAllow"] is { } allowed)
        {
            TakeFamily();
            if (!allowed.b)
            {
                Refuse();
                return;
            }
        }

        r.xioServerURI = Field("xioServerURI").str;
        TakeGameServer();
        r.msgServerURI = Field("msgServerURI").str ?? "";
        TakeChatServer();
    }

    private void Refuse()
    {
        r.lastestURL = naked["lastestURL"]?.str ?? r.lastestURL;
        r.needUpgrade = true;
        r.i.u.waiting = false;
        r.Stop("ClientVersionError");
        xDebug.LogError("客户端版本无效 " + r.maintenanceMsg);
    }

    private void TakeAddresses()
    {
        TakeFamily();
        r.xioServerURI = Field("xioServerURI").str;
        TakeGameServer();
        if (naked["msgServerURI"] is { } chat)
        {
            r.msgServerURI = chat.str ?? "";
            TakeChatServer();
        }

        if (naked["rtsServerURI"] is { } realTime)
        {
            r.rtsServerURI = realTime.str ?? "";
            TakeRealTimeServer();
        }
    }

    /// <summary>A server that doesn't know at which address others reach it may not know, either, that they reach it over IPv6.</summary>
    private void TakeFamily()
    {
        if (naked["allowIPV6"] is { } allowed) r.serverAllowIPV6 = allowed.b || r.ipv6Only && naked["hostAsReached"] is { b: true };
    }

    private void TakeGameServer()
    {
        (r.xioServerAddr, r.xioServerPort) = Place(r.xioServerURI);
        xDebug.LogError(r.currentCommand + "  ++++++++ 获得新的xio地址 r.xioServerAddr " + r.xioServerAddr + " r.xioServerPort " + r.xioServerPort);
    }

    private void TakeChatServer()
    {
        if (IsMissing(r.msgServerURI, "msgServerURI")) return;
        r.meetMsgServer(Place(r.msgServerURI));
        xDebug.LogError(r.currentCommand + "  ++++++++ 获得新的msg地址 r.msgServerAddr " + r.msgServerAddr + " r.msgServerPort " + r.msgServerPort);
    }

    private void TakeRealTimeServer()
    {
        if (IsMissing(r.rtsServerURI, "rtsServerURI")) return;
        r.meetRtsServer(Place(r.rtsServerURI));
        xDebug.LogError(r.currentCommand + "  ++++++++ 获得新的rts地址 r.rtsServerAddr " + r.rtsServerAddr + " r.rtsServerPort " + r.rtsServerPort);
    }

    private static bool IsMissing(string address, string name)
    {
        if (address == "") xDebug.LogError($" {name} 为空 ");
        return address == "";
    }

    /// <summary>
    /// Splits an address that is written "host@port". If the server doesn't know at which address others reach it, for example behind a router, the host that
    /// has just answered takes the place of the one in the reply.
    /// </summary>
    private (string Host, int Port) Place(string address)
    {
        var parts = address.Split('@');
        return (naked["hostAsReached"] is { b: true } && r.reachedAddr is { } reached ? reached : parts[0], int.Parse(parts[1], CultureInfo.InvariantCulture));
    }
}
