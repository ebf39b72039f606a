using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// What a player's soldiers have learned from scrolls. The player's device reports both the scrolls' power and the soldiers' strength: the power must have been
/// paid for, and the strength must follow from it.
/// </summary>
internal sealed class Lessons
{
    private static readonly DataEngine rules = new();

    /// <summary>
    /// For each power that a scroll can have: how much a scroll with this power has taught the soldiers, as a multiple of the gain in its table row, and how
    /// much the player has paid for this power, as a multiple of the scroll's basic price.
    /// </summary>
    private static readonly (int Taught, int Paid)[] steps = [.. Enumerable.Range(0, 102).Select(Reach)];

    private static readonly Lesson[] all = [.. new[] { ("scrolls", "Scrolls"), ("compoundScrolls", "CompoundScrolls") }.SelectMany(static kind =>
        Tables.Of(kind.Item2).keys.Select(id => new Lesson(kind.Item1, id, Tables.Of(kind.Item2).Must(id))).Where(static lesson => lesson.Type != ""))];

    private static readonly ILookup<(string Type, string Stat), Lesson> byStat =
        all.SelectMany(static lesson => Names.Stats.Where(stat => lesson.Scroll.Long(stat) > 0).Select(stat => (Key: (lesson.Type, stat), lesson))).ToLookup(static entry => entry.Key, static entry => entry.lesson);

    private readonly Player player;
    private readonly Dictionary<Lesson, int> before;

    /// <summary>Notes what the soldiers know before the upload changes it.</summary>
    public Lessons(Player player, BSONObject upload)
    {
        this.player = player;
        before = all.Where(lesson => upload[lesson.Section] is { IsObject: true } told && told.HasField(lesson.Id)).ToDictionary(static lesson => lesson, Power);
    }

    private sealed class Lesson(string section, string id, BSONObject scroll)
    {
        public string Section => section;
        public string Id => id;

        /// <summary>The scroll's row in the table.</summary>
        public BSONObject Scroll => scroll;

        /// <summary>The type of the soldiers who learn from the scroll, or "" if the scroll is for magic.</summary>
        public string Type { get; } = Tables.Of("Units")[scroll.Text("unlockUnit")].Text("unitType");
    }

    /// <summary>Forgets the new lessons, if the player's city can't have paid for them since it was founded.</summary>
    public void Bound()
    {
        var learned = before.Where(lesson => Power(lesson.Key) > lesson.Value).ToList();
        if (learned.Count == 0) return;
        var price = Till.Prices(player, at: 0, till => Row.Of(("money", learned.Sum(lesson =>
            (long)ActivationTerms.MoneyEach(till, lesson.Key.Scroll.ToXSONObject()) * (steps[Power(lesson.Key)].Paid - steps[lesson.Value].Paid))))).First();
        if (player.HasTimeToLearn(price.Long("money") / (double)Claims.Store(player, "money"))) return;
        Refusal.Tell(player, "more scrolls than his city could pay for");
        foreach (var (lesson, power) in learned) player[lesson.Section].Must(lesson.Id).SetField("power", power);
        foreach (var section in learned.Select(static lesson => lesson.Key.Section).Distinct()) player.Keep(section);
    }

    /// <summary>
    /// The most that soldiers of this type can have gained from scrolls. For each scroll, this includes one lesson more than the device has reported, because
    /// it may report the latest one only later.
    /// </summary>
    public long Gain(string type, string stat) => byStat[(type, stat)].Sum(lesson => lesson.Scroll.Long(stat) * steps[Power(lesson) + 1].Taught);

    /// <summary>What soldiers of this type have gained from the lessons that are new in this upload.</summary>
    public long NewGain(string type, string stat) => byStat[(type, stat)].Where(before.ContainsKey).Sum(lesson => lesson.Scroll.Long(stat) * (steps[Power(lesson)].Taught - steps[before[lesson]].Taught));

    private int Power(Lesson lesson) => (int)Math.Clamp(player.SectionOrNull(lesson.Section)?[lesson.Id].Long("power") ?? 0, 0, 100);

    private static (int Taught, int Paid) Reach(int power)
    {
        var (taught, paid) = (0, 0);
        for (var at = 0; at < power; at += Math.Max(1, rules.getScrollPowerInc(at)))
        {
            var quality = rules.scrollPowerToQuality(at);
            (taught, paid) = (taught + quality, paid + ActivationTerms.FactorAt(quality));
        }
        return (taught, paid);
    }
}
