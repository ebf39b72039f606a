using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Who holds a city, and whose flag it bears.</summary>
internal sealed partial class Cities
{
    private const int HighestLevel = 10;

    private void Take(CityPlace place, BSONObject city, List<PlayerLine> conquerors, long at)
    {
        foreach (var holder in city.Must("ownerList3").list)
        {
            if (world.Players.Find(holder.str) is not { IsComputer: false, Id: var id }) continue;
            lost[id] = ([.. lost.GetValueOrDefault(id).Cities ?? [], place.Id], at);
        }
        if (place.IsCapital) strangers.CountCapitals();
        city.Set(("ownerList3", Row.List(conquerors.Select(player => player.Id))), ("ownerInfo3", Holder(conquerors[0])), ("occupyTime3", at), ("lv", 1));
    }

    /// <summary>The details that a city shows about its first holder, whose name and flag it bears.</summary>
    private BSONObject Holder(PlayerLine holder)
    {
        var face = Face(holder);
        return world.Brotherhoods.Lines([holder.Brotherhood]).FirstOrDefault() is { } own ? face.With(("brotherhoodNation", own.Nation)) : face;
    }

    /// <summary>
    /// Must be called when a player has a new name, nation or brotherhood. His cities and those for which he fights then show the change, and his cities count
    /// for his new brotherhood.
    /// </summary>
    internal void Introduce(Player player)
    {
        RaiseFlags(world.CityIndex.CitiesOf(player.Id));
        foreach (var (id, siege) in Sieges())
        {
            var city = Find(id);
            var fighter = city.Must("battleScore")[player.Id];
            // Writing each besieged city anew would hold up everybody whenever somebody joins a brotherhood.
            if (fighter is null && !siege.Must("armies").list.Any(army => army.Text("id") == player.Id)) continue;
            fighter?.SetField("data", Face(player));
            new Siege(world, CityPlace.All[id], city, siege).ShowWaiting();
            Keep(id, city);
        }
    }

    /// <summary>Must be called when a brotherhood has moved to a different nation. Its cities then count for that nation.</summary>
    internal void Introduce(Brotherhood brotherhood) => RaiseFlags(world.CityIndex.CitiesOfBrotherhood(brotherhood.Id));

    /// <summary>Updates the details that each of the cities shows about its first holder.</summary>
    private void RaiseFlags(List<string> cities)
    {
        foreach (var id in cities)
        {
            var city = Find(id);
            if (world.Players.Line(city.Must("ownerList3").list.FirstOrDefault().Text()) is not { } holder) continue;
            city.SetField("ownerInfo3", Holder(holder));
            Keep(id, city);
            if (CityPlace.All[id].IsCapital) strangers.CountCapitals();
        }
    }

    /// <summary>Raises the level of a city that was held against attackers, so that it is worth more to its holders.</summary>
    private static void Harden(BSONObject city)
    {
        if (city.Must("ownerList3").Count > 0) city.SetField("lv", Math.Min(city.Long("lv") + 1, HighestLevel));
    }

    /// <summary>Gives each city that is more than a mere town to computer players of its own nation.</summary>
    private void Settle()
    {
        world.Store.Keep("setting", Clock, Row.Of(("last", world.Now)));
        Strangers.Settle(world);
        strangers = new Strangers(world);
        foreach (var place in CityPlace.All.Values.Where(static place => place.IsGreat))
        {
            var city = Find(place.Id);
            Take(place, city, strangers.Natives(place), world.Now);
            Keep(place.Id, city);
        }
    }

    private static bool IsHeldBy(BSONObject city, string player) => city.Must("ownerList3").list.Any(owner => owner.str == player);

    /// <summary>Whether the player or a member of his brotherhood is among the city's holders.</summary>
    private bool IsHeldByFriends(BSONObject city, string player) =>
        IsHeldBy(city, player) || world.Players.Line(player)?.Brotherhood is { Length: > 0 } own && city.Must("ownerList3").list.Any(holder => world.Players.Line(holder.Text())?.Brotherhood == own);
}
