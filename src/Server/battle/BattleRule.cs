using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A kind of battle, as its theme enters it. The fight itself follows the rules that the device has, too.</summary>
/// <param name="MayAttack">Whom a player may attack; asked by the attack alone, as it uses up the offer of the opponent. Opponents without an account are null.</param>
/// <param name="Follow">What a battle changes in the world. Soldiers and goods are booked by both players' devices.</param>
internal sealed record BattleRule(Func<Player, Player?, bool> MayAttack, Action<Fought> Follow);

/// <summary>A battle that was just fought.</summary>
/// <param name="Opponent">Null when he has no account.</param>
/// <param name="Reply">Takes what the attacker needs beside the report.</param>
internal sealed record Fought(World World, Player Attacker, Player? Opponent, BSONObject Report, BSONObject Reply)
{
    private const long Rest = Hour;

    /// <summary>The same in the kinds of battles that are fought against players alone.</summary>
    public Player Defender => Opponent ?? throw new Refusal("verificationFailed");

    public long Stars => Report.Long("stars");

    /// <summary>Honor for both, and a report for the attacked.</summary>
    public void BookHonor()
    {
        Attacker.Honor += Honor(Report, "attackerHonorInc");
        Defender.Honor += Honor(Report, "defenderHonorInc");
        if (Defender.IsComputer) Rests(World, Defender);
        else Defender.Report(Report.Copy());
    }

    /// <summary>Until he has trained new soldiers, nobody attacks a beaten computer player again.</summary>
    public static void Rests(World world, Player beaten)
    {
        beaten["battles"].SetField("protectUntil", world.Now + Rest);
        beaten.Keep("battles");
    }

    public static long Honor(BSONObject report, string side) => Math.Clamp(report.Long(side), -DataEngine.MostHonor, DataEngine.MostHonor);
}
