using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The reports of the player's battles, for devices that log in: the newest of each kind, and those that no device has booked. A device books a report by
/// adding its loot to the player's goods and deducting its losses. Each report is a record of its own, and a short list says what has become of each. When a
/// heartbeat delivers a report, or says that it is booked, only this list changes.
/// </summary>
public sealed partial class Player
{
    /// <summary>The kinds: battles that the player began, and attacks on him.</summary>
    internal const string Attacks = "attackReports", Defences = "defenseReports";

    internal const string Reports = "reports";
    private const int MostOpen = 30;

    /// <summary>What has become of a report. Only reports of attacks on the player ever wait: the reply to the next heartbeat contains them.</summary>
    private enum Stage { Waits, IsTold, IsBooked }

    /// <summary>Whether the player has fought battles whose losses and loot no device has booked yet.</summary>
    internal bool HasOpenBattles => OpenBattles.Any();

    /// <summary>Whether the time of such a battle isn't over yet.</summary>
    internal bool IsFighting => OpenBattles.Any(report => report.Long("validTimestamp") > world.Now);

    /// <summary>How many borrowed soldiers have fallen in these battles.</summary>
    internal long LentFallen => OpenBattles.Sum(static report => report["broUnitsLost"] is { Count: > 0 } lost ? lost[0].Long() : 0);

    private IEnumerable<BSONObject> OpenBattles =>
        Filed(Attacks, static stage => stage < Stage.IsBooked).Select(id => ReportOf(Attacks, id)).OfType<BSONObject>();

    internal bool WasAttacked => Filed(Defences, static _ => true).Any();

    /// <summary>The report of an attack on the player, or null.</summary>
    internal BSONObject? Attacked(string id) => ReportOf(Defences, id);

    internal void KeepAttacked(BSONObject report) => world.Store.Keep(Defences, Place(report.Text("urid")), report);

    /// <summary>
    /// Uses up the right to take revenge on an attacker. Each attack allows revenge only once: the right is taken from the named attack, or otherwise from the
    /// attacker's latest one.
    /// </summary>
    internal void Avenge(string attacker, string named)
    {
        var open = Filed(Defences, static _ => true).Reverse().Select(Attacked).OfType<BSONObject>().Where(report => report["canRevenge"] is { b: true } && report["attackerPlayerInfo"]?["uuid"]?.str == attacker);
        if (open.OrderByDescending(report => report.Text("urid") == named).FirstOrDefault() is not { } cause) return;
        cause.SetField("canRevenge", false);
        KeepAttacked(cause);
    }

    /// <summary>Keeps the report of a battle that the player has fought.</summary>
    internal void File(BSONObject report)
    {
        TryLoan();
        File(Attacks, report, Stage.IsTold);
    }

    /// <summary>
    /// Keeps an uploaded report of the player's spies for his other devices. Nothing else changes, because the same upload already contains what the
    /// spies found.
    /// </summary>
    internal void FileSpies(BSONObject report)
    {
        if (report["mode"]?.str == "spyMarch") FileBooked(report);
    }

    /// <summary>Keeps a report for the player's other devices. Its loot and losses are already in his record.</summary>
    internal void FileBooked(BSONObject report)
    {
        if (report["urid"] is { IsString: true, str: { } id } && !ReportList.Must(Attacks).HasField(id)) File(Attacks, report, Stage.IsBooked);
    }

    /// <summary>All reports of a kind, the newest last. In each, "handled" says whether a device has booked it.</summary>
    private BSONObject Told(string kind)
    {
        var told = BSONObject.arr;
        foreach (var id in Filed(kind, static _ => true)) told.Add(ReportOf(kind, id)?.Copy().Set(("handled", StageOf(kind, id) == Stage.IsBooked)));
        return told;
    }

    private IEnumerable<string> Filed(string kind, Func<Stage, bool> isMeant) => ReportList.Keys(kind).Where(id => isMeant(StageOf(kind, id)));

    private Stage StageOf(string kind, string id) => (Stage)ReportList.Long(kind, id);

    private BSONObject? ReportOf(string kind, string id) => ReportList.Must(kind).HasField(id) ? world.Store.Find(kind, Place(id)) : null;

    private void File(string kind, BSONObject report, Stage stage)
    {
        world.Store.Keep(kind, Place(report.Text("urid")), report);
        Mark(kind, report.Text("urid"), stage);
        foreach (var old in ReportList.Keys(kind).SkipLast(kind == Attacks ? DataEngine.MostAttackReports : DataEngine.MostDefenseReports).Where(id => StageOf(kind, id) == Stage.IsBooked).ToList()) Unfile(kind, old);
        // A device books a battle within seconds. If it still hasn't when thirty newer battles have followed, it never will.
        foreach (var left in ReportList.Keys(Attacks).SkipLast(MostOpen).ToList()) Unfile(Attacks, left);
    }

    private void Unfile(string kind, string id)
    {
        world.Store.Remove(kind, Place(id));
        ReportList.Must(kind).RemoveField(id);
        Keep(Reports);
    }

    private void Mark(string kind, string id, Stage stage)
    {
        ReportList.Must(kind).SetField(id, (long)stage);
        Keep(Reports);
    }

    private string Place(string report) => $"{Id} {report}";

    /// <summary>The list of the player's reports.</summary>
    private BSONObject ReportList
    {
        get
        {
            if (SectionOrNull(Reports) is { } list) return list;
            Replace(Reports, Row.Of((Attacks, BSONObject.obj), (Defences, BSONObject.obj)));
            return this[Reports];
        }
    }
}
