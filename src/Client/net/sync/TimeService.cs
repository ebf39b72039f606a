using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Remembers when the player was last here, and credits what the city has produced since then.</summary>
public class TimeService
{
    public DataEngine i;
    public bool offlineFinished;

    /// <summary>
    /// The database to which the income for the player's absence has been credited.
    /// Another log-in loads a new database, which hasn't received that income yet.
    /// </summary>
    private XSONObject own;

    private XSONObject player => i.d.db["playerInfo"];

    /// <summary>Whether the income for the player's absence has been credited. Until then, his presence must not be noted.</summary>
    internal bool isCounting => offlineFinished && ReferenceEquals(i.d.db, own);

    public virtual void init(DataEngine engine) => i = engine;

    /// <summary>
    /// Notes that the player is here now. This happens with every save and every
    /// heartbeat, so that no time is credited twice if the game ends suddenly.
    /// </summary>
    public virtual void update()
    {
        if (isCounting) player.SetField("lastServerTime", i.d.serverTime);
    }

    /// <summary>Called when the registration form replaces the city. The city then produces nothing until <see cref="resume"/>.</summary>
    public void pause()
    {
        update();
        offlineFinished = false;
    }

    /// <summary>Called when the city is back. Credits what it would have produced meanwhile.</summary>
    public void resume()
    {
        if (offlineFinished) return;
        updateStartedMinute();
        updateOfflineIncome();
    }

    /// <summary>
    /// Credits what the buildings have produced, and the stamina that the player has regained, since he left.
    /// Called after each start, after the machine has slept, and when the registration form closes.
    /// </summary>
    public virtual void updateOfflineIncome()
    {
        var online = i.d.serverTime;
        // A clock that was set back neither adds nor removes anything.
        var offline = Math.Min(player["lastServerTime"].GetNumber(), online);
        var away = online - offline;
        xDebug.Log("offlineTimestamp ：" + offline);
        xDebug.Log("onlineTimestamp ：" + online);
        xDebug.Log("本次离线毫秒 ：" + away + " 秒数:" + away / 1_000 + " 分钟数:" + away / 60_000);

        var (money, material, timeSand, civilizationRes) = (0L, 0L, 0L, 0L);
        var moneyMinutes = i.bm.getMoneyOfflineMinutes(offline, online);
        var materialMinutes = i.bm.getMaterialOfflineMinutes(offline, online);
        var timeSandSeconds = i.bm.getTimeSandOfflineSeconds(offline, online);
        var civResMinutes = i.bm.getCivResOfflineMinutes(offline, online);
        foreach (var building in buildings())
            switch (building["type"].str)
            {
                case "Bank":
                    money += production(building) * moneyMinutes;
                    break;
                case "Factory":
                    material += production(building) * materialMinutes;
                    break;
                case "Palace":
                    Log.Error("lv str :lv" + building["lv"].GetNumber());
                    Log.Error("Palace str" + i.d.db["Buildings"]["Palace"].ToLogString());
                    timeSand += production(building) * timeSandSeconds;
                    break;
                case "EvolutionLab":
                    civilizationRes += production(building) * civResMinutes;
                    break;
            }

        earn("timeSand", timeSand, "Palace", "maxTimeSand");
        earn("money", money, "Treasury", "maxMoney");
        earn("material", material, "Warehouse", "maxMaterial");
        earn("civilizationRes", civilizationRes, "EvolutionLab", "maxCivRes");
        var printed = buildings().Where(static building => building.Text("type") == "Bank").Sum(i.harvest);
        money += printed;
        if (printed > 0) i.sync.setBuilding();
        foreach (var (resource, amount) in new[] { ("Money", money), ("Material", material), ("Timesand", timeSand), ("CivRes", civilizationRes) })
            i.analysisEvent("OfflineResource", resource, resource, amount);

        long minutesAPoint = i.d.db["gameSettings"]["pvpControl"]?["staminaRecMin"]?.GetNumber() ?? new Value(0);
        if (minutesAPoint > 0) i.incStamina((int)Math.Min(int.MaxValue, away / 60_000 / minutesAPoint));
        player.SetField("lastServerTime", online);
        (own, offlineFinished) = (i.d.db, true);
    }

    /// <summary>
    /// Credits the income of the last, incomplete minute of the player's absence, which <see cref="updateOfflineIncome"/>
    /// leaves out. Must be called before that method, which ends the absence.
    /// </summary>
    public virtual void updateStartedMinute()
    {
        var minute = Math.Max(0, i.d.serverTime - player["lastServerTime"].GetNumber()) % 60_000 / 60_000.0;
        i.earn("money", made("Bank", i.bm.getMoneyProductBuff()));
        i.earn("material", made("Factory", i.bm.getMaterialProductBuff()));
        i.earn("civilizationRes", made("EvolutionLab", i.bm.getCivResProductBuff()));

        long made(string type, float buff) => (long)(buildings().Where(building => building["type"].str == type).Sum(production) * minute * (1 + buff));
    }

    /// <summary>The city's buildings that have reached at least level 1.</summary>
    private IEnumerable<XSONObject> buildings()
    {
        var city = i.d.db["buildings"];
        int count = city["buildingCount"].GetNumber();
        for (var id = 1; id <= count; id++)
            if (city[id.ToString()] is { } building && building["lv"].GetNumber() > 0)
                yield return building;
    }

    private long production(XSONObject building) =>
        i.d.db["Buildings"][building["type"].str]["lv" + building["lv"].GetNumber()]["auto"].GetNumber();

    /// <summary>
    /// Adds income until the building that stores it is full. If an upgrade of this building came due during
    /// the player's absence, its new size already counts, although its level is only raised later.
    /// </summary>
    private void earn(string resource, long amount, string store, string room)
    {
        var (stored, grown) = (new StoreRoom(i, resource), buildings().Where(hasGrown).Sum(growth));
        player[resource]["curPoints"].IncNumber(Math.Clamp(stored.size + grown - stored.filled, 0, amount));

        bool hasGrown(XSONObject building) => building.Text("type") == store && building.Flag("upgrading") && building.Long("upgradeUntil") <= i.d.serverTime;

        long growth(XSONObject building) => i.d.db.At("Buildings", store) is { } levels && levels.At("lv" + (building.Long("lv") + 1)) is { } next
            ? next.Long(room) - levels.Long("lv" + building.Long("lv"), room) : 0;
    }
}
