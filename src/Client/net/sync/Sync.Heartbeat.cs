using System.Collections;
using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The cycle of heartbeats. The next one goes out when the interval has passed since the last reply was applied, or sooner if the player
/// has done something that must be uploaded.
/// </summary>
public partial class Sync
{
    /// <summary>Milliseconds of server time between two full heartbeats, which upload all parts of the player's data, changed or not.</summary>
    private const long FullInterval = 8_640_000;

    /// <summary>While a reply is missing, this is reported again after this many seconds.</summary>
    private const float LongWait = 39;

    /// <summary>When <see cref="tick"/> has reached this value, the game checks whether a full heartbeat is due.</summary>
    private const int SlowTick = 1000;

    /// <summary>The last heartbeat's content.</summary>
    public BSONObject syncData;

    /// <summary>False from the moment a heartbeat is begun until its reply has been applied.</summary>
    public volatile bool allowHeartbeat = true;

    /// <summary>How often the client's clock was found ahead of the server's.</summary>
    public volatile int errorTimes;

    /// <summary>How many seconds the game has waited for the reply to the last heartbeat. Above <see cref="maxHearbeatTime"/>, the wait is reported.</summary>
    public float heartbeatCheckTimer;
    public float maxHearbeatTime;

    /// <summary>Grows by 20 in each frame.</summary>
    public int tick;

    /// <summary>The upload of a saved change waits for this many seconds, so that later changes are uploaded with it.</summary>
    private const float Gathering = 0.5f;

    /// <summary>The number of saves that the server must learn about, and how many of them have been uploaded.</summary>
    private int saves, uploadedSaves;

    /// <summary>How long saved changes have been waiting for their upload, in seconds.</summary>
    private float gathered;

    /// <summary>The keys of the player's orders, such as one for a shield, that the last heartbeat reported to the server.</summary>
    private string[] toldOrders = [];

    /// <summary>The commands to send after the reply to the next heartbeat, and after the reply to the present one.</summary>
    private List<Action> followers = [], following = [];

    private double milliseconds;
    private volatile bool hurried;

    /// <summary>How far the machine's clock was ahead of the game's in the last frame.</summary>
    private long? lead;

    /// <summary>Whether the machine has slept, and the server hasn't told the right time yet. The player has to wait meanwhile.</summary>
    public volatile bool isWaking;

    /// <summary>
    /// Called once per frame. Moves the game's copy of the server's clock forward, updates the player's level, and now and then requests a
    /// full heartbeat.
    /// </summary>
    public virtual void frameUpdate()
    {
        lock (Database.gate) advance();
    }

    private void advance()
    {
        milliseconds += Clock.FrameLength * 1000;
        var passed = (int)milliseconds;
        milliseconds -= passed;
        i.d.serverTime += passed;
        player["serverTime"].IncNumber(passed);
        noteSleep();

        if (tick < SlowTick) tick += 20;
        else
        {
            tick = 0;
            if (player["nextFullHearbeat"] is not { } next) player.SetField("nextFullHearbeat", 0L);
            else if (i.d.serverTime >= next.GetNumber())
            {
                fullHeartbeat();
                player.SetField("nextFullHearbeat", i.d.serverTime + FullInterval);
            }
        }

        var level = (int)UIEngine.levelBy((long)player["prestige"].GetNumber());
        if (player["prestigeLv"].GetNumber() != level) player["prestigeLv"].SetNumber(level);
    }

    /// <summary>
    /// The game's clock stops while the machine sleeps. With the old time, the player could pay for finishing work that is already finished, and whatever he
    /// begins would be finished at once. So the game asks the server for the time as soon as the machine wakes up, and the player waits for the reply.
    /// </summary>
    private void noteSleep()
    {
        var now = i.machineLead;
        if (now - lead > LongestGap)
        {
            isWaking = true;
            hurry();
            // Few connections survive a sleep, and it would take the chat and the battle map half a minute to notice that theirs are dead.
            i.a?.commandFailed();
            i.rtsX?.commandFailed();
        }
        lead = now;
    }

    /// <summary>Makes the next heartbeat upload everything in <see cref="DatabasePart.Uploaded"/>, in case the server has missed a change.</summary>
    public virtual void fullHeartbeat()
    {
        lock (Database.gate)
        {
            foreach (var part in DatabasePart.Uploaded) uploaded.Remove(part);
            endReduction();
            xDebug.LogError(" full heartbeat 数据设置完毕 ");
        }
    }

    /// <summary>Whether something was saved that no heartbeat has uploaded yet.</summary>
    internal bool hasNews => Volatile.Read(ref saves) > uploadedSaves;

    /// <summary>Called once per fixed step of the <see cref="Clock"/>.</summary>
    public virtual void periodUpdate()
    {
        var step = (float)Clock.FixedLength;
        gathered = hasNews ? gathered + step : 0;
        if (gathered >= Gathering) i.d.timer = DataEngine.HeartbeatNow;
        if (i.d.timer < i.heartbeatInterval)
        {
            i.d.timer += step;
            heartbeatCheckTimer = 0;
            maxHearbeatTime = LongWait;
        }
        if (i.d.timer >= i.heartbeatInterval && i.r.globalStatus && allowHeartbeat) begin();
        if (allowHeartbeat) return;

        heartbeatCheckTimer += step;
        if (heartbeatCheckTimer <= maxHearbeatTime) return;
        maxHearbeatTime += LongWait;
        i.analysisEvent("HeartbeatTimeout", "", "", (long)heartbeatCheckTimer);
    }

    /// <summary>
    /// Uploads changes as soon as possible. A heartbeat that is already in flight may have missed them, so another one follows its reply.
    /// </summary>
    public virtual void hurry()
    {
        lock (Database.gate) (hurried, i.d.timer) = (!allowHeartbeat, DataEngine.HeartbeatNow);
    }

    /// <summary>
    /// Sends a command that reports a payment, but only after a heartbeat has uploaded what the player paid for. If the game is killed before
    /// that heartbeat, the server knows neither of the payment nor of the purchase, and the next start uploads both from the saved city.
    /// </summary>
    public virtual void follow(Action send)
    {
        lock (Database.gate) followers.Add(send);
        hurry();
    }

    /// <summary>Requests a heartbeat after a deed of the player. The heartbeat waits for half a second, so that it uploads his next deeds, too.</summary>
    internal void noteSave() => Interlocked.Increment(ref saves);

    public virtual void heartbeat() => Nucleus.addGear(new Gear("method", heartbeatThread));

    public virtual void heartbeatThread()
    {
        Log.Error("before syncRefreshKey");
        send(nameof(RemoteDatabaseX.heartbeat), data =>
        {
            Log.Error("after syncRefreshKey");
            Log.Error("before r.heartbeat");
            i.r.heartbeat(data);
            Log.Error("发出心跳请求");
        });
    }

    /// <summary>
    /// The first heartbeat of a session. It uploads everything, because the last session may have ended before all its changes reached the server.
    /// </summary>
    public virtual void heartbeatInit()
    {
        tellAll();
        send(nameof(RemoteDatabaseX.heartbeatInit), i.r.heartbeatInit);
    }

    /// <summary>Applies a reply on a thread of its own.</summary>
    public virtual IEnumerator heartbeatCallback(BSONObject result)
    {
        var job = new Gear("method", heartbeatCallbackThread, result);
        job.run();
        while (!job.gearUp) yield return null;
        xDebug.Log(" gear up 返回，继续执行");
    }

    public virtual void heartbeatInitCallback(BSONObject result)
    {
    }

    private void begin()
    {
        if (errorTimes > 14 && i.allowTimeDetect)
        {
            i.r.maintenanceMsg = i.lng.getText("TimeLagError");
            i.r.globalStatus = false;
        }
        Log.Error("timer for hearbeat @ sync :" + i.d.timer.ToString(CultureInfo.InvariantCulture));
        allowHeartbeat = false;
        i.t?.update();
        Log.Error("i.t.update :" + i.d.timer.ToString(CultureInfo.InvariantCulture));
        try
        {
            recordMilestones();
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
        heartbeat();
    }

    /// <summary>
    /// Queues a heartbeat with the changes that have been recorded for it, and clears the record. If the heartbeat can't be built or queued, or
    /// if an earlier one is still in the queue, the record is kept for the next heartbeat.
    /// </summary>
    private void send(string command, Action<BSONObject> queue)
    {
        try
        {
            i.d.textsOf(wholePartsDue, part => part.ToPlainString(), texts =>
            {
                if (i.r.isQueued(command)) return;
                // Count the writes before reading anything, so that a later change is uploaded by the next heartbeat.
                var (told, taken, writes) = (refreshKeys, Volatile.Read(ref saves), countWrites());
                toldOrders = i.ordersInRecord;
                (following, followers) = ([.. following, .. followers], []);
                try
                {
                    var data = content(texts, out var fields);
                    if (isReplaced) return;
                    queue(syncData = data);
                    (uploadedSaves, gathered, uploaded, uploadedFields) = (taken, 0, writes, fields);
                }
                catch
                {
                    refreshKeys = told;
                    throw;
                }
                initPlayerBrotherhoodData();
            });
        }
        catch
        {
            // Wait for the usual interval: a heartbeat that can't be built now can't be built a moment later, either.
            uploadedSaves = Volatile.Read(ref saves);
            i.d.timer = 0;
            allowHeartbeat = true;
            throw;
        }
    }

    /// <summary>The names of the parts that the next heartbeat uploads as a whole. Of other parts, it uploads only certain fields.</summary>
    private IEnumerable<string> wholePartsDue() => DatabasePart.Uploaded.Where(part => part.Upload.Fields is null && isDue(part)).Select(part => part.Name);

    private BSONObject content(Dictionary<string, string> texts, out Dictionary<string, string> fields)
    {
        if (texts.ContainsKey("units") && uploaded.ContainsKey(DatabasePart.Find("units"))) endReduction();
        setPlayerInfo();
        var due = DatabasePart.Uploaded.Where(isDue).ToList();
        foreach (var part in due) playerData.SetField(part.Upload.Flag, true);
        refreshKeys = [.. refreshKeys.Where(key => !parts.ContainsKey(key)), .. due.Where(part => part.Upload.Fields is not null).Select(part => part.Upload.Key)];
        syncRefreshKey();
        var record = playerData.ToBSONObject();
        foreach (var (part, text) in texts)
            if (text != null) record.SetField(part, BSONObject.CreateBakedObject(text));
        fields = putChangedFields(record);

        return BSONObject.obj.Set(("playerData", record), ("brotherhoodData", brotherhoodData.ToBSONObject()));
    }
}
