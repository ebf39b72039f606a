using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Creates the database of a new player, and puts a player's whole database together for his own client.</summary>
internal static class PlayerDatabase
{
    /// <summary>The sections with a record for each row of a table.</summary>
    private static readonly string[] counted = ["scrolls", "compoundScrolls", "tasks", "civilizations", "items"];

    /// <summary>
    /// Two of the keys that a device uploads. They show from which log-in its database comes, and what <see cref="World.Course"/> was at that time. Their
    /// values are times so far ahead that no device removes them as too old.
    /// </summary>
    private const string LogIn = "logIn", Course = "course";
    internal const long Century = 100 * 365 * Day;

    public static void Create(World world, Player player)
    {
        var sections = Fresh(world.Now);
        if (world.ReadyCities) sections.Merge(new TreePattern(world.Now).Expand(Tables.Text("readyCity.json")));
        // The first daily reward is already waiting.
        sections.Must("tasks").Must("task13").SetField("assigned", 1);
        // A new player has one of each part that archers' scrolls need, so that the first such scroll that he finds works at once, whichever it is.
        foreach (var part in new[] { "item1", "item2", "item3" }) sections.Must("items").Must(part).Set(("count", 1), ("getCount", 1));
        var defaults = new PlayerDefaults(world.Now).Player;
        foreach (var name in defaults.keys) sections.Must("playerInfo").AddField(name, defaults[name]);
        var lootLimits = GameSettings.All.Must("resControlv2").Must("th1");
        foreach (var name in lootLimits.keys) sections.Must("playerInfo").Must("dailyResourceControl").AddField(name, lootLimits.Long(name));
        foreach (var name in sections.keys) player.Replace(name, sections.Must(name));
        SkipNationPrize(world, player);
        player.TablesSum = world.TablesSum;
    }

    /// <summary>A player gets no reward for what his nation achieved before he came to it.</summary>
    public static void SkipNationPrize(World world, Player player) =>
        player.Change("playerInfo", ("activeNationToken", world.Council.Current.Must("policies").Must("nationMission").Text(player.Nation + "Token")));

    /// <summary>
    /// Adds the records of rows that are new in the tables. If a record were missing, the client couldn't read any of those after it.
    /// </summary>
    public static void Complete(World world, Player player)
    {
        var fresh = Fresh(world.Now);
        foreach (var section in counted)
        {
            player[section].Fill(fresh.Must(section));
            player.Keep(section);
        }
        // In an older city, the player may upgrade at least as many buildings at once as in a new one.
        player.Change("buildings", ("maxUpgrade", Math.Max(player["buildings"].Long("maxUpgrade"), fresh.Long("buildings", "maxUpgrade"))));
    }

    /// <summary>What each new city begins with, except for the defaults of "playerInfo".</summary>
    internal static BSONObject Fresh(long now)
    {
        var sections = new TreePattern(now)
            .Family("scroll", Tables.Of("Scrolls").keys)
            .Family("compoundScroll", Tables.Of("CompoundScrolls").keys)
            .Family("task", Tables.Of("Tasks").keys)
            .Family("civilization", Tables.Of("Civilizations").keys)
            .Expand(Tables.Text("newPlayer.json"));
        sections.SetField("items", Items());
        return sections;
    }

    /// <summary>The records of all parts of scrolls, for a player who has found none yet.</summary>
    public static BSONObject Items() =>
        Row.Each("item", 1, GameTables.Items.Length, at => Row.Of(("itemName", GameTables.Items[at - 1]), ("count", 0), ("getCount", 0)));

    /// <summary>All sections of a player's database. Only the player himself may get them, because they contain his secrets.</summary>
    public static BSONObject Whole(World world, Player player, string password)
    {
        var whole = BSONObject.obj;
        foreach (var part in DatabasePart.All)
            whole.AddField(part.Name, part.Name switch
            {
                "councils" => world.Council.Tree,
                "brotherhood" => world.Brotherhoods.Find(player.Brotherhood)?.Whole() ?? BSONObject.obj,
                _ when Tables.Sections.Contains(part.Name) => Tables.Of(part.Name),
                _ => player.SectionOrNull(part.Name),
            });

        var info = player["playerInfo"].Copy();
        info.SetField("uuid", player.Id);
        info.SetField("username", player.Name);
        info.SetField("password", password);
        info.SetField("permKey", player.PermanentKey);
        info.SetField("memKey", player.MemoryKey);
        info.SetField("isAuto", player.IsTrial);
        info.SetField("nation", player.Nation);
        info.SetField("serverTime", world.Now);
        foreach (var note in Gifts.Notes)
            if (!info.HasField(note)) info.SetField(note, false);
        if (info["syncKeys"] is not { IsObject: true }) info.SetField("syncKeys", BSONObject.obj);
        info.Must("syncKeys").SetField(LogIn, world.Now + Century);
        if (world.Course > 0) info.Must("syncKeys").SetField(Course, world.Course);
        whole.SetField("playerInfo", info);
        whole.SetField("battles", player.BattlesWithLosses(info.Must("syncKeys")));
        return whole;
    }

    /// <summary>
    /// Whether another device has logged in and played since the uploading device got its database, or the world has been restored from a backup copy since
    /// then. The times in the records don't show this, because both devices may have gone on playing for a while. A device that doesn't send its keys may have
    /// a database from before the restoration, unless it has logged in during this session.
    /// </summary>
    public static bool IsReplaced(World world, Request request, BSONObject upload) =>
        upload["syncKeys"] is { IsObject: true } keys
            ? keys.Long(LogIn) < request.Player["playerInfo"].Long("syncKeys", LogIn) || keys.Long(Course) != world.Course
            : world.Course > 0 && request.Player.Session != request.Session.Id;

    /// <summary>
    /// Whether the device's city has less experience than the one that is stored here. Experience never goes down. So if the city was played on the device last,
    /// the game's folder was copied to another computer, and the two copies have been played separately.
    /// </summary>
    public static bool IsLesserCopy(Player player, BSONObject upload) => upload["prestige"] is { } experience && experience.n < player["playerInfo"].Long("prestige");
}
