using System.Globalization;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// A new player who learns quickly: every few seconds he does one thing that gets him ahead, by the game's own rules and on a real server. The game's
/// time runs much faster than the clock, so an hour of play takes seconds.
/// </summary>
public sealed partial class Newcomer : IDisposable
{
    private const int ThinkingTime = 4;

    private static readonly string[] Wishes =
        ["Barrack", "Camp", "Bank", "Factory", "EvolutionLab", "Warehouse", "Treasury", "ForeignMinistry", "BlackSuite", "Intelligence", "Cemetery"];

    private readonly TemporaryFolder device = new();
    private readonly TestServer server;
    private readonly long start;
    private TestClient client;

    /// <summary>
    /// The minute in which he ends the game. Just before that, he begins work that takes a long time, and saves nothing for later, because his stores will be
    /// full when he comes back.
    /// </summary>
    private double end = double.PositiveInfinity;

    /// <summary>How long he will be away between this visit and the next one.</summary>
    private TimeSpan away;

    /// <summary>The resources whose stores were full when he came back.</summary>
    private string[] wasFull = [];

    /// <summary>
    /// Whether a test counts what his city has while he plays. If so, he takes nothing that the test can't foresee, such as rewards and what spies find,
    /// and doesn't spend gems.
    /// </summary>
    private readonly bool isCounted;

    /// <summary>
    /// For each kind of battle, what his army was worth when he last found nobody whom he could beat. He looks again when his army is worth clearly more.
    /// </summary>
    private readonly Dictionary<string, long> tooSmall = new() { ["normal"] = 0, ["campaign"] = 0, ["arena"] = 0 };

    /// <summary>
    /// What his soldiers are worth in battle, divided by what they cost. Scrolls, strategies and the king's items raise it. This is his own estimate,
    /// which he corrects after each raid.
    /// </summary>
    private double skill = 1;

    /// <param name="folder">A new folder in which the game's files are kept, so that somebody can play on. Null if nothing needs to be kept.</param>
    public Newcomer(string folder = null)
    {
        Log.Sink = static (_, _) => { };
        server = folder is null ? new TestServer { Now = TestTime.Now }
            : new TestServer(Path.Combine(folder, "world"), now: DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());
        client = new TestClient(server: server, data: folder ?? device.Path);
        client.PlayAsGuest();
        server.SetNextGift(game.d.uuid, 0);
        start = Begin();
    }

    /// <summary>Plays on in a city that is already open, for a test that counts what the city has.</summary>
    public Newcomer(TestClient client)
    {
        isCounted = true;
        this.client = client;
        start = Begin();
    }

    private long Begin()
    {
        client.Until(() => client.UI.sceneLoaded && game.itemCacheBuilt, 30);
        return game.d.serverTime;
    }

    /// <summary>How many seconds he watches a battle. He gets the loot, and loses the fallen soldiers, after ten seconds.</summary>
    public double BattleTime { get; init; } = 12;

    /// <summary>Whether he attacks anybody.</summary>
    public bool Fights { get; init; } = true;

    public TestServer Server => server;
    public string Id => game.d.uuid;
    public string Name => game.d.username;

    /// <summary>How often his game failed to reach the server. The count starts over after a while without failures.</summary>
    public int FailedRequests => game.r.failedTimes;

    /// <summary>What he did, and when.</summary>
    public List<(double Minute, string Text)> Deeds { get; } = [];

    public double Minute => (game.d.serverTime - start) / 60_000.0;

    private bool isLeaving => end - Minute < 2;

    /// <summary>Whether the store is almost full.</summary>
    private bool IsFull(string resource) => Room(resource) < player.Long(resource, "maxPoints") / 20;

    private bool isFuller(string one, string other) => Fullness(one) > Fullness(other);

    private double Fullness(string resource) => (double)Stock(resource) / player.Long(resource, "maxPoints");

    private long Room(string resource) => Math.Max(0, player.Long(resource, "maxPoints") - Stock(resource));

    private DataEngine game => Game;
    private XSONObject db => game.d.db;
    private XSONObject player => db["playerInfo"];

    public void Dispose()
    {
        if (server is not null)
        {
            client.Dispose();
            server.Dispose();
        }
        device.Dispose();
    }

    /// <summary>Plays for some minutes, and prepares his city for the time that he will be away. <see cref="Return"/> then lets that time pass.</summary>
    public void Visit(double minutes, TimeSpan pause)
    {
        (end, away) = (Minute + minutes, pause);
        Play(minutes);
    }

    /// <summary>Ends the game, and opens it again when the pause is over.</summary>
    public void Return()
    {
        game.Run(game.quitGame());
        client.Until(() => client.Platform.QuitAsked, 30);
        var data = client.Platform.DataFolder;
        client.Dispose();
        server.Now += (long)away.TotalMilliseconds;
        client = new TestClient(server: server, data: data);
        client.Until(() => client.UI.initFinished, 60);
        Begin();
        busy = Minute;
        wasFull = [.. Names.Resources.Where(IsFull)];
        foreach (var mode in tooSmall.Keys) tooSmall[mode] = 0;
    }

    public void Play(double minutes)
    {
        for (var until = Minute + minutes; Minute < until;)
        {
            var (before, began) = (Goods, game.d.serverTime);
            Count();
            ReadWarEnd();
            var deed = Act();
            if (deed is not null)
            {
                Deeds.Add((Minute, deed));
                var kind = deed.StartsWith("empties") ? deed : deed.Split(deed.StartsWith("fights") ? ':' : ' ')[0].TrimEnd(':');
                Book(kind, before);
                if (sources.TryGetValue(kind.StartsWith("empties") ? "empties" : kind, out var source)) Note(source, before, began);
            }
            Count();
            LookAround();
            client.Advance(ThinkingTime, Clock.LongestAdvance);
            Wait(hasActed: deed is not null);
        }
    }

    /// <summary>
    /// Ends the game as players do. A server that starts notes the world's time, which never goes back. So after a last start, the city goes on from here.
    /// </summary>
    public void Leave()
    {
        if (!client.Stage.Finish(Device.Patience)) throw new TimeoutException("Not everything was saved in time");
        Preferences.Save();
        server.Restart();
    }

    /// <summary>His state in one line.</summary>
    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"{Minute,5:0.0} min  gems {Earned[Array.IndexOf(GoodsNames, "gems")]}  level {player.Int("prestigeLv"),2}  palace {Level("palace")}  barrack {Level("barrack")}  bank {Level("bank")}  factory {Level("factory")}  lab {Level("evolutionLab")}  army {game.getCurrentUnitTotalValue(),7} ({game.getCurrentPopulation()}/{game.getMaxPopulation()})"
        + $"  money {Stored("money")}  material {Stored("material")}  sand {Stored("timeSand")}  learning {Stored("civilizationRes")}  honor {game.getPlayerHonor(),4}  stamina {player.Int("pvpData", "currentStamina"),3}  king {KingWorth / 100}");

    private string Stored(string resource) => $"{Stock(resource),6}/{player.Long(resource, "maxPoints")}";

    /// <summary>The size of his device's files and of the world's files, in bytes.</summary>
    public (long Device, long World) Files => (Size(device.Path), Size(server.Folder));

    private static long Size(string folder)
    {
        try
        {
            return new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories).Sum(static file => file.Length);
        }
        catch (IOException missing) when (missing is FileNotFoundException or DirectoryNotFoundException && Directory.Exists(folder))
        {
            // A save has just replaced one of the files.
            return Size(folder);
        }
    }

    public DataEngine Game => client.Game;

    public long Stock(string resource) => player.Long(resource, "curPoints");

    public int Level(string building) => db.Int("buildings", building + "Lv");

    /// <summary>Does the first thing that can be done now, if there is any. Each new part of the game needs one more method here.</summary>
    public string Act() => Collect() ?? OpenChest() ?? Build() ?? Learn() ?? (IsFull("civilizationRes") ? Plan() : null) ?? Upgrade() ?? Refill() ?? Plan() ?? Train() ?? Rule() ?? Spy() ?? SpendGems() ?? Bet() ?? Explore() ?? Befriend() ?? Challenge() ?? Conquer() ?? PlayQuickWar() ?? Fight() ?? HurryScroll() ?? Greet();

    /// <summary>Begins a lesson, preferably one that a building needs for its next level. Several lessons can run at once.</summary>
    private string Learn()
    {
        if (client.UI.evolutionLabObj?.Get<EvolutionLab>() is not { b: true } lab) return null;
        var wanted = new[] { "Barrack", "Bank", "Factory" }.Select(type => new UpgradeTerms(game, type, db.Int("buildings", Building.counter(type, "Lv")) + 1).civilization).ToArray();
        foreach (var number in Enumerable.Range(1, 37).OrderBy(number => wanted.Contains(number) ? 0 : 1))
        {
            if (!new CivilizationTerms(game, number).met) continue;
            lab.evolve(number.ToString());
            return "learns " + db.Text("Civilizations", "civilization" + number, "civName");
        }
        return null;
    }

    private string Build()
    {
        if (game.getBuildingUpgradeQuota() < 1) return null;
        foreach (var type in Wishes)
        {
            var first = db["Buildings"][type]["lv1"];
            if (db.Int("buildings", Building.counter(type, "Nr")) >= db.Int("Buildings", "Palace", "lv" + Level("palace"), "max" + type)
                || Level("palace") < first.Int("unlockPalaceLv") || Stock("material") < first.Long("buildMaterial")) continue;
            new SceneObject(client.Stage, "shop", client.UI.root).Add<BtnBuild>().doBuild(type);
            client.Advance(1);
            client.UI.temp.GetInChildren<BtnYes>().OnPointerDown(client.Stage.Pointer.Event);
            client.UI.cancelPlacing();
            return "builds " + type;
        }
        return null;
    }

    /// <summary>
    /// First he upgrades buildings that unlock something, and warehouses that are too small to hold the price of such a building. While he saves
    /// material for these, he upgrades other buildings only if they are cheap; banks and factories may cost more. If upgrading one of these other
    /// buildings would take longer than he stays, he waits until his last two minutes, or until his warehouses are full. Then he prefers upgrades that
    /// take about as long as he will be away. If he can begin only one more, he prefers the cheapest.
    /// </summary>
    private string Upgrade() => Upgrade(isLeaving) ?? (IsFull("material") ? Upgrade(isLeaving: true) : null);

    private string Upgrade(bool isLeaving)
    {
        var quota = game.getBuildingUpgradeQuota();
        if (quota < 1) return null;
        var standing = client.UI.buildingUIRoot.Children.Select(item => item.Get<Building>()).Where(building => building is { b: true })
            .Select(building => (Building: building, Record: db["buildings"][building.buildingID])).Where(found => !found.Record.Flag("upgrading"))
            .Select(found => (found.Building, found.Record, Terms: new UpgradeTerms(game, found.Record.Text("type"), found.Record.Int("lv") + 1)))
            .Where(found => found.Terms is { exists: true, hasPlayerLv: true, hasPalace: true, hasCivilization: true } && (found.Building is not Barrack || found.Terms.hasStars))
            .OrderBy(found => found.Terms.price).ToList();
        var (room, left) = (player.Long("material", "maxPoints"), (end - Minute) * 60);
        var isCramped = standing.Exists(found => isOpening(found.Building) && found.Terms.price > room);
        var limit = isLeaving ? long.MaxValue : standing.Where(found => opens(found.Building) && found.Terms.price <= room).Select(found => found.Terms.price / 2).FirstOrDefault(long.MaxValue);
        // Buildings that earn nothing must also be cheaper than the next bank or factory, so that they don't delay it.
        var earning = isLeaving ? long.MaxValue : standing.Where(found => found.Building is Bank or Factory && found.Terms.price <= limit && found.Terms.seconds <= left)
            .Select(found => found.Terms.price).FirstOrDefault(long.MaxValue);
        foreach (var (building, record, terms) in standing.OrderBy(found => opens(found.Building) ? 0 : 1).ThenBy(found => isLeaving ? plenty(found.Building) : 0)
            .ThenBy(found => isLeaving && quota > 1 ? Math.Abs(away.TotalSeconds - found.Terms.seconds) : found.Terms.price))
        {
            if (!opens(building) && (terms.price > (building is Bank or Factory ? limit : Math.Min(limit / 3, earning / 4 * 3)) || !isLeaving && terms.seconds > left)) continue;
            building.upgrade();
            if (record.Flag("upgrading")) return $"upgrades {record.Text("type")} to {record.Int("lv") + 1}";
        }
        return null;

        bool opens(Building building) => isOpening(building) || isCramped && building is Warehouse;
        // Stores that were full when he came back are upgraded first. Other buildings for money come last if money is closer to its limit than material,
        // and vice versa.
        int plenty(Building building) => building is Treasury && wasFull.Contains("money") || building is Warehouse && wasFull.Contains("material") ? -1 : building is Bank or Treasury && isFuller("money", "material") || building is Factory or Warehouse && isFuller("material", "money") ? 1 : 0;
        bool isOpening(Building building) => building is Palace or Barrack or EvolutionLab or Intelligence or BlackSuite || building is ForeignMinistry && AwaitsMinistry;
    }

    /// <summary>Whether there is a lesson for which he lacks only civilization points.</summary>
    private bool IsSavingForLesson => Enumerable.Range(1, 37).Select(number => new CivilizationTerms(game, number)).Any(static lesson => lesson is { exists: true, isWithinReach: true, isRunning: false, isKnown: false });

    /// <summary>Whether the laboratory's next level unlocks lessons that he will want to pay for.</summary>
    private bool IsLessonInSight => Enumerable.Range(1, 37).Select(number => new CivilizationTerms(game, number)).Any(lesson => lesson is { exists: true, isKnown: false } && lesson.labLv == Level("evolutionLab") + 1);

    /// <summary>
    /// Improves his weakest strategy if he can easily afford the next step. If he has almost no room left for civilization points, he
    /// improves his strongest one instead.
    /// </summary>
    private string Plan()
    {
        if (!game.checkStrategyUpgradeVacancy()) return null;
        var isFull = IsFull("civilizationRes");
        var spare = IsSavingForLesson ? Stock("civilizationRes") / 10 : isFull ? long.MaxValue : Stock("civilizationRes") / (IsLessonInSight ? 10 : 2);
        foreach (var name in Names.Strategies.OrderBy(name => game.getStrategyRawStrength(name) * (isFull ? -1 : 1)))
        {
            var terms = new StrategyTerms(game, name);
            if (terms.isOpen && 4L * terms.material < Stock("material") && terms.civRes < spare && game.upgradeStrategy(name)) return $"plans {name} {terms.strength + terms.step}";
        }
        return null;
    }

    /// <summary>
    /// Trains as many soldiers as he can pay for and house, as soon as a tenth of the camps is free. If his treasuries are full, a fiftieth is enough.
    /// </summary>
    private string Train()
    {
        var room = game.getMaxPopulation() - game.getCurrentPopulation();
        var least = game.getMaxPopulation() / (IsFull("money") ? 50 : 10);
        if (room == 0 || room < least || IsSavingForExpedition) return null;
        var (order, trained) = Order(room, Stock("money"));
        var cost = XSONObject.obj;
        game.getTrainCost(order, cost, false);
        return trained >= least / 2 && game.train(cost) ? $"trains {trained}" : null;
    }

    /// <summary>An order for soldiers of all types that he has unlocked. Each type gets the same share of camp space, money and time sand.</summary>
    private (XSONObject Order, long Count) Order(long room, long money)
    {
        var known = Names.Units.Where(game.isUnitTypeUnlocked).ToArray();
        var order = XSONObject.obj;
        var ordered = 0L;
        var sand = Stock("timeSand") - SandForSearches;
        foreach (var type in known)
        {
            var count = new[] { room / known.Length / game.getCurrentUnitPopulationByType(type), money / known.Length / game.getCurrentUnitPriceByType(type), sand / known.Length / game.getCurrentUnitTimeSandByType(type) }.Min();
            order.AddField(type + "Amount", Math.Max(0, count));
            ordered += Math.Max(0, count);
        }
        return (order, ordered);
    }

    /// <summary>The time sand that he keeps for finding opponents.</summary>
    private long SandForSearches => Math.Max(600, 10 * game.getMatchTS());

    /// <summary>Whether he has never done this kind of deed. He tries a new one as soon as he can, even with few soldiers or spies.</summary>
    private bool IsNew(string deed) => !Balance.ContainsKey(deed);

    /// <summary>
    /// Trains spies and sends them out as soon as he can pay for enough of them to nearly fill their house. He doesn't spend the time sand that his
    /// soldiers may need.
    /// </summary>
    private string Spy()
    {
        if (isCounted || client.UI.spyHouse is not { } house || house.isMarching()) return null;
        var (room, row) = (house.getMaxSpyNumber(), db.At("Buildings", "BlackSuite", "lv" + Level("blackSuite")));
        if (room == 0) return null;
        var count = new[] { room - house.getCurrentSpyNumber(), (Stock("timeSand") - Math.Max(20_000, SandForSearches)) / row.Long("trainTime"), Stock("material") / row.Long("trainMaterial") }.Min();
        if (count < room * (IsNew("sends") ? 0.25 : 0.8)) return null;
        var cost = XSONObject.obj;
        house.getTrainCost(XSONObject.obj.With(("trainSpies", count)), cost);
        return house.train(cost) && house.march() ? $"sends {count} spies" : null;
    }

    private bool CanFight => Fights && !client.UI.isMatchBattling() && client.UI.canBattle;

    /// <summary>Whether his last battle was one of the campaign. It is true at first, so that he begins with a raid.</summary>
    private bool wasCampaign = true;

    /// <summary>
    /// Fights a battle of the campaign, or raids the opponent who promises the largest <see cref="Profit"/>. He alternates between the two, but if he
    /// knows when he has to leave, the campaign comes first, because its battles are free.
    /// </summary>
    public string Fight()
    {
        if (!CanFight) return null;
        var screen = client.UI.ctlBattleUI;
        var army = game.getCurrentUnitTotalValue();
        // A player with money to spare can replace the soldiers whom he loses, so he also fights for honor and scrolls.
        var isRich = Stock("money") > player.Long("money", "maxPoints") / 2;
        var (hasMatch, hasCampaign) = (game.isAttackStaminaEnough() && game.isMatchTSEnough() && army > 1.2 * tooSmall["normal"],
            game.isAICampaignAvaiable() && !(IsFull("money") && IsFull("material")) && army > 1.2 * tooSmall["campaign"]);
        if (!hasMatch && !hasCampaign) return null;
        var mode = hasCampaign && !(hasMatch && wasCampaign && double.IsPositiveInfinity(end)) ? "campaign" : "normal";
        wasCampaign = mode == "campaign";
        var strength = 0L;
        client.UI.setPopupUI(client.UI.battleEntranceUI, "");
        client.Advance(0.1);
        if (mode == "normal")
        {
            client.Click("battleEntranceUI/matchTile");
            client.Until(() => client.Shows("battleUI") && screen.oppID != "", 30);
            var best = game.playerMatchList.keys.Where(id => game.playerMatchList[id].HasField("units"))
                .Where(id => game.calcArmyValue(game.playerMatchList[id]) < 0.85 * skill * army).MaxBy(Profit);
            if (best is null || !isRich && Profit(best) < 0)
            {
                tooSmall[mode] = army;
                screen.resetOppID();
                client.UI.unsetPopupUI();
                return null;
            }
            screen.oppID = best;
            strength = game.calcArmyValue(game.playerMatchList[best]);
        }
        else
        {
            // The campaign has few opponents, and each search finds a different one.
            for (var search = 0; search == 0 || search < 3 && strength > 0.8 * army; search++)
            {
                game.getCampaignMatch();
                strength = game.aiOpp.Long("aiArmyValue");
            }
            if (strength > 0.8 * army)
            {
                tooSmall[mode] = army;
                client.UI.unsetPopupUI();
                return null;
            }
        }
        var (money, material) = (Stock("money"), Stock("material"));
        screen.OnAttackPointerDown();
        client.Advance(BattleTime, Clock.LongestAdvance);
        tooSmall[mode] = 0;
        var report = game.getAllAttackReports().list[^1];
        if (mode == "normal") skill = Math.Clamp(skill * (0.8 + 0.1 * report.Int("stars")), 1, 3);
        return $"fights ({mode}): {report.Int("stars")} stars, {Stock("money") - money:+0;-0} money, {Stock("material") - material:+0;-0} material, army {game.getCurrentUnitTotalValue() - army:+0;-0}"
            + $", {report.At("lootScrolls")?.Count} scrolls, {report.At("lootItems")?.Count} items, against {100 * strength / Math.Max(1, army)} %, profit {report.Long("relativeRevenue")}";
    }

    /// <summary>
    /// The loot that he could take from an opponent and store, minus the price of the soldiers whom he would lose. He wins completely if the other army is
    /// at most half as strong as his own. Otherwise he wins only in part.
    /// </summary>
    private long Profit(string opponent)
    {
        double army = skill * game.getCurrentUnitTotalValue(), other = game.calcArmyValue(game.playerMatchList[opponent]);
        var cost = (long)(0.6 * other * other / army / skill);
        var loot = game.getBattleLootInfo("normal", opponent, other < 0.5 * army ? 3 : other < 0.65 * army ? 2 : 1);
        // Paying for new soldiers frees space for the money that he takes.
        return Math.Min(loot.Long("oppLootMoney"), Room("money") + cost) + Math.Min(loot.Long("oppLootMaterial"), Room("material")) - cost;
    }
}
