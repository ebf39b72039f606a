using System.Net;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>New accounts. No address makes them without end, and one in which nobody has ever played goes after a while.</summary>
internal sealed class Newcomers(World world)
{
    private const string Kind = "newcomer";

    /// <summary>Behind one address a school may begin in the same hour, and some hundred guests of a café on each day.</summary>
    private const long Each = 2 * Minute, AtOnce = 500 * Each;

    /// <summary>A game that ended in its very first second finds its account for so long.</summary>
    private const long Patience = 2 * Day;

    private const int ForgottenAtOnce = 10;

    /// <summary>When each address would have made its accounts, one after another.</summary>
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

    /// <summary>Ids begin with the time: the oldest stand first.</summary>
    public void Note(Player player) => world.Store.Keep(Kind, $"{world.Now:D15} {player.Id}", Row.Of(("uuid", player.Id)));

    public void ForgetWhenDue()
    {
        if (world.Now < nextLook) return;
        nextLook = world.Now + Minute;
        foreach (var id in world.Store.Ask("SELECT id FROM trees WHERE kind = $0 AND id < $1 ORDER BY id LIMIT $2", static row => row.GetString(0), Kind, $"{world.Now - Patience:D15}", ForgottenAtOnce))
        {
            if (world.Players.Find(world.Store.Find(Kind, id)["uuid"].str) is { HasPlayed: false } player) world.Players.Remove(player);
            world.Store.Remove(Kind, id);
        }
    }
}
