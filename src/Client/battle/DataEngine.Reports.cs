namespace Quorvel.Client;

/// <summary>The reports of the player's attacks, and of attacks on him. The losses and loot of his attacks take effect when the battles end.</summary>
public partial class DataEngine
{
    /// <summary>How many reports the device keeps. The server keeps older ones only until a device has subtracted their losses.</summary>
    public const int MostAttackReports = 5, MostDefenseReports = 20;

    private static readonly (string Resource, string Field)[] loot =
    [
        ("money", "oppLootMoneyWithReward"), ("material", "oppLootMaterialWithReward"), ("civilizationRes", "oppLootCivRes"), ("timeSand", "oppLootTimeSand"),
        ("gem", "oppLootGem"), ("honor", "attackerHonorInc"),
    ];

    private XSONObject attackReports => d.db["battles"]["attackReports"];
    private XSONObject defenseReports => d.db["battles"]["defenseReports"];

    public virtual void addNewAttackReport(XSONObject newReports) => append(attackReports, newReports);
    public virtual XSONObject getAttackReportByURID(string urid) => find(attackReports, urid);
    public virtual XSONObject getAttackReportByIndex(int index) => attackReports[index];

    /// <summary>
    /// The report of the battle that the player's army is fighting. Null if it isn't fighting, or if the server hasn't answered the player's
    /// last attack yet. Called in each frame.
    /// </summary>
    public XSONObject getRunningReport()
    {
        if (isAttackUnderWay()) return null;
        for (var at = attackReports.Count - 1; at >= 0; at--)
            if (!attackReports[at].Flag("handled") && attackReports[at].Text("mode") != "spyMarch") return attackReports[at];
        return null;
    }

    public virtual XSONObject getAllAttackReports() => attackReports;
    public virtual bool deleteAttackReportByURID(string urid) => delete(attackReports, urid);
    public virtual void trimAttackReports() => trim(attackReports, MostAttackReports);

    public virtual void addNewDefenseReport(XSONObject newReports) => append(defenseReports, newReports);
    public virtual XSONObject getDefenseReportByURID(string urid) => find(defenseReports, urid);
    public virtual XSONObject getDefenseReportByIndex(int index) => defenseReports[index];
    public virtual bool deleteDefenseReportByURID(string urid) => delete(defenseReports, urid);
    public virtual void trimDefenseReports() => trim(defenseReports, MostDefenseReports);

    public virtual XSONObject getAllDefenseReports()
    {
        trimDefenseReports();
        return defenseReports;
    }

    /// <summary>Whether the player can still take revenge on somebody who has attacked him.</summary>
    internal bool canAvenge => defenseReports.list.Any(static report => report.Flag("canRevenge"));

    /// <summary>Whether the player can still avenge an attack on another member of his brotherhood.</summary>
    internal bool canAvengeFellows => isPlayerInBrotherhood() && d.db.At("brotherhood", "wantedList") is { } wanted && wanted.list.Any(entry => avengingRefusalOf(entry) is null);

    /// <summary>After a log-in, shows the player the attacks that he missed while he was away. His losses have already been subtracted.</summary>
    private void tellNewAttacks()
    {
        XSONObject[] news = [.. defenseReports.list.Where(static report => report.HasField("isNews"))];
        if (news.Length == 0) return;
        foreach (var report in news) report.RemoveField("isNews");
        u.ctlNoticeSystem?.newDefenseReport = true;
        u.tellMissedAttacks(news);
    }

    public virtual XSONObject getBroWantedByIndex(int index) => d.db.At("brotherhood", "wantedList")?[index];

    /// <summary>The palace level that matches the level of the barracks.</summary>
    public virtual int barrackLvToPalaceLv() => BetTerms.LevelOf(d.db.Int("buildings", "barrackLv"));

    /// <summary>Called in each frame. Subtracts the losses and adds the loot of attacks whose battles have ended.</summary>
    public virtual void checkAttackReports()
    {
        for (var at = 0; at < attackReports.Count; at++)
        {
            var report = attackReports[at];
            if (report.Flag("handled") || d.serverTime < report.Long("validTimestamp")) continue;
            // Mark the report first, so that its losses and its loot never count twice, whatever fails below. Since the game may be killed
            // before it has stored this mark, the report's key is also noted in "syncKeys", which is stored and sent together with the loot.
            report.SetField("handled", true);
            var (key, booked) = (report.Text("urid"), player["syncKeys"]);
            if (booked.HasField(key)) continue;
            booked.SetField(key, d.serverTime);
            try
            {
                book(report);
            }
            catch (Exception exception)
            {
                ExceptionHandler(exception);
            }
        }
        if (allowDebug && attackReports.Count > 0) d.db["battles"].SetField("aiNextAvaiable", 0);
        trimAttackReports();
    }

    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void handleUnitsLost() { }

    private void book(XSONObject report)
    {
        foreach (var type in Names.Units)
            if (report.Long("unitsLost", type) is > 0 and var lost) d.db["units"][type]["own"].IncNumber(-lost);
        updateCurrentPopulation();
        loseBorrowed(report.At("broUnitsLost")?[0].Int() ?? 0);
        sync.setUnits();

        addLootMoneyStat(report.Long("oppLootMoneyWithReward"));
        addLootMaterialStat(report.Long("oppLootMaterialWithReward"));
        var noRoom = new List<string>();
        take("money", "oppLootMoneyWithReward", "oppLootMoney");
        take("material", "oppLootMaterialWithReward", "oppLootMaterial");
        take("civilizationRes", "oppLootCivRes");
        take("timeSand", "oppLootTimeSand");
        incGem(report.Long("oppLootGem"));
        incExp(report.Long("expGained"));
        if (report.At("lootScrolls") is { } scrolls) addScroll(scrolls);
        if (report.At("lootItems") is { } items) addItem(items);

        if (allowDebug) xDebug.Log($" 战斗处理完毕 : {report.ToLogString()}");
        var stars = report.Int("stars");
        tellEnd(report, stars, noRoom);
        getBattleKind(report.Text("mode")).count(stars);

        syncLocalDB();
        sync.heartbeat();
        d.timer = 0;
        u.ctlNoticeSystem?.tellAttackReport();
        u.ctlNoticeUI?.startNotice("n28");

        // If the player's store couldn't hold all of the loot, the report is changed to show what he received.
        void take(string resource, string field, string part = null)
        {
            var won = report.Long(field);
            if (new StoreRoom(this, resource).Lost(won) > 0) noRoom.Add(resource);
            var booked = earn(resource, won);
            if (booked == won) return;
            report.SetField(field, booked);
            if (part is not null) report.SetField(part, Math.Min(report.Long(part), booked));
        }
    }

    private void tellEnd(XSONObject report, int stars, List<string> noRoom)
    {
        var kind = getBattleKind(report.Text("mode"));
        var told = stars < 1 ? kind.tellDefeat(report) : kind.tellVictory(report);
        if (stars > 0 && noRoom.Count > 0) told += "\n" + u.getNoRoomText(noRoom);
        u.tellBattle(told, stars, report.Text("urid"));
        foreach (var (resource, field) in loot)
            if (report.Long(field) > 0) u.flyGoods(u.ctlMoment?.Object, resource);
    }

    private void loseBorrowed(int lost)
    {
        if (lost <= 0 || d.db.At("units", "broArmy", "own") is not { } own) return;
        own.IncNumber(-lost);
        if (own.Long() <= 0) d.db["units"].SetField("broArmy", XSONObject.obj);
    }

    private static void append(XSONObject reports, XSONObject newReports)
    {
        foreach (var report in newReports.list) reports.Add(report);
    }

    private static XSONObject find(XSONObject reports, string urid) => reports.list.FirstOrDefault(report => report.Text("urid") == urid);

    private static bool delete(XSONObject reports, string urid)
    {
        if (find(reports, urid) is not { } report) return false;
        reports.Remove(report);
        return true;
    }

    private void trim(XSONObject reports, int most)
    {
        if (reports.Count <= most) return;
        while (reports.Count > most) reports.RemoveElement(0);
        syncLocalDB();
    }
}
