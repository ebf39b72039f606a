using System.Globalization;
using Quorvel.Client;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Tests the balance over a month. A player looks in three times a day for ten minutes, and the city goes on without him in between. The curves
/// show where he makes no progress, and which stores are full for days.
/// </summary>
static class Days
{
    /// <summary>Hours until the next visit: the player comes at 8 a.m., at 1 p.m. and at 8 p.m.</summary>
    private static double[] pauses = [5, 7, 12];

    private static double minutes = 10;

    /// <summary>The day of each visit, and whether the player saw nothing new during the visit.</summary>
    private static readonly List<(int Day, bool IsDull)> dull = [];

    private static readonly string[] buildings = ["palace", "barrack", "evolutionLab", "bank", "factory", "camp", "warehouse", "treasury", "intelligence", "blackSuite"];

    /// <summary>The parts of the picture: each panel shows the curves of one part of the game.</summary>
    private static readonly Panel[] panels =
    [
        new("Levels", [.. buildings.Select(static name => new Curve(name, player => player.Level(name)))]),
        new("Stores, % full", [.. Names.Resources.Select(static name => new Curve(name, player => 100.0 * player.Stock(name) / player.Game.d.db.Long("playerInfo", name, "maxPoints"), IsStore: true))]),
        new("People",
        [
            new("player's level", static player => player.Game.d.db.Int("playerInfo", "prestigeLv")),
            new("new things met", static player => player.News.Count),
            new("lessons learned", static player => player.Game.d.db["civilizations"].list.Count(static lesson => lesson.Int("curStat") == 1)),
            new("soldiers' stars", static player => player.Game.d.db["units"].list.Sum(static soldiers => soldiers.Int("star"))),
            new("scrolls' power / 100", static player => player.Game.d.db["scrolls"].list.Concat(player.Game.d.db["compoundScrolls"].list).Sum(static scroll => scroll.Int("power")) / 100.0),
        ]),
        new("Army",
        [
            new("soldiers' room", static player => player.Game.d.db.Int("playerInfo", "maxPopulation")),
            new("room taken", static player => player.Game.d.db.Int("playerInfo", "currentPopulation")),
            new("honor", static player => player.Game.d.db.Int("battles", "gloryMedals")),
        ]),
        new("The king", [new("policies' levels", static player => player.KingLevels("policy")), new("equipment's levels", static player => player.KingLevels("equipment"))]),
        new("The king's things, worth in gems", [new("at hand", static player => player.KingWorth / 100), Received("king's things")]),
        new("Arena", [new("places below him", static player => player.ArenaPlaces)]),
        new("The world's cities",
        [
            new("cities held", static player => player.Cities.Count()),
            new("their stars", static player => player.Cities.Sum(city => player.Game.cityData.Int(city, "st"))),
            new("armies sent / 10", static player => player.Game.d.db.Int("playerInfo", "wwBattleCount") / 10.0),
        ]),
        new("Brotherhood",
        [
            new("its level", static player => player.Brotherhood.Int("lv")),
            new("its barracks", static player => player.Brotherhood.Int("barrackLv")),
            new("its members", static player => player.Brotherhood.At("members")?.Count ?? 0),
            new("its buffs' levels", static player => player.Brotherhood.At("memberBuff")?.list.Sum(static buff => buff.Int("curLv")) ?? 0),
            new("wars won, of 20", static player => player.WarsWon),
        ]),
        new("Brotherhood's funds, thousands",
        [
            .. Names.Resources.Select(static fund => new Curve("its " + fund, player => player.Brotherhood.Long(fund) / 1000.0)),
        ]),
        new("Brotherhood's army",
        [
            new("its room", static player => player.Brotherhood.Int("barrack", "maxPopulation")),
            new("its room taken", static player => player.Brotherhood.Int("barrack", "currentPopulation")),
        ]),
        new("Gems", [new("gems", static player => player.Game.d.db.Int("playerInfo", "gem")), Received("gems"), Received("arena coins")]),
        new("Received, millions", [Received("money", 1e6), Received("material", 1e6)]),
        new("Stored, MB", [new("his device", static player => player.Files.Device / 1e6), new("the world", static player => player.Files.World / 1e6)]),
        new("What the council gives, %",
        [
            new("money", static player => 100 * player.Game.bm.getMoneyPolicyBuff()),
            new("material", static player => 100 * player.Game.bm.getMaterialPolicyBuff()),
            new("cheaper training", static player => 100 - 100 * player.Game.bm.getTSTrainBuff()),
        ]),
    ];

    /// <summary>A curve of how much the player has received so far, including what he has spent.</summary>
    private static Curve Received(string good, double unit = 1) =>
        new(good + " received", player => player.Earned[Array.IndexOf(Newcomer.GoodsNames, good)] / unit);

    private sealed record Panel(string Title, Curve[] Curves);

    /// <param name="IsStore">True for a store, which must not stay full; all other curves must grow.</param>
    private sealed record Curve(string Name, Func<Newcomer, double> Value, bool IsStore = false)
    {
        /// <summary>The values at the end of each visit.</summary>
        public List<(double Day, double Value)> Points { get; } = [];

        /// <summary>The longest time for which a store stayed full or any other value didn't grow, and the day on which that time began.</summary>
        public (double Days, double From) Pause
        {
            get
            {
                var (longest, since, best) = ((Days: 0.0, From: 0.0), 0.0, Points[0].Value);
                foreach (var (day, value) in Points)
                {
                    if (IsStore ? value < 95 : value > best) (since, best) = (day, value);
                    if (day - since > longest.Days) longest = (day - since, since);
                }
                return longest;
            }
        }
    }

    /// <summary>
    /// Plays for thirty days, or for the given number of days. "-v" also prints everything that the player does. With "--waits", he never fights;
    /// with "--brief", he looks in once a day for four minutes; with "--founds", he founds his own brotherhood. "--keep FOLDER" must come last: it
    /// keeps the game's files in that folder, so that somebody can play on in this city.
    /// </summary>
    public static int Run(string[] args)
    {
        var folder = args is [.., "--keep", var chosen] ? Path.GetFullPath(chosen) : null;
        var days = args.Select(static arg => int.TryParse(arg, out var number) ? number : 0).FirstOrDefault(static number => number > 0, 30);
        using var player = new Newcomer(folder) { Fights = !args.Contains("--waits"), Founds = args.Contains("--founds") };
        var (told, shown) = (0, 0);
        if (args.Contains("--brief")) (minutes, pauses) = (4, [24]);
        for (var visit = 0; visit < days * pauses.Length; visit++)
        {
            player.Visit(minutes, TimeSpan.FromHours(pauses[visit % pauses.Length]) - TimeSpan.FromMinutes(minutes));
            foreach (var curve in panels.SelectMany(static panel => panel.Curves)) curve.Points.Add((player.Minute / 1440, curve.Value(player)));
            if (args.Contains("-v"))
                foreach (var (minute, deed) in player.Deeds.Skip(told)) Console.WriteLine($"{minute / 1440,7:0.000}  {deed}");
            told = player.Deeds.Count;
            Console.WriteLine($"day {1 + visit / pauses.Length,2} {player}");
            Console.WriteLine($"       new: {string.Join(", ", player.News.Skip(shown).Select(static news => news.Text))}");
            dull.Add((1 + visit / pauses.Length, player.News.Count == shown));
            shown = player.News.Count;
            player.Return();
        }
        if (folder is not null) player.Leave();
        Tell(days);
        TellSources(player, days);
        Console.WriteLine($"Visits without anything new: {dull.Count(static visit => visit.IsDull && visit.Day <= 14)} of {dull.Count(static visit => visit.Day <= 14)} in the first two weeks, "
            + $"{dull.Count(static visit => visit.IsDull && visit.Day > 14)} of {dull.Count(static visit => visit.Day > 14)} afterwards");
        using var picture = ContactSheet.Stack([.. panels.Select(panel => Chart.Draw(panel.Title, days, [.. panel.Curves.Select(static curve => (curve.Name, (IReadOnlyList<(double, double)>)curve.Points))]))]);
        Console.WriteLine(TestClient.Save(picture, "days"));
        foreach (var (kind, (times, change)) in player.Balance)
            Console.WriteLine($"{kind,-18}{times,6}  " + string.Join("  ", Newcomer.GoodsNames.Zip(change).Where(static good => good.Second != 0).Select(static good => $"{good.First} {good.Second:+#,0;-#,0}")));
        return 0;
    }

    private static int[] Shown(int days) => [.. new[] { 1, 2, 3, 5, 7, 10, 14, 20, 25, 30 }.Where(day => day <= days)];

    /// <summary>
    /// Prints how much each kind of deed earns in a day, and its share of what all deeds earn, in percent. Each column is the average of the days since
    /// the previous column.
    /// </summary>
    private static void TellSources(Newcomer player, int days)
    {
        var shown = Shown(days);
        var sources = player.Brought.Keys.Select(static key => key.Source).Where(static source => source != "").Distinct().Order().ToArray();
        for (var at = 0; at < Newcomer.BroughtNames.Length; at++)
        {
            var good = at;
            Console.WriteLine($"\n{"A day's " + Newcomer.BroughtNames[good] + (good < 2 ? ", thousands" : ""),-26}" + string.Concat(shown.Select(static day => $"{day,13}")) + "   from day 5 on");
            Row("the city itself, gifts", (from, to) => $"{Number(Sum("", from, to) - Deeds(from, to), to - from)}     ");
            Row("all deeds", (from, to) => $"{Number(Deeds(from, to), to - from)}     ");
            foreach (var source in sources.Where(source => Sum(source, 0, days) > 0).OrderByDescending(source => Sum(source, Math.Min(4, days - 1), days)))
                Row("  " + source, (from, to) => $"{Number(Sum(source, from, to), to - from)} {Sum(source, from, to) / (double)Math.Max(1, Deeds(from, to)),3:0 %}");

            long Sum(string source, int from, int to) => Enumerable.Range(from + 1, to - from).Sum(day => player.Brought.GetValueOrDefault((source, day))?[good] ?? 0);
            long Deeds(int from, int to) => sources.Sum(source => Sum(source, from, to));
            string Number(long sum, int span) => string.Create(CultureInfo.InvariantCulture, $"{sum / (good < 2 ? 1000.0 : 1) / span:#,0}");
            void Row(string name, Func<int, int, string> cell) =>
                Console.WriteLine($"{name,-26}" + string.Concat(shown.Select((day, column) => $"{cell(column == 0 ? 0 : shown[column - 1], day),13}")) + (days > 4 ? $"{cell(4, days),16}" : ""));
        }
    }

    private static void Tell(int days)
    {
        var shown = Shown(days);
        Console.WriteLine($"\n{"at the end of day",-22}" + string.Concat(shown.Select(static day => $"{day,8}")));
        foreach (var panel in panels)
        {
            Console.WriteLine(panel.Title);
            foreach (var curve in panel.Curves)
                Console.WriteLine($"  {curve.Name,-20}" + string.Concat(shown.Select(day => $"{curve.Points[pauses.Length * day - 1].Value,8:0}"))
                    + string.Create(CultureInfo.InvariantCulture, $"   {(curve.IsStore ? "full" : "stands still")} for {curve.Pause.Days:0.0} days from day {curve.Pause.From:0.0} on"));
        }
    }
}
