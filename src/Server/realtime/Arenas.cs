using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The real-time arenas: one for the world, one for each nation. Troops rest in places and march between them; who holds a place earns what it yields.
/// </summary>
internal sealed partial class Arenas(World world)
{
    private const string Kind = "arenas", Whole = "world";
    private const int Seats = 500;

    private static readonly string[] yields = ["money", "material", "civilizationRes", "gem", "honor", "atk", "hp", "speed", "weapon"];

    /// <summary>The arenas that the player has entered, and all that he may enter.</summary>
    public (BSONObject Entered, BSONObject Open) List(Player player)
    {
        var (entered, open) = (BSONObject.obj, BSONObject.arr);
        foreach (var id in new[] { Whole, player.Nation })
        {
            var arena = Find(id);
            if (arena["players"].HasField(player.Id)) entered.AddField(id, 1);
            open.Add(Row.Of(("uaid", id), ("arenaType", arena["ctl"]["arenaType"].str), ("playerCount", arena["players"].list.Count), ("maxCount", Seats)));
        }
        return (entered, Row.Of(("arenaList", open), ("countdownArenas", BSONObject.obj)));
    }

    public void Enter(Player player, string id)
    {
        if (id != Whole && id != player.Nation) throw new Refusal("verificationFailed");
        var arena = Find(id);
        if (arena["players"].HasField(player.Id)) return;
        arena["players"].AddField(player.Id, 1);
        Keep(id, arena);
    }

    /// <summary>The arena as the player sees it: his own troops and marches, those of his brotherhood, and what everybody sees.</summary>
    public BSONObject State(Player player, string id)
    {
        var arena = Advance(id);
        var places = arena["cities"].keys;
        var view = Row.Of(
            ("ctl", arena["ctl"].Copy()), ("cities", arena["cities"].Copy()),
            ("player", Row.Of(
                ("publicVersion", 1), ("privateVersion", 1),
                ("cities", Row.Each(places, _ => Row.Of(("deployData", BSONObject.obj), ("marchData", BSONObject.obj)))))));
        if (player.Brotherhood != "")
            view.AddField("brotherhood", Row.Of(("version", 1), ("cities", Row.Each(places, _ => Row.Of(
                ("deployData", BSONObject.obj), ("marchData", BSONObject.obj), ("marchChannels", BSONObject.obj))))));

        foreach (var place in places)
            foreach (var (owner, troops) in Resting(arena, place))
                if (owner == player.Id) view["player"]["cities"][place].SetField("deployData", troops.Copy());
                else if (AreFellows(player, owner)) view["brotherhood"]["cities"][place]["deployData"].SetField(owner, troops.Copy());
        foreach (var march in arena["marches"].list)
        {
            var seen = march["owner"].str == player.Id ? "player" : AreFellows(player, march["owner"].str) ? "brotherhood" : null;
            var city = (seen is null ? view : view[seen])["cities"][march["targetCity"].str];
            city["marchData"].AddField(march["umid"].str, march.Copy());
        }
        return view;
    }

    private bool AreFellows(Player player, string other) =>
        player.Brotherhood is { Length: > 0 } brotherhood && world.Players.Find(other)?.Brotherhood == brotherhood;

    private static IEnumerable<(string Owner, BSONObject Troops)> Resting(BSONObject arena, string place) =>
        arena["troops"][place] is { } troops ? troops.keys.Select(owner => (owner, troops[owner])) : [];

    private BSONObject Find(string id)
    {
        if (world.Store.Find(Kind, id) is { } kept) return kept;
        if (id != Whole && GeographyTables.Capital(id) is null) throw new Refusal("verificationFailed");
        var arena = Row.Of(
            ("ctl", Row.Of(("uaid", id), ("arenaType", id == Whole ? "World" : "Nation"), ("version", 1))),
            ("cities", Row.Each(GameSettings.All["RTSLocations"].keys, place => Row.Of(
                ("version", 1), ("cityType", IsRally(place) ? "rally" : "normal"),
                ("buffType", yields[Sum(place) % yields.Length]), ("buffNr", 5 + Sum(place) % 10), ("resLeft", 50_000), ("points", 10 + Sum(place) % 40),
                ("deployTotal", 0), ("memo", ""), ("marchData", BSONObject.obj), ("ownerInfo", BSONObject.obj), ("battleKeys", BSONObject.obj)))),
            ("players", BSONObject.obj), ("troops", BSONObject.obj), ("marches", BSONObject.obj), ("fights", BSONObject.obj),
            ("paid", world.Now), ("nextRaid", world.Now));
        Populate(id, arena);
        world.Store.Keep(Kind, id, arena);
        return arena;
    }

    /// <summary>Computer players hold two places of three.</summary>
    private void Populate(string id, BSONObject arena)
    {
        var people = People(id);
        if (people.Count == 0) return;
        foreach (var place in arena["cities"].keys)
            if (!IsRally(place) && Sum(place) % 3 != 0) Hold(arena, place, world.Players.Find(people[Sum(place) % people.Count]));
    }

    private List<string> People(string id) => world.Players.Computers(id == Whole ? null : id);

    private void Hold(BSONObject arena, string place, Player owner)
    {
        var holder = Row.Of(("uuid", owner.Id), ("username", owner.Name), ("nation", owner.Nation), ("ubid", owner.Brotherhood), ("occupiedSince", world.Now));
        if (world.Brotherhoods.Badge(owner.Brotherhood) is { } badge) holder.AddField("brotherhood", badge);
        arena["cities"][place].SetField("ownerInfo", holder);
    }

    private void Keep(string id, BSONObject arena)
    {
        arena["ctl"].SetField("version", arena["ctl"]["version"].n + 1);
        world.Store.Keep(Kind, id, arena);
    }

    private static bool IsRally(string place) => place.Contains("rally");

    private static int Sum(string name) => name.Sum(letter => letter);
}
