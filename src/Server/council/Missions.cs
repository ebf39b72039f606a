using System.Globalization;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The council's missions, one each for players, nations and brotherhoods. A run lasts a day, and those with the most points win prizes.</summary>
public sealed class Missions
{
    /// <summary>The policies that start the missions, in the order in which they follow one another.</summary>
    internal static readonly string[] Policies = ["policy4", "policy14", "policy8"];

    private const string Rivals = "missionRivals", Former = "missionFormer";
    private const int Shown = 100;

    /// <summary>
    /// How many points the best computer player earns in a day. A player who fights for an hour earns some 230, and so comes in around seventh.
    /// </summary>
    private const double BestRival = 600;

    /// <summary>Who competes in each mission, in the order of <see cref="Policies"/>.</summary>
    internal static readonly string[] Kinds = ["player", "nation", "brotherhood"];

    private static readonly (int Rank, string Name)[] places = [(1, "1ST"), (2, "2ND"), (3, "3RD"), (10, "4_10"), (50, "11_50"), (Shown, "51_100")];

    private readonly World world;

    internal Missions(World world)
    {
        this.world = world;
        world.Store.Run("""
            CREATE TABLE IF NOT EXISTS missionRows(kind TEXT, id TEXT, points INTEGER, PRIMARY KEY(kind, id)) WITHOUT ROWID;
            CREATE INDEX IF NOT EXISTS missionsByPoints ON missionRows(kind, points DESC, id)
            """);
    }

    private static BSONObject Rules => GameSettings.All.Must("missionControl");

    private static BSONObject Constants => GameSettings.All.Must("constControl");

    private BSONObject All => world.Council.Current.Must("policies");

    /// <summary>The best players, brotherhoods or nations of a mission's latest run, in the order of their ranks.</summary>
    /// <param name="kind">"player", "brotherhood" or "nation".</param>
    internal List<Scored> Best(string kind)
    {
        var points = world.Store.Ask(
            "SELECT id, points FROM missionRows WHERE kind = $0 ORDER BY points DESC, id LIMIT $1", static row => (Id: row.GetString(0), Points: row.GetInt64(1)), kind, 2 * Shown)
            .ToDictionary(static own => own.Id, static own => own.Points);
        if (world.Store.Find(Rivals, kind) is { } rivals)
        {
            // Computer players earn their points evenly through the day.
            var share = Math.Clamp((world.Now - Policy(kind).Long("funcStart")) / (double)Day, 0, 1);
            foreach (var id in rivals.keys) points[id] = (points.TryGetValue(id, out var own) ? own : Points(kind, id)) + (long)(rivals.Long(id) * share) / 5 * 5;
        }
        return [.. points.Where(static entry => entry.Value > 0).OrderByDescending(static entry => entry.Value).Take(Shown).Select(static entry => new Scored(entry.Key, entry.Value))];
    }

    /// <summary>How many points a player, brotherhood or nation has in the latest run.</summary>
    public long Points(string kind, string id) =>
        world.Store.Ask("SELECT points FROM missionRows WHERE kind = $0 AND id = $1", static row => row.GetInt64(0), kind, id).FirstOrDefault();

    /// <summary>The number of the mission's current run. Null if there is none, or if it hadn't begun yet at the given time.</summary>
    internal long? Run(string kind, long at) =>
        Policy(kind) is var policy && policy.Long("status") == 1 && policy.Long("funcEnd") >= world.Now && at >= policy.Long("funcStart") ? policy.Long("funcNum") : null;

    /// <param name="won">When the points were won: points from an earlier run don't count for this one.</param>
    internal void Add(string kind, string id, long points, long won)
    {
        if (id != "" && Run(kind, won) is not null) Add(kind, id, points);
    }

    /// <summary>Adds the points that a player earns with a gift to his brotherhood. They count in all missions that are running.</summary>
    /// <param name="given">When the player gave it: a gift that arrives late doesn't count for the next run.</param>
    internal void Give(Player player, BSONObject resources, long given)
    {
        var points = resources.keys.Sum(resource =>
            Mission.pointsOf(resources.Long(resource), Rules.Must("donate").Long(resource), Rules.Long("donateShare"), player["playerInfo"].Long(resource, "maxPoints")));
        if (points == 0) return;
        foreach (var (kind, id) in new[] { ("player", player.Id), ("brotherhood", player.Brotherhood), ("nation", player.Nation) }) Add(kind, id, points, given);
    }

    /// <summary>Adds the points even if the mission isn't running.</summary>
    public void Add(string kind, string id, long points) =>
        world.Store.Change("INSERT INTO missionRows VALUES($0, $1, $2) ON CONFLICT DO UPDATE SET points = points + $2", kind, id, points);

    /// <summary>
    /// Must be called before a member leaves. If he was there when the run began, he still gets the prize that his brotherhood wins. Otherwise, a leader could
    /// expel all others just before the end.
    /// </summary>
    internal void KeepShare(Brotherhood own, Player member)
    {
        if (!member.IsComputer && Mission.rewards(member.Id, own.Members, Policy("brotherhood").Long("funcStart")))
            world.Store.Keep(Former, own.Id, (world.Store.Find(Former, own.Id) ?? BSONObject.obj).Set((member.Id, 1)));
    }

    /// <summary>Begins a new run of a mission. Clients recognize a new run only by its number.</summary>
    internal void Begin(string id, long at)
    {
        var (policy, kind) = (All.Must(id), Kinds[Array.IndexOf(Policies, id)]);
        policy.Set(("funcNum", policy.Long("funcNum") + 1), ("funcStart", at), ("funcEnd", at + Day), ("next", at + 3 * Day));
        world.Store.Change("DELETE FROM missionRows WHERE kind = $0", kind);
        world.Store.Keep(Rivals, kind, DrawRivals(kind));
        if (kind == "brotherhood") world.Store.Ids(Former).ForEach(own => world.Store.Remove(Former, own));
    }

    /// <summary>The ends of all missions whose prizes haven't been paid yet, each with the action that pays them.</summary>
    internal IEnumerable<(long At, Action<long> Happen)> Ends() =>
        from kind in Kinds
        let policy = Policy(kind)
        where policy.Long("status") == 1 && policy["paid"]?.n != policy.Long("funcEnd")
        select (policy.Long("funcEnd"), (Action<long>)(_ => Pay(kind, policy)));

    /// <summary>When each mission next starts by itself: three days after its last start. If no player presides over the council, only one runs at a time.</summary>
    internal IEnumerable<(long At, Action<long> Happen)> Starts()
    {
        var free = world.Council.IsLedByComputer ? Policies.Max(id => All.Long(id, "funcEnd")) : 0;
        return Policies.Select(id => (Math.Max(free, All.Must(id)["next"]?.n ?? world.Now), (Action<long>)(at => world.Council.Enforce(id, at))));
    }

    private void Pay(string kind, BSONObject policy)
    {
        policy.SetField("paid", policy.Long("funcEnd"));
        world.SmallTalk.Notice("TalkMission", policy.Long("funcEnd"));
        var best = Best(kind);
        if (kind == "nation") Name(best);
        else if (kind == "player") PayPlayers(best);
        else PayBrotherhoods(best);
    }

    private void PayPlayers(List<Scored> best)
    {
        for (var rank = 1; rank <= best.Count && Prize("player", rank) is { } amount; rank++)
            Send(best[rank - 1].Id, Row.Of(("msgType", "SoloMission"), ("rank", $"{rank}"), ("rewards", Row.Of((Constants.Text("MISSION_PLAYER_REWARD"), amount)))));
    }

    /// <summary>
    /// Pays each member the whole prize. If he has changed his brotherhood, both may have won one, but he gets only one. If a brotherhood has broken up, those
    /// behind it move up, as on the screen that shows the ranks. Its former members still get the prize for its place.
    /// </summary>
    private void PayBrotherhoods(List<Scored> best)
    {
        var (last, paid) = (0, new HashSet<string>());
        foreach (var (at, (id, _)) in best.Index())
        {
            var rank = world.Brotherhoods.Find(id) is null ? at + 1 : ++last;
            if (Prize("brotherhood", rank) is not { } amount) continue;
            var told = amount.ToString("#,0", CultureInfo.InvariantCulture);
            foreach (var member in Winners(id).Where(paid.Add))
                Send(member, Row.Of(
                    ("msgType", "BroMission"), ("rank", $"{rank}"), ("moneyRewards", told), ("materialRewards", told),
                    ("rewards", Row.Of((Constants.Text("MISSION_BROTHERHOOD_REWARD1"), amount), (Constants.Text("MISSION_BROTHERHOOD_REWARD2"), amount)))));
        }
    }

    private IEnumerable<string> Winners(string brotherhood) =>
    [
        .. world.Brotherhoods.Find(brotherhood)?.Members is { } members ? members.keys.Where(member => Mission.rewards(member, members, Policy("brotherhood").Long("funcStart"))) : [],
        .. world.Store.Find(Former, brotherhood).Keys(),
    ];

    /// <summary>What a rank brings, or null if it brings nothing. The amount is rounded in the same way as on the screen that shows the ranks.</summary>
    private long? Prize(string kind, int rank) =>
        Constants[$"MISSION_{kind.ToUpperInvariant()}_{places.First(place => rank <= place.Rank).Name}"] is { } prize
            ? Round.ToLong(prize.n * DataEngine.missionRatioOf(Policy(kind).Long("funcNum"))) : null;

    /// <summary>Stores the three best nations, each with a new token. Their players' clients pay out the prizes, once for each token.</summary>
    private void Name(List<Scored> best)
    {
        var result = BSONObject.obj;
        for (var rank = 1; rank <= 3; rank++) result.AddField($"{rank}", rank <= best.Count ? best[rank - 1].Id : "");
        foreach (var (nation, _) in best.Take(3)) result.AddField(nation + "Token", Guid.NewGuid().ToString());
        All.SetField("nationMission", result);
    }

    private void Send(string id, BSONObject message)
    {
        if (world.Players.Find(id) is { IsComputer: false } player) player.Send(message);
    }

    /// <summary>Decides how many points computer players will have at the end of the day. Stronger ones usually get more, but luck plays a part.</summary>
    private BSONObject DrawRivals(string kind)
    {
        var (day, place) = (new Dictionary<string, double>(), 0);
        foreach (var id in world.Players.SomeComputers().Select((id, at) => (Id: id, Luck: (at + 10) * Random.Shared.NextDouble())).OrderBy(entry => entry.Luck).Select(entry => entry.Id))
        {
            var points = BestRival / (1 + 0.3 * place++);
            var side = kind switch { "player" => id, "nation" => world.Players.Of(id).Nation, _ => world.Players.Of(id).Brotherhood };
            if (side != "") day[side] = day.GetValueOrDefault(side) + points;
        }
        return Row.Of([.. day.Select(entry => (entry.Key, new BSONObject((long)entry.Value)))]);
    }

    private BSONObject Policy(string kind) => All.Must(Policies[Array.IndexOf(Kinds, kind)]);
}
