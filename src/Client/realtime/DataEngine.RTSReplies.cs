namespace Quorvel.Client;

/// <summary>
/// What the servers say about arenas. States and replies come over the game's link, updates over the real-time link, and overtake each other: the
/// arena's version puts them in order.
/// </summary>
public partial class DataEngine
{
    /// <summary>Updates that came since an arena was asked for, by its id: the answer may be older.</summary>
    private readonly Dictionary<string, List<BSONObject>> earlyUpdates = [];

    /// <summary>The arena whose answer is on its way, and one that must be asked for afterwards.</summary>
    private string askedArena, nextArena;

    /// <summary>The server has opened the real-time session.</summary>
    public virtual void initRTSSessionCallback(BSONObject reply)
    {
        enableRTSUpdate = succeeded(reply);
        xDebug.LogError(enableRTSUpdate ? "NIO server 返回 RTS INIT OK!" : "NIO server 返回 RTS INIT 失败 --------------- ");
    }

    /// <summary>
    /// From here on, the server sends this connection only news of an arena that it asks for. What it sent before may be out of date.
    /// </summary>
    public virtual void rtsInitRTSSessionPhase2Callback(BSONObject reply)
    {
        xDebug.Log("************** RTS non blocking rtsInitRTSSessionPhase2Callback 处理完成 ");
        foreach (var id in rtsArenaData.keys.ToList())
            if (id != activeUAID) rtsArenaData.RemoveField(id);
        if (activeUAID is not null) askForArena(activeUAID);
        // A brotherhood has taken the player in, or thrown him out: otherwise he would see friends as strangers until the next heartbeat.
        if (reply["ubid"] is { IsString: true } own && own.str != (getUBID() ?? "")) sync.hurry();
    }

    public virtual void rtsHeartbeatCallback(BSONObject reply)
    {
        if (!succeeded(reply)) xDebug.LogError(" RTS 心跳回复数据 失败 ");
        rtsX.heartbeatWaiting = false;
        rtsX.heartbeatWaitingTimer = 0;
    }

    /// <summary>Something has changed in an arena.</summary>
    public virtual void rtsMapUpdatesCallback(BSONObject reply)
    {
        var (id, version) = (reply["uaid"].str, reply["version"]?.n ?? 0);
        // A player who enters an arena gets its updates before he knows which one it is: a match that is full leads into the next.
        if (isEntering) earlyUpdates.TryAdd(id, []);
        if (earlyUpdates.TryGetValue(id, out var early)) early.Add(reply);
        if (rtsArenaData[id] is not { } arena || arena.Long("ctl", "version") >= version) return;
        if (id != activeUAID)
        {
            // A player who enters it later asks for it anew.
            rtsArenaData.RemoveField(id);
            return;
        }
        u.rtsMap.handleUpdates(reply["updates"]);
        arena["ctl"].SetField("version", version);
        u.rtsMap.refreshUI([.. reply["updates"].list.Select(placeOf).OfType<string>().Distinct()]);
    }

    /// <summary>Asks for an arena's present state. <see cref="rtsPollFinished"/> says when the answer is there.</summary>
    public virtual void askForArena(string uaid)
    {
        rtsPollFinished = false;
        earlyUpdates.TryAdd(uaid, []);
        if (askedArena is not null) nextArena = uaid;
        else r.getRTSArenaStandardData(Row.Of(("uaid", askedArena = uaid)));
    }

    public virtual void getRTSArenaStandardDataCallback(BSONObject reply)
    {
        try
        {
            if (succeeded(reply)) takeArena(reply["activeArenaData"]);
            else
            {
                earlyUpdates.Remove(askedArena ?? "");
                // The war that the player was watching is long over.
                u.exitRTSSignal |= askedArena == activeUAID && u.RTSUI is { Active: true };
            }
        }
        finally
        {
            (askedArena, var next) = (null, nextArena);
            nextArena = null;
            if (next is not null) askForArena(next);
            else rtsPollFinished = true;
        }
    }

    /// <summary>The player is back in the city. Greeted anew, the server sends no more news of the arena.</summary>
    internal void leaveArena()
    {
        leftWar = activeArena.At("ctl") is { } war && war.Text("arenaType") == "Match" ? war : null;
        activeUAID = null;
        rtsArenaData = XSONObject.obj;
        // Others have entered and left arenas meanwhile, and rounds have ended.
        initRTSDataReceieved = false;
        if (rtsX is { isConnected: true }) rtsX.addInitMsg();
    }

    private void takeArena(BSONObject state)
    {
        var id = state["ctl"]["uaid"].str;
        rtsArenaData.SetField(id, state.ToXSONObject());
        if (id == activeUAID) u.rtsMap.showArena();
        if (!earlyUpdates.Remove(id, out var early)) return;
        foreach (var update in early) rtsMapUpdatesCallback(update);
    }

    /// <summary>The place that an update is about, or null: "cities.rome.points", "player.cities.rome.deployData".</summary>
    private static string placeOf(BSONObject update)
    {
        var names = update["key"].str.Split('.');
        var at = Array.IndexOf(names, "cities") + 1;
        return at > 0 && at < names.Length ? names[at] : null;
    }
}
