/*
 * Moves soldiers between the places of an arena, whose state is one tree with cities, troops,
 * marches and fights. Deploy checks an order and takes the soldiers from the camp or from a place;
 * those from the camp go straight to Rest, the others wait under marches. Arrive takes a march off
 * that list and either lets its troops rest or opens a fight, which Decide settles through
 * Battlefield. Neither of these two checks the clock or calls Keep itself, so the caller must pick
 * the moment and save the arena.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Marches, and the fights where they end.</summary>
internal sealed partial class Arenas
{
    private const string Camp = "camp";
    /// <summary>
    /// Both are in the unit of world.Now: a march sent at 1,000,000 ends at 1,100,000, and a fight
    /// that it starts lasts until 1,160,000.
    /// </summary>
    private const long MarchTime = 100_000, FightTime = 60_000;

    private static readonly string[] troopKinds = ["units", "special", "general"];

    /// <summary>Troops from the camp land at a rally point at once; all others march.</summary>
    public BSONObject Deploy(Player player, BSONObject order)
    {
        var id = order["uaid"]?.str ?? "";
        var arena = Advance(id);
        var (source, target) = (order["sourceCity"]?.str ?? "", order["targetCity"]?.str ?? "");
        if (!arena["players"].HasField(player.Id) || !arena["cities"].HasField(target)) throw new Refusal("verificationFailed");

        // The order is copied because Signed writes into the tree that it gets.
        var march = Signed(order.Copy(), player).With(("umid", Guid.NewGuid().ToString()), ("startTime", world.Now), ("channelMarchEnd", world.Now + MarchTime));
        if (source == Camp)
        {
            if (!IsRally(target)) throw new Refusal("verificationFailed");
            TakeFromCamp(player, order["units"]);
            Rest(arena, target, player.Id, march);
        }
        else
        {
            // If nothing of the player rests at the source, null is passed on, which counts as
            // zero soldiers and refuses the order.
            TakeFromPlace(arena["troops"][source]?[player.Id]?["units"], order["units"]);
            arena["marches"].AddField(march["umid"].str, march.Copy().With(("owner", player.Id)));
        }
        Keep(id, arena);
        Moved(player, id, march);
        return march;
    }

    /// <summary>All or nothing. Soldiers stand under their own names here, and under their types in the camp.</summary>
    private static void TakeFromCamp(Player player, BSONObject wanted)
    {
        foreach (var name in Named(wanted))
        {
            var (type, count) = (wanted[name]["unitType"]?.str ?? name, wanted[name]["own"]?.n ?? 0);
            // March returns what really left the camp, so an order for 20 that yields only 15 is
            // refused. A count below one is refused before March is called.
            if (count < 1 || player.March(Front.Arenas, Row.Of((type, wanted[name])))[type]?["own"].n != count) throw new Refusal("verificationFailed");
        }
    }

    private static void TakeFromPlace(BSONObject resting, BSONObject wanted)
    {
        foreach (var name in Named(wanted))
        {
            var count = wanted[name]["own"]?.n ?? 0;
            // With 30 soldiers resting, an order for 10 leaves 20, one for 30 removes the name,
            // and one for 31 is refused.
            if (count < 1 || (resting?[name]?["own"].n ?? 0) < count) throw new Refusal("verificationFailed");
            if (resting[name]["own"].n == count) resting.RemoveField(name);
            else resting[name].SetField("own", resting[name]["own"].n - count);
        }
    }

    private static IEnumerable<string> Named(BSONObject units) => units is { Count: > 0 } ? units.keys.ToList() : throw new Refusal("verificationFailed");

    /// <summary>Into a free place or a fellow's, troops move at once; for any other they fight.</summary>
    private void Arrive(BSONObject arena, BSONObject march)
    {
        arena["marches"].RemoveField(march["umid"].str);
        var (place, owner) = (march["targetCity"].str, march["owner"].str);
        var city = arena["cities"][place];
        var holder = city["ownerInfo"]["uuid"]?.str;
        if (world.Players.Find(owner) is not { } player) return;
        // The first to reach a free place becomes its holder before his troops rest there. Rally
        // points are left without a holder here, so anybody's troops can rest at them.
        if (holder is null && !IsRally(place)) Hold(arena, place, player);
        if (holder is null || holder == owner || AreFellows(player, holder)) Rest(arena, place, owner, march);
        else
        {
            // The attacker comes first in the key, so a counterattack between the same two players
            // has a different one.
            var key = $"{owner}:{holder}";
            if (city["battleKeys"].HasField(key))
            {
                // The second wave waits at home until the first has fought.
                Rest(arena, Home(arena, march), owner, march);
                return;
            }
            city["battleKeys"].AddField(key, Row.Of(("p1", Side(player)), ("p2", Side(world.Players.Find(holder)))));
            // The place is part of the name because the same pair may fight at several places at
            // once. The march is stored in the fight, since it has already left the list of
            // marches.
            arena["fights"].SetField(key + " " + place, Row.Of(
                ("until", march["channelMarchEnd"].n + FightTime), ("place", place), ("key", key), ("holder", holder), ("march", march)));
        }
    }

    private void Decide(BSONObject arena, BSONObject fight)
    {
        var (place, key, march) = (fight["place"].str, fight["key"].str, fight["march"]);
        arena["fights"].RemoveField(key + " " + place);
        arena["cities"][place]["battleKeys"].RemoveField(key);
        // The fight is already off both lists here, so if either player is gone it ends without a
        // result and the attacking troops come to rest nowhere.
        if (world.Players.Find(march["owner"].str) is not { } attacker || world.Players.Find(fight["holder"].str) is not { } holder) return;

        // Only the holder's own troops defend; those of his fellows at the place take no part, but
        // have to leave with him if he loses.
        var defence = arena["troops"][place]?[holder.Id];
        var record = Opponent.Of(world, holder);
        // Rest stores nothing for computer players, so their guards are made anew for each fight
        // and losses don't carry over.
        record.SetField("units", Types(defence?["units"] ?? (holder.IsComputer ? Guards(arena, place) : null)));
        var report = Battlefield.Fight(world, attacker, record, "realTime", holder.Id, BSONObject.obj, Types(march["units"]));
        Fall(march["units"], report["unitsLost"]);
        Fall(defence?["units"], report["defenderUnitsLost"]);

        // Even without a star, the attack succeeds if the defending army is worth nothing, as at a
        // place that its holder left empty.
        var won = report["stars"].n > 0 || Troops.Value(record["units"]) == 0;
        if (won)
        {
            // Whoever defended the place draws back to a rally point.
            foreach (var (owner, troops) in Resting(arena, place).ToList()) Rest(arena, Home(arena, null), owner, troops);
            // This must follow the retreat, which reads the troops from here, and precede the
            // attacker's Rest below, whose soldiers would otherwise be wiped out too.
            arena["troops"].SetField(place, BSONObject.obj);
            Hold(arena, place, attacker);
        }
        Rest(arena, won ? place : Home(arena, march), attacker.Id, march);
    }

    /// <summary>Where troops go that can't stay: back where they came from, or to the first rally point.</summary>
    private static string Home(BSONObject arena, BSONObject march) =>
        march?["sourceCity"]?.str is { } source && arena["cities"].HasField(source) ? source : arena["cities"].keys.First(IsRally);

    /// <summary>Joins troops with those that the owner has there. Computer players have as many as a place needs.</summary>
    private void Rest(BSONObject arena, string place, string owner, BSONObject coming)
    {
        if (world.Players.Find(owner) is not { IsComputer: false } player) return;
        if (!arena["troops"].HasField(place)) arena["troops"].AddField(place, BSONObject.obj);
        if (!arena["troops"][place].HasField(owner)) arena["troops"][place].AddField(owner, BSONObject.obj);
        // Signing the stored entry itself refreshes the owner's name, nation and points whenever
        // more of his troops come in.
        var resting = Signed(arena["troops"][place][owner], player);
        foreach (var kind in troopKinds)
        {
            if (coming[kind] is not { Count: > 0 } group) continue;
            if (!resting.HasField(kind)) resting.AddField(kind, BSONObject.obj);
            // Counts of the same name are added up, so 5 joining 12 make 17. A new name gets a
            // copy, so that later losses here don't change the march.
            foreach (var name in group.keys)
                if (resting[kind][name] is { } there) there.SetField("own", there["own"].n + group[name]["own"].n);
                else resting[kind].AddField(name, group[name].Copy());
        }
    }

    private BSONObject Signed(BSONObject troops, Player player)
    {
        foreach (var (name, value) in new[] { ("username", player.Name), ("nation", player.Nation) }) troops.SetField(name, value);
        troops.SetField("vipPoints", Points(player));
        if (world.Brotherhoods.Badge(player.Brotherhood) is { } badge)
            foreach (var name in badge.keys) troops.SetField(name, badge[name]);
        return troops;
    }

    private static BSONObject Side(Player player) => Row.Of(("nation", player.Nation), ("username", player.Name), ("vipPoints", Points(player)));

    private static long Points(Player player) => player["playerInfo"]["vip"]?["currentPoints"]?.n ?? 0;

    /// <summary>
    /// The cast comes before the division, which drops the remainder: 7 points give Make(3, 70).
    /// </summary>
    private static BSONObject Guards(BSONObject arena, string place) =>
        Troops.Make(1 + (int)arena["cities"][place]["points"].n / 3, 10 * arena["cities"][place]["points"].n);

    /// <summary>Soldiers by name as an army by type.</summary>
    private static BSONObject Types(BSONObject units)
    {
        var types = BSONObject.obj;
        // Battlefield knows soldiers by type, so a name without a unitType must itself be the
        // type.
        foreach (var name in units?.keys ?? BSONObject.obj.keys) types.SetField(units[name]["unitType"]?.str ?? name, units[name]);
        return Troops.Whole(types);
    }

    private static void Fall(BSONObject units, BSONObject lost)
    {
        foreach (var name in units?.keys.ToList() ?? [])
        {
            // Losses are reported by type but subtracted by name: 10 soldiers with 4 lost leave 6,
            // and a name with none left is removed.
            var left = units[name]["own"].n - (lost[units[name]["unitType"]?.str ?? name]?.n ?? 0);
            if (left > 0) units[name].SetField("own", left);
            else units.RemoveField(name);
        }
    }
}
