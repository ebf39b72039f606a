using System.Runtime.InteropServices;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Lets the computer players of a round act one after another, so that the map never stands still.</summary>
internal sealed partial class WarMap
{
    /// <summary>
    /// How rarely computer players attack a person. Of every 3 of their attacks, at most one is aimed at somebody who has sent no soldiers for a while. Of every
    /// 40, at most one is aimed at somebody who is playing. People who hold more than <see cref="Enough"/> places are attacked more often.
    /// </summary>
    private const int AttacksOnIdle = 3, AttacksOnBusy = 40;
    private const long Idle = 3 * Minute;

    /// <summary>
    /// In the last minutes of a match, a clear leader has to defend his lead: this number replaces <see cref="AttacksOnBusy"/>, so he is attacked more often. A
    /// clear leader has at least <see cref="ClearLead"/> times as many points as anybody else.
    /// </summary>
    private const int AttacksOnLeader = 15;
    private const double ClearLead = 1.25;
    private const long Finish = 10 * Minute;

    /// <summary>
    /// With this many places, computer players are content: otherwise a few of them would soon hold everything, and nobody could win against them. People who
    /// hold more places are attacked more often.
    /// </summary>
    private const int Enough = 3;

    /// <summary>
    /// A computer player attacks if the soldiers whom he can send from a place are more than <see cref="Surely"/> times as strong as the enemy. If he has enough
    /// of them, he sends an army that is <see cref="Sent"/> times as strong. With the probability <see cref="Daring"/>, he attacks no matter how strong the enemy
    /// is.
    /// </summary>
    private const double Surely = 1.25, Sent = 1.6, Daring = 0.08;

    /// <summary>When this many computer players have found nothing to do, the next ones attack stronger enemies, too.</summary>
    private const int Patience = 8;

    /// <summary>How often computer players look for free places. They seldom do, so that some are left for people.</summary>
    private const double Greed = 0.15;

    /// <summary>
    /// In the long rounds, places with no more points than this are kept for newcomers. Computer players attack such a place only if its holder has more than
    /// <see cref="Enough"/> places.
    /// </summary>
    private const int Small = 1;

    private int spared;

    /// <summary>Gives each computer player a city. In the long rounds, cities with few points are given away last, so some are left for newcomers.</summary>
    public void Settle(IReadOnlyList<(Player Player, int Barrack, Corps Soldiers)> people)
    {
        var cities = Ground.Cities.OrderBy(id => !IsMatch && places[id].Points <= Small).ThenByDescending(id => places[id].Points + 3 * Random.Shared.NextDouble());
        foreach (var ((player, barrack, soldiers), id) in people.Zip(cities))
        {
            seats[player.Id] = new Seat(player.Id) { IsComputer = true, Brotherhood = player.Brotherhood, Barrack = barrack };
            Take(places[id], player.Id, soldiers);
        }
    }

    /// <summary>How many places each player holds, and the computer players in random order. Both are filled again for each move.</summary>
    private readonly Dictionary<string, int> held = [];
    private readonly List<(string Id, bool IsContent)> actors = [];

    private void Move()
    {
        nextMove = time + (IsMatch ? 10 * Second : Minute);
        held.Clear();
        foreach (var place in places.Values) held[place.Holder] = held.GetValueOrDefault(place.Holder) + 1;
        actors.Clear();
        foreach (var seat in seats.Values)
            if (seat.IsComputer) actors.Add((seat.Id, held.GetValueOrDefault(seat.Id) >= Enough));
        Random.Shared.Shuffle(CollectionsMarshal.AsSpan(actors));
        // Those who are content come last, and move their soldiers only when nobody else can do anything.
        var at = 0;
        foreach (var isContent in (ReadOnlySpan<bool>)[false, true])
            foreach (var actor in actors)
                if (actor.IsContent == isContent && Act(actor.Id, isContent, dares: at++ >= Patience || Random.Shared.NextDouble() < Daring)) return;
    }

    /// <summary>
    /// The computer player helps where he or a member of his brotherhood is attacked, takes a free place nearby, or attacks a place. Returns false if he can
    /// do nothing now.
    /// </summary>
    private bool Act(string actor, bool isContent, bool dares)
    {
        if (Post(actor) is not { } post) return false;
        var soldiers = post.Of(actor);
        var near = Array.ConvertAll(Ground.Neighbours(post.Id), id => places[id]);

        if (Array.Find(near, place => place.Holder != "" && AreFellows(actor, place.Holder) && IsThreatened(place)) is { } threatened) return Go(threatened, 0.5);
        if (isContent) return dares && places.Values.FirstOrDefault(place => place.Holder == actor && place != post) is { } other && Go(other, 0.3);
        if (Random.Shared.NextDouble() < Greed && Array.Find(near, IsLeft) is { } free) return Go(free, 0.5);

        var share = Ground.IsRally(post.Id) ? 1 : 0.8;
        var worth = soldiers.Worth(Prices(actor)) * share;
        var prey = near.Where(place => place.Holder != "" && !AreFellows(actor, place.Holder) && (dares || Worth(place) * Surely < worth) && !IsForNewcomers(place) && MayAttack(place.Holder))
            .MaxBy(place => place.Points * Random.Shared.NextDouble());
        if (prey is null) return false;
        spared = seats[prey.Holder].IsComputer ? spared + 1 : 0;
        if (!seats[prey.Holder].IsComputer) seats[prey.Holder].Attacked = time;
        return Go(prey, Math.Clamp(Sent * Worth(prey) / Math.Max(1, soldiers.Worth(Prices(actor))), 0.2, share));

        bool IsLeft(Place place) => place.Holder == "" && !IsForNewcomers(place) && !marches.Values.Any(march => march.Target == place.Id && march.Owner == actor);

        bool Go(Place target, double part)
        {
            SetOut(actor, post, target.Id, soldiers.Part(part));
            return true;
        }
    }

    private bool IsForNewcomers(Place place) => !IsMatch && place.Points <= Small && (place.Holder == "" || held.GetValueOrDefault(place.Holder) <= Enough);

    /// <summary>One of the places from which the player can send soldiers, usually one where he has many; null if there is none.</summary>
    private Place? Post(string owner)
    {
        var (post, best) = (default(Place), 0.0);
        foreach (var place in places.Values)
            if (place.Fight == "" && place.Of(owner).Size * Random.Shared.NextDouble() is var size && size > best) (post, best) = (place, size);
        return post;
    }

    private bool IsThreatened(Place place) =>
        place.Fight != "" || marches.Values.Any(march => march.Target == place.Id && !march.Retreats && !AreFellows(march.Owner, place.Holder));

    /// <summary>
    /// Whether computer players may attack the holder of a place. Players who hold no more than <see cref="Enough"/> places are mostly spared, and never
    /// attacked by two at once. A player who is away is attacked once an hour at most. In the last minutes of a match, a clear leader is attacked more often.
    /// </summary>
    private bool MayAttack(string holder)
    {
        if (seats[holder] is { IsComputer: true }) return true;
        var leads = IsMatch && Until - time <= Finish && Points(holder) >= ClearLead * seats.Keys.Where(other => other != holder).Max(Points);
        if (!leads && !IsWatched(holder) && seats[holder].Attacked + Hour > time) return false;
        var beyond = Math.Max(0, places.Values.Count(place => place.Holder == holder) - Enough);
        return spared >= (seats[holder].Ordered + Idle < time ? AttacksOnIdle : leads ? AttacksOnLeader : AttacksOnBusy) / (1 + beyond * beyond) - 1
            && marches.Values.Count(march => seats[march.Owner].IsComputer && !march.Retreats && places[march.Target].Holder == holder) <= beyond;
    }
}
