using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The commands of the real-time arenas; what moves there is pushed over their own link.</summary>
internal sealed class RealTimeServices(World world)
{
    public void Enter(Services services)
    {
        services.ForPlayers("ServiceRTSOperation", Operate);
    }

    private void Operate(Request request, BSONObject reply)
    {
        var (player, arena) = (request.Player, request.Text("uaid"));
        switch (request.Text("cmd"))
        {
            case "getAvailableArenaList":
                var (entered, open) = world.RealTimeArenas.List(player);
                reply.With(("playerArenas", entered), ("availableArenas", open));
                break;
            case "joinArena":
                world.RealTimeArenas.Enter(player, arena);
                reply.AddField("activeArenaData", world.RealTimeArenas.Show(player, arena));
                break;
            case "getRTSArenaStandardData":
                reply.AddField("activeArenaData", world.RealTimeArenas.Show(player, arena));
                break;
            case "rtsDeploy":
                request.Sends = Front.Arenas;
                reply.AddField("callbackMarchData", world.RealTimeArenas.Deploy(player, request.Tree("marchData")));
                break;
            default:
                throw new Refusal("serviceUnavailable");
        }
    }
}
