using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Single changes that can't wait for the device's next regular upload, its heartbeat.</summary>
internal static class SyncServices
{
    /// <summary>The most bets that can be made at once, with one prize each, and the most prizes that may wait to be taken.</summary>
    internal const int MostPrizes = 10, MostWaiting = 100;

    private static readonly BSONObject stakes = Tables.Of("gameSettings").Must("betControl");

    public static void Enter(Services services)
    {
        services.ForPlayers("ServiceUploadSyncData", Reduce);
        services.ForPlayers("ServiceUpdateGem", UpdateGem);
        services.ForPlayers("ServiceUpdateTimesand", SetTimeSand);
        // There is nothing to do: the next upload contains the VIP points, together with whatever earned them.
        services.ForPlayers("ServiceUpdateVIPPoints", static (_, _) => { });
    }

    private static void Reduce(Request request, BSONObject reply)
    {
        var (player, data) = (request.Player, request.Tree("reduceData"));
        // The server deducts honor itself when it carries out what the honor pays for.
        data.RemoveField("honor");
        if (!player.IsNew(request.Text("syncKey"))) return;
        var before = Corps.Of(player["units"]);
        // A game that was killed sends the change again at its next start, perhaps after an upload that already contains the change and its key.
        var isUploaded = player.HasTold(request.Text("syncKey"));
        CountBet(player, data, request.Tree("prizes").Count);
        // The player may have bet what he has just earned. Only the next upload contains that, and it brings the bet, too. If it never comes, he hasn't bet.
        if (!isUploaded && (request.Tree("prizes").Count == 0 || CanPay(player, data)))
        {
            Reduction.Apply(player, data);
            NotePrizes(player, request.Tree("prizes"));
        }
        if (data["units"] is null) return;
        var front = data.HasField("tsCost") ? Front.Cities : Front.Arenas;
        if (isUploaded) player.MusterUploaded(front, data);
        else player.Muster(front, before - Corps.Of(player["units"]), data);
    }

    /// <summary>
    /// If the player has paid for the bets, counts them toward the council's missions. Ten bets at once cost as much as nine. A bet that is sent again may
    /// arrive after the barracks have grown, so the stakes of the previous level are accepted, too.
    /// </summary>
    private static void CountBet(Player player, BSONObject paid, int times)
    {
        if (times is < 1 or > MostPrizes) return;
        var (isGem, amount) = paid["usedGem"] is { } gems ? (true, gems.n) : (false, paid.Long("resource", "money"));
        var level = Math.Max(1, BetTerms.LevelOf(player.SectionOrNull("buildings").Long("barrackLv")) - 1);
        if (amount >= stakes.Must(isGem ? "gemControl" : "goldControl").Must($"{level}").n * Math.Max(1, times - 1) && player.HasTimeToBet()) player.Did(isGem ? Player.BetGems : Player.BetGold, times);
    }

    /// <summary>Whether the stored record contains the whole stake of a bet.</summary>
    private static bool CanPay(Player player, BSONObject stake) =>
        Till.Covers(Row.Of(("usedGem", player["playerInfo"].Long("gem")), ("resource", Row.Of(("money", player["playerInfo"].Long("money", "curPoints"))))), stake);

    /// <summary>Stores the prizes of a bet, so that the player can take them on any device. The next upload shows whether he has taken them.</summary>
    private static void NotePrizes(Player player, BSONObject prizes)
    {
        if (prizes.Count == 0) return;
        var bet = player["bet"];
        if (!bet.HasField("prizes")) bet.SetField("prizes", BSONObject.arr);
        foreach (var prize in prizes.list.Take(Math.Min(MostPrizes, MostWaiting - bet.Must("prizes").Count)))
        {
            var noted = Row.Of(("type", prize.Text("type")), ("amount", Math.Max(0, prize.Long("amount"))));
            if (prize["index"] is { } id) noted.SetField("index", id.str);
            bet.Must("prizes").Add(noted);
        }
        player.Keep("bet");
    }

    private static void UpdateGem(Request request, BSONObject reply)
    {
        // The request says how many gems the player has left. If an upload already contains this change, the server ignores the number: it may include gems
        // that the player has claimed from a letter since the upload. The server doesn't know yet that he has claimed them, so if it stored the number, he
        // could claim them again on another device.
        if (!request.Player.HasTold(request.Text("syncKey"))) request.Player.Change("playerInfo", ("gem", Math.Max(0, request.Number("gem"))));
    }

    private static void SetTimeSand(Request request, BSONObject reply)
    {
        request.Player["playerInfo"].Must("timeSand").SetField("curPoints", Math.Clamp(request.Number("newTime"), 0, Claims.Sand(request.Player)));
        request.Player.Keep("playerInfo");
    }
}
