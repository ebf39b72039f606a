using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Deducts from a player's record what a deed has cost, without waiting for the next heartbeat.</summary>
internal static class Reduction
{
    /// <summary>Puts back what an upload has already deducted. Honor isn't put back, since no upload deducts it.</summary>
    public static void Undo(Player player, BSONObject data) => Apply(player, data, times: -1);

    public static void Apply(Player player, BSONObject data, int times = 1)
    {
        var info = player["playerInfo"];
        foreach (var name in data.keys)
        {
            var amount = data.Must(name);
            switch (name)
            {
                case "resource":
                    foreach (var resource in amount.keys)
                        if (info[resource]?.HasField("curPoints") == true) Take(info[resource], "curPoints", amount[resource], times);
                    break;
                case "tsCost":
                    Take(info["timeSand"], "curPoints", amount, times);
                    break;
                case "gem" or "usedGem":
                    Take(info, "gem", amount, times);
                    break;
                case "usedStamina":
                    Take(info["pvpData"], "currentStamina", amount, times);
                    info.Must("pvpData").SetField("usedStamina", info.Long("pvpData", "usedStamina") + times * amount.n);
                    break;
                case "honor" when times > 0:
                    Take(player["battles"], "gloryMedals", amount);
                    player.Keep("battles");
                    break;
                case "scroll" or "compoundScroll" or "item":
                    foreach (var id in amount.keys) Take(player[name + "s"][id], name == "item" ? "count" : "lv1Count", amount[id], times);
                    player.Keep(name + "s");
                    break;
                case "units":
                    foreach (var unit in amount.keys) Take(player["units"][unit], "own", amount.Must(unit)["own"], times);
                    player.Keep("units");
                    break;
            }
        }
        player.Keep("playerInfo");
    }

    /// <summary>Deducts an amount from a field, but no more than the player has.</summary>
    public static void Take(BSONObject? tree, string field, BSONObject? amount, int times = 1)
    {
        if (tree?[field] is { } held) tree.SetField(field, Math.Max(0, held.n - times * Math.Clamp(amount?.n ?? 0, 0, int.MaxValue)));
    }
}
