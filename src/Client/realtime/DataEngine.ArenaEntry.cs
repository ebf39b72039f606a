namespace Quorvel.Client;

/// <summary>The list of arenas, and how the player enters one and pays for it.</summary>
public partial class DataEngine
{
    /// <summary>How old the list of arenas may get, in milliseconds. The list changes when players come or go, and when a round ends.</summary>
    private const long OldList = Minute;

    /// <summary>When the list was last asked for; 0 if it is known to be out of date.</summary>
    private long arenasAsked;

    /// <summary>Whether the player has asked to enter an arena and the server hasn't answered yet.</summary>
    private bool isEntering => isOrdered(nameof(r.joinRTSArena));

    /// <summary>Whether the player is in an arena, according to the last list.</summary>
    internal bool isInArena => u.ctlRTSEntranceUI.playerArenas.Count > 0;

    /// <summary>The arenas in which the player has soldiers, according to the last list. Their field "army" holds the soldiers.</summary>
    internal IEnumerable<XSONObject> arenasWithArmy => u.ctlRTSEntranceUI.arenaList.list.Where(static arena => arena.At("army") is { Count: > 0 });

    /// <summary>What the soldiers in a player's record are worth. Borrowed soldiers don't count, because they can't be sent to an arena.</summary>
    internal static long worthOf(XSONObject units)
    {
        var worth = 0L;
        for (var at = 0; at < (units?.Count ?? 0); at++)
            if (units.keys[at] != "broArmy") worth += units[at].Long("own") * SoldierPrice.Of(units[at]);
        return worth;
    }

    /// <summary>Whether a typical army in this arena is clearly stronger than all the soldiers whom the player has at home and in arenas.</summary>
    internal bool isOutmatched(XSONObject arena)
    {
        var own = worthOf(d.db["units"]);
        foreach (var other in arenasWithArmy)
            foreach (var type in other["army"].keys) own += other.Long("army", type, "own") * SoldierPrice.Of(d.db.At("units", type));
        return Defence.Compare(own, arena.Long("rivals")) < 0;
    }

    /// <summary>Asks for the list of arenas if there is none yet, or if it is old.</summary>
    public virtual void getRTSInitData()
    {
        if (initRTSDataReceieved) renewArenas();
        else askForArenas();
    }

    /// <summary>
    /// Asks for the list again if the last request was at least this many milliseconds ago. A screen that shows the list may call this in each frame.
    /// </summary>
    public void renewArenas(long age = OldList)
    {
        if (initRTSDataReceieved && d.serverTime >= arenasAsked + age) askForArenas();
    }

    private void askForArenas()
    {
        arenasAsked = d.serverTime;
        r.initRTSData();
    }

    public virtual void initRTSDataCallback(BSONObject reply)
    {
        xDebug.Log($"initRTSDataCallback {reply.ToLogString()}");
        if (!succeeded(reply)) return;
        var (entrance, open) = (u.ctlRTSEntranceUI, reply["availableArenas"]);
        entrance.playerArenas = reply["playerArenas"].ToXSONObject();
        followHome(countSoldiersOnMaps, () => entrance.arenaList = open["arenaList"].ToXSONObject());
        leftWar = entrance.arenaList.list.FirstOrDefault(arena => arena.Text("arenaType") == "Match" && arena.HasField("until")) ?? leftWar;
        entrance.countdownArenas = open["countdownArenas"].ToXSONObject();
        thrones = reply["thrones"]?.ToXSONObject() ?? XSONObject.obj;
        initRTSDataReceieved = true;
        entrance.refresh();
    }

    /// <summary>Asks the server to let the player in. Nothing happens if he can't pay the price, or while he waits for an answer.</summary>
    public virtual void joinArena(string uaid, string type)
    {
        if (isEntering || new ArenaTerms(this, type) is not { isMet: true } terms) return;
        u.waiting = true;
        // The map's picture takes up a lot of memory, so painting doesn't begin until a player really enters a map.
        u.battleBoard.PaintAhead();
        order(nameof(r.joinRTSArena), XSONObject.obj.With(("uaid", uaid)), terms.price, isAwaited: true);
    }

    public virtual void joinRTSArenaCallback(BSONObject reply)
    {
        xDebug.Log($"joinRTSArenaCallback {reply.ToLogString()}");
        // The server refuses a player if the arena is over, or if he has begun too many quick wars in a short time.
        if (!succeeded(reply)) u.toast(lng.getText("ArenaRefused"), "red");
        var entrance = u.ctlRTSEntranceUI;
        entrance.joinConfirmUI.Active = false;
        if (isLate(reply))
        {
            endWatch();
            askForArenas();
            return;
        }
        // The answer to an order that is sent again after a log-in contains no map.
        if (!reply.HasField("activeArenaData"))
        {
            earlyUpdates.Clear();
            u.waiting = false;
            askForArenas();
            return;
        }
        try
        {
            var arena = reply["activeArenaData"];
            var uaid = arena["ctl"]["uaid"].str;
            // Without the data, the map asks for it again. From then on, the server also sends updates.
            if (!isGreetedAgain) takeArena(arena);
            earlyUpdates.Clear();
            entrance.playerArenas.SetField(uaid, 1);
            if (!reply.HasField("order")) payEntry(new ArenaTerms(this, arena["ctl"]["arenaType"].str));
            u.unsetPopupUI();
            (u.enterRTSUAID, u.enterRTSSignal, rtsPollFinished) = (uaid, true, true);
            // A friend may be in the war that the player has chosen, but others can join it only for a few minutes, and only if they aren't much stronger.
            if (reply["order"] is { } order && order.Text("uaid") != uaid) u.toast(lng.getText("DifferentWar"), "normal");
        }
        catch
        {
            u.waiting = false;
            throw;
        }
    }

    /// <summary>
    /// Called when the city opens. Forgets what an earlier session knew of arenas, and asks for the list: the player may have soldiers in an arena, or
    /// may have left a war that is still going on.
    /// </summary>
    private void openArenas()
    {
        (rtsArenaData, initRTSDataReceieved) = (XSONObject.obj, false);
        earlyUpdates.Clear();
        r.initRTSData();
        u.warEndSignal = true;
    }

    /// <summary>
    /// Takes the price from a player who has entered without an order. With an order, he would have paid in advance (see <see cref="order"/>). The
    /// server is told the full price, even if the player had less than that.
    /// </summary>
    private void payEntry(in ArenaTerms terms)
    {
        decMoney(terms.resource);
        decMaterial(terms.resource);
        decCivilizationRes(terms.civilizationRes);
        decHonor(terms.honor);
        var key = Guid.NewGuid().ToString();
        r.uploadSyncData(Row.Of(("syncKey", key), ("reduceData", terms.price.ToBSONObject())));
        ramSynckeys.SetField(key, d.serverTime);
        syncLocalDB();
    }
}
