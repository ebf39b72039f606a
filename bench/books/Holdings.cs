using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Bench;

/// <summary>Adds up everything that a player has, wherever it is.</summary>
static class Holdings
{
    /// <summary>What is in a player's own record: goods, the soldiers in his camp, and prizes that he hasn't taken yet.</summary>
    /// <param name="section">Returns a section of his record, as his device or the server has it.</param>
    public static Goods Of(Func<string, BSONObject> section)
    {
        var (info, units, items) = (section("playerInfo"), section("units"), section("items"));
        var king = info["king"];
        var goods = new Goods(("gem", info.Long("gem")), ("broCoin", info.Long("broCoin")), ("honor", section("battles").Long("gloryMedals")), ("soldiers", Soldiers(units)), ("lent soldiers", units.Long("broArmy", "own")))
            + new Goods(Names.Resources.Select(store => (store, info.Long(store, "curPoints")))) + new Goods(items.keys.Select(item => (item, items.Long(item, "count"))))
            + new Goods(Names.Qualities.Select(quality => ("sceptre" + quality, king.Long("sceptre" + quality))))
            + Goods.Listed(info["items"]) + Goods.Listed(king["policyItems"]) + Goods.Listed(king["equipmentItems"]) + Goods.OfPrizes(section("bet")["prizes"]);
        foreach (var scrolls in new[] { section("scrolls"), section("compoundScrolls") })
            goods += new Goods(scrolls.keys.Select(scroll => (scroll, scrolls.Long(scroll, "lv1Count"))));
        var letters = section("interact")["messages"].list.Where(static letter => !letter.Flag("rewardClaimed"));
        // The server may still have a letter whose prize the device has taken, or the device one that the server has removed from the full mailbox.
        if (section("mail") is { } mail)
            letters = letters.Concat(mail["paid"]?.list ?? []).Concat(mail["messages"]?.list ?? []).DistinctBy(static letter => letter.Text("umid")).Where(letter => !info["syncKeys"].HasField(letter.Text("umid")));
        foreach (var letter in letters) goods += Goods.Listed(letter["rewards"]);
        return goods;
    }

    /// <summary>The soldiers whom the server has outside of the player's camp: at the world's cities, on battle maps, and on their way.</summary>
    public static long Away(World world, string id)
    {
        var (store, own) = (world.Store, world.Players.Find(id));
        var sieges = store.Ids("siege").Select(city => store.Find("siege", city)).SelectMany(static siege => siege["armies"].list.Concat(siege["helpers"].list)).Where(army => army.Text("id") == id);
        var maps = store.Ids("rounds").Select(round => store.Find("rounds", round)).Where(static round => !round.Flag("ended")).ToList();
        var marches = maps.SelectMany(static map => map["marches"].list).Where(march => march.Text("owner") == id);
        // Soldiers come home with a message that deducts a negative number of them.
        var messages = own.SectionOrNull("mail")?["messages"]?.list ?? [];
        return sieges.Sum(static army => Soldiers(army["units"])) + maps.SelectMany(static map => map["places"].list).Sum(place => Soldiers(place["troops"][id]))
            + marches.Sum(static march => Soldiers(march["soldiers"])) + (own.SectionOrNull("away")?.list.Sum(static front => Soldiers(front["units"])) ?? 0)
            - messages.Sum(static message => Soldiers(message["reduceData"]?["units"]));
    }

    /// <summary>The number of soldiers in a record, which lists them either as {type: number} or as {type: {"own": number}}.</summary>
    public static long Soldiers(BSONObject units) => Names.Units.Sum(type => units?[type] is { IsObject: true } ? units.Long(type, "own") : units.Long(type));
}
