namespace Quorvel.Client;

/// <summary>One of the 28 top-level sections of the player database, each saved in files of its own.</summary>
public sealed class DatabasePart
{
    private static int made;
    private long changes;

    /// <summary>In the order in which they are saved.</summary>
    public static readonly IReadOnlyList<DatabasePart> All =
    [
        new("playerInfo"), new("interact"), new("units"), new("bet"), new("scrolls"), new("brotherhood"), new("campaigns"),
        new("tasks"), new("strategies"), new("citiesCache", ordinary: false), new("intel"), new("compoundScrolls"), new("missions"),
        new("gameSettings"), new("buildings"), new("councils"), new("battles"), new("items"), new("buff"),
        new("civilizations", resetWithAll: false),
        Table("Strategies"), Table("CompoundScrolls"), Table("Civilizations"), Table("Tasks"),
        Table("Units"), Table("Campaigns"), Table("Scrolls"), Table("Buildings"),
    ];

    private static readonly Dictionary<string, DatabasePart> byName = All.ToDictionary(part => part.Name);

    private DatabasePart(string name, bool ordinary = true, bool playerData = true, bool resetWithAll = true) =>
        (Name, Ordinary, PlayerData, ResetWithAll) = (name, ordinary, playerData, resetWithAll);

    private static DatabasePart Table(string name) => new(name, ordinary: false, playerData: false);

    public string Name { get; }

    /// <summary>Its place among all parts.</summary>
    public int Position { get; } = made++;

    /// <summary>An ordinary change inside the part marks it; other parts are marked only when forced.</summary>
    public bool Ordinary { get; }

    public bool PlayerData { get; }

    /// <summary>Grows with every change inside the part: equal before and after a reading, nothing changed meanwhile.</summary>
    internal long Changes => Volatile.Read(ref changes);

    internal void Change() => Interlocked.Increment(ref changes);

    public bool ResetWithAll { get; }

    public static DatabasePart Find(string name) => byName.GetValueOrDefault(name);
}
