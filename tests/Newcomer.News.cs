using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>When the newcomer finds something new, and how long he has nothing to do.</summary>
public sealed partial class Newcomer
{
    private readonly HashSet<string> seen = [];

    /// <summary>The minute of his last deed, or of his arrival.</summary>
    private double busy;

    /// <summary>Everything that he has met for the first time, such as a building, a lesson or a kind of deed, and when.</summary>
    public List<(double Minute, string Text)> News { get; } = [];

    /// <summary>The times when he was idle for longer than his usual thinking time: the minute in which each began, and how many minutes it lasted.</summary>
    public List<(double Minute, double Minutes)> Waits { get; } = [];

    /// <summary>The longest time without anything to do, in seconds, and the minute in which it began.</summary>
    public (double Seconds, double Minute) LongestWait => Waits.Count == 0 ? default : Waits.Select(static wait => (wait.Minutes * 60, wait.Minute)).Max();

    private void LookAround()
    {
        foreach (var thing in Known.Where(seen.Add)) News.Add((Minute, thing));
    }

    private IEnumerable<string> Known =>
    [
        "palace " + Level("palace"), "honor's sign " + game.getCurrentHonorGroupNr(), "VIP " + game.getVIPLevel(),
        .. Cities.Select(city => $"a city of {game.cityData.Int(city, "st")} stars"),
        .. db["Buildings"].keys.Where(type => Level(Building.counter(type, "")) > 0),
        .. db["Units"].keys.Where(game.isUnitUnlocked),
        .. db["civilizations"].keys.Where(id => db["civilizations"].Int(id, "curStat") == 1).Select(id => db.Text("Civilizations", id, "civName")),
        .. Names.Strategies.Where(name => Level("intelligence") >= db.Int("gameSettings", "strategyControl", name)),
        .. db["gameSettings"]["pvpControl"].keys.Where(name => name.EndsWith("UnlockPalaceLv") && Level("palace") >= db.Int("gameSettings", "pvpControl", name)).Select(static name => name[..^14]),
        .. new[] { "policy", "equipment", "chest" }.Where(_ => Level("palace") > 2).Select(kind => $"{player.Int("king", kind, "unlockedSlot")} places for the king's {kind}"),
        .. new[] { "policy", "equipment" }.SelectMany(type => Enumerable.Range(0, game.getKingUnlockedSlotCount(type)).Select(slot => game.getSlotID(type, slot)).Where(static id => id != "")
            .Select(id => game.getKingAdvantageMainAttrLv(type, id)).Where(static level => level > 0).Select(level => $"{db.Text("gameSettings", type + "Config", "mainAttrLv", "lv" + level, "quality")} {type}")),
        .. Brotherhood?.At("memberBuff") is { } bonuses ? bonuses.keys.Where(id => bonuses.Int(id, "curLv") > 0 && Level("foreignMinistry") >= bonuses.Int(id, "unlockForeignMinistryLv")).Select(static id => "brotherhood's bonus " + id) : [],
        .. Balance.Keys,
    ];

    /// <summary>Notes in <see cref="Waits"/> how long he has had nothing to do. All the time between two deeds is one wait.</summary>
    private void Wait(bool hasActed)
    {
        if (!hasActed && Waits is [.., var last] && last.Minute == busy) Waits[^1] = (busy, Minute - busy);
        else if (!hasActed && Minute - busy > 1.5 * ThinkingTime / 60) Waits.Add((busy, Minute - busy));
        if (hasActed) busy = Minute;
    }
}
