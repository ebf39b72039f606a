namespace Quorvel.Client;

/// <summary>What a battle brings for each number of stars. The battle's screen shows it beforehand, and the report uses the same numbers.</summary>
public partial class DataEngine
{
    /// <summary>The most honor that a battle gives or takes, unless honor is doubled.</summary>
    public const int MostHonor = 30;

    public virtual XSONObject getBattleHonorInfo(int attackerHonor, int defenderHonor, int star, bool isDouble)
    {
        var settings = d.db["gameSettings"]["pvpControl"];
        var slow = settings.Int("slowHonorLimit");
        var (factor, cap) = isDouble ? (2, 2 * MostHonor) : (1, MostHonor);
        var share = star switch { 1 => 0.33f, 2 => 0.67f, 3 => 1, _ => 0 };
        var (win, loss) = attackerHonor > slow ? (12f, -11f)
            : (31 - (float)attackerHonor / settings.Int("BWinDivisor"), -1 - (float)attackerHonor / settings.Int("BLoseDivisor"));
        float ahead = (long)defenderHonor - attackerHonor;
        var won = Math.Clamp(Round.ToInt(share * (factor * (win + ahead / settings.Int("RWinDivisor")))), 0, cap);
        var lost = Math.Clamp(Round.ToInt(factor * (loss + ahead / settings.Int(attackerHonor < slow ? "RLoseDivisor1" : "RLoseDivisor2"))), -cap, -1);

        // A player whose honor has reached the limit for his barracks wins no more honor.
        var most = settings.Int("maxHonor" + d.db.Int("buildings", "barrackLv"));
        var attackWin = attackerHonor < most ? won : 0;
        return XSONObject.obj.With(
            ("attackWin", attackWin), ("attackLose", lost), ("defenseWin", defenderHonor <= slow || defenderHonor < most ? -lost : 0),
            ("defenseLose", defenderHonor > slow ? won < 2 ? -1 : -won : Math.Min(-1, -Round.ToInt(attackWin * ((float)defenderHonor / slow)))));
    }

    public virtual XSONObject getBattleExpInfo(string mode, string id, int star)
    {
        var share = star switch { 0 => 0.3f, 1 => 0.6f, 2 => 0.8f, 3 => 1, _ => 0 };
        return XSONObject.obj.With(("battleExp", Round.ToInt(share * d.db.Int("gameSettings", "pvpControl", "expPerBattle") * getBattleKind(mode).expFactor)));
    }

    /// <summary>The opponent's army line by line, without the soldiers whom he hides.</summary>
    public virtual XSONObject getBattleUnitsInfo(string mode, string id)
    {
        var opponent = getBattleKind(mode).getOppArmy(id);
        var seen = Banneroll.Shown(opponent);
        var info = XSONObject.obj;
        foreach (var type in Names.Units) add(type, type, opponent.At("units", type));
        var borrowed = opponent.At("units", "broArmy") is { } army && army.HasField("own") ? army : null;
        info.AddField("hasBroArmy", borrowed is not null);
        if (borrowed is not null)
        {
            info.AddField("broArmyUnitType", borrowed.Text("unitType"));
            add("broArmy", borrowed.Text("unitType"), borrowed);
        }
        info.AddField("winRateText", XSONObject.nullJO);
        return info;

        void add(string name, string type, XSONObject soldiers)
        {
            var count = Round.ToInt(soldiers.Int("own") * seen);
            info.AddField(name + "Star", soldiers.Int("star"));
            info.AddField(name + "Phase", soldiers.Int("unitPhase"));
            info.AddField(name + "Nr", count);
            info.AddField(name + "NrText", soldiers is null ? null : u.getNumberText(count));
            info.AddField(name + "NameText", soldiers is null ? null : u.getUnitShowNameByTypePhase(type, soldiers.Int("unitPhase")));
            info.AddField(name + "HPText", soldiers is null ? null : u.getNumberText(soldiers.Int("health")));
            info.AddField(name + "AtkText", soldiers is null ? null : u.getNumberText(soldiers.Int("atk")));
        }
    }

    /// <summary>Calculates the prices of an army's soldiers anew from their strength, and returns what the army is worth.</summary>
    public virtual int calcArmyValue(XSONObject x)
    {
        if (x.At("units") is null) return 0;
        updateUnitPrice(x);
        return valueOf(x);
    }

    /// <summary>What the player's own army is worth at the stored prices.</summary>
    public virtual int getCurrentUnitTotalValue() => valueOf(d.db);

    private static int valueOf(XSONObject x) =>
        (int)Math.Min(int.MaxValue, Names.Units.Sum(type => x.Long("units", type, "own") * x.Long("units", type, "price")));
}
