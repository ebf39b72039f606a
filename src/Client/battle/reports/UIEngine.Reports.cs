namespace Quorvel.Client;

/// <summary>Messages that tell the result of a battle in one line, and open its report.</summary>
public partial class UIEngine
{
    /// <summary>Tells how the player's battle ended. A press on the message opens the report.</summary>
    public virtual void tellBattle(string msg, int stars, string urid) => Stage.Post(() =>
    {
        toastMsg.withdraw(text("BattleNeedWait"));
        if (stars > 0) toastMsg.celebrate(msg, "green", "won" + Math.Min(3, stars), "victory", urid);
        else toastMsg.celebrate(msg, "red", "btnLost", "defeat", urid);
    });

    /// <summary>
    /// Tells the player at once who has attacked his city, so that he knows why goods or soldiers are missing. Says nothing while the game is still starting.
    /// </summary>
    public virtual void tellAttack(XSONObject report)
    {
        if (initFinished && getDefenseLine(report) is { } line) toast(line, isHeld(report) ? "green" : "red", "alarm");
    }

    /// <summary>
    /// Tells a player who has come back about the attacks on his city while he was away. A press on the message opens the last report.
    /// </summary>
    internal void tellMissedAttacks(XSONObject[] reports)
    {
        // Attacks in the arena don't harm the city, so they are left out. But if there were only such attacks, the latest is mentioned.
        XSONObject[] attacks = [.. reports.Where(report => i.getBattleKind(report.Text("mode")).hurts)];
        if (attacks.Length == 0) attacks = [reports[^1]];
        var (held, last) = (attacks.Count(isHeld), attacks[^1]);
        var told = attacks.Length == 1 ? getDefenseLine(last)
            : text("AttackedMeanwhile").Replace("[1]", getNumberText(attacks.Length)).Replace("[2]", getNumberText(held));
        var (color, sign, sound) = held == attacks.Length ? ("green", "btnDefense", "victory") : ("red", "btnLost", "defeat");
        Stage.Post(() => toastMsg.celebrate(told, color, sign, sound, last.Text("urid")));
    }

    private static bool isHeld(XSONObject report) => report.Int("stars") < 1;

    private string getDefenseLine(XSONObject report) => i.getBattleKind(report.Text("mode")).defenseLine is { } line
        ? text(line + (isHeld(report) ? "Won" : "Defeated")).Replace("[1]", getTypedText(report.Text("attackerName"))) : null;

    /// <summary>Opens the report of an attack, whether the player was attacked or attacked somebody himself.</summary>
    internal void openReport(string urid)
    {
        openAttackReport(urid);
        if (moveLock || i.getAttackReportByURID(urid) is not null || i.getDefenseReportByURID(urid) is null) return;
        openReports();
        ctlMessageUI.activeDefenseURID = urid;
        ctlMessageUI.openDefenseReportUI();
    }

    /// <summary>Opens the report of one of the player's attacks. When he closes it, he is back in the city, not in the mail.</summary>
    public virtual void openAttackReport(string urid)
    {
        if (moveLock || i.getAttackReportByURID(urid) is null) return;
        openReports();
        ctlMessageUI.activeAttackURID = urid;
        ctlMessageUI.openAttackReportUI();
        ctlMessageUI.attackReportUI.Get<CtlAttackReportUI>().alone = true;
    }

    private void openReports()
    {
        if (activePopupUI == battleUI) ctlBattleUI.resetOppID();
        setPopupUI(messageUI, "");
    }

    /// <summary>One line about an attack by the player; null for kinds of battles that have no such line.</summary>
    public virtual string getAttackReportMsg(string mode, int stars, string defenderName)
    {
        if (mode == "spyMarch") return text("SpyMarchFinished");
        return i.getBattleKind(mode) is { attackLine: { } line } kind ? told(line, stars >= 1, kind.getDefenderName(defenderName)) : null;
    }

    /// <summary>The opponent's name or, for a historical battle, the name of the battle in the player's language.</summary>
    internal string getEnemyName(XSONObject report) =>
        i.getBattleKind(report.Text("mode")).getDefenderName(report.At("defenderPlayerInfo", "battleID")?.str ?? report.Text("defenderName"));

    /// <summary>One line about an attack on the player, who has won if the attacker got no star.</summary>
    public virtual string getDefenseReportMsg(string mode, int stars, string attackerName) =>
        i.getBattleKind(mode).defenseLine is { } line ? told(line, stars < 1, getTypedText(attackerName)) : null;

    /// <summary>
    /// What percentage of the enemy's strength was destroyed. If the player lost, or still had soldiers when time ran out, the text also says what
    /// percentage the next star would have taken.
    /// </summary>
    public string getMissedStarText(XSONObject report) => i.getMissedStar(report) is not { } missed ? text("StrengthDestroyed").Replace("[1]", i.getDestroyed(report).ToString())
        : tellMissed((report.Int("stars") > 0, report.Int("attackerLostPercentage") < 100) switch
        {
            (true, true) => "NextStarMissed",
            (true, false) => "StrengthDestroyed",
            (false, true) => "BattleTimeOver",
            _ => "VictoryMissed",
        }, missed);

    /// <summary>What the player can do now to win the next battle.</summary>
    internal string getDefeatAdvice()
    {
        var room = i.getMaxPopulation() - i.getCurrentPopulation();
        if (room > i.getMaxPopulation() / 10) return text("TrainMoreSoldiers").Replace("[1]", getNumberText(room));
        return text(i.d.db.Keys("scrolls").Any(id => i.canActivateScroll("scroll", id)) ? "StrengthenSoldiers" : "AttackWhereBlue");
    }

    internal string tellMissed(string words, (int Destroyed, int Needed)? missed) =>
        missed is var (destroyed, needed) ? text(words).Replace("[1]", destroyed.ToString()).Replace("[2]", needed.ToString()) : "";

    private string told(string line, bool won, string name) =>
        text(line + (won ? "Won" : "Defeated")).Replace("[1]", won ? getGreenText(name) : getRedText(name));
}
