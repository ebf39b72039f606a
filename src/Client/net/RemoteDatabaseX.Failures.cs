using System.Net.Sockets;

namespace Quorvel.Client;

/// <summary>What the link does after failed attempts: it pauses, switches between IPv4 and IPv6, and in the end stops.</summary>
public partial class RemoteDatabaseX
{
    private const double RetryPause = 3;
    private const int MostFailures = 14;

    /// <summary>After this many seconds without a failure, the next failure counts as the first.</summary>
    private const double Forgiven = 600;

    /// <summary>After this many replies without a failure, the next failure also counts as the first: the replies prove that there is a server.</summary>
    private const int EnoughAnswers = 5;

    private const int MostUnanswered = 3;

    /// <summary>Attempts since the last intact reply.</summary>
    private int unanswered;

    /// <summary>
    /// The server to which the link switches when the present one doesn't answer. At first, this is the server that sent the last intact reply.
    /// After each switch, it is the server that the link has just left.
    /// </summary>
    private (string Host, int Port) lastServed;

    /// <summary>Whether at least the last two attempts got no reply.</summary>
    internal bool isCutOff => unanswered > 1;

    /// <summary>How many more failures it takes to stop the link. Null while it isn't cut off, or goes on trying for as long as it takes.</summary>
    internal int? attemptsLeft => isCutOff && failedTimes > 0 ? MostFailures + 1 - failedTimes : null;

    /// <summary>Replies since the last failure.</summary>
    private int answered;

    /// <summary>The number of failed attempts. It starts over after enough replies, or enough time, without a failure, and while the player is offline.</summary>
    public int failedTimes;

    /// <summary>
    /// Gives up the attempt in flight. Its command stays first in the queue and is tried again after a pause. Too
    /// many failures stop the link. A reply that is already being handled isn't interrupted.
    /// </summary>
    public virtual void commandFailed()
    {
        lock (queueGate)
            if (cmds.Count == 0) return;
        var present = exchange;
        if (present != null && !present.Settle()) return;
        CountFailure();
        if (present != null) End(present);
    }

    private void Fail(Exchange talk, Exception exception)
    {
        try
        {
            i.ExceptionHandler(exception);
            CountFailure(IsOffline(exception));
        }
        finally
        {
            End(talk);
        }
    }

    /// <summary>
    /// Whether the attempt reached no computer at all, for example because the player's Wi-Fi is off. Such attempts fail at once, so if they counted, the game
    /// would end within a minute, although the server runs. If no server has answered yet, its address may be wrong, so they do count.
    /// </summary>
    private bool IsOffline(Exception exception) =>
        !string.IsNullOrEmpty(lastServed.Host) && exception is SocketException { SocketErrorCode: not SocketError.ConnectionRefused };

    private void CountFailure(bool isOffline = false)
    {
        if (isOffline || answered >= EnoughAnswers || networkTimer >= nextRetryTimer - RetryPause + Forgiven) failedTimes = 0;
        (answered, nextRetryTimer) = (0, networkTimer + RetryPause);
        SeekServer();
        if (isOffline) return;
        xDebug.LogRError("cmd " + currentCommand + " commandFailed  返回");
        var times = ++failedTimes;
        if (times > MostFailures)
        {
            xDebug.LogRError("socket 错误重试次数达到最大值 强制退出");
            Stop("ServerUnavailable");
        }
        else if (times > 2)
        {
            ipv6Only = serverAllowIPV6 && times % 2 == 0;
            i.ipv6Force = ipv6Only;
            xDebug.LogRError(serverAllowIPV6
                ? "socket 错误重试次数 " + times + (ipv6Only ? " 切换到 ipv6" : " 切换到 ipv4")
                : "服务器 设置 不使用IPV6网络");
        }
    }

    /// <summary>
    /// Each reply names the server for the next command, and a damaged reply may name one that doesn't exist. So after every
    /// third attempt without a reply, the link switches between the server that was named and the one that sent the last reply.
    /// </summary>
    private void SeekServer()
    {
        if (++unanswered % MostUnanswered != 0 || string.IsNullOrEmpty(lastServed.Host)) return;
        var silent = (xioServerAddr, xioServerPort);
        (xioServerAddr, xioServerPort) = lastServed;
        lastServed = silent;
    }

    /// <summary>Stops the link. The maintenance screen shows the text with this key as the reason.</summary>
    internal void Stop(string textKey)
    {
        maintenanceMsg = i.lng.getText(textKey);
        globalStatus = false;
    }

    /// <summary>Stops the link because there is no server to play on.</summary>
    internal void StopForMaintenance()
    {
        i.Stage.Post(() => i.u.toast(i.lng.getText("MaintenanceHint"), "red"));
        globalStatus = false;
    }
}
