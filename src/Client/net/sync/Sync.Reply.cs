using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Handles the replies to heartbeats. The server's changes are applied all together, under the database's gate.</summary>
public partial class Sync
{
    /// <summary>The fields of "battles" that only the client changes. They keep their values when the server sends the others.</summary>
    private static readonly string[] ownBattleFields =
        ["matchBattling", "matchBattlingTime", "matchBattlingUntil", "attackReports", "defenseReports", "aiNextAvaiable", "aiBattleCount", "battleCount"];

    /// <summary>
    /// How many milliseconds the game's clock may be behind the server's before the game assumes that the machine has slept.
    /// </summary>
    private const long LongestGap = Minute;

    /// <summary>Applies a reply to the player database, on a thread of its own while the game goes on.</summary>
    public virtual void heartbeatCallbackThread(object obj)
    {
        var reply = (BSONObject)obj;
        try
        {
            if (reply.HasField("needResync")) logInAgain();
            else apply(reply);
        }
        catch (Exception exception)
        {
            goOn();
            i.ExceptionHandler(exception);
        }
        i.finishNonBlocking(reply);
        i.finalHBRunning = false;
    }

    /// <summary>Makes the game fetch everything from the server again, for example because the player has continued on another device.</summary>
    private void logInAgain()
    {
        Log.Error("$$$$$$$$$$$$$$$$$$$$$$ 老设备登录，需要重新登录拉取数据 ");
        i.initAsyncFinished = true;
        i.needReLogin = true;
        i.syncInited = false;
        i.syncFirstInit = false;
        goOn();
    }

    /// <summary>Allows the next heartbeat: after the usual interval, or at once if <see cref="hurry"/> was called during the current one.</summary>
    private void goOn()
    {
        lock (Database.gate)
        {
            i.d.timer = hurried ? DataEngine.HeartbeatNow : 0;
            hurried = false;
            allowHeartbeat = true;
        }
    }

    private void apply(BSONObject reply)
    {
        xDebug.Log("服务器heartbeat/init Callback");
        i.startTimeTrace();
        var result = reply.ToXSONObject();
        i.timeTrace("bson 到 xson转换完成");
        i.redirectCheck(result["newGameSettings"]);
        i.timeTrace("分拆变量");
        if (result["request"].str != "success")
        {
            fail(reply);
            return;
        }

        var update = result["playerUpdate"];
        var confirmed = BSONObject.arr;
        var anyReports = update["newBattles"] is { Count: > 0 };
        // Texts are updated before the database's gate is entered: they have their own lock, and are written to files.
        foreach (var lng in Names.Languages)
            if (update[lng + "Data"] is { } texts) i.lng.updateLngData(lng, texts);

        lock (Database.gate)
        {
            if (isReplaced) return;
            saveWritten();
            var before = DatabasePart.WritesToldByServer;
            take(result, update, confirmed);
            // What the server has just sent needn't be uploaded, but the rewards and losses that the game has worked out from it must be.
            written += DatabasePart.WritesToldByServer - before;
            if (anyReports || confirmed.Count > 0) noteSave();
        }
        Log.Error(" 心跳完成， 刷新数据库");
        // Save first: once a message is confirmed, this device won't get it again, and an order must be stored before it is sent.
        if (i.allowLocalSync && (anyReports || confirmed.Count > 0 || toldOrders.Length > 0)) i.d.writeChanges();
        if (confirmed.Count > 0) i.r.confirmMessage(confirmed);
        lock (Database.gate)
        {
            foreach (var send in following) send();
            following = [];
            i.tellOrders(toldOrders);
        }
        i.syncLocalDBThread();
        xDebug.Log("心跳成功");
        i.timeTrace("数据文件写入 完成");
        goOn();
        i.continueInit = true;
    }

    private void fail(BSONObject reply)
    {
        xDebug.Log("心跳失败");
        if (i.enableHeartbeat && reply["failReason"]?.str == "authenticationFailed") i.Stage.Post(i.leaveRefusedCity);
        // If this device's disk is full, the game's own server can't save anything, either. The player has been told what helps.
        else if (!i.d.isUnsaved || reply["failReason"]?.str != "serviceUnavailable") i.showErrorInfo(reply);
        tellAll();
        i.missOrders(toldOrders);
        goOn();
    }

    /// <param name="result">The whole reply.</param>
    /// <param name="update">The part of the reply about the player.</param>
    /// <param name="confirmed">Receives the ids of the messages that the server needn't send again.</param>
    private void take(XSONObject result, XSONObject update, BSONObject confirmed)
    {
        takeTime(update["serverTime"].GetNumber());
        if (update["ubid"] is { } ubid)
        {
            if (i.getUBID() != ubid.str) i.leaveBrotherhood();
            db["interact"].SetField("ubid", ubid.str);
        }
        takeBattles(update);
        takeFriends(update);
        if (update["newMsg"].b) takeMessages(takeOut(update["messages"]), confirmed);
        if (update.HasField("interact")) db["interact"].SetField("invited", (int)update["invited"].GetNumber());
        if (update.HasField("siege")) i.renewCities();
        takeWorldWarSettings(update);
        takeTextVersions(update);
        i.trimSyncKeys();
        i.timeTrace("playerUpdate 变量设置完成");
        takeBrotherhood(result);
        if (update.HasField("ubid")) initBrotherhoodData();
        i.timeTrace("brotherhoodUpdate 变量设置完成");
        takeCouncils(result);
        i.timeTrace("councilUpdate 变量设置完成");
        takeGameSettings(result);
        i.timeTrace("newGameSettings 变量设置完成");
    }

    private void takeTime(long serverTime)
    {
        // If the machine has slept with the game open, the city has kept working, as it does while the player is away.
        var slept = serverTime - i.d.serverTime;
        var hasSlept = slept > LongestGap && i.t is { isCounting: true };
        if (hasSlept) i.t.update();
        player.SetField("serverTime", serverTime);
        if (i.d.serverTime >= serverTime + 10_000)
        {
            errorTimes++;
            xDebug.LogError("检测到时间加速，或网络严重延迟 次数" + errorTimes);
        }
        i.d.serverTime = serverTime;
        // A reply to a heartbeat that was sent before the machine slept brings the old time. Another heartbeat then follows at once.
        isWaking &= hurried;
        if (hasSlept)
        {
            i.t.updateStartedMinute();
            i.t.updateOfflineIncome();
            i.renewCities();
            // Orders given right after the machine woke up had the wrong time, which is corrected here. They aren't sent until the server
            // knows their new times, because it might mistake them for old ones.
            if (i.postdateOrders(slept) is { Length: > 0 } orders)
            {
                toldOrders = [.. toldOrders.Except(orders)];
                hurry();
            }
        }
        xDebug.Log("当前服务器时间" + serverTime);
    }

    private void takeBattles(XSONObject update)
    {
        var (known, battles) = (db["battles"], takeOut(update, "battles"));
        if (tellsNews(battles, known))
        {
            foreach (var name in ownBattleFields) battles.SetField(name, known.HandOver(name));
            db.SetField("battles", battles);
        }
        xDebug.Log($"sync battles {battles.ToLogString()}");
        takeDefenseReports(takeOut(update["newBattles"]));
    }

    private static bool tellsNews(XSONObject battles, XSONObject known) => battles.keys.Union(known.keys).Except(ownBattleFields)
        .Any(name => battles[name] is not { } told || known[name] is not { } ours || !told.Equals(ours));

    private void takeFriends(XSONObject update)
    {
        // Only adds requests and gifts that this device doesn't have yet.
        if (update["newFriendRequest"].b)
            foreach (var id in update["friendRequests"].keys) db["interact"]["friendRequests"].AddField(id, update["friendRequests"][id].str);
        if (update["newFriendGift"].b)
            foreach (var id in update["friendGifts"].keys.ToArray()) db["interact"]["friendGifts"].AddField(id, takeOut(update["friendGifts"], id));
    }

    private void takeWorldWarSettings(XSONObject update)
    {
        if (takeOut(update, "newWorldWarSettings") is not { } settings) return;
        db["gameSettings"].SetField("worldWarSettings", settings);
        xDebug.LogError(" 获得了 最新的 newWorldWarSettings 版本号 " + settings["worldWarVersion"].GetNumber());
    }

    private void takeTextVersions(XSONObject update)
    {
        foreach (var lng in Names.Languages)
            if (update[lng + "Version"] is { } version) player["lngVersions"].SetField(lng + "Version", version.GetNumber());
    }

    private void takeBrotherhood(XSONObject result)
    {
        if (takeOut(result, "newBrotherhoodData") is { } joined) i.enterBrotherhood(joined);
        if (result["brotherhoodUpdate"] is not { } update) return;
        xDebug.Log("获得新的联盟数据");
        if (update["request"].str != "success") return;
        i.replaceBroData(takeOut(update, "brotherhood"));
        if (db.At("brotherhood", "applicants") is { Count: > 0 }) i.u?.ctlNoticeSystem?.newBroApplicant = true;
    }

    private void takeCouncils(XSONObject result)
    {
        if (takeOut(result, "councilUpdate") is not { } councils) return;
        xDebug.Log("获得新的council数据");
        db.SetField("councils", councils);
        xDebug.Log($"新的council数据: {councils.ToLogString()}");
    }

    private void takeGameSettings(XSONObject result)
    {
        if (takeOut(result, "newGameSettings") is not { } settings) return;
        Log.Info("获得新的GameSettings数据");
        db.SetField("gameSettings", settings);
        i.checkHotfix();
    }

    /// <summary>
    /// Removes a field from the reply and returns it, ready for the database. If the node
    /// stayed in both trees, each later change in it would take longer.
    /// </summary>
    private static XSONObject takeOut(XSONObject tree, string name)
    {
        var node = tree[name];
        tree.RemoveField(name);
        return node;
    }

    private static XSONObject[] takeOut(XSONObject array)
    {
        XSONObject[] elements = [.. array.list];
        array.Clear();
        return elements;
    }
}
