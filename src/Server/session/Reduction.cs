using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What an action on the device has used up: taken off here at once, long before the next heartbeat tells.</summary>
internal static class Reduction
{
    public static void Apply(Player player, BSONObject data)
    {
        var info = player["playerInfo"];
        foreach (var name in data.keys)
        {
            var amount = data[name];
            switch (name)
            {
                case "resource":
                    foreach (var resource in amount.keys)
                        if (info[resource]?.HasField("curPoints") == true) Take(info[resource], "curPoints", amount[resource]);
                    break;
                case "tsCost":
                    Take(info["timeSand"], "curPoints", amount);
                    break;
                case "gem" or "usedGem":
                    Take(info, "gem", amount);
                    break;
                case "usedStamina":
                    Take(info["pvpData"], "currentStamina", amount);
                    info["pvpData"].SetField("usedStamina", info["pvpData"]["usedStamina"].n + amount.n);
                    break;
                case "honor":
                    Take(player["battles"], "gloryMedals", amount);
                    player.Keep("battles");
                    break;
                case "scroll" or "compoundScroll" or "item":
                    foreach (var id in amount.keys) Take(player[name + "s"][id], name == "item" ? "count" : "lv1Count", amount[id]);
                    player.Keep(name + "s");
                    break;
                case "units":
                    foreach (var unit in amount.keys) Take(player["units"][unit], "own", amount[unit]["own"]);
                    player.Keep("units");
                    break;
            }
        }
        player.Keep("playerInfo");
    }

    /// <summary>Nothing falls below 0; what the player doesn't have can't be taken.</summary>
    public static void Take(BSONObject tree, string field, BSONObject amount)
    {
        if (tree?[field] is { } held) tree.SetField(field, Math.Max(0, held.n - Math.Max(0, amount?.n ?? 0)));
    }
}
