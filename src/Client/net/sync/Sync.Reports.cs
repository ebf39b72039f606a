namespace Quorvel.Client;

/// <summary>What attackers took while the player wasn't looking, and what his spies have found.</summary>
public partial class Sync
{
    private static readonly (string Resource, string Loot)[] loots =
        [("money", "oppLootMoney"), ("material", "oppLootMaterial"), ("civilizationRes", "oppLootCivRes")];

    private IEnumerable<XSONObject> spyReports() => db["battles"]["attackReports"].list.Where(report => report.Text("mode") == "spyMarch");

    private XSONObject tellSpyReports()
    {
        var told = XSONObject.arr;
        foreach (var report in spyReports()) told.Add(report.deepClone());
        return told;
    }

    /// <summary>Deducts each report's losses, but only once, and files the report.</summary>
    private void takeDefenseReports(XSONObject[] reports)
    {
        XSONObject newest = null;
        foreach (var report in reports)
        {
            var urid = report["urid"].str;
            var filed = db["battles"]["defenseReports"];
            // If a reply comes a second time, so do its reports.
            if (report["handled"].b || isSaved(urid) || i.ramSynckeys.HasField(urid) || filed.list.Any(old => old["urid"]?.str == urid && old["handled"] is { b: true }))
            {
                xDebug.Log($"收到重复defenseReport 数据 {report.ToBSONObject().ToLogString()}");
                continue;
            }
            // The heartbeat that uploads the losses also uploads this key. Until then, the server sends the report to the player's other devices, too.
            i.ramSynckeys.SetField(urid, i.d.serverTime);
            i.u?.ctlNoticeSystem?.newDefenseReport = true;
            var kind = i.getBattleKind(report.Text("mode"));
            if (kind.robs) takeLoot(report);
            else if (kind.hurts) foreach (var (_, loot) in loots) report.SetField(loot, 0);
            if (kind.hurts && takeSoldiers(report) && kind.robs) takeBrotherhoodSoldiers(report);
            report.SetField("handled", true);

            foreach (var old in filed.list.Where(old => old["urid"]?.str == urid).ToArray())
            {
                filed.Remove(old);
                xDebug.LogError("旧defense report 数据已经删除 ");
            }
            filed.Add(newest = report);
            xDebug.Log($"!@#!@#@!#!@# defenseReport 处理完成 {report.ToLogString()}");
        }
        if (newest is not null) i.u?.tellAttack(newest);
    }

    /// <summary>Takes the loot from the player's stocks, but no more than they hold, and corrects the report accordingly.</summary>
    private void takeLoot(XSONObject report)
    {
        foreach (var (resource, loot) in loots)
        {
            var stock = player[resource]["curPoints"];
            var loss = Math.Min(stock.Long(), report.Long(loot));
            stock.IncNumber(-loss);
            report.SetField(loot, loss);
        }
    }

    private bool takeSoldiers(XSONObject report)
    {
        if (report["defenderUnitsLost"] is not { } losses) return false;
        xDebug.LogError($" 防御兵种损失情况 {losses.ToBSONObject()}");
        deductFallen(losses, db["units"], player["orders"]);
        // Orders aren't sent until the next heartbeat has told the server how many of their soldiers are left.
        toldOrders = [];
        i.updateCurrentPopulation();
        setUnits();
        return true;
    }

    /// <summary>Deducts those who have fallen at home. If the player has already sent some of them away, they are deducted from his latest orders.</summary>
    public static void deductFallen<T>(T fallen, T units, T? orders) where T : TreeNode<T>, new()
    {
        T[] armies = [units, .. orders?.list.Reverse().Select(order => order.At("takes", "units")) ?? []];
        foreach (var type in Names.Units)
        {
            var left = fallen.Long(type);
            foreach (var army in armies)
            {
                var lost = Math.Min(army.Long(type, "own"), left);
                if (lost > 0) army[type].SetField("own", army.Long(type, "own") - lost);
                left -= lost;
            }
        }
    }

    private void takeBrotherhoodSoldiers(XSONObject report)
    {
        if (report["defenderBroUnitsLost"] is not { Count: > 0 } losses || db["units"]["broArmy"]["own"] is not { } own) return;
        own.IncNumber(-(int)losses[0].GetNumber());
        if (own.GetNumber() == 0) db["units"].SetField("broArmy", XSONObject.obj);
    }
}
