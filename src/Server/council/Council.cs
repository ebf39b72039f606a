using System.Globalization;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The world's council: the leading brotherhoods, and the policies that they put into force.</summary>
internal sealed class Council(World world)
{
    private const long Term = 7 * Day, BetweenPolicies = 10 * Hour;
    private const int Seats = 10, Remembered = 20;

    /// <summary>
    /// How far back the council catches up. If a world began while the machine's clock was decades behind, everybody would otherwise wait for thousands of
    /// elections as soon as the clock is set right.
    /// </summary>
    private const long LongestPause = 52 * Term;

    /// <summary>How much more the shop gives while a policy is in force, in percent.</summary>
    private const int ShopBonus = 50;

    /// <summary>
    /// How often computer players give to the council, and how much respect and how many points they give each time. By the time a policy's turn comes, they have
    /// given roughly what it requires.
    /// </summary>
    private const long BetweenGifts = 6 * Hour;
    private const int Salutes = 20, Points = 2000;

    /// <summary>
    /// How long a tribute may take to reach the server. The device lets the player pay again a fixed time after his last payment. The server's own waiting time is
    /// shorter by this hour, so that it doesn't refuse a tribute that the device has allowed.
    /// </summary>
    private const long OnTheWay = Hour;

    /// <summary>In a young world, brotherhoods of computer players from these nations fill the seats.</summary>
    private static readonly string[] founders = ["US", "CN", "JP", "DE", "FR", "ES", "RU", "EG", "IN", "BR"];

    /// <summary>The fields that a mission keeps in the next council's term.</summary>
    private static readonly string[] lasting = ["funcNum", "funcStart", "funcEnd", "next", "paid"];

    public BSONObject Tree
    {
        get
        {
            if (world.Store.Find("council", "") is { } kept) return kept;
            var fresh = Fresh(world.Now);
            world.Store.Keep("council", "", fresh);
            return fresh;
        }
    }

    public BSONObject Current => Tree.Must("current");

    /// <summary>Whether no player presides over the council, so that policies come into force by themselves.</summary>
    public bool IsLedByComputer => IsComputers(Current.Must("brotherhoods")[0]);

    public void Keep()
    {
        Tree.SetField("version", Tree.Long("version") + 1);
        world.Store.Keep("council", "", Tree);
    }

    /// <summary>Catches up, in order, on what has come due since somebody last looked: elections, policies, the missions and their prizes.</summary>
    public void Advance()
    {
        while (Due().Select(due => due with { At = Math.Max(due.At, world.Now - LongestPause) }).MinBy(static due => due.At) is var next && next.At <= world.Now)
        {
            next.Happen(next.At);
            Keep();
        }
    }

    public void Donate(Brotherhood brotherhood, long points)
    {
        if (points <= 0 || Current.Must("brotherhoods").list.FirstOrDefault(seat => seat.Text("ubid") == brotherhood.Id) is not { } seat) throw new Refusal("verificationFailed");
        brotherhood.Pay(("civilizationRes", points));
        brotherhood.Keep();
        seat.SetField("civPoints", seat.Long("civPoints") + points);
        Current.SetField("civPoints", Current.Long("civPoints") + points);
        Keep();
    }

    /// <summary>Updates the president and the nation that the council shows for a brotherhood, if it has a seat there.</summary>
    public void Show(Brotherhood brotherhood)
    {
        if (Current.Must("brotherhoods").list.FirstOrDefault(seat => seat.Text("ubid") == brotherhood.Id) is not { } seat) return;
        seat.Must("brotherhoodInfo").Set(("president", brotherhood.Tree.Text("president")), ("brotherhoodNation", brotherhood.Tree.Text("brotherhoodNation")));
        Keep();
    }

    /// <summary>Counts a player's tribute. One that comes too soon after his last one changes nothing.</summary>
    /// <param name="paid">When he paid it. The tribute may have waited in a game that was closed.</param>
    public bool Respect(Player player, long paid)
    {
        if (player.NextTribute > world.Now) return false;
        player.NextTribute = Math.Clamp(paid, Math.Max(player.NextTribute, world.Now - 24 * Hour), world.Now) + GameSettings.All.Must("constControl").Must("COUNCIL_TRIBUTE_CD").n * Hour - OnTheWay;
        Current.SetField("respect", Current.Long("respect") + 1);
        Keep();
        return true;
    }

    /// <summary>Puts a policy into force until the next election, or starts a mission, which runs for a day and can be started again later.</summary>
    public void Activate(string id)
    {
        Advance();
        var policies = Current.Must("policies");
        if (!id.StartsWith("policy", StringComparison.Ordinal) || policies[id] is not { } policy) throw new Refusal("verificationFailed");
        var before = Number(id) - 1;
        var paid = Current.Long(policy.Long("requireType") == 1 ? "respect" : "civPoints") >= policy.Must("requireNum").n;
        var isInForce = Missions.Policies.Contains(id) ? policy.Long("funcEnd") > world.Now : policy.Long("status") == 1;
        if (!paid || before > 0 && policies.Long("policy" + before, "status") != 1 || isInForce) throw new Refusal("verificationFailed");
        Enforce(id, world.Now);
        Keep();
    }

    /// <summary>Puts the policy into force without checking what it requires.</summary>
    public void Enforce(string id, long at)
    {
        var policy = Current.Must("policies").Must(id);
        policy.SetField("status", 1);
        Current.SetField("shopBuff", ShopBonus);
        if (Missions.Policies.Contains(id))
        {
            world.Missions.Begin(id, at);
            return;
        }
        world.SmallTalk.Notice("TalkPolicy", at);
        if (Number(id) % 2 == 1)
        {
            foreach (var seat in Current.Must("brotherhoods").list) seat.SetField("buff", seat.Long("buff") + 100 * policy.Long("funcNum"));
            Current.Must("policies").SetField("activeBuffPolicy", id);
        }
    }

    /// <summary>The next event of each kind. Events that are due at the same moment happen in this order.</summary>
    private IEnumerable<(long At, Action<long> Happen)> Due() =>
        [.. world.Missions.Ends(), (Tree.Long("nextElection"), Elect), (Tree["nextPolicy"]?.n ?? world.Now, EnforceNext), (Tree["nextGift"]?.n ?? world.Now, Give), .. world.Missions.Starts()];

    /// <summary>
    /// Elects a new council. Whoever gave the most during the term presides. Half of the seats are for the most honored brotherhoods in which somebody has played
    /// during the term. The others go to the brotherhoods whose cities are worth most, then to those with the most honor.
    /// </summary>
    private void Elect(long at)
    {
        if (world.Brotherhoods.All().Take(Seats).Count() < Seats)
            foreach (var nation in founders) world.Brotherhoods.Settle(nation);
        var isFirst = Current.Must("brotherhoods").Count == 0;
        if (!isFirst) Remember();

        var (seats, given) = (BSONObject.arr, Current.Must("brotherhoods").list.ToDictionary(seat => seat.Text("ubid"), seat => seat.Long("civPoints")));
        // Only brotherhoods with a seat can give, and players are told that whoever gives the most leads the next council. So the most generous one keeps its seat.
        var donors = given.Keys.Where(id => given[id] > 0).OrderByDescending(id => given[id]).Select(world.Brotherhoods.Find).OfType<Brotherhood>();
        var elected = donors.Take(1).Concat(world.Brotherhoods.OfPlayers().Where(plays).Take(Seats / 2)).Concat(world.Ranks.Leading());
        foreach (var brotherhood in elected.DistinctBy(static brotherhood => brotherhood.Id).Take(Seats).OrderByDescending(brotherhood => given.GetValueOrDefault(brotherhood.Id)))
        {
            var (rank, record) = (seats.list.Count + 1, brotherhood.Tree);
            seats.Add(Row.Of(
                ("ubid", brotherhood.Id), ("rank", rank), ("civPoints", 0), ("buff", 1100 - 100 * rank),
                ("brotherhoodInfo", Row.Of(
                    ("rank", rank), ("brotherhoodIcon", record.Text("brotherhoodIcon")), ("brotherhoodNation", record.Text("brotherhoodNation")),
                    ("brotherhoodName", brotherhood.Name), ("president", record.Text("president"))))));
        }
        var before = Current.Must("policies");
        Tree.SetField("current", Fresh(at)["current"]);
        Current.SetField("brotherhoods", seats);
        Tree.SetField("nextElection", at + Term);
        if (isFirst) Found();
        else
        {
            KeepMissions(before, at);
            world.SmallTalk.Notice("TalkElection", at);
            // The new president is told, since only he can enact policies now.
            if (Leader(seats[0]) is { IsComputer: false } president) president.Send(Row.Of(("msgType", "CouncilLed")), at);
        }

        bool plays(Brotherhood brotherhood) => brotherhood.People.Any(member => member.LastPlayed >= at - Term);
    }

    private void Remember()
    {
        var (old, newest) = (BSONObject.arr, BSONObject.arr);
        foreach (var seat in Current.Must("brotherhoods").list) old.Add(Row.Of(("rank", seat.Long("rank")), ("brotherhoodInfo", seat["brotherhoodInfo"])));
        var known = Tree.Must("history").list.Append(old).ToList();
        foreach (var council in known.TakeLast(Remembered)) newest.Add(council);
        Tree.Set(("history", newest), ("forgotten", Tree.Long("forgotten") + known.Count - newest.Count));
    }

    /// <summary>
    /// Carries the missions over into the new term: a running mission goes on to its end, the numbering of each mission's runs continues, and the nations' prizes
    /// can still be claimed.
    /// </summary>
    private void KeepMissions(BSONObject before, long at)
    {
        var policies = Current.Must("policies");
        policies.SetField("nationMission", before["nationMission"]);
        foreach (var id in Missions.Policies)
        {
            foreach (var field in lasting)
                if (before.Must(id)[field] is { } value) policies.Must(id).SetField(field, value);
            if (before.Long(id, "funcEnd") <= at) continue;
            policies.Must(id).SetField("status", 1);
            Current.SetField("shopBuff", ShopBonus);
        }
    }

    /// <summary>Makes a new world's council look as if it had been at work for a while.</summary>
    private void Found()
    {
        Current.Set(("respect", 75), ("civPoints", 4000));
        for (var number = 1; number <= 3; number++) Enforce("policy" + number, Tree.Long("nextElection") - Term);
    }

    /// <summary>
    /// Puts the next policy into force. If a player presides, this is up to him until there is only just enough time left for the remaining policies. Otherwise,
    /// everybody would do without them until the next election if he stayed away, or if he only started missions.
    /// </summary>
    private void EnforceNext(long at)
    {
        Tree.SetField("nextPolicy", at + BetweenPolicies);
        var policies = Current.Must("policies");
        var remaining = policies.keys.Where(id => policies.Must(id).HasField("status") && policies.Long(id, "status") != 1 && !Missions.Policies.Contains(id)).ToList();
        if (remaining.Count > 0 && (IsLedByComputer || at + remaining.Count * BetweenPolicies >= Tree.Long("nextElection"))) Enforce(remaining[0], at);
    }

    /// <summary>Adds what brotherhoods with computer presidents give to the council. The first seat gives the most, about a fifth of <see cref="Points"/>.</summary>
    private void Give(long at)
    {
        Tree.SetField("nextGift", at + BetweenGifts);
        Current.SetField("respect", Current.Long("respect") + Salutes);
        var left = Seats;
        foreach (var seat in Current.Must("brotherhoods").list)
        {
            var points = Points * left-- * 2 / (Seats * (Seats + 1));
            if (!IsComputers(seat)) continue;
            seat.SetField("civPoints", seat.Long("civPoints") + points);
            Current.SetField("civPoints", Current.Long("civPoints") + points);
        }
    }

    private bool IsComputers(BSONObject? seat) => Leader(seat) is not { IsComputer: false };

    /// <summary>The president of the brotherhood that has the seat. Null if the brotherhood has broken up.</summary>
    private Player? Leader(BSONObject? seat) => world.Brotherhoods.Find(seat?.Text("ubid"))?.President;

    private static int Number(string policy) => int.Parse(policy[6..], CultureInfo.InvariantCulture);

    private static BSONObject Fresh(long now) => new TreePattern(now).Expand(Tables.Text("council.json"));
}
