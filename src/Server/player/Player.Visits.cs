using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Notes how long a guest has played, when he last played, and whether he has met other players. This decides whether his account is removed when he
/// stays away.
/// </summary>
public sealed partial class Player
{
    private const string Played = "played", Seen = "seen", Met = "met";

    /// <summary>A guest who has played for this long is likely to come back to his city.</summary>
    private const long LongEnough = 30 * Minute;

    /// <summary>The time that a guest has played is noted in steps of this length, so that most heartbeats have nothing to write.</summary>
    private const long Step = 2 * Minute;

    /// <summary>Whether the player is a guest who has only tried the game briefly.</summary>
    internal bool IsPassing => IsTrial && TimePlayed < LongEnough;

    internal long TimePlayed => account.Long(Played);

    internal long LastSeen => account[Seen]?.n ?? world.Now - Age;

    /// <summary>
    /// Whether other players may remember this one, because of a battle, a line in the chat, a gift, soldiers whom he sent out, a war on the battle map, a
    /// brotherhood or an invitation.
    /// </summary>
    internal bool HasMetOthers =>
        new[] { Met, Line, Gift, Army }.Any(account.HasField) || SectionOrNull(Arenas.Wars) is not null || Brotherhood != "" || this["interact"].HasField(Brotherhoods.Applied)
        || this["interact"].Text("invitationCode") != "" || this["interact"].Long("invited") > 0;

    /// <summary>Must be called with each heartbeat.</summary>
    internal void NoteVisit()
    {
        if (!IsPassing || world.Now < LastSeen + Step) return;
        Set(Played, new BSONObject(TimePlayed + Step));
        Set(Seen, new BSONObject(world.Now));
    }

    /// <summary>Notes that the two players have fought each other.</summary>
    internal void Meet(Player other)
    {
        foreach (var player in new[] { this, other })
            if (player is { IsComputer: false, IsPassing: true }) player.Set(Met, new BSONObject(true));
    }
}
