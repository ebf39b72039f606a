using System.Runtime.InteropServices;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What each minute brings: goods for those who hold places, and soldiers for computer players who have lost some.</summary>
internal sealed partial class WarMap
{
    private const long Whole = 1000;
    private const int BetweenPayments = 15;
    private const double Returning = 0.03;

    /// <summary>
    /// The computer players arm when somebody's army is worth more than <see cref="Feared"/> times as much as the largest of theirs. Each of them then makes
    /// his own army larger by the fraction <see cref="Armed"/> every minute.
    /// </summary>
    private const double Feared = 1.3, Armed = 0.08;

    private static readonly BSONObject settings = GameSettings.All.Must("RTSControl");

    /// <summary>Where each player is strongest, and how many soldiers he has there.</summary>
    private readonly Dictionary<string, (string Place, long Size)> posts = [];

    /// <summary>For each place, the computer players' garrisons that are being reinforced, including the new soldiers.</summary>
    private readonly Dictionary<string, List<Garrison>> returning = Ground.Places.ToDictionary(static place => place, static _ => new List<Garrison>());

    private void PassMinute()
    {
        nextMinute += Minute;
        foreach (var id in Ground.Cities)
        {
            var place = places[id];
            // A place can yield a fraction of an honor point, but only whole numbers of anything else.
            var part = place.Bonus == "honor" ? place.Left / settings.Must("honorBuffBase").n : place.Left / Whole / settings.Must("resBuffBase").n * Whole;
            if (part == 0 || place.Holder == "") continue;
            Unseen(place).Left -= part;
            seats[place.Holder].Earn(place.Bonus, part);
        }
        Reinforce();
        if ((time - Begun) / Minute % BetweenPayments == 0)
            foreach (var seat in seats.Values)
                if (!seat.IsComputer) Pay(seat);
    }

    /// <summary>
    /// Whether the computer players are arming. In a match, they do so when a player's army is far stronger than any of theirs, because he would otherwise have
    /// nobody to fear.
    /// </summary>
    private bool IsArming => IsMatch && LargestArmy(isComputer: false) > Feared * LargestArmy(isComputer: true);

    /// <summary>
    /// What the largest army is worth, either among the computer players or among all others. The computer players' fallen soldiers count, too, since they
    /// come back. Otherwise the computer players would arm just because somebody has beaten them.
    /// </summary>
    private long LargestArmy(bool isComputer) =>
        seats.Values.Where(seat => seat.IsComputer == isComputer).Select(seat => (Army(seat.Id) + seat.Fallen).Worth(Prices(seat.Id))).DefaultIfEmpty().Max();

    /// <summary>
    /// Gives computer players back some of their fallen soldiers, and new ones while they are arming. The soldiers appear where their owner is strongest, not
    /// counting places with a fight. If he has no troops in any other place, the soldiers appear at a rally point.
    /// </summary>
    private void Reinforce()
    {
        var isArming = IsArming;
        posts.Clear();
        foreach (var place in places.Values)
            if (place.Fight == "")
                foreach (var (owner, soldiers) in place.Troops)
                    if (soldiers.Size is var size && size > posts.GetValueOrDefault(owner).Size) posts[owner] = (place.Id, size);
        foreach (var seat in seats.Values)
        {
            if (!seat.IsComputer) continue;
            var back = seat.Fallen.Part(Returning);
            seat.Fallen -= back;
            if (isArming) back += (Army(seat.Id) + seat.Fallen).Part(Armed);
            if (back.IsEmpty) continue;
            var post = posts.GetValueOrDefault(seat.Id).Place ?? Ground.Rallies[Random.Shared.Next(Ground.Rallies.Length)];
            returning[post].Add(new(seat.Id, places[post].Of(seat.Id) + back));
        }
        foreach (var (id, soldiers) in returning)
        {
            if (soldiers.Count == 0) continue;
            var place = Unseen(places[id]);
            place.Troops = place.TroopsWith(CollectionsMarshal.AsSpan(soldiers));
            soldiers.Clear();
        }
    }

    /// <summary>Sends the player what he has earned, in whole numbers. Fractions are kept for the next payment.</summary>
    private void Pay(Seat seat)
    {
        if (world.Players.Find(seat.Id) is not { } player) return;
        var goods = BSONObject.obj;
        foreach (var kind in seat.Earned.keys.ToList())
        {
            var whole = seat.Earned.Long(kind) / Whole;
            if (whole == 0) continue;
            seat.Earned.SetField(kind, seat.Earned.Long(kind) % Whole);
            seat.Paid.SetField(kind, seat.Paid.Long(kind) + whole);
            if (kind == "honor") player.Honor += whole;
            else goods.AddField(kind, whole);
        }
        if (goods.Count > 0) player.Send(Row.Of(("hide", 1), ("fromPlaces", true), ("rewards", goods)));
    }
}
