namespace Quorvel.Client;

/// <summary>What happens in each fixed step: the next command is sent, and a command that takes too long is sent again.</summary>
public partial class RemoteDatabaseX
{
    /// <summary>A command times out after this many steps (12 seconds) without a new byte from the server.</summary>
    public const int LongestExchange = 600;

    private const int MostHandshakeRetries = 5;

    /// <summary>Steps since the command in flight was started, or since the server last sent a part of its reply.</summary>
    public volatile int timer;

    /// <summary>How often <see cref="pelmo"/>, the first command, has timed out.</summary>
    public int handshakeRetry;

    /// <summary>Seconds since the link started.</summary>
    public double networkTimer;

    /// <summary>No command is sent before <see cref="networkTimer"/> has passed this value.</summary>
    public double nextRetryTimer;

    /// <summary>Seconds since the traffic was last logged.</summary>
    public double liveTime;

    /// <summary>Bytes received since the traffic was last logged.</summary>
    public int totalBytes;

    public virtual void update()
    {
        try
        {
            liveTime += i.Stage.Clock.FixedStep;
            networkTimer += i.Stage.Clock.FixedStep;
            if (liveTime >= 60) ReportTraffic();
            if (!isBusy && globalStatus && networkTimer > nextRetryTimer) commandConnect();
            if (exchange is { } present && ++timer >= LongestExchange) TimeOut(present);
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
            commandFailed();
        }
    }

    private void ReportTraffic()
    {
        liveTime = 0;
        xDebug.LogRError("1分钟 网络流量 " + Interlocked.Exchange(ref totalBytes, 0) / 1024f + "KB");
    }

    private void TimeOut(Exchange late)
    {
        if (!late.Settle()) return;
        xDebug.LogRError("cmd 0" + late.command + " 超时返回 ");
        commandInterrupted(late);
        SeekServer();
        if (late.command == nameof(pelmo)) RetryHandshake();
        // No connection was opened. The host's IPv4 address may be dead although its IPv6 address works, or the other way round.
        else if (late.stream is null) ipv6Only = i.ipv6Force = serverAllowIPV6 && !ipv6Only;
    }

    private void RetryHandshake()
    {
        if (++handshakeRetry > MostHandshakeRetries)
        {
            xDebug.LogRError("握手连接连续超时");
            // The fault may also be the player's own connection, so the final screen says what he can do about it.
            maintenanceMsg = i.lng.getText("ServerUnavailable");
            StopForMaintenance();
        }
        else if (ipv6Only)
        {
            xDebug.LogRError("服务器握手出现延迟，尝试切换到ipv4网络");
            i.gatewayAddr = i.gatewayAddrIPV4;
            ipv6Only = i.ipv6Force = false;
        }
        else
        {
            xDebug.LogRError("服务器握手出现延迟，尝试切换到ipv6网络");
            ipv6Only = i.ipv6Force = true;
        }
    }
}
