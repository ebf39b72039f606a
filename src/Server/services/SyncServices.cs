using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Single changes that can't wait for the heartbeat.</summary>
internal sealed class SyncServices
{
    private const string Keys = "syncKeys";
    private const long Remembered = 7 * 86_400_000L;

    private readonly World world;

    public SyncServices(World world, Services services)
    {
        this.world = world;
        services.ForPlayers("ServiceUploadSyncData", Reduce);
        services.ForPlayers("ServiceUpdateGem", UpdateGem);
        services.ForPlayers("ServiceUpdateTimesand", (request, _) => Set(request, "timeSand", "curPoints", "newTime"));
        services.ForPlayers("ServiceUpdateVIPPoints", (request, _) => Set(request, "vip", "currentPoints", "currentPoints"));
    }

    private void Reduce(Request request, BSONObject reply)
    {
        if (request.Text("syncKey") is { Length: > 0 } key && IsNew(request.Player, key)) Reduction.Apply(request.Player, request.Tree("reduceData"));
    }

    private void UpdateGem(Request request, BSONObject reply)
    {
        // It brings what is left, so that a second one is harmless; the key tells later records of the same change apart.
        if (request.Text("syncKey") is { Length: > 0 } key) IsNew(request.Player, key);
        request.Player["playerInfo"].SetField("gem", Math.Max(0, request.Number("gem")));
        request.Player.Keep("playerInfo");
    }

    private static void Set(Request request, string group, string field, string brought)
    {
        request.Player["playerInfo"][group].SetField(field, Math.Max(0, request.Number(brought)));
        request.Player.Keep("playerInfo");
    }

    /// <summary>Whether the key comes for the first time; a client that lost a reply sends the same record again.</summary>
    private bool IsNew(Player player, string key)
    {
        var keys = player[Keys] ?? new BSONObject(TreeNode.Type.OBJECT);
        if (keys.HasField(key)) return false;
        foreach (var old in keys.keys.Where(name => keys[name].n < world.Now - Remembered).ToList()) keys.RemoveField(old);
        keys.AddField(key, world.Now);
        player.Replace(Keys, keys);
        return true;
    }
}
