using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The computer players of a round: one after another they do something, so that the map never stands still.</summary>
internal sealed partial class WarMap
{
    private const int Neighbours = 8;

    /// <summary>Of so many attacks, one at most aims at a player.</summary>
    private const int AttacksForOne = 3;

    /// <summary>How much stronger than an enemy they want to be, and how often they don't care.</summary>
    private const double Surely = 1.25, Daring = 0.08;

    private int spared;

    /// <summary>They take a place each; those near the rally points are left to who comes later.</summary>
    public void Settle(IReadOnlyList<(Player Player, int Barrack, Corps Soldiers)> people)
    {
        var cities = Ground.Cities.OrderByDescending(id => places[id].Points + 3 * Random.Shared.NextDouble());
        foreach (var ((player, barrack, soldiers), id) in people.Zip(cities))
        {
            seats[player.Id] = new Seat(player.Id) { IsComputer = true, Brotherhood = player.Brotherhood, Barrack = barrack };
            Take(places[id], player.Id, soldiers);
        }
    }

    private void Move()
    {
        nextMove = time + (isMatch ? 10 * Second : Minute);
        var actors = seats.Values.Where(static seat => seat.IsComputer).ToArray();
        Random.Shared.Shuffle(actors);
        if (!Array.Exists(actors, actor => Act(actor.Id, Random.Shared.NextDouble() < Daring))) Array.Exists(actors, actor => Act(actor.Id, true));
    }

    private IEnumerable<Place> Posts(string owner) => places.Values.Where(place => !place.Of(owner).IsEmpty);

    /// <summary>He helps where he or a fellow is attacked, takes a free neighbour, or attacks one. False when he has to wait.</summary>
    private bool Act(string actor, bool dares)
    {
        if (Posts(actor).Where(static place => place.Fight == "").MaxBy(place => place.Of(actor).Size * Random.Shared.NextDouble()) is not { } post) return false;
        var soldiers = post.Of(actor);
        var near = Ground.Near(post.Id).Where(Ground.IsCity).Take(Neighbours).Select(id => places[id]).ToList();

        if (near.Find(place => place.Holder != "" && AreFellows(actor, place.Holder) && IsThreatened(place)) is { } threatened) return Go(threatened, 0.5);
        if (near.Find(place => place.Holder == "" && !marches.Values.Any(march => march.Target == place.Id && march.Owner == actor)) is { } free) return Go(free, 0.5);

        var share = Ground.IsRally(post.Id) ? 1 : 0.8;
        var worth = soldiers.Worth(Prices(actor)) * share;
        var prey = near.Where(place => place.Holder != "" && !AreFellows(actor, place.Holder) && (dares || place.Troops.Sum(Worth) * Surely < worth) && MayAttack(place.Holder))
            .MaxBy(place => place.Points * Random.Shared.NextDouble());
        if (prey is null) return false;
        spared = seats[prey.Holder].IsComputer ? spared + 1 : 0;
        if (!seats[prey.Holder].IsComputer) seats[prey.Holder].Attacked = time;
        return Go(prey, share);

        bool Go(Place target, double part)
        {
            SetOut(actor, post, target.Id, soldiers.Part(part));
            return true;
        }
    }

    private bool IsThreatened(Place place) =>
        place.Fight != "" || marches.Values.Any(march => march.Target == place.Id && !march.Retreats && !AreFellows(march.Owner, place.Holder));

    /// <summary>Players are spared for the most part, and never attacked by two at once; who is away is attacked once an hour.</summary>
    private bool MayAttack(string holder) => seats[holder] is { IsComputer: true } || spared >= AttacksForOne - 1
        && !marches.Values.Any(march => seats[march.Owner].IsComputer && !march.Retreats && places[march.Target].Holder == holder)
        && (IsWatched(holder) || seats[holder].Attacked + Hour <= time);
}
