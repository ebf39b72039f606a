using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The deeds that the server has seen, kept until the player's device claims points for them in the council's missions. In each mission, a deed counts only
/// once, and only if it was done during the mission's present run.
/// </summary>
public sealed partial class Player
{
    /// <summary>Names of deeds, as missions know them.</summary>
    internal const string FoughtPlayer = "pvp", FoughtComputer = "pve", BetGold = "gold", BetGems = "gem";

    /// <summary>
    /// The section of the player's data in which deeds are stored. An example is {"player":{"run":12,"pvp":3},"unclaimed":{"pvp":4},"gem":20}. Here, the player
    /// hasn't yet claimed points for four fights, three of them from run 12 of the mission "player". The server also still accepts claims for 20 bets with gems
    /// that it hasn't seen.
    /// </summary>
    private const string Deeds = "deeds", Run = "run", Unclaimed = "unclaimed";
    private const long MostDeeds = 1000;

    /// <summary>How many bets the server believes without having seen them: a game that was killed may have had no time to report them.</summary>
    private const long Unheard = 20;

    internal void Did(string deed, long times = 1)
    {
        var deeds = SectionOrNull(Deeds) ?? BSONObject.obj;
        if (!deeds.HasField(Unclaimed)) deeds.SetField(Unclaimed, BSONObject.obj);
        note(Unclaimed);
        foreach (var mission in Missions.Kinds)
        {
            if (world.Missions.Run(mission, world.Now) is not { } run) continue;
            if (deeds[mission]?[Run]?.n != run) deeds.SetField(mission, Row.Of((Run, run)));
            note(mission);
        }
        Replace(Deeds, deeds);

        void note(string list) => deeds.Must(list).SetField(deed, Math.Min(MostDeeds, deeds.Long(list, deed) + times));
    }

    /// <summary>
    /// How many of the claimed deeds count in each of the given missions. They don't count there again. A battle that was fought just before a mission began
    /// doesn't count, but the device claims it, because it books a battle some seconds later. So the log names only players who claim what they never did.
    /// </summary>
    internal long[] Claim(string deed, long times, string[] missions)
    {
        var deeds = SectionOrNull(Deeds) ?? BSONObject.obj;
        var seen = Array.ConvertAll(missions, mission => deeds[mission]?[Run]?.n == world.Missions.Run(mission, world.Now) ? Math.Clamp(times, 0, deeds.Long(mission, deed)) : 0);
        var believed = deeds[deed]?.n ?? (deed is BetGold or BetGems ? Unheard : 0);
        var unseen = Math.Clamp(times - seen.Min(), 0, believed);
        foreach (var (mission, count) in missions.Zip(seen))
            if (count > 0) deeds.Must(mission).SetField(deed, deeds.Long(mission, deed) - count);
        var unclaimed = deeds.Long(Unclaimed, deed);
        if (times > Math.Max(unclaimed, seen.Min() + unseen)) Refusal.Tell(this, "mission points for what he never did");
        deeds[Unclaimed]?.SetField(deed, Math.Max(0, unclaimed - Math.Max(0, times)));
        Replace(Deeds, deeds.Set((deed, believed - unseen)));
        return Array.ConvertAll(seen, count => Math.Clamp(times, 0, count + unseen));
    }
}
