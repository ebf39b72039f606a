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
    /// The section of the player's data in which deeds are stored. An example is {"player":{"run":12,"pvp":3},"gem":20}. Here, the player hasn't yet claimed
    /// points for three fights from run 12 of the mission "player". The server also still accepts claims for 20 bets with gems that it hasn't seen. In records
    /// from older versions, the number after "gem" means something else: bets that the server has seen, and for which the player can still claim points.
    /// </summary>
    private const string Deeds = "deeds", Run = "run";
    private const long MostDeeds = 1000;

    /// <summary>How many bets the server believes without having seen them: a game that was killed may have had no time to report them.</summary>
    private const long Unheard = 20;

    internal void Did(string deed, long times = 1)
    {
        var deeds = SectionOrNull(Deeds) ?? BSONObject.obj;
        foreach (var mission in Missions.Kinds)
        {
            if (world.Missions.Run(mission, world.Now) is not { } run) continue;
            if (deeds[mission]?[Run]?.n != run) deeds.SetField(mission, Row.Of((Run, run)));
            deeds.Must(mission).SetField(deed, Math.Min(MostDeeds, deeds.Long(mission, deed) + times));
        }
        Replace(Deeds, deeds);
    }

    /// <summary>How many of the claimed deeds count in each of the given missions. They don't count there again.</summary>
    internal long[] Claim(string deed, long times, string[] missions)
    {
        var deeds = SectionOrNull(Deeds) ?? BSONObject.obj;
        var seen = Array.ConvertAll(missions, mission => deeds[mission]?[Run]?.n == world.Missions.Run(mission, world.Now) ? Math.Clamp(times, 0, deeds.Long(mission, deed)) : 0);
        var believed = deeds[deed]?.n ?? (deed is BetGold or BetGems ? Unheard : 0);
        var unseen = Math.Clamp(times - seen.Min(), 0, believed);
        foreach (var (mission, count) in missions.Zip(seen))
            if (count > 0) deeds.Must(mission).SetField(deed, deeds.Long(mission, deed) - count);
        Replace(Deeds, deeds.Set((deed, believed - unseen)));
        return Array.ConvertAll(seen, count => Math.Clamp(times, 0, count + unseen));
    }
}
