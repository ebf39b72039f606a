using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A kind of battle, as its theme defines it. The fight itself follows the same rules as on the device.</summary>
/// <param name="MayAttack">
/// Whom a player may attack; only the attack itself asks, since that uses up the offer of the opponent. Opponents without an account are null.
/// </param>
/// <param name="Follow">What a battle changes in the world. Soldiers and goods are booked by both players' devices.</param>
internal sealed record BattleRule(Func<Player, Player?, bool> MayAttack, Action<Fought> Follow);

/// <summary>A battle that was just fought.</summary>
/// <param name="Opponent">Null when he has no account.</param>
/// <param name="Reply">Takes what the attacker needs besides the report.</param>
/// <param name="Cause">The report of the attack that this one avenges, "" for none.</param>
internal sealed record Fought(World World, Player Attacker, Player? Opponent, BSONObject Report, BSONObject Reply, string Cause)
{
    private const long Rest = Hour;

    /// <summary>The opponent in the kinds of battles that are fought only against players.</summary>
    public Player Defender => Opponent ?? throw new Refusal("verificationFailed");

    public long Stars => Report.Long("stars");

    /// <summary>Honor for both, and a report for the defender.</summary>
    public void BookHonor()
    {
        Attacker.Honor += Honor(Report, "attackerHonorInc");
        Defender.Honor += Honor(Report, "defenderHonorInc");
        if (Defender.IsComputer) Rests(World, Defender);
        else Defender.Report(Report.Copy());
    }

    /// <summary>Nobody attacks a beaten computer player again until he has trained new soldiers.</summary>
    public static void Rests(World world, Player beaten)
    {
        beaten["battles"].SetField("protectUntil", world.Now + Rest);
        beaten.Keep("battles");
    }

    public static long Honor(BSONObject report, string side) => Math.Clamp(report.Long(side), -DataEngine.MostHonor, DataEngine.MostHonor);
}
