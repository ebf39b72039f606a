namespace Quorvel.Client;

/// <summary>
/// One of the 28 top-level parts of the player database, each saved in files of its own. Changes to the player's data are saved
/// automatically, except in the city cache. The list below also says which parts are uploaded to the server. Don't add parts: the databases
/// that players already have would lack the new part's file, and wouldn't open. New data belongs in "playerInfo".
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

    /// <summary>The parts that heartbeats upload to the server. The fields of "playerInfo" are uploaded one by one, so it isn't among them.</summary>
    public static readonly IReadOnlyList<DatabasePart> Uploaded = [.. All.Where(part => part.Upload is not null).OrderBy(part => part.Upload.Place)];

    /// <summary>Fields of "playerInfo" that only the server sets. No device uploads them, and the server ignores uploaded ones.</summary>
    public static readonly IReadOnlySet<string> ServersFields = new HashSet<string>
    {
        "uuid", "username", "password", "permKey", "memKey", "isAuto", "nation", "location", "createTime", "serverTime",
        "treasureNext", "gemPkg1Purchased", "gemPkg2Purchased", "gemPkg3Purchased", "gemPkg4Purchased", "gemPkg5Purchased", "gemPkg6Purchased",
    };

    internal const string Purse = "playerInfo";

    /// <summary>Fields of "playerInfo" that change with time and with each upload, even when nobody does anything.</summary>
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

    /// <summary>Whether every change inside the part marks it to be saved. Other parts are marked only when the caller forces it.</summary>
    public bool Ordinary { get; }

    public bool PlayerData { get; }

    /// <summary>Whether <see cref="XSONObject.resetAllWritable"/> removes the mark that the part has to be saved.</summary>
    public bool ResetWithAll { get; }

    /// <summary>How heartbeats upload the part; null for parts that aren't in <see cref="Uploaded"/>.</summary>
    public UploadForm Upload { get; }

    /// <summary>
    /// Grows with every change inside the part, and when another tree replaces the part. If the number is the same before
    /// and after somebody reads the part, nothing changed meanwhile.
    /// </summary>
    internal long Changes => Volatile.Read(ref changes);

    /// <summary>
    /// Grows with every write into the part, except into the fields of "playerInfo" that change
    /// by themselves. It doesn't grow when a caller only forces the part to be saved.
    /// </summary>
    internal long Writes => Volatile.Read(ref writes);

    /// <summary>
    /// Grows with every write that is saved automatically. Resources and clocks change in every frame: they don't raise this number, and are
    /// saved together with the next change that does.
    /// </summary>
    internal static long AllWrites => Sum(savedByThemselves);

    /// <summary>
    /// Like <see cref="AllWrites"/>, but counts only the parts that the server's replies contain. The growth of this number while a reply is
    /// applied shows how many writes the reply has caused. These needn't be uploaded.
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

    /// <summary>
    /// How a part is uploaded: its place among the uploaded parts, the key by which the game requests its upload, and the flag with which a
    /// heartbeat says that it contains the part.
    /// </summary>
    public sealed record UploadForm(int Place, string Key, string Flag)
    {
        /// <summary>The fields of the part that are uploaded; null for the whole part.</summary>
        public string[] Fields { get; init; }

        /// <summary>
        /// Whether the part has a record for each row of a table. The server keeps records that an upload lacks, because an older version of
        /// the game doesn't know all rows.
        /// </summary>
        public bool GrowsWithTable { get; init; }
    }
}
