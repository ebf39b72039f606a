using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What players get by mail when the time for attacks on a city ends.</summary>
internal sealed partial class Cities
{
    /// <summary>The cities that each player has lost, and when the last of them fell. He gets a single message about all of them.</summary>
    private readonly Dictionary<string, (List<string> Cities, long At)> lost = [];

    /// <summary>
    /// Sends the prizes to those who have fought for a city. Players who have lost soldiers there get a message even if they have won no prize.
    /// </summary>
    /// <param name="garrison">What is left of the garrison.</param>
    private void PayFighters(CityPlace place, Siege siege, BSONObject scores, long at, bool falls, BSONObject? garrison)
    {
        foreach (var id in scores.keys.Union(siege.Losers))
        {
            if (world.Players.Find(id) is not { IsComputer: false } player) continue;
            var letter = Row.Of(("msgType", "CityRankRewards"), ("ucid", place.Id), ("fallen", falls ? 1 : 0), ("soldiersFallen", siege.LostBy(id)));
            if (scores[id] is { } fighter) letter.AddField("rewards", Prize(fighter));
            if (!falls && garrison is not null) letter.AddField("garrison", garrison.Copy());
            player.Send(letter, at);
        }
    }

    /// <summary>The prize for a fighter's points. Devices calculate it in the same way for the list of the city's fighters.</summary>
    private static BSONObject Prize(BSONObject fighter)
    {
        var (settings, palace) = (CityPlace.Settings, "th" + Math.Max(1, fighter.Long("data", "palaceLv")));
        var money = Part("moneyValueRatio", "MaxValue");
        return Row.Of(
            ("money", money), ("material", Part("materialValueRatio", "MaxValue")), ("timeSand", Part("tsValueRatio", "MaxTS")), ("civilizationRes", Part("civResValueRatio", null)),
            ("chest", Math.Max(1, Round.ToLong((float)money / settings.Must(palace + "BoxValue").n))));

        long Part(string ratio, string? most) =>
            Math.Min(most is null ? long.MaxValue : settings.Must(palace + most).n, Round.ToLong(fighter.Long("score") * (settings.Must(ratio).n / 100f)));
    }

    /// <summary>
    /// Sends a message to the conquerors of a city and to all members of the best conqueror's brotherhood. The members also get time sand with it. Nobody gets
    /// two messages.
    /// </summary>
    private void TellConquest(CityPlace place, List<PlayerLine> conquerors, long at)
    {
        var brothers = world.Brotherhoods.Find(conquerors[0].Brotherhood)?.Members ?? BSONObject.obj;
        foreach (var holder in conquerors) Tell(holder.Id, Row.Of(("msgType", "CityOccupied")));
        foreach (var member in brothers.keys.Except(conquerors.Select(static holder => holder.Id)))
            Tell(member, Row.Of(("msgType", "BroCityRewards"), ("winnerName", conquerors[0].Name)));
        world.SmallTalk.Notice("TalkTaken", world.Now);
        if (at > world.Now - Hour && world.Players.Find(conquerors[0].Id) is { IsComputer: false } best) world.SmallTalk.Praise(best);

        void Tell(string id, BSONObject mail)
        {
            if (world.Players.Find(id) is not { IsComputer: false } player) return;
            mail.AddField("ucid", place.Id);
            if (brothers.HasField(id)) mail.AddField("rewards", Row.Of(("timeSand", CityPlace.Settings.Must("broTimeSand").n * place.Score)));
            player.Send(mail, at);
        }
    }

    private void TellLosses()
    {
        foreach (var (holder, (cities, at)) in lost) world.Players.Find(holder)?.Send(Row.Of(("msgType", "CitiesLost"), ("cities", Row.List(cities))), at);
        lost.Clear();
    }
}
