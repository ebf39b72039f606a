using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The war for a city: every army fights the defenders as it arrives and earns its share of the city by what it destroys. When the window
/// closes, the best take the city, everybody gets what his row has promised, and the survivors' price.
/// </summary>
internal sealed partial class Cities
{
    private const int LongestHistory = 20;

    /// <summary>An army that comes in the city's window. Holders strengthen the defence. Soldiers who haven't left the player's camp don't count.</summary>
    public void Deploy(Player player, string id, BSONObject sent, long illusions)
    {
        var city = Live(id) ?? throw new Refusal("verificationFailed");
        if (city["pu2"].n > world.Now) throw new Refusal("verificationFailed");
        var units = Troops.Whole(player["units"]);
        var marching = player.March(Front.Cities, sent);
        foreach (var type in Names.Units) units[type].SetField("own", marching[type]?["own"].n ?? 0);
        var value = Troops.Value(units);
        if (value < 1) return;

        var strength = value * (1 + Math.Clamp(illusions, 0, 5));
        var guard = city["guard"]?.n ?? Garrison(id);
        var (score, lost) = (value / 10, 0L);
        if (IsHeldBy(city, player.Id)) city.SetField("guard", guard + strength);
        else
        {
            var destroyed = Math.Min(guard, strength * 6 / 10);
            lost = Math.Min(value, guard * 4 / 10);
            score = Math.Max(score, destroyed);
            city.SetField("guard", guard - destroyed);
            Remember(city, player, units, id, destroyed * 2 > guard);
        }
        city["battling"].Add(Row.Of(("id", player.Id), ("data", Face(player)), ("units", units), ("left", value - lost)));
        Credit(city, player, score);
        Keep(id, city);
    }

    /// <summary>The window has closed.</summary>
    private void Settle(string id, BSONObject city)
    {
        foreach (var army in city["battling"].list)
            if (army["left"].n > 0) world.Players.Find(army["id"].str)?.Send(Row.Of(("hide", 1), ("rewards", Row.Of(("money", army["left"].n)))));

        var scores = city["battleScore"];
        var best = scores.keys.OrderByDescending(player => scores[player]["score"].n).ToList();
        if (best.Count > 0)
        {
            foreach (var player in best) world.Players.Find(player)?.Send(Reward(id, player, scores[player]["score"].n));
            var holders = best.Take(MostHolders(id)).ToList();
            var stay = holders.Any(player => IsHeldBy(city, player));
            city.SetField("lv", stay ? Math.Min(city["lv"].n + 1, 10) : 1);
            city.SetField("ownerList3", Row.List(holders));
            city.SetField("ownerInfo3", scores[holders[0]]["data"]);
            city.SetField("occupyTime3", world.Now);
            foreach (var player in holders) world.Players.Find(player)?.Send(Row.Of(("msgType", "CityOccupied"), ("ucid", id)));
            RewardBrotherhood(id, world.Players.Find(holders[0]));
            if (!stay) world.SmallTalk.Notice("TalkTaken", world.Now);
        }
        city.SetField("battling", BSONObject.arr);
        city.SetField("battleScore", BSONObject.obj);
        city.RemoveField("guard");
    }

    /// <summary>As the client computes it for the player's row.</summary>
    private BSONObject Reward(string id, string player, long score)
    {
        var palace = "th" + (world.Players.Find(player)?.PalaceLevel ?? 1);
        var money = Math.Min(Settings[palace + "MaxValue"].n, Part("moneyValueRatio"));
        var rewards = Row.Of(
            ("money", money), ("material", Math.Min(Settings[palace + "MaxValue"].n, Part("materialValueRatio"))),
            ("timeSand", Math.Min(Settings[palace + "MaxTS"].n, Part("tsValueRatio"))), ("civilizationRes", Part("civResValueRatio")),
            ("chest", Math.Max(1, Round.ToLong((float)money / Settings[palace + "BoxValue"].n))));
        return Row.Of(("msgType", "CityRankRewards"), ("ucid", id), ("rewards", rewards));

        long Part(string ratio) => Round.ToLong(score * (Settings[ratio].n / 100f));
    }

    private void RewardBrotherhood(string id, Player winner)
    {
        if (world.Brotherhoods.Find(winner?.Brotherhood) is not { } brotherhood) return;
        foreach (var member in brotherhood.Members.keys)
            if (world.Players.Find(member) is { IsComputer: false } player)
                player.Send(Row.Of(("msgType", "BroCityRewards"), ("winnerName", winner.Name), ("ucid", id), ("rewards", Row.Of(("timeSand", 100 * Score(id))))));
    }

    private void Credit(BSONObject city, Player player, long score)
    {
        var scores = city["battleScore"];
        if (!scores.HasField(player.Id)) scores.AddField(player.Id, Row.Of(("score", 0), ("data", Face(player))));
        scores[player.Id].SetField("score", scores[player.Id]["score"].n + score);
    }

    private void Remember(BSONObject city, Player attacker, BSONObject units, string id, bool won)
    {
        var place = GeographyTables.Cities[id];
        var defender = city["ownerInfo3"].HasField("username") ? city["ownerInfo3"]
            : Row.Of(("nation", place["co"].str), ("username", place["na"].str), ("palaceLv", 1));
        var history = BSONObject.arr;
        foreach (var fight in city["battleHistory"].list.TakeLast(LongestHistory - 1)) history.Add(fight);
        history.Add(Row.Of(
            ("stars", won ? 1 : 0), ("validTimestamp", world.Now), ("attackerPlayerInfo", Face(attacker)), ("attackerUnits", units),
            ("defenderPlayerInfo", defender), ("defenderUnits", Settings[$"cityStar{Stars(id)}Defense"]["units"])));
        city.SetField("battleHistory", history);
    }

    private static long Garrison(string id) => Troops.Value(Troops.Make(4 * Stars(id), (long)GameTables.Places(4 * Stars(id))));

    private static int MostHolders(string id) => (int)(IsSpecial(id) ? Settings["specialMaxOwner"] : Settings[$"cityStar{Stars(id)}MaxOwner"]).n;

    private static bool IsHeldBy(BSONObject city, string player) => city["ownerList3"].list.Any(owner => owner.str == player);
}
