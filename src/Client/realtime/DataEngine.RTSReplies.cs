namespace Quorvel.Client;

/// <summary>
/// Handles what the servers say about arenas. An arena's whole state comes over the game's link, and its updates come over the real-time link. Since
/// they may overtake each other, the arena's version says which is newer.
/// </summary>
public partial class DataEngine
{
    /// <summary>For each arena's id, the updates that have come since the arena's data was requested. That data may be older than the updates.</summary>
    private readonly Dictionary<string, List<BSONObject>> earlyUpdates = [];

    /// <summary>The arena whose data has been requested, and the one to request when that data has come.</summary>
    private string askedArena, nextArena;

    /// <summary>Whether the server has been greeted again while the player waits to enter an arena. Then it sends no updates about that arena yet.</summary>
    private bool isGreetedAgain;

    /// <summary>Called when the server has opened the real-time session or refused to.</summary>
    public virtual void initRTSSessionCallback(BSONObject reply)
    {
        enableRTSUpdate = succeeded(reply);
        xDebug.LogError(enableRTSUpdate ? "NIO server 返回 RTS INIT OK!" : "NIO server 返回 RTS INIT 失败 --------------- ");
    }

    /// <summary>
    /// Called when the server has answered the greeting on a new connection. Over this connection, an arena's updates come only after its data has been
    /// requested again. Earlier updates may have been missed, so the data that the device already has may be out of date.
    /// </summary>
    public virtual void rtsInitRTSSessionPhase2Callback(BSONObject reply)
    {
        xDebug.Log("************** RTS non blocking rtsInitRTSSessionPhase2Callback 处理完成 ");
        isGreetedAgain = isEntering;
        foreach (var id in rtsArenaData.keys.ToList())
            if (id != activeUAID) rtsArenaData.RemoveField(id);
        if (activeUAID is not null) askForArena(activeUAID);
        // If the server names a different brotherhood than the device knows, a brotherhood has accepted the player or thrown him out. The map can tell
        // friends from enemies only after a heartbeat over the game's link has brought the details.
        if (reply["ubid"] is { IsString: true } own && own.str != (getUBID() ?? "")) sync.hurry();
    }

    public virtual void rtsHeartbeatCallback(BSONObject reply)
    {
        if (!succeeded(reply)) xDebug.LogError(" RTS 心跳回复数据 失败 ");
        rtsX.heartbeatWaiting = false;
        rtsX.heartbeatWaitingTimer = 0;
    }

    public virtual void rtsMapUpdatesCallback(BSONObject reply)
    {
        var (id, version) = (reply["uaid"].str, reply["version"]?.n ?? 0);
        // A player who asks to join a match that is already full gets into the next one. Its updates may come before he knows which arena it is, so the
        // updates of every arena are kept until then.
        if (isEntering) earlyUpdates.TryAdd(id, []);
        if (earlyUpdates.TryGetValue(id, out var early)) early.Add(reply);
        if (rtsArenaData[id] is not { } arena || arena.Long("ctl", "version") >= version) return;
        if (id != activeUAID)
        {
            // If the player enters this arena later, its data is asked for again.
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
            // The player may have gone back to his city or to another war in the meantime. Even if no answer has come, the server may count him as watching.
            if (askedArena != activeUAID) endWatch();
            if (succeeded(reply)) takeArena(reply["activeArenaData"]);
            else
            {
                earlyUpdates.Remove(askedArena ?? "");
                // The server no longer knows this arena, because its war is long over. A player who is still watching it goes back to his city.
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

    /// <summary>
    /// Whoever gets an arena's data counts as watching, so the server sends him updates, but no letter about what happens there. This greets the server again,
    /// which ends that.
    /// </summary>
    private void endWatch()
    {
        if (rtsX is { isConnected: true }) rtsX.addInitMsg();
    }

    /// <summary>Called when the player is back in his city.</summary>
    internal void leaveArena()
    {
        leftWar = activeArena.At("ctl") is { } war && war.Text("arenaType") == "Match" ? war : null;
        activeUAID = null;
        rtsArenaData = XSONObject.obj;
        // The list of arenas is out of date: players have entered and left arenas in the meantime, and rounds have ended.
        initRTSDataReceieved = false;
        endWatch();
    }

    private void takeArena(BSONObject state)
    {
        var id = state["ctl"]["uaid"].str;
        rtsArenaData.SetField(id, state.ToXSONObject());
        if (id == activeUAID) u.rtsMap.showArena();
        if (!earlyUpdates.Remove(id, out var early)) return;
        foreach (var update in early) rtsMapUpdatesCallback(update);
    }

    /// <summary>The place that an update is about, or null. It is "rome" for "cities.rome.points" and for "player.cities.rome.deployData".</summary>
    private static string placeOf(BSONObject update)
    {
        var names = update["key"].str.Split('.');
        var at = Array.IndexOf(names, "cities") + 1;
        return at > 0 && at < names.Length ? names[at] : null;
    }
}
