using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What the server tells clients about a round on the battle map.</summary>
internal sealed partial class WarMap
{
    /// <summary>Everything that this player may see: the places, the marches, and the soldiers that he and his brotherhood have in each place.</summary>
    public BSONObject Show(Player player)
    {
        var view = Row.Of(
            ("ctl", Row.Of(("uaid", Id), ("arenaType", Kind), ("version", Version), ("until", Until), ("strongest", StrongestGarrison))),
            ("cities", Row.Each(places.Keys, id => Face(places[id]))),
            ("player", Row.Of(
                // These never change, since the map's own version covers all changes.
                ("publicVersion", 1), ("privateVersion", 1),
                ("cities", Row.Each(places.Keys, id => Row.Of(("deployData", Show(player.Id, places[id].Of(player.Id))), ("marchData", BSONObject.obj)))))));
        foreach (var place in places.Values)
            if (place.Bonus == "weapon") view.Must("player").Must("cities").Must(place.Id).AddField("weaponAvailableUntil", ArmedFor(place, player.Id));
        var hasFellows = player.Brotherhood != "";
        if (hasFellows)
            view.AddField("brotherhood", Row.Of(("version", 1), ("cities", Row.Each(places.Keys, id => Row.Of(
                ("deployData", Row.Each(places[id].Troops.Select(static troops => troops.Owner).Where(owner => IsFellow(player.Id, owner)), owner => Show(owner, places[id].Of(owner)))),
                ("marchData", BSONObject.obj), ("marchChannels", BSONObject.obj))))));
        foreach (var march in marches.Values)
            (march.Owner == player.Id ? view.Must("player") : hasFellows && IsFellow(player.Id, march.Owner) ? view.Must("brotherhood") : view)
                .Must("cities").Must(march.Target).Must("marchData").AddField(march.Id, Show(march, isKnown: AreFellows(player.Id, march.Owner)));
        return view;
    }

    /// <summary>Whether the two are different players of the same brotherhood.</summary>
    public bool IsFellow(string player, string other) => player != other && AreFellows(player, other);

    /// <summary>What everybody sees of a place; marches are reported separately.</summary>
    public BSONObject Face(Place place)
    {
        var face = Row.Of(
            ("version", place.Version), ("cityType", Ground.IsRally(place.Id) ? "rally" : "normal"), ("buffType", place.Bonus), ("buffNr", place.Percent),
            ("resLeft", place.Stock), ("points", place.Points), ("deployTotal", place.Guard), ("memo", place.Memo), ("marchData", BSONObject.obj),
            ("ownerInfo", Owner(place)), ("battleKeys", BSONObject.obj), ("fight", place.Fight));
        if (place.Struck > 0) face.AddField("strike", Row.Of(("at", place.Struck), ("username", world.Players.Find(place.Striker)?.Name ?? "")));
        if (place.Fight != "")
            foreach (var troops in place.Troops.Where(troops => !AreFellows(troops.Owner, place.Attacker)))
                face.Must("battleKeys").AddField($"{place.Attacker}:{troops.Owner}", Row.Of(("p1", Side(place.Attacker)), ("p2", Side(troops.Owner))));
        return face;
    }

    /// <summary>An army as clients read it, or {} if there are no soldiers.</summary>
    public BSONObject Show(string owner, Corps soldiers) => soldiers.IsEmpty ? BSONObject.obj : Signed(owner, Row.Of(("units", Units(owner, soldiers, isKnown: true))));

    /// <param name="isKnown">Whether the army may be seen in full. Strangers see how many soldiers it has, but not how strong they are.</param>
    public BSONObject Show(March march, bool isKnown) => Signed(march.Owner, Row.Of(
        ("uaid", Id), ("umid", march.Id), ("ucid", march.Channel), ("sourceCity", march.Source), ("targetCity", march.Target),
        ("startTime", march.Begin), ("originalMarchEnd", march.End), ("channelMarchEnd", march.End), ("units", Units(march.Owner, march.Soldiers, isKnown)),
        ("retreats", march.Retreats), (march.Helped ? "fallenHelpers" : "fallen", isKnown ? march.Fallen?.Copy() : null), ("held", march.Held)));

    /// <summary>The time at which the place's weapon is ready, if the player holds the place; otherwise 0.</summary>
    public static long ArmedFor(Place place, string player) => place.Holder == player ? place.Armed : 0;

    /// <summary>The soldiers, listed under the names of their current phases, such as "Galley".</summary>
    private BSONObject Units(string owner, Corps soldiers, bool isKnown)
    {
        var (types, units) = (Soldiers(owner), BSONObject.obj);
        for (var type = 0; type < Names.Units.Length; type++)
        {
            if (soldiers[type] == 0) continue;
            var (name, unit) = (Names.Units[type], types.Must(Names.Units[type]));
            var phases = Names.PhasesOf(name);
            var phase = (int)Math.Clamp(unit.Long("unitPhase"), 1, phases.Length);
            var shown = Row.Of(("unitType", name), ("unitPhase", phase), ("own", soldiers[type]));
            if (isKnown) foreach (var stat in Names.Stats.Prepend("star")) shown.AddField(stat, unit.Long(stat));
            units.AddField(phases[phase - 1], shown);
        }
        return units;
    }

    private BSONObject Signed(string owner, BSONObject troops)
    {
        var player = world.Players.Of(owner);
        troops.With(("username", player.Name), ("nation", player.Nation), ("vipPoints", VipPoints(player)));
        return world.Brotherhoods.Badge(player.Brotherhood) is { } badge
            ? troops.With(("brotherhoodName", badge.Text("brotherhoodName")), ("brotherhoodIcon", badge.Text("brotherhoodIcon"))) : troops;
    }

    private BSONObject Owner(Place place)
    {
        if (place.Holder == "" || world.Players.Find(place.Holder) is not { } player) return BSONObject.obj;
        // Who fights whom depends on the brotherhood in a player's seat on the map. Devices must get that brotherhood, or they might take a fellow for an
        // enemy. The place may also be given as it was before a change. Its holder at that time may have left the map, and then has no seat.
        var brotherhood = seats.GetValueOrDefault(player.Id)?.Brotherhood ?? "";
        var owner = Row.Of(("uuid", player.Id), ("username", player.Name), ("nation", player.Nation), ("ubid", brotherhood), ("occupiedSince", place.Since));
        return world.Brotherhoods.Badge(brotherhood) is { } badge ? owner.With(("brotherhood", badge)) : owner;
    }

    private BSONObject Side(string id) => world.Players.Find(id) is { } player
        ? Row.Of(("nation", player.Nation), ("username", player.Name), ("vipPoints", VipPoints(player))) : BSONObject.obj;

    private static long VipPoints(Player player) => player["playerInfo"].Long("vip", "currentPoints");
}
