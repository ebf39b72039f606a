using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// What the computer players do as time passes in a brotherhood with at least one human player: they donate, borrow soldiers and report who has raided them.
/// If one of them presides, he spends the funds, rewards whoever donates most and looks for wars. If a human player presides, he gets applicants instead,
/// and is replaced if he stops playing.
/// </summary>
internal sealed class BrotherhoodLife(World world)
{
    private const string Kind = "brotherhoodLife", Given = "given";

    /// <summary>How far back the computer players catch up on what they have missed.</summary>
    private const long Remembered = 30 * Day;

    private const long Week = 7 * Day;

    /// <summary>What a computer player with a palace of level 1 gives in a day. With a palace of level 5, he gives five times as much.</summary>
    private static readonly (string Fund, long Amount)[] gift = [("money", 4000), ("material", 4000), ("timeSand", 300), ("civilizationRes", 25)];

    private static readonly BSONObject rules = Tables.Of("gameSettings").Must("broControl");

    /// <param name="First">How long after a player's first visit this happens for the first time.</param>
    /// <param name="Happen">Makes it happen at the given time, and returns how long it takes until the next time.</param>
    private sealed record Habit(string Name, long First, Func<Brotherhood, BSONObject, long, long> Happen);

    /// <summary>
    /// What happens regularly. The first spending and the first search for a war come within three hours, so that a player who joins in the evening
    /// still sees them.
    /// </summary>
    private Habit[] habits => field ??=
    [
        new("applicant", 20 * Second, (own, _, _) => Apply(own)),
        new("gift", 10 * Minute, (own, _, _) => Give(own)),
        new("spending", 142 * Minute, Spend),
        new("loan", 3 * Hour, (own, _, at) => Borrow(own, at)),
        new("raid", 5 * Hour, (own, _, at) => TellRaid(own, at)),
        new("war", 168 * Minute, (own, _, at) => Search(own, at)),
        new("merit", Week, (own, life, _) => Reward(own, life)),
        new("leader", Week, (own, _, at) => ReplaceLeader(own, at)),
    ];

    /// <summary>How much contribution a computer player earns with what he gives in a day.</summary>
    public static long Worth(Player member) =>
        member.PalaceLevel * gift.Sum(static part => part.Amount * rules.Long(GiftWorth.FactorOf(part.Fund)));

    /// <summary>Catches up, in order, on what has come due since a player of this brotherhood last visited.</summary>
    public void Advance(Brotherhood own)
    {
        // Under a computer president, a brotherhood gets the usual buffs for free. Higher levels are paid for out of its funds.
        if (own.KeepLevel() | (own.IsLedByComputer && own.Strengthen())) own.Keep();
        var life = world.Store.Find(Kind, own.Id) ?? BSONObject.obj;
        var isNew = life.Count == 0;
        foreach (var habit in habits)
            if (life[habit.Name]?.n is not { } due) life.SetField(habit.Name, world.Now + habit.First);
            else if (due < world.Now - Remembered) life.SetField(habit.Name, world.Now - Remembered);
        if (isNew) Note(own, life);

        var passed = false;
        while (habits.MinBy(habit => life.Long(habit.Name)) is { } next && life.Long(next.Name) is var at && at <= world.Now)
        {
            life.SetField(next.Name, at + next.Happen(own, life, at));
            passed = true;
        }
        if (!passed && !isNew) return;
        world.Store.Keep(Kind, own.Id, life);
        if (passed) own.Keep();
    }

    public void Forget(Brotherhood own) => world.Store.Remove(Kind, own.Id);

    /// <summary>
    /// Makes a computer player apply to a brotherhood that a human player leads. Five of them apply in the first quarter of an hour, then one a day.
    /// </summary>
    private long Apply(Brotherhood own)
    {
        const int Soon = 5, Most = 15;
        if (own.IsLedByComputer || own.IsFull) return Day;
        var known = own.Members.keys.Concat(own.Tree.Keys("applicants")).Count(id => world.Players.Find(id) is { IsComputer: true });
        if (known >= Most) return Day;
        var (nation, honor) = (own.Tree.Text("brotherhoodNation"), own.President.Honor);
        var applicant = world.Players.Computers(nation).Select(world.Players.Of)
            .FirstOrDefault(player => player.Brotherhood == "" && Math.Abs(player.Honor - honor) < 100 + honor / 4 && !Brotherhoods.HasApplied(player, own));
        if (applicant is null && GeographyTables.Capital(nation) is null) return Day;
        applicant ??= Crowd.Newcomer(world, nation, Crowd.Strength(honor) + Random.Shared.Next(1, 8), Random.Shared);
        world.Brotherhoods.Apply(applicant, own);
        return known + 1 < Soon ? 3 * Minute : Day;
    }

    private long Give(Brotherhood own)
    {
        var givers = own.Computers.ToList();
        if (givers.Count == 0) return Hour;
        var giver = Any(givers);
        foreach (var (fund, amount) in gift) own.Add(fund, amount * giver.PalaceLevel);
        own.Credit(giver.Id, Worth(giver));
        return Day / givers.Count;
    }

    /// <summary>Makes a computer president spend the funds. If no player has visited for a while, he spends in one go what has accumulated.</summary>
    private long Spend(Brotherhood own, BSONObject life, long at)
    {
        const long Pause = Day / 2;
        if (at > world.Now - Pause && own.IsLedByComputer) Steward.Do(own, own.President.Id, Treasurer.Spend);
        return Pause;
    }

    /// <summary>Lends a computer player a twentieth of the brotherhood's soldiers of one type. Types with fewer than twenty soldiers are left out.</summary>
    private long Borrow(Brotherhood own, long at)
    {
        var (members, types) = (own.Computers.ToList(), Names.Units.Where(type => own.Tree.Long("units", type, "own") >= 20).ToList());
        if (members.Count == 0 || types.Count == 0) return Day;
        var type = Any(types);
        own.Lend(Any(members), type, own.Tree.Long("units", type, "own") / 20, at);
        return Day;
    }

    /// <summary>Reports that a computer player has been raided by another one with about as much honor, so that the other members can take revenge.</summary>
    private long TellRaid(Brotherhood own, long at)
    {
        var members = own.Computers.ToList();
        if (members.Count == 0) return Day;
        var victim = Any(members);
        if (world.Players.Near(victim, victim.Honor).FirstOrDefault(other => other.IsComputer && other.Brotherhood != own.Id) is not { } raider) return Day;
        var face = Row.Of(("uuid", raider.Id), ("nation", raider.Nation));
        if (world.Brotherhoods.Badge(raider.Brotherhood) is { } badge)
            foreach (var field in badge.keys) face.AddField(field, badge[field]);
        own.Want(Guid.NewGuid().ToString(), raider.Name, face, victim, at);
        return 18 * Hour;
    }

    /// <summary>Makes a computer president look for a war every other day. Wars that were missed while no player visited aren't caught up on.</summary>
    private long Search(Brotherhood own, long at)
    {
        if (own.IsLedByComputer) world.Wars.Search(own);
        return world.Now - at + 2 * Day;
    }

    /// <summary>
    /// Under a computer president, promotes the human player who has given most in the past week. A member becomes an officer, and an officer becomes
    /// the president.
    /// </summary>
    private long Reward(Brotherhood own, BSONObject life)
    {
        if (own.IsLedByComputer && own.People.MaxBy(given) is { } best && given(best) > 0)
            own.Promote(best.Id);
        Note(own, life);
        return Week;

        long given(Player member) => own.Members.Long(member.Id, "totalContribution") - life.Long(Given, member.Id);
    }

    /// <summary>
    /// Only the president can begin wars and spend the funds. So if he has stopped playing, a member who still plays takes his place. But if nobody has played for
    /// a week, perhaps because the server was off, the president gets another week to come back, too.
    /// </summary>
    private long ReplaceLeader(Brotherhood own, long at)
    {
        if (at < world.Now - Week) return world.Now - at + Week;
        if (own.President.HasStopped) own.ReplacePresident();
        return world.Now - at + Day;
    }

    private static void Note(Brotherhood own, BSONObject life) =>
        life.SetField(Given, Row.Each(own.Members.keys, id => own.Members.Long(id, "totalContribution")));

    private static T Any<T>(List<T> list) => list[Random.Shared.Next(list.Count)];
}
