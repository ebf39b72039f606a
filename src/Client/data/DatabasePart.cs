namespace Quorvel.Client;

/// <summary>
/// One of the 28 top-level sections of the player database, each saved in files of its own. Whatever is written into a section is saved
/// automatically. It is also uploaded if the section's entry in the list below says so, which the heartbeat and the server read. Don't
/// add sections: a city doesn't open if its folder lacks a section's file. New data belongs in "playerInfo".
/// </summary>
public sealed class DatabasePart
{
    private static int made;
    private long changes, writes;

    /// <summary>All parts, in the order in which they are saved.</summary>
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

    /// <summary>The parts that heartbeats upload to the server.</summary>
    public static readonly IReadOnlyList<DatabasePart> Uploaded = [.. All.Where(part => part.Upload is not null).OrderBy(part => part.Upload.Place)];

    /// <summary>Fields of "playerInfo" that only the server sets. No device uploads them, and the server ignores uploaded ones.</summary>
    public static readonly IReadOnlySet<string> ServersFields = new HashSet<string>
    {
        "uuid", "username", "password", "permKey", "memKey", "isAuto", "nation", "location", "createTime", "serverTime",
        "treasureNext", "gemPkg1Purchased", "gemPkg2Purchased", "gemPkg3Purchased", "gemPkg4Purchased", "gemPkg5Purchased", "gemPkg6Purchased",
    };

    internal const string Purse = "playerInfo";

    /// <summary>Fields of the purse that change with time and with each upload, even when nobody does anything.</summary>
    private static readonly HashSet<string> flowing =
        ["money", "material", "timeSand", "civilizationRes", "pvpData", "serverTime", "lastServerTime", "nextFullHearbeat", "militaryReduce", "syncKeys"];

    private static readonly DatabasePart[] savedByThemselves = [.. All.Where(part => part.Ordinary)];
    private static readonly DatabasePart[] toldByServer = [.. savedByThemselves.Where(part => part.Name != Purse && part.Upload is not { Fields: null })];
    private static readonly Dictionary<string, DatabasePart> byName = All.ToDictionary(part => part.Name);

    private DatabasePart(string name, UploadForm upload = null, bool ordinary = true, bool playerData = true, bool resetWithAll = true) =>
        (Name, Upload, Ordinary, PlayerData, ResetWithAll) = (name, upload, ordinary, playerData, resetWithAll);

    private static DatabasePart Table(string name) => new(name, ordinary: false, playerData: false);

    public string Name { get; }

    /// <summary>The part's index in <see cref="All"/>.</summary>
    public int Position { get; } = made++;

    /// <summary>Any change inside the part marks it to be saved. Parts without this flag are marked only when forced.</summary>
    public bool Ordinary { get; }

    public bool PlayerData { get; }

    public bool ResetWithAll { get; }

    /// <summary>How heartbeats upload the part; null for a part that is never uploaded.</summary>
    public UploadForm Upload { get; }

    /// <summary>
    /// Grows with every change inside the part, and when another tree replaces the part. If the number is the same before
    /// and after somebody reads the part, nothing changed meanwhile.
    /// </summary>
    internal long Changes => Volatile.Read(ref changes);

    /// <summary>
    /// Grows with every write into the part, except into the purse's fields that change by
    /// themselves. Marking the part to be saved doesn't count as a write.
    /// </summary>
    internal long Writes => Volatile.Read(ref writes);

    /// <summary>
    /// Grows with every write that is saved automatically. Resources and clocks change in every frame:
    /// they don't raise this number, and are saved when something else is.
    /// </summary>
    internal static long AllWrites => Sum(savedByThemselves);

    /// <summary>
    /// Like <see cref="AllWrites"/>, but only for parts that the server sends. Changes from its replies needn't be uploaded.
    /// </summary>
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

    /// <summary>How a part is uploaded: the key that asks for it, the flag that announces it, and that flag's place among all flags.</summary>
    public sealed record UploadForm(int Place, string Key, string Flag)
    {
        /// <summary>The fields of the part that are uploaded; null for the whole part.</summary>
        public string[] Fields { get; init; }

        /// <summary>
        /// The part has a record for each row of a table. An older device may lack a few of these records; the server keeps them.
        /// </summary>
        public bool GrowsWithTable { get; init; }
    }
}
