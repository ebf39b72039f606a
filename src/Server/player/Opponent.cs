using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A player as others see him before and during a battle: with everything that a battle needs, and nothing secret.</summary>
internal static class Opponent
{
    private static readonly BSONObject strategy = Row.Of(("strength", 0), ("valid", 1));

    public static BSONObject Of(World world, Player player) => new(world.Players.Shown(player.Id));

    /// <summary>An opponent as ready-made JSON, for replies that include it unchanged.</summary>
    public static BSONObject Text(World world, string id) => BSONObject.CreateBakedObject(world.Players.Shown(id));

    /// <param name="until">
    /// The time at which the first of the player's magics and boosters ends. From then on, the result is out of date even if the player's
    /// record hasn't changed.
    /// </param>
    internal static BSONObject Make(World world, Player player, out long until)
    {
        var (info, units) = (player["playerInfo"], Troops.Whole(player["units"]));
        if (Troops.Lent(player["units"]) is { } lent) units.AddField("broArmy", lent);
        var opponent = Row.Of(
            ("playerInfo", Face(player).With(
                ("palaceLv", player.PalaceLevel), ("prestige", player.IsComputer ? Crowd.Prestige(units) : Number(info, "prestige")), ("militaryReduce", Number(info, "militaryReduce")),
                ("money", Purse(info, "money")), ("material", Purse(info, "material")), ("civilizationRes", Purse(info, "civilizationRes")))),
            ("battles", Row.Of(("gloryMedals", player.Honor))),
            ("units", units),
            ("strategies", player.IsComputer ? Planned(player.PalaceLevel) : Row.Each(Names.Strategies, name => Troops.Numbers(player.SectionOrNull("strategies")?[name], strategy))),
            ("buff", Row.Each(Names.Magics, name => Magic(world, player.SectionOrNull("buff")?[name]))));
        until = Names.Magics.Select(name => player.SectionOrNull("buff").Long(name, "until")).Where(end => end > world.Now).DefaultIfEmpty(long.MaxValue).Min();
        foreach (var booster in Names.Boosters)
        {
            if (player.SectionOrNull("buff")?[booster]?.n is not { } end || end <= world.Now) continue;
            opponent.Must("buff").AddField(booster, end);
            until = Math.Min(until, end);
        }
        if (world.Brotherhoods.Badge(player.Brotherhood) is { } badge) opponent.AddField("brotherhood", badge);
        return opponent;
    }

    /// <summary>The player as lists and reports show him.</summary>
    public static BSONObject Face(Player player) => Row.Of(("uuid", player.Id), ("username", player.Name), ("nation", player.Nation));

    /// <summary>
    /// The strategies of a computer player. They get stronger with the level of his palace, and the first ones in <see cref="Names.Strategies"/> are the
    /// strongest.
    /// </summary>
    private static BSONObject Planned(int palace) => Row.Each(Names.Strategies, name =>
        Row.Of(("strength", 10 * Math.Max(0, palace - 1 - Array.IndexOf(Names.Strategies, name))), ("valid", 1)));

    /// <summary>Whether a player's magic is still in force. It ends on time even if he is away and his device can't report the end.</summary>
    private static BSONObject Magic(World world, BSONObject? told) => Row.Of(("valid", told?["valid"]?.n == 1 && told["until"]?.n > world.Now ? 1 : 0));

    private static BSONObject Purse(BSONObject info, string name) => Row.Of(("curPoints", Number(info[name], "curPoints")));

    private static long Number(BSONObject? tree, string name) => Math.Max(0, tree.Long(name));
}
