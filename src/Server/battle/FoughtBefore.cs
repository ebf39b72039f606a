using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A battle that was fought outside the world's turns (see <see cref="World.Do{T}"/>), so that nobody else had to wait for it. It counts only if neither side
/// has changed since.
/// </summary>
internal sealed class FoughtBefore
{
    private readonly World world;
    private readonly Player attacker;
    private readonly Player? defender;
    private readonly string before;
    private readonly Func<BSONObject> fight;
    private BSONObject? report;

    private FoughtBefore(World world, Request request, Player? defender, BSONObject shown)
    {
        (this.world, attacker, this.defender) = (world, request.Player, defender);
        before = Sides;
        fight = Battlefield.Ready(world, attacker, shown, request.Text("mode"), request.Text("defenderID"), request.Body);
    }

    /// <summary>The battle's report, or null if one of the sides has changed since.</summary>
    public BSONObject? Report => Sides == before ? report : null;

    private string Sides => world.Players.Shown(attacker.Id) + (defender is null ? "" : world.Players.Shown(defender.Id));

    /// <summary>
    /// Must be called in one of the world's turns; the action that it returns must run outside them. Whether the player may fight this battle at all is
    /// checked only later, before its result is stored.
    /// </summary>
    public static Action? Ready(World world, Request request, Func<Request, Player?, BSONObject> show)
    {
        if (request.Player.Session != request.Session.Id) return null;
        var defender = world.Players.Find(request.Text("defenderID"));
        var battle = request.Battle = new FoughtBefore(world, request, defender, show(request, defender));
        return () => battle.report = battle.fight();
    }
}
