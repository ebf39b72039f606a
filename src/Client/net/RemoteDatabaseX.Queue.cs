namespace Quorvel.Client;

/// <summary>The queue of commands. Each command is queued by the method of the same name, which can be called from any thread.</summary>
public partial class RemoteDatabaseX
{
    private readonly Lock queueGate = new();

    /// <summary>The names of the waiting commands. The first is in flight, or will be next.</summary>
    public List<string> cmds = [];

    /// <summary>The parameters of the commands, at the same positions as in <see cref="cmds"/>.</summary>
    public List<BSONObject> paramas = [];

    /// <summary>Requests for which the player has to wait. If one of them isn't answered, nothing is lost, and he can make it again.</summary>
    private static readonly HashSet<string> questions =
    [
        nameof(getRandomMatch), nameof(getTargetMatch), nameof(getRandomBrotherhoodMemberMatch), nameof(getExpeditionMatch), nameof(brotherhoodSearch), nameof(quitBrotherhood),
        nameof(getRTSArenaStandardData), nameof(loginTest),
    ];

    /// <summary>
    /// The number of the first command. Even equal commands have different numbers, and a command that is sent again keeps its number.
    /// </summary>
    private uint firstNumber = 1;

    /// <summary>The command in flight or, if there is none, the one that was in flight last.</summary>
    public volatile string currentCommand = "";

    /// <summary>Whether no command is waiting or in flight, and all results have been handled.</summary>
    public bool isIdle
    {
        get
        {
            lock (queueGate) return cmds.Count == 0 && !isBusy && nonBlockingResults.IsEmpty;
        }
    }

    public virtual BSONObject cloneRequest(BSONObject par) => par == null ? BSONObject.obj : par.deepClone();

    public virtual BSONObject cloneRequest(XSONObject par) => par == null ? BSONObject.obj : par.ToBSONObject();

    public virtual BSONObject cloneStrRequest(BSONObject par) => par == null ? BSONObject.obj : new BSONObject(par.ToString());

    /// <summary>Queues the command. The copy of its parameter then belongs to the queue, and the caller must not change it.</summary>
    protected void Enqueue(string command, BSONObject copy)
    {
        lock (queueGate)
        {
            paramas.Add(copy);
            cmds.Add(command);
        }
    }

    /// <summary>
    /// Does nothing if the same command is already waiting or in flight. Otherwise it first runs
    /// the given preparation, such as making new keys, and then queues the command.
    /// </summary>
    protected void EnqueueOnce(string command, BSONObject copy, Action before = null)
    {
        lock (queueGate)
        {
            if (cmds.Contains(command))
            {
                xDebug.LogRError("忽略重复命令" + currentCommand);
                return;
            }

            before?.Invoke();
            Enqueue(command, copy);
        }
    }

    /// <summary>A new attempt at the first command; null when none is waiting.</summary>
    private Exchange First()
    {
        lock (queueGate) return cmds.Count == 0 ? null : new Exchange(cmds[0], paramas[0], firstNumber);
    }

    private void Dequeue()
    {
        lock (queueGate)
        {
            cmds.RemoveAt(0);
            paramas.RemoveAt(0);
            firstNumber++;
            xDebug.LogR("完成后 剩余命令数 " + cmds.Count);
            for (var k = 0; k < cmds.Count; k++) xDebug.LogRError(" 命令队列 " + k + " cmd " + cmds[k]);
        }
    }

    /// <summary>
    /// Refuses all <see cref="questions"/> in the queue, as the server could have done. Returns false if one of them has just been answered or has just failed:
    /// what becomes of it is decided on another thread. Call this only on the main thread.
    /// </summary>
    internal bool refuseQuestions()
    {
        if (exchange is { } present && questions.Contains(present.command))
        {
            if (!present.Settle()) return false;
            End(present);
        }
        lock (queueGate)
            for (var at = cmds.Count - 1; at >= 0; at--)
            {
                if (!questions.Contains(cmds[at])) continue;
                socketCallback(cmds[at] + "Succeeded", Refusal().With(("failReason", "serviceUnavailable")));
                cmds.RemoveAt(at);
                paramas.RemoveAt(at);
                if (at == 0) firstNumber++;
            }
        return true;
    }

    private void PutBack(Exchange talk)
    {
        lock (queueGate)
        {
            cmds.Insert(0, talk.command);
            paramas.Insert(0, talk.param);
            firstNumber = talk.number;
        }
    }
}
