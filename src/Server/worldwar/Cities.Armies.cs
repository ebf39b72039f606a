using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The soldiers whom players send to cities.</summary>
internal sealed partial class Cities
{
    private const string Alarm = "siege";
    private const long March = 45_000;
    private const int MostIllusions = 5;

    /// <summary>
    /// Sends an army to a city whose daily window is open: to attack it or, if the player holds it, to defend it. If all of its soldiers have fallen at home
    /// since the player ordered the march, the order is refused, so he gets the price back.
    /// </summary>
    /// <param name="ordered">When the player paid for the army's march. Null if his client has no orders, because it doesn't report this.</param>
    public void Deploy(Player player, string id, BSONObject sent, long illusions, long? ordered)
    {
        Advance();
        var paid = player.Paid(Front.Cities);
        var soldiers = player.March(Front.Cities, Corps.Of(sent)).Records();
        // A client without orders may send the same army a second time.
        if (soldiers.Count == 0 && ordered is null) return;
        if (soldiers.Count == 0 || !CityPlace.All.TryGetValue(id, out var place) || !place.IsOpen(world.Now) || player.Brotherhood == "")
            throw new Refusal("verificationFailed");
        illusions = Math.Clamp(illusions, 0, MostIllusions);
        if (!Till.Prices(player, ordered ?? world.Now, till => till.March(id, soldiers, illusions, isOrdered: ordered is not null)).Any(price => Till.Covers(paid, price))) throw Refusal.To(player, "an army that hasn't paid its way");

        // The hour at which a city opens may change with an update. A siege that began before the change still ends at its old time.
        var (city, opening) = (Find(id), world.Store.Find(Siege.Kind, id)?.Long("opens") ?? place.LastOpening(world.Now));
        var (siege, record) = Besiege(place, city, opening);
        if (IsHeldBy(city, player.Id)) siege.Help(player, soldiers, illusions);
        else
        {
            siege.Wait(player, soldiers, illusions, Math.Min(world.Now + March, opening + place.Window - 1), paid);
            // The holders hear of the attack with their next heartbeat, and can still send help.
            foreach (var holder in city.Must("ownerList3").list) if (world.Players.Find(holder.Text()) is { IsComputer: false } owner) owner.Tell(Alarm, new BSONObject(1));
        }
        Keep(id, city);
        world.Store.Keep(Siege.Kind, id, record);
    }

    /// <summary>
    /// Each player's soldiers who defend cities or wait to attack one, by his id. This reads all sieges, and there may be hundreds, so call it only once for
    /// several players.
    /// </summary>
    public Dictionary<string, Corps> Armies(IEnumerable<string> players)
    {
        var armies = players.ToDictionary(static player => player, static _ => default(Corps));
        foreach (var (_, player, units) in AllArmies())
            if (armies.TryGetValue(player, out var sum)) armies[player] = sum + Corps.Of(units);
        return armies;
    }

    /// <summary>For each city, the soldiers whom the player has there, in the form in which his own screens show them.</summary>
    public BSONObject ArmiesOf(Player player)
    {
        var armies = BSONObject.obj;
        foreach (var city in AllArmies().Where(army => army.Player == player.Id).GroupBy(static army => army.City, static army => Corps.Of(army.Units)))
            if (city.Aggregate(static (sum, more) => sum + more) is { IsEmpty: false } soldiers) armies.AddField(city.Key, Troops.Shown(player, soldiers));
        return armies;
    }

    private IEnumerable<(string City, string Player, BSONObject? Units)> AllArmies() =>
        from id in world.Store.Ids(Siege.Kind)
        let siege = world.Store.Find(Siege.Kind, id)
        where siege is not null
        from army in siege.Must("helpers").list.Concat(siege.Must("armies").list)
        select (id, army.Text("id"), army["units"]);
}
