using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The regular exchange that keeps the player's database here like the one on his device.</summary>
internal sealed class HeartbeatServices
{
    private readonly World world;

    public HeartbeatServices(World world, Services services)
    {
        this.world = world;
        services.ForPlayers("ServiceHeartbeat", Heartbeat);
    }

    private void Heartbeat(Request request, BSONObject reply)
    {
        var update = new BSONObject(TreeNode.Type.OBJECT);
        update.AddField("serverTime", world.Now);
        update.AddField("battles", request.Player["battles"]);
        update.AddField("newBattles", BSONObject.arr);
        update.AddField("newFriendRequest", false);
        update.AddField("newFriendGift", false);
        update.AddField("newMsg", false);
        reply.AddField("playerUpdate", update);
    }
}
