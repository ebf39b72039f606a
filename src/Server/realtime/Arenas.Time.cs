/*
 * Catches an arena up with the clock when it is asked for, rather than by a timer. Advance first
 * carries out due arrivals and decisions in order of time, then pays yields, then may start a
 * raid, and stores the arena only if one of these happened. A raid only adds a march, which a
 * later pass through Due lets arrive.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What time brings: arrivals, decisions, the places' yields, and marches of computer players.</summary>
internal sealed partial class Arenas
{
    private const long Minute = 60_000;
    private const int MostMinutes = 24 * 60;

    /// <summary>The arena as it is now, everything done that was due.</summary>
    private BSONObject Advance(string id)
    {
        var arena = Find(id);
        var changed = false;
        // Due looks afresh after each act, so whatever an act adds takes its turn. Each act must
        // remove or postpone its march or fight, or this loop never ends.
        while (Due(arena) is { } act)
        {
            act();
            changed = true;
        }
        if (world.Now >= arena["paid"].n + Minute)
        {
            Yield(arena);
            changed = true;
        }
        // However late the call comes, only one raid begins; missed ones aren't made up.
        if (world.Now >= arena["nextRaid"].n)
        {
            Raid(id, arena);
            changed = true;
        }
        if (changed) Keep(id, arena);
        return arena;
    }

    /// <summary>The earliest arrival or decision whose time has come.</summary>
    private Action Due(BSONObject arena)
    {
        var march = arena["marches"].list.MinBy(march => march["channelMarchEnd"].n);
        var fight = arena["fights"].list.MinBy(fight => fight["until"].n);
        var (arrival, decision) = (march?["channelMarchEnd"].n ?? long.MaxValue, fight?["until"].n ?? long.MaxValue);
        if (Math.Min(arrival, decision) > world.Now) return null;
        // On a tie the arrival goes first, so those troops are there before the decision.
        return arrival <= decision ? () => Arrive(arena, march) : () => Decide(arena, fight);
    }

    /// <summary>Each minute a holder gets a small part of what his place still has.</summary>
    private void Yield(BSONObject arena)
    {
        var minutes = (world.Now - arena["paid"].n) / Minute;
        // Moves on by whole minutes, not to now: after 150 seconds, two minutes are paid and 30
        // seconds still count next time.
        arena.SetField("paid", arena["paid"].n + minutes * Minute);
        foreach (var city in arena["cities"].list)
        {
            var kind = city["buffType"].str;
            if (Array.IndexOf(yields, kind) > 4 || world.Players.Find(city["ownerInfo"]["uuid"]?.str) is not { IsComputer: false } holder) continue;
            var (left, part) = (city["resLeft"].n, GameSettings.All["RTSControl"][kind == "honor" ? "honorBuffBase" : "resBuffBase"].n);
            // The share shrinks with the stock: with 10,000 left and a part of 100, two minutes
            // give 100 + 99. Minutes beyond a day are lost, since "paid" has already passed them.
            for (var minute = 0; minute < Math.Min(minutes, MostMinutes); minute++) left -= left / part;
            var gained = city["resLeft"].n - left;
            if (gained == 0) continue;
            city.SetField("resLeft", left);
            if (kind == "honor") holder.Honor += gained;
            else holder.Send(Row.Of(("hide", 1), ("rewards", Row.Of((kind, gained)))));
        }
    }

    private void Raid(string id, BSONObject arena)
    {
        // Set before the early returns, so a raid that comes to nothing also waits three to six
        // minutes.
        arena.SetField("nextRaid", world.Now + Random.Shared.Next(3, 7) * Minute);
        var people = People(id);
        var targets = arena["cities"].keys.Where(place => !IsRally(place)).ToList();
        if (people.Count == 0) return;
        var (raider, target) = (world.Players.Find(people[Random.Shared.Next(people.Count)]), targets[Random.Shared.Next(targets.Count)]);
        if (arena["cities"][target]["ownerInfo"]["uuid"]?.str == raider.Id) return;
        var march = Signed(Row.Of(
            ("uaid", id), ("sourceCity", Home(arena, null)), ("targetCity", target), ("ucid", ""), ("umid", Guid.NewGuid().ToString()), ("owner", raider.Id),
            ("startTime", world.Now), ("channelMarchEnd", world.Now + MarchTime), ("units", Guards(arena, target))), raider);
        foreach (var type in Names.Units) march["units"][type].AddField("unitType", type);
        arena["marches"].AddField(march["umid"].str, march);
    }
}
