using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What the server must know about a kind of battle, such as the arena's. The fight itself follows the same rules as on the device.</summary>
/// <param name="MayAttack">
/// Whether the player may attack this opponent, who is null if he has no account. Call this only when the attack is really carried out, because it uses up
/// the server's offer of this opponent.
/// </param>
/// <param name="Follow">Updates whatever a battle of this kind changes, such as honor or a place in the arena.</param>
internal sealed record BattleRule(Func<Player, Player?, bool> MayAttack, Action<Fought> Follow);

/// <summary>A battle that was just fought.</summary>
/// <param name="Opponent">The opponent, or null if he has no account.</param>
/// <param name="Reply">The reply to the attacker. The battle's rule adds what he needs besides the report.</param>
/// <param name="Cause">The id of the attack that this battle avenges, or "".</param>
internal sealed record Fought(World World, Player Attacker, Player? Opponent, BSONObject Report, BSONObject Reply, string Cause)
{
    /// <summary>The opponent, for kinds of battles in which every opponent has an account.</summary>
    public Player Defender => Opponent ?? throw new Refusal("verificationFailed");

    public long Stars => Report.Long("stars");

    /// <summary>Changes both players' honor as the report says. The defender gets the report or, if he is a computer player, a shield.</summary>
    public void BookHonor()
    {
        Attacker.Honor += Honor(Report, "attackerHonorInc");
        Defender.Honor += Honor(Report, "defenderHonorInc");
        if (Defender.IsComputer) Rests(World, Defender);
        else Defender.Report(Report.Copy());
    }

    /// <summary>
    /// Shields a computer player for an hour after a battle, as if he had to train new soldiers. In a crowded world, ten minutes have to do: otherwise, searches
    /// would add another computer player for each battle.
    /// </summary>
    public static void Rests(World world, Player beaten) =>
        beaten.Change("battles", ("protectUntil", world.Now + (MatchServices.IsCrowded(world) ? Offers.Valid : Hour)));

    public static long Honor(BSONObject report, string side) => Math.Clamp(report.Long(side), -DataEngine.MostHonor, DataEngine.MostHonor);
}
