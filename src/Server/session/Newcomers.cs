using System.Net;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>
/// Keeps new accounts from filling the disk. An IP address can make only a limited number of accounts, and <see cref="Player.HasTimeToGrow"/> limits how
/// fast their records grow. An account in which nobody has ever played is removed after a while. The account of a guest who has only had a look and met
/// nobody is removed, too, but much later.
/// </summary>
internal sealed class Newcomers(World world, bool forgetsNobody)
{
    private const string New = "newcomer", Guests = "guest";

    /// <summary>
    /// On average, an IP address may make one new account in this time, but up to 500 of them at once. That is enough for a whole school that starts to play
    /// on the same day, and for a café with new guests every day.
    /// </summary>
    private const long Each = 2 * Minute, AtOnce = 500 * Each;

    /// <summary>
    /// How long an account in which nobody has played is kept. A player who closes the game right after its first start still has his account at the next one.
    /// </summary>
    private const long Patience = 2 * Day;

    private const long LongestAway = 60 * Day;

    private const int ForgottenAtOnce = 10;

    /// <summary>
    /// A time for each address. Every new account moves it forward by <see cref="Each"/>. When it is <see cref="AtOnce"/> ahead of the present time, the
    /// address has to wait before it can make another account.
    /// </summary>
    private readonly Dictionary<IPAddress, long> made = [];
    private long nextLook;

    public void Admit(IPAddress from)
    {
        foreach (var (address, until) in made)
            if (until <= world.Now) made.Remove(address);
        var next = Math.Max(world.Now, made.GetValueOrDefault(from));
        if (next >= world.Now + AtOnce)
        {
            Refusal.Tell($"{from}", "more new accounts");
            throw new Refusal("serviceUnavailable");
        }
        made[from] = next + Each;
    }

    public void Note(Player player) => Note(New, player, world.Now);

    public void ForgetWhenDue()
    {
        // If a wrong clock has been set right, even those who are playing seem to have been away. Their games send heartbeats, but not during the tutorial.
        if (world.Now > nextLook + Day) nextLook = world.Now + Hour;
        if (forgetsNobody || world.Now < nextLook) return;
        nextLook = world.Now + Minute;
        foreach (var player in Due(New, Patience))
            if (!player.HasPlayed) world.Players.Remove(player);
            else if (player.IsPassing) Note(Guests, player, player.LastSeen);
        foreach (var guest in Due(Guests, LongestAway))
        {
            if (!guest.IsPassing || guest.HasMetOthers) continue;
            if (guest.LastSeen > world.Now - LongestAway) Note(Guests, guest, guest.LastSeen);
            else
            {
                Log.Info($"Forgotten: {guest.Name} ({guest.Id}), a guest who played for {guest.TimePlayed / Minute} minutes and was away for {(world.Now - guest.LastSeen) / Day} days");
                world.Players.Remove(guest);
            }
        }
    }

    /// <summary>Adds a player to a list. The entry's id begins with the given time, so that the oldest entries come first.</summary>
    private void Note(string kind, Player player, long since) => world.Store.Keep(kind, $"{since:D15} {player.Id}", Row.Of(("uuid", player.Id)));

    /// <summary>Takes the oldest entries off a list, only a few at once, and returns their players. Entries younger than "patience" stay.</summary>
    private List<Player> Due(string kind, long patience)
    {
        var ids = world.Store.Ask("SELECT id FROM trees WHERE kind = $0 AND id < $1 ORDER BY id LIMIT $2", static row => row.GetString(0), kind, $"{world.Now - patience:D15}", ForgottenAtOnce);
        var players = ids.ConvertAll(id => world.Players.Find(world.Store.Find(kind, id).Text("uuid")));
        foreach (var id in ids) world.Store.Remove(kind, id);
        return [.. players.OfType<Player>()];
    }
}
