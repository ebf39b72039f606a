namespace Quorvel.Client;

/// <summary>
/// The way into an arena: its list, and what entering takes. The server lets the player in, then his device pays. Until then a note stands in his record:
/// a game that ends in between finds out at its next start whether he is in, and pays.
/// </summary>
public partial class DataEngine
{
    private const string ArenaEntry = "arenaEntry";

    /// <summary>Milliseconds after which the list of arenas is old: others come and go, and rounds end.</summary>
    private const long OldList = 60_000;

    /// <summary>When the list was asked for.</summary>
    private long arenasAsked;

    /// <summary>The server hasn't answered yet.</summary>
    private bool isEntering;

    /// <summary>As far as the last list of arenas tells.</summary>
    internal bool isInArena => u.ctlRTSEntranceUI.playerArenas.Count > 0;

    /// <summary>The list of arenas is asked for until it is there, and again when it has grown old.</summary>
    public virtual void getRTSInitData()
    {
        if (initRTSDataReceieved) renewArenas();
        else askForArenas();
    }

    /// <summary>Asks for the list again if the last time was so many milliseconds ago. Whoever shows it may call this in each frame.</summary>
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
        entrance.arenaList = open["arenaList"].ToXSONObject();
        entrance.countdownArenas = open["countdownArenas"].ToXSONObject();
        thrones = reply["thrones"]?.ToXSONObject() ?? XSONObject.obj;
        initRTSDataReceieved = true;
        entrance.refresh();
        if (isEntering || player.At(ArenaEntry) is not { } entry) return;
        if (entrance.playerArenas.HasField(entry.Text("uaid"))) payEntry(entry.Text("arenaType"));
        player.RemoveField(ArenaEntry);
        syncLocalDB();
    }

    /// <summary>Asks the server to let the player in. Without what it takes, and while he waits for an answer, nothing happens.</summary>
    public virtual void joinArena(string uaid, string type)
    {
        if (isEntering || !new ArenaTerms(this, type).isMet) return;
        player.SetField(ArenaEntry, XSONObject.obj.With(("uaid", uaid), ("arenaType", type)));
        syncLocalDB();
        isEntering = u.waiting = true;
        // Not sooner: who only looks at the list would keep all of the land in memory.
        u.battleBoard.PaintAhead();
        r.joinRTSArena(Row.Of(("uaid", uaid)));
    }

    public virtual void joinRTSArenaCallback(BSONObject reply)
    {
        xDebug.Log($"joinRTSArenaCallback {reply.ToLogString()}");
        var entrance = u.ctlRTSEntranceUI;
        entrance.joinConfirmUI.Active = isEntering = false;
        if (!succeeded(reply))
        {
            // It may be over, or the player has just begun several others.
            u.toast(lng.getText("ArenaRefused"), "red");
            earlyUpdates.Clear();
            player.RemoveField(ArenaEntry);
            u.waiting = false;
            syncLocalDB();
            askForArenas();
            return;
        }
        try
        {
            var arena = reply["activeArenaData"];
            var uaid = arena["ctl"]["uaid"].str;
            takeArena(arena);
            earlyUpdates.Clear();
            entrance.playerArenas.SetField(uaid, 1);
            payEntry(arena["ctl"]["arenaType"].str);
            player.RemoveField(ArenaEntry);
            syncLocalDB();
            u.unsetPopupUI();
            (u.enterRTSUAID, u.enterRTSSignal, rtsPollFinished) = (uaid, true, true);
        }
        catch
        {
            u.waiting = false;
            throw;
        }
    }

    /// <summary>
    /// When the city opens. What another session knew of arenas is forgotten; one that ended while it waited for its entry learns whether the player is in,
    /// and so does who has nobody at home.
    /// </summary>
    private void openArenas()
    {
        (rtsArenaData, initRTSDataReceieved, isEntering) = (XSONObject.obj, false, false);
        earlyUpdates.Clear();
        if (player.HasField(ArenaEntry) || !hasArmy()) r.initRTSData();
    }

    /// <summary>The server hears the full price, whatever was still there to take.</summary>
    private void payEntry(string type)
    {
        var terms = new ArenaTerms(this, type);
        decMoney(terms.resource);
        decMaterial(terms.resource);
        decCivilizationRes(terms.civilizationRes);
        decHonor(terms.honor);
        var key = Guid.NewGuid().ToString();
        r.uploadSyncData(Row.Of(("syncKey", key), ("reduceData", Row.Of(
            ("resource", Row.Of(("money", terms.resource), ("material", terms.resource), ("civilizationRes", terms.civilizationRes))), ("honor", terms.honor)))));
        ramSynckeys.SetField(key, d.serverTime);
    }
}
