using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Single changes that can't wait for the heartbeat.</summary>
internal static class SyncServices
{
    /// <summary>Of one bet.</summary>
    private const int MostPrizes = 10;

    public static void Enter(Services services)
    {
        services.ForPlayers("ServiceUploadSyncData", Reduce);
        services.ForPlayers("ServiceUpdateGem", UpdateGem);
        services.ForPlayers("ServiceUpdateTimesand", (request, _) => Set(request, "timeSand", "curPoints", "newTime"));
        services.ForPlayers("ServiceUpdateVIPPoints", (request, _) => Set(request, "vip", "currentPoints", "currentPoints"));
    }

    private static void Reduce(Request request, BSONObject reply)
    {
        if (!request.Player.IsNew(request.Text("syncKey"))) return;
        // After a kill it comes again, perhaps behind an upload that holds what it takes, and names its key.
        if (request.Player["playerInfo"]["syncKeys"]?.HasField(request.Text("syncKey")) != true)
        {
            Reduction.Apply(request.Player, request.Tree("reduceData"));
            NotePrizes(request.Player, request.Tree("prizes"));
        }
        if (request.Tree("reduceData")["units"] is { } units) request.Player.Muster(units);
    }

    /// <summary>What a bet has won waits beside the pools until the player takes it, from whichever device. The next upload tells how that went.</summary>
    private static void NotePrizes(Player player, BSONObject prizes)
    {
        if (prizes.Count == 0) return;
        var bet = player["bet"];
        if (!bet.HasField("prizes")) bet.SetField("prizes", BSONObject.arr);
        foreach (var prize in prizes.list.Take(MostPrizes))
        {
            var noted = Row.Of(("type", prize["type"]?.str ?? ""), ("amount", Math.Max(0, prize["amount"]?.n ?? 0)));
            if (prize["index"] is { } id) noted.SetField("index", id.str);
            bet["prizes"].Add(noted);
        }
        player.Keep("bet");
    }

    private static void UpdateGem(Request request, BSONObject reply)
    {
        // It brings what is left: a second one changes nothing.
        request.Player["playerInfo"].SetField("gem", Math.Max(0, request.Number("gem")));
        request.Player.Keep("playerInfo");
    }

    private static void Set(Request request, string group, string field, string brought)
    {
        request.Player["playerInfo"][group].SetField(field, Math.Max(0, request.Number(brought)));
        request.Player.Keep("playerInfo");
    }
}
