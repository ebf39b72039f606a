using System.Globalization;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>An account: its own record with name, nation and keys, and the sections of its player database.</summary>
public sealed partial class Player
{
    internal const string Kind = "account";

    private readonly World world;
    private readonly BSONObject account;

    private Player(World world, string id, BSONObject account) => (this.world, Id, this.account) = (world, id, account);

    public string Id { get; }

    public string Name { get => account.Text("username"); set => Set("username", value); }

    /// <summary>The nation's code.</summary>
    public string Nation { get => account.Text("nation"); set => Set("nation", value); }

    /// <summary>Whether this is a trial account, for which the game has chosen a name and a password.</summary>
    public bool IsTrial { get => account.Flag("isAuto"); set => Set("isAuto", new BSONObject(value)); }

    /// <summary>Whether any device has used the account since it was made.</summary>
    internal bool HasPlayed { get => account["unplayed"] is not { b: true }; set => Set("unplayed", new BSONObject(!value)); }

    /// <summary>Whether this is a computer player, who can't log in.</summary>
    public bool IsComputer => account.Flag("computer");

    /// <summary>
    /// The session in which the player plays. His other sessions must end. After the world was restored from a copy, this is "" until he logs in again.
    /// </summary>
    public string Session
    {
        get => IsPutBack ? "" : account.Text("session");
        set
        {
            Set("session", value);
            if (account.Long("course") != world.Course) Set("course", new BSONObject(world.Course));
        }
    }

    /// <summary>Whether the world was restored from a copy after the player's last session began.</summary>
    internal bool IsPutBack => account.HasField("session") && account.Long("course") != world.Course;

    /// <summary>The session that opened the real-time link, or null.</summary>
    internal string? RealTimeSession { get => account["realTimeSession"]?.str; set => Set("realTimeSession", value); }

    /// <summary>The palace level that the player's device reports, but no higher than a city of this age can have.</summary>
    public int PalaceLevel => (int)Math.Clamp(SectionOrNull("buildings")?["palaceLv"]?.n ?? this["playerInfo"]["palaceLv"]?.n ?? 1, 1, GameTables.PalaceAt(Age));

    /// <summary>When the server last heard from the player's game, to within ten minutes.</summary>
    internal long LastPlayed => world.Sessions.LastUse(account.Text("session"));

    /// <summary>Whether the player has probably stopped playing: the server hasn't heard from his game for two weeks.</summary>
    internal bool HasStopped => !IsComputer && LastPlayed <= world.Now - 14 * Day;

    /// <summary>How long ago the city was founded, in milliseconds.</summary>
    internal long Age => world.Now - this["playerInfo"].Long("createTime");

    /// <summary>Whether the city was founded within the last day.</summary>
    internal bool IsNewCity => Age < Day;

    public long Honor
    {
        get => this["battles"].Long("gloryMedals");
        set => Change("battles", ("gloryMedals", Math.Max(0, value)));
    }

    /// <summary>
    /// Whether a shield keeps attackers away. Computer players have none: when hundreds play at once, many are offered the same computer player, and all of
    /// them may attack him.
    /// </summary>
    public bool IsProtected => !IsComputer && IsHidden;

    /// <summary>Whether searches skip the player for now: he has a shield or, as a computer player, was attacked a short time ago.</summary>
    internal bool IsHidden => this["battles"].Long("protectUntil") > world.Now;

    /// <summary>The brotherhood's id, or "".</summary>
    public string Brotherhood => this["interact"].Text("ubid");

    public bool IsInBrotherhoodOf(Player other) => Brotherhood != "" && Brotherhood == other.Brotherhood;

    /// <summary>The earliest time at which the council counts another tribute from the player.</summary>
    internal long NextTribute { get => account.Long("nextTribute"); set => Set("nextTribute", new BSONObject(value)); }

    /// <summary>The checksum of the tables that the player's devices hold, or null.</summary>
    internal string? TablesSum { get => account["tables"]?.str; set => Set("tables", value); }

    /// <summary>
    /// Names the session to which newer tables were last sent: its id, followed by the checksum of the tables. The game may be closed before it has stored the
    /// tables, so <see cref="TablesSum"/> changes only with the session's first heartbeat.
    /// </summary>
    internal string? TablesSentTo { get => account["tablesSentTo"]?.str; set => Set("tablesSentTo", value); }

    internal string? PasswordHash { get => account["password"]?.str; set => Set("password", value); }

    /// <summary>The key that encrypts the player's files on his devices.</summary>
    internal string PermanentKey { get => world.Vault.Open(account.Text("permKey")); set => Set("permKey", world.Vault.Seal(value)); }

    internal long MemoryKey
    {
        get => long.Parse(world.Vault.Open(account.Text("memKey")), CultureInfo.InvariantCulture);
        set => Set("memKey", world.Vault.Seal(value.ToString(CultureInfo.InvariantCulture)));
    }

    /// <summary>A section that every player's database has. Set its fields with <see cref="Change"/>, or <see cref="Keep"/> it after any other change.</summary>
    public BSONObject this[string section] => SectionOrNull(section) ?? throw new KeyNotFoundException($"{section} of {Id}");

    /// <summary>A section that computer players and new accounts may lack.</summary>
    public BSONObject? SectionOrNull(string section) => world.Store.Find(section, Id);

    public void Keep(string section) => world.Store.Keep(section, Id, this[section]);

    /// <summary>Sets fields of a section, and keeps it.</summary>
    internal void Change(string section, params ReadOnlySpan<(string Name, Row.Cell Value)> fields) => Replace(section, this[section].Set(fields));

    public void Replace(string section, BSONObject tree) => world.Store.Keep(section, Id, tree);

    internal static Player? Find(World world, string? id) =>
        !string.IsNullOrEmpty(id) && world.Store.Find(Kind, id) is { } account ? new Player(world, id, account) : null;

    internal static Player New(World world, bool isComputer = false)
    {
        var player = new Player(world, Guid.NewGuid().ToString(), BSONObject.obj);
        player.Set("computer", new BSONObject(isComputer));
        return player;
    }

    private void Set(string field, string? value) => Set(field, BSONObject.StringObject(value));

    private void Set(string field, BSONObject value)
    {
        account.SetField(field, value);
        world.Store.Keep(Kind, Id, account);
    }
}
