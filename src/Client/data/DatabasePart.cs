namespace Quorvel.Client;

/// <summary>
/// One of the 28 top-level sections of the player database, each saved in files of its own. What is written into one is saved
/// automatically, and uploaded, too, if its line here says so: the heartbeat and the server read this list. There are no new sections, because a
/// city whose folder lacks a section's file doesn't open: what is new belongs in "playerInfo".
/// </summary>
public sealed class DatabasePart
{
    private static int made;
    private long changes, writes;

    /// <summary>In the order in which they are saved.</summary>
    public static readonly IReadOnlyList<DatabasePart> All =
    [
        new("playerInfo"), new("interact", new(2, "Interact", "withInteract") { Fields = ["kingCoin", "sendTrops", "usedCoin"] }),
        new("units", new(6, "Units", "withUnits")), new("bet", new(13, "Bet", "withBet")), new("scrolls", new(3, "Scrolls", "withScroll") { GrowsWithTable = true }),
        new("brotherhood"), new("campaigns"), new("tasks", new(11, "Tasks", "withTasks") { GrowsWithTable = true }), new("strategies", new(8, "Strategy", "withStrategy")),
        new("citiesCache", ordinary: false), new("intel", new(7, "Intel", "withIntel")),
        new("compoundScrolls", new(4, "CompoundScrolls", "withCompoundScroll") { GrowsWithTable = true }), new("missions", new(12, "Mission", "withMission")),
        new("gameSettings"), new("buildings", new(1, "Buildings", "withBuilding")), new("councils"), new("battles"),
        new("items", new(5, "Items", "withItem") { GrowsWithTable = true }), new("buff", new(9, "Buff", "withBuff")),
        new("civilizations", new(10, "Civilizations", "withCivilizations"), resetWithAll: false),
        Table("Strategies"), Table("CompoundScrolls"), Table("Civilizations"), Table("Tasks"),
        Table("Units"), Table("Campaigns"), Table("Scrolls"), Table("Buildings"),
    ];

    /// <summary>Those that heartbeats bring to the server.</summary>
    public static readonly IReadOnlyList<DatabasePart> Uploaded = [.. All.Where(part => part.Upload is not null).OrderBy(part => part.Upload.Place)];

    /// <summary>Fields of "playerInfo" that only the server decides: no device uploads them, and the server ignores any that does.</summary>
    public static readonly IReadOnlySet<string> ServersFields = new HashSet<string>
    {
        "uuid", "username", "password", "permKey", "memKey", "isAuto", "nation", "location", "createTime", "serverTime",
        "treasureNext", "gemPkg1Purchased", "gemPkg2Purchased", "gemPkg3Purchased", "gemPkg4Purchased", "gemPkg5Purchased", "gemPkg6Purchased",
    };

    internal const string Purse = "playerInfo";

    /// <summary>Fields of the purse that change with time and with each upload, though nobody does anything.</summary>
    private static readonly HashSet<string> flowing =
        ["money", "material", "timeSand", "civilizationRes", "pvpData", "serverTime", "lastServerTime", "nextFullHearbeat", "militaryReduce", "syncKeys"];

    private static readonly DatabasePart[] savedByThemselves = [.. All.Where(part => part.Ordinary)];
    private static readonly DatabasePart[] toldByServer = [.. savedByThemselves.Where(part => part.Name != Purse && part.Upload is not { Fields: null })];
    private static readonly Dictionary<string, DatabasePart> byName = All.ToDictionary(part => part.Name);

    private DatabasePart(string name, UploadForm upload = null, bool ordinary = true, bool playerData = true, bool resetWithAll = true) =>
        (Name, Upload, Ordinary, PlayerData, ResetWithAll) = (name, upload, ordinary, playerData, resetWithAll);

    private static DatabasePart Table(string name) => new(name, ordinary: false, playerData: false);

    public string Name { get; }

    /// <summary>Its place among all parts.</summary>
    public int Position { get; } = made++;

    /// <summary>An ordinary change inside the part marks it; other parts are marked only when forced.</summary>
    public bool Ordinary { get; }

    public bool PlayerData { get; }

    public bool ResetWithAll { get; }

    /// <summary>How heartbeats bring it to the server; null for a part that stays here or comes from there.</summary>
    public UploadForm Upload { get; }

    /// <summary>
    /// Grows with every change inside the part, and when another tree takes its place: if it is the same before
    /// and after a reading, nothing changed meanwhile.
    /// </summary>
    internal long Changes => Volatile.Read(ref changes);

    /// <summary>Grows with every write into the part, but not when the part is only marked to be saved, nor with what changes by itself in the purse.</summary>
    internal long Writes => Volatile.Read(ref writes);

    /// <summary>
    /// Grows with every write that is saved automatically. The stores and the clocks, which change
    /// in every frame, go along with the next save.
    /// </summary>
    internal static long AllWrites => Sum(savedByThemselves);

    /// <summary>The share of <see cref="AllWrites"/> in parts that the server sends: it needn't hear what a reply writes there.</summary>
    internal static long WritesToldByServer => Sum(toldByServer);

    internal void Change(bool isWrite)
    {
        if (isWrite) Interlocked.Increment(ref writes);
        Interlocked.Increment(ref changes);
    }

    public static DatabasePart Find(string name) => byName.GetValueOrDefault(name);

    internal static bool Flows(string name) => name is not null && flowing.Contains(name);

    private static long Sum(DatabasePart[] parts)
    {
        var sum = 0L;
        foreach (var part in parts) sum += part.Writes;
        return sum;
    }

    /// <summary>The key by which a part is asked for, and the flag that announces it, with its place among all flags.</summary>
    public sealed record UploadForm(int Place, string Key, string Flag)
    {
        /// <summary>The fields of the part that are uploaded; null for the whole part.</summary>
        public string[] Fields { get; init; }

        /// <summary>The part has a record for each row of a table. An older device may lack some: they stay on the server.</summary>
        public bool GrowsWithTable { get; init; }
    }
}
