using Quorvel.Client;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// What the player does on the battle map, and what it costs. The map is empty, because nobody could say from outside who has fallen there. But the war ends as it
/// always does: his soldiers come home, and he wins a prize.
/// </summary>
sealed partial class Bookkeeper
{
    private const string Rally = "rallywest";

    /// <summary>Cities that don't pay their holder.</summary>
    private static readonly string[] quiet = ["rome", "karakorum", "xian", "moscow"];

    private string arena;

    private void EnterMap()
    {
        if (arena is not null && server.World.Do(() => server.World.Store.Find("rounds", arena)?.Flag("ended") == false)) return;
        (arena, game.initRTSDataReceieved) = (null, false);
        game.r.initRTSData();
        if (!Await(() => game.initRTSDataReceieved)) return;
        if (client.UI.ctlRTSEntranceUI.arenaList.list.FirstOrDefault(static open => open.Text("arenaType") == "Match") is not { } match) return;
        game.activeUAID = null;
        game.joinArena(match.Text("uaid"), "Match");
        if (!Await(() => game.activeUAID is not null)) return;
        arena = game.activeUAID;
        server.World.Do(() =>
        {
            var map = server.World.Store.Find("rounds", arena).Copy();
            foreach (var place in map["places"].list) place.Set(("troops", BSONObject.obj), ("holder", ""), ("fight", ""));
            // The fallen would come back.
            foreach (var seat in map["seats"].list) seat.SetField("fallen", BSONObject.obj);
            server.World.Store.Keep("rounds", arena, map.Set(("marches", BSONObject.obj), ("nextMove", long.MaxValue)));
        });
    }

    /// <summary>Asks for the map as it is now.</summary>
    private void LookAtMap()
    {
        EnterMap();
        if (arena is null) return;
        game.activeUAID = arena;
        game.askForArena(arena);
        Await(() => game.rtsPollFinished);
    }

    private XSONObject Places => arena is null ? null : game.rtsArenaData[arena].At("player", "cities");

    private Goods MarchToMap()
    {
        game.activeUAID = arena;
        return arena is not null && game.deployTroops("camp", Rally, "normal", db["units"], Some()) ? [] : null;
    }

    private Goods MarchOnMap()
    {
        if (Places?[Rally].At("deployData", "units") is not { Count: > 0 } units) return null;
        var chosen = XSONObject.obj;
        foreach (var type in units.keys) chosen.AddField(type, dice.Next(units.Int(type, "own") + 1));
        return game.deployTroops(Rally, Any(quiet), "normal", units.deepClone(), chosen) ? [] : null;
    }

    private string March => Any((Places ?? XSONObject.obj).list.SelectMany(static place => place.At("marchData").Keys()).ToList());

    /// <summary>Pays for a march to arrive sooner.</summary>
    private Goods HurryMarch()
    {
        if (March is not { } march) return null;
        game.accelerateMarch(march, Any(["accelerate1", "accelerate2"]));
        return OrderPrice;
    }

    private Goods RecallMarch()
    {
        if (March is not { } march) return null;
        game.recallMarch(march);
        return [];
    }

    /// <summary>Pays for a place in his nation's war, which lasts three days.</summary>
    private Goods EnterLongWar()
    {
        var entrance = client.UI.ctlRTSEntranceUI;
        if (entrance.arenaList?.list.FirstOrDefault(open => open.Text("arenaType") == "Nation" && !entrance.playerArenas.HasField(open.Text("uaid"))) is not { } war) return null;
        game.joinArena(war.Text("uaid"), "Nation");
        return OrderPrice;
    }

    /// <summary>What the player has just paid for an order; null if he hasn't given one.</summary>
    private Goods OrderPrice => player["orders"].Count > ordersBefore
        ? new Goods() - Goods.OfPrice(player["orders"].list.Last()["takes"].ToBSONObject()) : null;

    /// <summary>While the player's machine sleeps, the war on the map ends.</summary>
    private void Sleep()
    {
        const int Long = 31 * 60_000;
        server.Now += Long;
        slept += Long;
        Pass(1);
    }
}
