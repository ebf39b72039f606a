using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// What attacks have cost the player. The losses are deducted from his record at once, so that nobody robs the same goods twice. They are also deducted from
/// each upload that doesn't name the attack's report among its keys, because the device hasn't deducted them itself yet.
/// </summary>
public sealed partial class Player
{
    private static readonly (string Resource, string Loot)[] loots =
        [("money", "oppLootMoney"), ("material", "oppLootMaterial"), ("civilizationRes", "oppLootCivRes")];

    /// <summary>The kinds of battles that cost the defender something. The keys are the modes that the battles' reports name.</summary>
    private static readonly Dictionary<string, BattleKind> kinds = new[] { "normal", "target", "broWar" }.ToDictionary(static mode => mode, new DataEngine().getBattleKind);

    private IEnumerable<BSONObject> Unbooked => Filed(Defences, static stage => stage < Stage.IsBooked).Select(Attacked).OfType<BSONObject>();

    /// <summary>Deducts the losses from the parts of the record that have just come from a device.</summary>
    internal void LoseAgain(Func<string, bool> isTold)
    {
        if (!isTold("units") && !Array.Exists(loots, loot => isTold(loot.Resource))) return;
        foreach (var report in Unbooked) Lose(report, isTold);
    }

    /// <summary>
    /// The section "battles" for a device that logs in. All losses have already been deducted from the record that the device gets. So the reports of attacks
    /// on the player are marked as handled and added to the keys that the device uploads. The device then deducts nothing, and only shows the player what is
    /// new to him.
    /// </summary>
    internal BSONObject BattlesWithLosses(BSONObject keys)
    {
        var (attacks, defences) = (Told(Attacks), Told(Defences));
        foreach (var report in defences.list.Where(static report => !report.Flag("handled")))
        {
            report.Set(("handled", true), ("isNews", true));
            keys.SetField(report.Text("urid"), world.Now);
        }
        return this["battles"].Copy().With((Attacks, attacks), (Defences, defences));
    }

    /// <summary>The soldiers whom the player has lost in attacks whose losses his device hasn't deducted yet.</summary>
    internal Corps Fallen => Unbooked.Aggregate(default(Corps), static (sum, report) => sum + Corps.OfTree(report["defenderUnitsLost"]));

    /// <summary>Deducts what the attack has cost, by the same rules as the player's device.</summary>
    private void Lose(BSONObject report, Func<string, bool> isTold)
    {
        if (!kinds.TryGetValue(report.Text("mode"), out var kind)) return;
        if (kind.robs)
        {
            foreach (var (resource, loot) in loots)
                if (isTold(resource)) Reduction.Take(this["playerInfo"][resource], "curPoints", report[loot]);
            Keep("playerInfo");
        }
        // In a war between brotherhoods, the attacker's loot isn't taken from the defender.
        else foreach (var (_, loot) in loots) report.SetField(loot, 0);
        if (!kind.hurts || !isTold("units") || report["defenderUnitsLost"] is not { } fallen) return;
        var units = this["units"];
        Sync.deductFallen(fallen, units, isTold(Orders.Section) ? this["playerInfo"][Orders.Section] : null);
        if (kind.robs && report["defenderBroUnitsLost"] is { Count: > 0 } lent) Reduction.Take(units["broArmy"], "own", lent[0]);
        Keep("units");
    }

    /// <summary>
    /// Merges the two oldest reports of attacks of the same kind. If the player's device has heard of only one of them, it may have deducted the losses of that
    /// one, so those two aren't merged.
    /// </summary>
    private void JoinOldest()
    {
        var alike = Unbooked.GroupBy(report => (report.Text("mode"), StageOf(Defences, report.Text("urid")))).FirstOrDefault(static kind => kind.Count() > 1);
        if (alike?.Take(2).ToList() is not [var earlier, var later]) return;
        Join(earlier, later);
        KeepAttacked(later);
        Unfile(Defences, earlier.Text("urid"));
    }

    /// <summary>Adds the losses of the earlier attack to the report of the later one.</summary>
    private static void Join(BSONObject earlier, BSONObject later)
    {
        foreach (var (_, loot) in loots) later.SetField(loot, Sum(loot, earlier, later));
        later.SetField("defenderUnitsLost", Row.Each(Names.Units, type => Sum(type, earlier["defenderUnitsLost"], later["defenderUnitsLost"])));
        var lent = BSONObject.arr;
        lent.Add(new[] { earlier, later }.Sum(static report => report["defenderBroUnitsLost"] is { Count: > 0 } lost ? lost[0].Long() : 0));
        later.SetField("defenderBroUnitsLost", lent);

        static long Sum(string field, params ReadOnlySpan<BSONObject?> trees)
        {
            var sum = 0L;
            foreach (var tree in trees) sum += tree.Long(field);
            return sum;
        }
    }
}
