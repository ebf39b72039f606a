using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;
using static Quorvel.Client.Spans;

namespace Quorvel.Bench;

/// <summary>What the player does on the battle maps, and what happens to him there.</summary>
sealed partial class Bookkeeper
{
    private const string Rally = "rallywest", Armory = "moscow";

    /// <summary>The war in which the player gives his next order.</summary>
    private string arena;

    /// <summary>The wars in which the player takes part.</summary>
    private List<string> Wars => server.World.Do(() => server.World.Players.Find(Id).SectionOrNull("wars").Keys("arenas")
        .Where(id => server.World.Store.Find("rounds", id) is { } map && !map.Flag("ended") && map.Long("until") > Now).ToList());

    /// <summary>The map of the chosen war, as the server has stored it; null if that war is over.</summary>
    private BSONObject Map => server.World.Do(() => arena is not null && Wars.Contains(arena) ? server.World.Store.Find("rounds", arena).Copy() : null);

    /// <summary>Chooses one of the player's wars. If there is none, he begins a quick one.</summary>
    private void EnterMap()
    {
        if (Wars.Count == 0)
        {
            game.initRTSDataReceieved = false;
            game.r.initRTSData();
            if (!Await(() => game.initRTSDataReceieved)) return;
            if (client.UI.ctlRTSEntranceUI.arenaList.list.FirstOrDefault(static open => open.Text("arenaType") == "Match") is not { } match) return;
            game.joinArena(match.Text("uaid"), "Match");
            Await(() => Wars.Count > 0 && !client.UI.waiting);
        }
        arena = Any(Wars);
    }

    private Goods LookAtMap()
    {
        if (arena is null || client.UI.RTSUI.Active) return null;
        (client.UI.enterRTSUAID, client.UI.enterRTSSignal, game.activeUAID) = (arena, true, arena);
        return [];
    }

    private void LeaveMap()
    {
        client.Until(() => !client.UI.waiting, 60);
        if (!client.UI.RTSUI.Active) return;
        client.UI.exitRTSSignal = true;
        client.Until(() => client.UI is { waiting: false, RTSUI.Active: false }, 30);
    }

    /// <summary>Gives the player a city with a weapon, if nobody has soldiers there.</summary>
    private void FindWeapon()
    {
        EnterMap();
        Change(map =>
        {
            if (map["places"][Armory] is var armory && (armory["troops"].Count == 0 || armory.Text("holder") == Id)) armory.Set(("holder", Id), ("armed", 0));
        });
    }

    /// <summary>The places where the player has soldiers.</summary>
    private List<string> Posts(BSONObject map) => [.. map.Keys("places").Where(place => map["places"][place]["troops"].HasField(Id))];

    private string March => Map is { } map ? Any(map.Keys("marches").Where(march => map["marches"][march].Text("owner") == Id).ToList()) : null;

    private Goods MarchToMap() => OnMap(() => game.deployTroops("camp", Rally, "normal", db["units"], Some(db["units"])) ? [] : null);

    private Goods MarchOnMap()
    {
        if (Map is not { } map || Any(Posts(map)) is not { } post) return null;
        var there = db["units"].deepClone();
        foreach (var type in Names.Units) there[type].SetField("own", map.Long("places", post, "troops", Id, type));
        return OnMap(() => game.deployTroops(post, Any(map["places"].keys), "normal", there, Some(there)) ? [] : null);
    }

    /// <summary>Pays for a march to arrive sooner.</summary>
    private Goods HurryMarch() => March is not { } march ? null : OnMap(() =>
    {
        game.accelerateMarch(march, Any(["accelerate1", "accelerate2"]));
        return OrderPrice;
    });

    private Goods RecallMarch() => March is not { } march ? null : OnMap(() =>
    {
        game.recallMarch(march);
        return [];
    });

    private Goods Strike()
    {
        if (Map is not { } map) return null;
        game.r.rtsStrike(Row.Of(("uaid", arena), ("targetCity", Any(map["places"].keys))));
        return [];
    }

    /// <summary>
    /// Pays for a place in the world's war or in his nation's, which last three days. However often he tries, he pays only once, so the price is entered when he has
    /// the place.
    /// </summary>
    private Goods EnterLongWar()
    {
        var entrance = client.UI.ctlRTSEntranceUI;
        // While the player looks at a map, or while it opens, he can't press anything in his city.
        if (game.activeUAID is not null || entrance.arenaList?.list.FirstOrDefault(open => open.Text("arenaType") != "Match" && !entrance.playerArenas.HasField(open.Text("uaid"))) is not { } war) return null;
        var (id, kind) = (war.Text("uaid"), war.Text("arenaType"));
        if (!longWars.ContainsKey(id)) fees[id] = Goods.OfPrice(new ArenaTerms(game, kind).price.ToBSONObject());
        game.joinArena(id, kind);
        return OrderPrice is null ? null : [];
    }

    /// <summary>What the player has just paid for an order; null if he hasn't given one.</summary>
    private Goods OrderPrice => player["orders"].Count > ordersBefore
        ? new Goods() - Goods.OfPrice(player["orders"].list.Last()["takes"].ToBSONObject()) : null;

    /// <summary>
    /// While the player's machine sleeps, armies arrive and fight, cities close, or a war on a map ends. He never sleeps long after the end of a war, because its
    /// record is deleted an hour later.
    /// </summary>
    private void Sleep()
    {
        var ends = server.World.Do(() => Wars.ConvertAll(war => server.World.Store.Find("rounds", war).Long("until") - Now + Minute));
        Sleep(Math.Min(Any([Minute, 5 * Minute, 130 * Minute, long.MaxValue]), ends.DefaultIfEmpty(130 * Minute).Min()));
    }

    private void Sleep(long time)
    {
        server.Now += time;
        slept += time;
        // Somebody looks at the wars, so the server carries out what has happened there.
        president.Beat("");
        president.Ask("ServiceRTSOperation", "\"cmd\":\"getAvailableArenaList\"");
        EnterWars();
        Pass(1);
    }

    /// <summary>A computer player attacks one of the places where the player has soldiers, or strikes it with a weapon.</summary>
    private void AttackOnMap() => Change(map =>
    {
        if (Any(Posts(map).Where(static place => !UIEngine.isRallyPoint(place)).ToList()) is not { } post) return;
        var (rival, soon) = (Any(map["seats"].keys.Where(seat => map["seats"][seat].Flag("computer")).ToList()), Now + 500);
        if (dice.Next(3) == 0) map["places"][post].Set(("struck", Now), ("striker", rival), ("hit", soon));
        else map["marches"].SetField(Guid.NewGuid().ToString(), Row.Of(
            ("owner", rival), ("source", post), ("target", post), ("soldiers", Row.Of(("lightInfantry", Any([5, 100, 3000])))), ("begin", Now), ("end", soon)));
    });

    private void Change(Action<BSONObject> change) => server.World.Do(() =>
    {
        if (Map is not { } map) return;
        change(map);
        server.World.Store.Keep("rounds", arena, map);
    });

    private Goods OnMap(Func<Goods> order)
    {
        if (arena is null) return null;
        (game.activeUAID, var shown) = (arena, game.activeUAID);
        var price = order();
        game.activeUAID = shown;
        return price;
    }
}
