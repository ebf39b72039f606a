using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// What the server has seen the player do, until his device claims points for it in the missions: these count only for what has happened, and only once.
/// </summary>
public sealed partial class Player
{
    /// <summary>Names of deeds, as missions know them.</summary>
    internal const string FoughtPlayer = "pvp", FoughtComputer = "pve", BetGold = "gold", BetGems = "gem";

    private const string Deeds = "deeds";
    private const long MostDeeds = 1000;

    /// <summary>How many bets a killed game may have had no time to report.</summary>
    private const long Unheard = 20;

    internal void Did(string deed, long times = 1) => SetDeeds(deed, Math.Min(MostDeeds, CountOf(deed) + times));

    /// <summary>How many of the claimed deeds have happened and count now.</summary>
    internal long Claim(string deed, long times)
    {
        var counted = Math.Clamp(times, 0, CountOf(deed));
        if (counted > 0) SetDeeds(deed, CountOf(deed) - counted);
        return counted;
    }

    private long CountOf(string deed) => SectionOrNull(Deeds)?[deed]?.n ?? (deed is BetGold or BetGems ? Unheard : 0);

    private void SetDeeds(string deed, long times) => Replace(Deeds, (SectionOrNull(Deeds) ?? BSONObject.obj).Set((deed, times)));
}
