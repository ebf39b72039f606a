using System.Text;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The world's cities as everybody sees them: who holds them, and who fights there. A free town where nothing has happened yet has no record.
/// </summary>
internal sealed partial class Cities
{
    internal const string Kind = "city";

    private const string Free = "{\"lv\":1,\"occupyTime3\":0,\"ownerList3\":[],\"ownerInfo3\":{},\"battleScore\":{},\"battling\":[],\"battleHistory\":[]}";

    private readonly World world;

    /// <summary>The records as they are stored, by the cities' ids. Null until somebody asks for one, and after changes to cities were taken back.</summary>
    private Dictionary<string, string>? texts;
    private long changedIn = -1;

    /// <summary>The records of all cities. They become outdated at the time "Until", when the next city closes. Null after a record has changed.</summary>
    private (BSONObject Records, long Until)? all;

    public Cities(World world)
    {
        this.world = world;
        world.Store.Written += keys =>
        {
            foreach (var (kind, id) in keys)
            {
                if (kind != Kind) continue;
                (all, changedIn) = (null, world.Store.Turn);
                texts?[id] = Find(id).Print();
            }
        };
        world.Store.TakenBack += () =>
        {
            if (changedIn == world.Store.Turn) (all, texts) = (null, null);
        };
    }

    /// <summary>How many points the city gives its holders in the rankings.</summary>
    internal static long Score(string id) => CityPlace.All[id].Score;

    /// <summary>The nation that a city counts for; "" if the city is free.</summary>
    /// <param name="holder">The city's "ownerInfo3".</param>
    internal static string NationOf(BSONObject holder) => (holder["brotherhoodNation"] ?? holder["nation"]).Text();

    /// <summary>
    /// The records of these cities as clients get them. The time at which each city opens depends on the clock, so it is added here. Everything else is stored
    /// in the form in which it is sent, and kept in memory: each player who looks at the war asks for some 240 cities every 20 seconds.
    /// </summary>
    public BSONObject Records(IEnumerable<string> ids)
    {
        world.Store.Write();
        texts ??= world.Store.Ask("SELECT id, tree FROM trees WHERE kind = $0", static row => (Id: row.GetString(0), Text: row.GetString(1)), Kind)
            .ToDictionary(static city => city.Id, static city => city.Text);
        var records = new StringBuilder("{");
        foreach (var id in ids)
        {
            if (id is null || !CityPlace.All.TryGetValue(id, out var place)) continue;
            if (records.Length > 1) records.Append(',');
            records.Append('"').Append(id).Append("\":{\"pu2\":").Append(place.Opens(world.Now)).Append(',').Append(texts.GetValueOrDefault(id, Free).AsSpan(1));
        }
        return BSONObject.CreateBakedObject(records.Append('}').ToString());
    }

    /// <summary>
    /// The records of all cities. Each player's game asks for them when it starts, and after a restart of the server thousands do so at once.
    /// </summary>
    public BSONObject All()
    {
        world.Store.Write();
        if (all is null || all.Value.Until <= world.Now) all = (Records(CityPlace.All.Keys), CityPlace.All.Values.Min(place => place.Opens(world.Now) + place.Window));
        return all.Value.Records;
    }

    public BSONObject HeldBy(Player player) => Records(world.CityIndex.CitiesOf(player.Id));

    /// <summary>The city's record. Call <see cref="Keep"/> after changing it.</summary>
    private BSONObject Find(string id) => world.Store.Find(Kind, id) ?? new BSONObject(Free);

    private void Keep(string id, BSONObject city) => world.Store.Keep(Kind, id, city);

    /// <summary>The player as he appears in a city's lists.</summary>
    internal BSONObject Face(PlayerLine player)
    {
        var face = Row.Of(("nation", player.Nation), ("username", player.Name), ("palaceLv", player.Palace));
        return player.Banner is var (name, icon) ? face.With(("brotherhood", Row.Of(("brotherhoodName", name), ("brotherhoodIcon", icon)))) : face;
    }

    internal BSONObject Face(Player player) => Face(world.Players.Line(player.Id) ?? throw new KeyNotFoundException($"player {player.Id}"));
}
