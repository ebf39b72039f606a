using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The real-time arenas: one for the world, one for each nation. Troops rest in places and march between them.</summary>
internal sealed class Arenas(World world)
{
    private const string Kind = "arenas", Camp = "camp";
    private const long MarchTime = 100_000;
    private const int Places = 500;

    private static readonly string[] troops = ["units", "special", "general"];

    private static readonly string[] buffs = ["money", "material", "civilizationRes", "gem", "honor", "atk", "hp", "speed", "weapon"];

    /// <summary>The arenas that the player can enter, and those he has entered.</summary>
    public (BSONObject Entered, BSONObject Open) List(Player player)
    {
        var (entered, open) = (BSONObject.obj, BSONObject.arr);
        foreach (var id in new[] { "world", player.Nation })
        {
            var arena = Find(id);
            if (arena["players"].HasField(player.Id)) entered.AddField(id, 1);
            open.Add(Row.Of(("uaid", id), ("arenaType", arena["ctl"]["arenaType"].str), ("playerCount", arena["players"].list.Count), ("maxCount", Places)));
        }
        return (entered, Row.Of(("arenaList", open), ("countdownArenas", BSONObject.obj)));
    }

    public void Enter(Player player, string id)
    {
        var arena = Find(id);
        if (id != "world" && id != player.Nation) throw new Refusal("verificationFailed");
        if (arena["players"].HasField(player.Id)) return;
        arena["players"].AddField(player.Id, Row.Of(
            ("publicVersion", 1), ("privateVersion", 1),
            ("cities", Row.Each(arena["cities"].keys, _ => Row.Of(("deployData", BSONObject.obj), ("marchData", BSONObject.obj))))));
        Keep(id, arena);
    }

    /// <summary>The arena as the player sees it.</summary>
    public BSONObject State(Player player, string id)
    {
        var arena = Find(id);
        Arrive(id, arena);
        var own = arena["players"][player.Id] ?? Row.Of(
            ("publicVersion", 1), ("privateVersion", 1),
            ("cities", Row.Each(arena["cities"].keys, _ => Row.Of(("deployData", BSONObject.obj), ("marchData", BSONObject.obj)))));
        return Row.Of(("ctl", arena["ctl"]), ("cities", arena["cities"]), ("player", own));
    }

    /// <summary>What a sync record has just taken off the player's camp may march from there.</summary>
    public void Muster(Player player, BSONObject units)
    {
        var ready = player["mustered"] ?? BSONObject.obj;
        foreach (var unit in units.keys) ready.SetField(unit, (ready[unit]?.n ?? 0) + Math.Max(0, units[unit]["own"]?.n ?? 0));
        player.Replace("mustered", ready);
    }

    /// <summary>Troops from the camp land at a rally point at once; all others march.</summary>
    public BSONObject Deploy(Player player, BSONObject order)
    {
        var id = order["uaid"]?.str ?? "";
        var arena = Find(id);
        Arrive(id, arena);
        var cities = arena["players"][player.Id]?["cities"];
        var (source, target) = (order["sourceCity"]?.str, order["targetCity"]?.str);
        if (cities?[target] is not { } goal || source != Camp && cities[source] is null) throw new Refusal("verificationFailed");

        var march = order.Copy().With(
            ("umid", Guid.NewGuid().ToString()), ("startTime", world.Now), ("channelMarchEnd", world.Now + MarchTime),
            ("username", player.Name), ("nation", player.Nation), ("vipPoints", player["playerInfo"]["vip"]["currentPoints"].n));
        if (source == Camp)
        {
            if (!target.Contains("rally")) throw new Refusal("verificationFailed");
            Take(player["mustered"], order["units"], unit => player["mustered"][unit]?.n ?? 0, (unit, left) => player["mustered"].SetField(unit, left));
            player.Keep("mustered");
            Join(goal["deployData"], march);
        }
        else
        {
            var resting = cities[source]["deployData"]["units"];
            Take(resting, order["units"], unit => resting[unit]?["own"].n ?? 0, (unit, left) =>
            {
                if (left == 0) resting.RemoveField(unit);
                else resting[unit].SetField("own", left);
            });
            goal["marchData"].SetField(march["umid"].str, march);
        }
        Keep(id, arena);
        return march;
    }

    /// <summary>All or nothing: nobody sends soldiers that he doesn't have there.</summary>
    private static void Take(BSONObject held, BSONObject wanted, Func<string, long> count, Action<string, long> leave)
    {
        if (held is null || wanted is not { Count: > 0 }) throw new Refusal("verificationFailed");
        foreach (var unit in wanted.keys)
            if (wanted[unit]["own"] is not { n: > 0 } sent || count(unit) < sent.n) throw new Refusal("verificationFailed");
        foreach (var unit in wanted.keys) leave(unit, count(unit) - wanted[unit]["own"].n);
    }

    /// <summary>A free place is taken by who comes first; into a foreign one nobody moves, and the troops go back.</summary>
    private void Arrive(string id, BSONObject arena)
    {
        var changed = false;
        foreach (var player in arena["players"].keys)
        {
            var cities = arena["players"][player]["cities"];
            foreach (var place in cities.keys)
                foreach (var march in cities[place]["marchData"].list.Where(march => march["channelMarchEnd"].n <= world.Now).ToList())
                {
                    cities[place]["marchData"].RemoveField(march["umid"].str);
                    var owner = arena["cities"][place]["ownerInfo"];
                    var isRally = place.Contains("rally");
                    if (!isRally && owner["uuid"] is null)
                        owner.With(("uuid", player), ("username", march["username"].str), ("nation", march["nation"].str),
                            ("ubid", world.Players.Find(player)?.Brotherhood ?? ""), ("occupiedSince", march["channelMarchEnd"].n));
                    Join(cities[isRally || owner["uuid"].str == player ? place : march["sourceCity"].str]["deployData"], march);
                    changed = true;
                }
        }
        if (changed) Keep(id, arena);
    }

    private static void Join(BSONObject resting, BSONObject march)
    {
        foreach (var group in troops)
        {
            if (march[group] is not { Count: > 0 } coming) continue;
            if (!resting.HasField(group)) resting.AddField(group, BSONObject.obj);
            foreach (var id in coming.keys)
                if (resting[group][id] is { } there) there.SetField("own", there["own"].n + coming[id]["own"].n);
                else resting[group].AddField(id, coming[id].Copy());
        }
        foreach (var field in new[] { "username", "nation", "vipPoints" }) resting.SetField(field, march[field]);
    }

    private BSONObject Find(string id)
    {
        if (world.Store.Find(Kind, id) is { } kept) return kept;
        if (id != "world" && GeographyTables.Capital(id) is null) throw new Refusal("verificationFailed");
        var places = GameSettings.All["RTSLocations"].keys;
        var arena = Row.Of(
            ("ctl", Row.Of(("uaid", id), ("arenaType", id == "world" ? "World" : "Nation"), ("version", 1))),
            ("cities", Row.Each(places, place => Row.Of(
                ("version", 1), ("cityType", place.Contains("rally") ? "rally" : "normal"),
                ("buffType", buffs[Sum(place) % buffs.Length]), ("buffNr", 5 + Sum(place) % 10), ("resLeft", 50_000), ("points", 10 + Sum(place) % 40),
                ("deployTotal", 0), ("memo", ""), ("marchData", BSONObject.obj), ("ownerInfo", BSONObject.obj), ("battleKeys", BSONObject.obj)))),
            ("players", BSONObject.obj));
        world.Store.Keep(Kind, id, arena);
        return arena;
    }

    private void Keep(string id, BSONObject arena)
    {
        arena["ctl"].SetField("version", arena["ctl"]["version"].n + 1);
        world.Store.Keep(Kind, id, arena);
    }

    private static int Sum(string name) => name.Sum(letter => letter);
}
