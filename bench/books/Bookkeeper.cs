using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;
using static Quorvel.Client.Spans;

namespace Quorvel.Bench;

/// <summary>
/// One player and his books. He plays in short rounds. In each, he does a few deeds within seconds, and each deed is entered in the <see cref="Ledger"/> with what it
/// costs and brings. Meanwhile, all kinds of things go wrong. Then the game goes on undisturbed until everything is booked, and all that the player has is added up
/// (<see cref="Holdings"/>). The other parts of this class are his deeds and what happens to him.
/// </summary>
sealed partial class Bookkeeper : InterruptedGame
{
    /// <summary>How many milliseconds of play may be lost if the game is killed.</summary>
    private const long Unsaved = 1000;

    private readonly LogLines log = new();
    private readonly bool tells;
    private readonly Deed[][] themes;
    private readonly Deed borrow, sell, claim, marchToCity;

    /// <summary>What can go wrong, and the part of it that others do.</summary>
    private readonly Mishap[] mishaps, others;

    /// <summary>The deeds of this round.</summary>
    private Deed[] deeds;

    private readonly HashSet<string> booked = [];

    /// <summary>What may have been lost in this round without a report: goods for which there was no room, and soldiers on a map that the player watched.</summary>
    private readonly HashSet<string> unreported = [];

    private Random dice;
    private Ledger ledger = new([]);

    /// <summary>How many orders were waiting before the last deed.</summary>
    private int ordersBefore;

    /// <summary>When the round began, and since when the server may not have received anything; <see cref="long.MaxValue"/> if it has.</summary>
    private long begun, slept, silent = long.MaxValue;

    static Bookkeeper()
    {
        // The city earns nothing by itself, so each coin must come from a deed.
        foreach (var work in new[] { "Bank", "Factory", "EvolutionLab", "Palace" })
            foreach (var level in Tables.Of("Buildings")[work].list) level.SetField("auto", 0);
    }

    public Bookkeeper(bool tells)
    {
        this.tells = tells;
        Deed attack = new("attacks", Attack, FindEnemy), bet = new("bets", Bet, EarnStake);
        (borrow, sell, claim, marchToCity) = (new("borrows soldiers", Borrow), new("sells", Sell), new("takes a prize", Claim), new("marches to a city", MarchToCity));
        Deed[] army =
        [
            attack, attack, new("avenges a member", Attack, FindWanted), new("fights in the war", Attack, FindWarrior), new("trains soldiers", Train),
            new("sends soldiers to a map", MarchToMap, EnterMap), borrow, new("leaves the brotherhood", LeaveBrotherhood),
        ];
        Deed marchOnMap = new("marches on a map", MarchOnMap, EnterMap);
        Deed[] map =
        [
            new("sends soldiers to a map", MarchToMap, EnterMap), marchOnMap, marchOnMap, new("hurries a march", HurryMarch, EnterMap),
            new("recalls a march", RecallMarch, EnterMap), new("strikes", Strike, FindWeapon), new("enters a long war", EnterLongWar, EnterMap), new("looks at a map", LookAtMap, EnterMap),
        ];
        Deed[] cities = [marchToCity, marchToCity, marchToCity, new("sends soldiers to a closed city", MarchInVain), new("loots his city", Loot)];
        Deed[] trade =
        [
            sell, new("gives to the brotherhood", Give), new("buys for gems", Refill), bet, bet, claim, claim, new("deletes a letter", DeleteLetter),
            new("upgrades a building", Upgrade), new("opens a box", OpenBox), new("buys a shield", BuyShield), new("pays a tribute", PayTribute),
        ];
        themes = [army, trade, trade, map, cities, [.. army, .. trade, .. map, .. cities]];
        others = [new("raid", Raid), new("sent away", SendAway), new("letter", GetLetter), new("attack on a map", AttackOnMap), new("attack on a city", AttackCity)];
        mishaps =
        [
            new("killed", EndSuddenly), new("killed", EndSuddenly), new("replies are lost", LoseReplies), new("requests are lost", LoseRequests),
            new("the disk is full", FillDisk), new("logs in once more", LogInOnceMore), new("sleeps", Sleep), new("server restarts", RestartServer), .. others,
        ];
        dice = new Random(0);
        BuildAll();
        Grow(palace: 5, barrack: 5, soldiers: 600);
        KillAndStart();
        MeetOthers();
    }

    public int Faults { get; private set; }
    public SortedDictionary<string, int> Deeds { get; } = [];

    private string Id => game.d.uuid;
    private long Now => server.Now.Value;

    /// <summary>The time that the game has been running. While the player's machine sleeps, the game can't save or upload anything.</summary>
    private long Played => Now - slept;

    private List<Deed> QuickDeeds => [.. deeds.Where(static deed => deed.Before is null)];

    /// <summary>Whether a battle is being fought whose losses and loot aren't booked yet.</summary>
    private bool IsFighting => game.isAttackUnderWay() || game.getAllAttackReports().list.Any(static report => !report.Flag("handled"));

    /// <summary>Plays one round. The same number always brings the same deeds.</summary>
    public void Play(int number)
    {
        dice = new Random(number);
        Prepare();
        unreported.Clear();
        (ledger, begun, silent) = (new Ledger(Count()), Played, long.MaxValue);
        // With only a few kinds of deeds in each round, it often happens that one gets in another's way.
        deeds = Choose(Any(themes), 3);
        var wrong = Choose(mishaps, 2);
        try
        {
            if (dice.Next(2) == 0) Do(borrow);
            for (var count = dice.Next(2, 8); count > 0; count--)
            {
                switch (dice.Next(8))
                {
                    case < 4:
                        Do(Any(deeds));
                        // Before the player answers a question, something else happens.
                        if (!client.UI.ctlRoomUI.Object.ActiveInScene) break;
                        Suffer(Any(mishaps));
                        Do(claim);
                        break;
                    case < 6: Suffer(Any(wrong)); break;
                    default: DelayReply(); break;
                }
                Pause();
            }
            if (dice.Next(3) == 0) Suffer(mishaps[0]);
            Settle();
            // The armies arrive, and those that aren't needed any more come home.
            Sleep(Minute);
            Settle();
            Pass(1);
            Check(number);
        }
        catch (Exception failure)
        {
            Tell(number, failure.ToString());
            Kill(false);
            Reconnect();
            Open();
        }
    }

    private void Do(Deed deed)
    {
        deed.Before?.Invoke();
        ordersBefore = player["orders"].Count;
        Goods change;
        lock (Database.gate) change = deed.Act();
        if (change is null) return;
        Deeds[deed.Name] = Deeds.GetValueOrDefault(deed.Name) + 1;
        // A bet that counts for a mission also gives an order, which only reports this. So even if the server refuses the order, the player has bet.
        var isOrder = player["orders"].Count > ordersBefore && player["orders"].list.Last().Text("command") != nameof(game.r.uploadMissionPoints);
        ledger.EnterDeed(deed.Name, change, Played, isOrder ? player["orders"].keys[^1] : null);
    }

    private void Suffer(Mishap mishap)
    {
        ledger.EnterEvent(mishap.Name, [], Played);
        mishap.Act();
    }

    /// <summary>Half of all deeds follow at once, before the game can save or upload anything. Sometimes armies arrive in between.</summary>
    private void Pause()
    {
        if (dice.Next(8) == 0) Sleep(Minute);
        else Pass(dice.Next(7) switch { < 4 => 0, 4 => dice.Next(5), 5 => dice.Next(40), _ => dice.Next(500) });
    }

    private void Pass(int frames)
    {
        for (NoteUnreported(); frames > 0; frames--)
        {
            client.Advance(Clock.FrameLength);
            NoteUnreported();
        }
    }

    /// <summary>Waits for up to two seconds.</summary>
    private bool Await(Func<bool> condition)
    {
        for (var frames = 0; frames < 120 && !condition(); frames++) Pass(1);
        return condition();
    }

    private void NoteUnreported()
    {
        unreported.UnionWith(Names.Resources.Where(store => new StoreRoom(game, store).free <= 1));
        // Whoever watches a map gets no letter about those who fall there. The server counts him as watching even before the map is open.
        if (game.activeUAID is not null) unreported.Add("soldiers");
    }

    /// <summary>Waits until all battles are over, all orders are answered, and everything that was on its way has arrived.</summary>
    private void Settle()
    {
        Reconnect();
        // After long trouble with the connection, the game gives up, and the player has to start it again.
        if (!game.r.globalStatus) EndSuddenly();
        LeaveMap();
        client.Advance(0.1);
        for (var beats = 0; beats < 2 || beats < 20 && IsOpen; beats++)
        {
            client.Until(() => !IsFighting, 60);
            client.Beat();
        }
    }

    private bool IsOpen => player["orders"].Count > 0 || IsFighting || server.World.Do(() => server.World.Players.Find(Id).SectionOrNull("mail")?["messages"] is { Count: > 0 });

    private Goods Held(bool onServer) => server.World.Do(() =>
    {
        var own = server.World.Players.Find(Id);
        return Holdings.Of(onServer ? own.SectionOrNull : section => db[section]?.ToBSONObject())
            + new Goods(("soldiers", Holdings.Away(server.World, Id)), ("lent soldiers", Brotherhood["units"].Long("lightInfantry", "own")));
    });

    /// <summary>Adds up what the player has, after entering what the server's records say at the same moment.</summary>
    private Goods Count() => server.World.Do(() =>
    {
        EnterWars();
        return Held(onServer: true);
    });

    private void Check(int number)
    {
        foreach (var failure in Failures.Where(booked.Add)) Tell(number, failure);
        EnterBattles();
        ledger.Settle(order => server.World.Do(() => server.World.Players.Find(Id).SectionOrNull("syncKeys")?.HasField(order) == true));
        // Some work may have ended just after the last upload.
        var differences = Differences();
        for (var beats = 0; beats < 3 && differences.Count > 0; beats++)
        {
            client.Beat();
            differences = Differences();
        }
        foreach (var difference in differences) Tell(number, difference);
        var more = ledger.Compare(Count(), unreported);
        if (more.Count > 0) Tell(number, $"the player has {more} more than he should");
        else if (tells) Console.WriteLine($"round {number}\n{ledger.Tell(begun)}");
    }

    /// <summary>
    /// What the game and the server have logged about their own mistakes. If the server refuses something that no honest game asks for, one of them is wrong, too.
    /// </summary>
    private IEnumerable<string> Failures => log.Errors.Where(static line => line.Contains("Exception:") && !line.Contains("The server hung up"))
        .Concat(log.Infos.Where(line => line.StartsWith("Refused to") && line.Contains(Id)));

    /// <summary>What the device and the server don't agree about.</summary>
    private List<string> Differences()
    {
        var differences = server.World.Do(() => Copies.Compare(db, server.World.Players.Find(Id)).ToList());
        if (Held(onServer: false) - Held(onServer: true) is { Count: > 0 } more)
            differences.Add($"the device has {more} more than the server");
        return differences;
    }

    private void Tell(int number, string fault)
    {
        Faults++;
        Console.WriteLine($"round {number}: {fault}\n{ledger.Tell(begun)}");
    }

    private T Any<T>(IReadOnlyList<T> from) => from.Count == 0 ? default : from[dice.Next(from.Count)];

    private T[] Choose<T>(T[] all, int count) => [.. Enumerable.Range(0, count).Select(_ => Any(all))];

    /// <summary>Something that the player does.</summary>
    /// <param name="Act">Returns what it costs and brings, or null if it isn't possible now.</param>
    /// <param name="Before">What takes a moment before that, such as the search for an opponent.</param>
    private sealed record Deed(string Name, Func<Goods> Act, Action Before = null);

    private sealed record Mishap(string Name, Action Act);
}
