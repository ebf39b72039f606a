using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The missions that the council runs for a day, one each for players, brotherhoods and nations: their points, and the prizes at the end.</summary>
internal sealed class Missions(World world)
{
    public static readonly string[] Policies = ["policy4", "policy8", "policy14"];

    private const string Kind = "mission";

    private static readonly string[] kinds = ["player", "brotherhood", "nation"];

    /// <summary>Each further run of a mission pays more.</summary>
    private static readonly double[] ratios = [1, 1, 1.5, 2, 2.5, 3];

    private static readonly (int Rank, string Name)[] places = [(1, "1ST"), (2, "2ND"), (3, "3RD"), (10, "4_10"), (50, "11_50"), (100, "51_100")];

    private static BSONObject Constants => GameSettings.All["constControl"];

    /// <summary>Points by the id of a "player", "brotherhood" or "nation".</summary>
    public BSONObject Scores(string kind) => world.Store.Find(Kind, kind) ?? BSONObject.obj;

    public void Add(string kind, string id, long points)
    {
        if (string.IsNullOrEmpty(id) || !Runs(Policy(kind))) return;
        var scores = Scores(kind);
        scores.SetField(id, (scores[id]?.n ?? 0) + points);
        world.Store.Keep(Kind, kind, scores);
    }

    public void Begin(string policy) => world.Store.Remove(Kind, kinds[Array.IndexOf(Policies, policy)]);

    /// <summary>Pays the best of each mission whose day is over, once.</summary>
    public void PayWhenDue()
    {
        foreach (var kind in kinds)
        {
            var policy = Policy(kind);
            if (policy["status"].n != 1 || Runs(policy) || policy["paid"]?.n == policy["funcEnd"].n) continue;
            policy.SetField("paid", policy["funcEnd"].n);
            var scores = Scores(kind);
            var best = scores.keys.OrderByDescending(id => scores[id].n).Take(places[^1].Rank).ToList();
            var ratio = ratios[Math.Min(policy["funcNum"].n, ratios.Length - 1)];
            for (var rank = 1; rank <= best.Count; rank++) Pay(kind, best[rank - 1], rank, ratio);
            world.Council.Keep();
        }
    }

    private void Pay(string kind, string id, int rank, double ratio)
    {
        var name = $"MISSION_{kind.ToUpperInvariant()}_";
        if (Constants[name + places.First(place => rank <= place.Rank).Name] is not { } prize) return;
        var amount = (long)(prize.n * ratio);
        switch (kind)
        {
            case "player":
                world.Players.Find(id)?.Send(Row.Of(("msgType", "SoloMission"), ("rank", $"{rank}"), ("rewards", Row.Of((Constants[name + "REWARD"].str, amount)))));
                break;
            case "brotherhood":
                foreach (var member in world.Brotherhoods.Find(id)?.Members.keys ?? BSONObject.obj.keys)
                    if (world.Players.Find(member) is { IsComputer: false } player)
                        player.Send(Row.Of(
                            ("msgType", "BroMission"), ("rank", $"{rank}"), ("moneyRewards", $"{amount}"), ("materialRewards", $"{amount}"),
                            ("rewards", Row.Of((Constants[name + "REWARD1"].str, amount), (Constants[name + "REWARD2"].str, amount)))));
                break;
            default:
                // A new token makes the clients of that nation pay their players.
                var nations = world.Council.Current["policies"]["nationMission"];
                nations.SetField($"{rank}", id);
                nations.SetField(id + "Token", Guid.NewGuid().ToString());
                break;
        }
    }

    private BSONObject Policy(string kind) => world.Council.Current["policies"][Policies[Array.IndexOf(kinds, kind)]];

    private bool Runs(BSONObject policy) => policy["status"].n == 1 && policy["funcEnd"].n > world.Now;
}
