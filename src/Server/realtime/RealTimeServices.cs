/*
 * Registers one service, whose handler picks an operation by the request's "cmd" and passes it to
 * the world's real-time arenas, which do the work. Enter has to run before such requests can reach
 * Operate. Listing, joining, showing and deploying put their results into the reply; the other
 * commands add nothing to it here. A command that can't be carried out ends in a Refusal.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The commands of the real-time arenas. Changes on the maps are sent over a separate connection: see <see cref="RealTimeLink"/>.</summary>
internal sealed class RealTimeServices(World world)
{
    public void Enter(Services services)
    {
        services.ForPlayers("ServiceRTSOperation", Operate);
    }

    private void Operate(Request request, BSONObject reply)
    {
        var (arenas, player, arena) = (world.RealTimeArenas, request.Player, request.Text("uaid"));
        switch (request.Text("cmd"))
        {
            case "getAvailableArenaList":
                arenas.List(player, reply);
                break;
            case "joinArena":
                reply.AddField("activeArenaData", arenas.Show(player, arenas.Enter(request, arena)));
                break;
            case "getRTSArenaStandardData":
                // Unlike joinArena, this enters nobody: an id that Find doesn't know is refused.
                reply.AddField("activeArenaData", arenas.Show(player, arenas.Find(arena) ?? throw new Refusal("verificationFailed")));
                break;
            case "rtsDeploy":
                request.Call(world, Front.Arenas);
                // The arena id isn't passed on here, only the march data.
                var (march, version) = arenas.Deploy(player, request.Tree("marchData"));
                reply.With(("callbackMarchData", march), ("version", version));
                break;
            case "accelerate":
                var price = arenas.Accelerate(player, arena, request.Text("umid"), request.Text("key"));
                request.Expect(price);
                // Without a "syncKey", each charge gets a new id, so two such requests never share
                // one.
                if (request.Order is null) player.Charge(request.Text("syncKey") is { Length: > 0 } key ? key : Guid.NewGuid().ToString(), price);
                break;
            case "recall":
                arenas.Recall(player, arena, request.Text("umid"));
                break;
            case "strike":
                arenas.Strike(player, arena, request.Text("targetCity"));
                break;
            case "memo":
                arenas.Note(player, arena, request.Text("targetCity"), request.Text("memo"));
                break;
            default:
                // Names must match exactly: "Recall" ends here, too.
                throw new Refusal("serviceUnavailable");
        }
    }
}
