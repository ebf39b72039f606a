namespace Quorvel.Client;

/// <summary>What follows a failed attempt: a pause, another address family, and in the end the link's stop.</summary>
public partial class RemoteDatabaseX
{
    private const double RetryPause = 3;
    private const int MostFailures = 14;

    /// <summary>How many seconds must pass without a failure for the next one to count as the first.</summary>
    private const double Forgiven = 600;

    /// <summary>
    /// How many replies since the last failure also make the next failure count as the first, because they prove that there is a server.
    /// </summary>
    private const int EnoughAnswers = 5;

    private const int MostUnanswered = 3;

    /// <summary>Attempts in a row without a reply, and the server that sent the last reply.</summary>
    private int unanswered;
    private (string Host, int Port) lastServed;

    /// <summary>At least two attempts in a row got no reply.</summary>
    internal bool isCutOff => unanswered > 1;

    /// <summary>How many more failures it takes to stop the link.</summary>
    internal int attemptsLeft => MostFailures + 1 - failedTimes;

    /// <summary>Replies since the last failure.</summary>
    private int answered;

    /// <summary>
    /// Failed attempts of all commands. The count starts over after <see cref="EnoughAnswers"/> replies, or after <see cref="Forgiven"/>
    /// seconds, without a failure.
    /// </summary>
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
            CountFailure();
        }
        finally
        {
            End(talk);
        }
    }

    private void CountFailure()
    {
        if (answered >= EnoughAnswers || networkTimer >= nextRetryTimer - RetryPause + Forgiven) failedTimes = 0;
        (answered, nextRetryTimer) = (0, networkTimer + RetryPause);
        SeekServer();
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
    /// Replies say where the server is, and a damaged reply may name a server that doesn't exist. So after every third attempt
    /// in a row without a reply, the link switches between that server and the one that sent the last reply.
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
