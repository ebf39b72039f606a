using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The world's council: the leading brotherhoods and the policies that they set in force.</summary>
internal sealed class Council(World world)
{
    private const long Day = 86_400_000, Term = 7 * Day;
    private const int Seats = 10;

    /// <summary>In a young world, computer players of these nations fill the seats.</summary>
    private static readonly string[] founders = ["US", "CN", "JP", "DE", "FR", "ES", "RU", "EG", "IN", "BR"];

    public BSONObject Tree
    {
        get
        {
            if (world.Store.Find("council", "") is { } kept) return kept;
            world.Store.Keep("council", "", new TreePattern(world.Now).Expand(Tables.Text("council.json")));
            return world.Store.Find("council", "");
        }
    }

    public BSONObject Current => Tree["current"];

    public void Keep()
    {
        Tree.SetField("version", Tree["version"].n + 1);
        world.Store.Keep("council", "", Tree);
    }

    /// <summary>The seats go to the brotherhoods that hold most of the world, then to the most honored ones.</summary>
    public void ElectWhenDue()
    {
        if (Tree["nextElection"].n > world.Now) return;
        if (world.Brotherhoods.All().Take(Seats).Count() < Seats)
            foreach (var nation in founders) world.Brotherhoods.In(nation);
        var old = BSONObject.arr;
        foreach (var seat in Current["brotherhoods"].list) old.Add(Row.Of(("rank", seat["rank"].n), ("brotherhoodInfo", seat["brotherhoodInfo"])));
        if (old.Count > 0) Tree["history"].Add(old);

        var seats = BSONObject.arr;
        foreach (var brotherhood in world.Cities.Leading().Take(Seats))
        {
            var (rank, record) = (seats.list.Count + 1, brotherhood.Tree);
            seats.Add(Row.Of(
                ("ubid", brotherhood.Id), ("rank", rank), ("civPoints", 0), ("buff", 1100 - 100 * rank),
                ("brotherhoodInfo", Row.Of(
                    ("rank", rank), ("brotherhoodIcon", record["brotherhoodIcon"].str), ("brotherhoodNation", record["brotherhoodNation"].str),
                    ("brotherhoodName", brotherhood.Name), ("president", record["president"].str)))));
        }
        var before = Current["policies"];
        Tree.SetField("current", new TreePattern(world.Now).Expand(Tables.Text("council.json"))["current"]);
        // A mission that runs goes on to its end, and the nations' prizes can still be claimed.
        foreach (var kept in Missions.Policies.Where(policy => before[policy]["funcEnd"].n > world.Now).Append("nationMission"))
            Current["policies"].SetField(kept, before[kept]);
        Current.SetField("brotherhoods", seats);
        Tree.SetField("nextElection", world.Now + Term);
        Keep();
    }

    public void Donate(Brotherhood brotherhood, long points)
    {
        if (points <= 0 || Current["brotherhoods"].list.FirstOrDefault(seat => seat["ubid"].str == brotherhood.Id) is not { } seat) throw new Refusal("verificationFailed");
        brotherhood.Pay(("civilizationRes", points));
        brotherhood.Keep();
        seat.SetField("civPoints", seat["civPoints"].n + points);
        Current.SetField("civPoints", Current["civPoints"].n + points);
        Keep();
    }

    public void Respect()
    {
        Current.SetField("respect", Current["respect"].n + 1);
        Keep();
    }

    /// <summary>A policy holds for a week, a mission runs for a day and can be run again.</summary>
    public void Activate(string id)
    {
        var policies = Current["policies"];
        if (!id.StartsWith("policy", StringComparison.Ordinal) || policies[id] is not { } policy) throw new Refusal("verificationFailed");
        var isMission = Missions.Policies.Contains(id);
        var before = int.Parse(id[6..], System.Globalization.CultureInfo.InvariantCulture) - 1;
        var paid = Current[policy["requireType"].n == 1 ? "respect" : "civPoints"].n >= policy["requireNum"].n;
        if (!paid || before > 0 && policies["policy" + before]["status"].n != 1 || (isMission ? policy["funcEnd"].n > world.Now : policy["status"].n == 1))
            throw new Refusal("verificationFailed");

        if (policies.list.All(other => other["status"]?.n != 1)) Current.SetField("shopBuff", 50);
        policy.SetField("status", 1);
        if (isMission)
        {
            policy.SetField("funcNum", policy["funcNum"].n + 1);
            world.Missions.Begin(id);
        }
        if (isMission || policy["requireType"].n == 2)
        {
            policy.SetField("funcStart", world.Now);
            policy.SetField("funcEnd", world.Now + (isMission ? Day : Term));
        }
        if (!isMission && before % 2 == 0)
        {
            foreach (var seat in Current["brotherhoods"].list) seat.SetField("buff", seat["buff"].n + 100 * policy["funcNum"].n);
            policies.SetField("activeBuffPolicy", id);
        }
        Keep();
    }
}
