namespace Quorvel.Client;

/// <summary>A battle in one line, and the way from there to its report.</summary>
public partial class UIEngine
{
    /// <summary>Tells how the player's battle ended. A press on the message opens the report.</summary>
    public virtual void tellBattle(string msg, int stars, string urid) => Stage.Post(() =>
    {
        if (stars > 0) toastMsg.celebrate(msg, "green", "won" + Math.Min(3, stars), "victory", urid);
        else toastMsg.celebrate(msg, "red", "btnLost", "defeat", urid);
    });

    /// <summary>Opens an attack's report over the city: closed again, it leads back there.</summary>
    public virtual void openAttackReport(string urid)
    {
        if (moveLock || i.getAttackReportByURID(urid) is null) return;
        if (activePopupUI == battleUI) ctlBattleUI.resetOppID();
        setPopupUI(messageUI, "");
        ctlMessageUI.activeAttackURID = urid;
        ctlMessageUI.openAttackReportUI();
        ctlMessageUI.attackReportUI.Get<CtlAttackReportUI>().alone = true;
    }

    private static readonly Dictionary<string, string> attackLines = new()
        { ["normal"] = "NormalAtk", ["target"] = "NormalAtk", ["campaign"] = "CampaignAtk", ["broWar"] = "BroWarAtk", ["arena"] = "ArenaAtk" };

    private static readonly Dictionary<string, string> defenseLines = new()
        { ["normal"] = "NormalDefense", ["target"] = "NormalDefense", ["broWar"] = "BroWarDefense", ["arena"] = "ArenaDefense" };

    /// <summary>Null for kinds of battles that have no such line.</summary>
    public virtual string getAttackReportMsg(string mode, int stars, string defenderName)
    {
        if (mode == "spyMarch") return text("SpyMarchFinished");
        return attackLines.TryGetValue(mode, out var line) ? told(line, stars >= 1, mode == "campaign" ? text(defenderName + "Name") : getTypedText(defenderName)) : null;
    }

    /// <summary>The same of an attack on the player, who has won when the attacker got no star.</summary>
    public virtual string getDefenseReportMsg(string mode, int stars, string attackerName) =>
        defenseLines.TryGetValue(mode, out var line) ? told(line, stars < 1, getTypedText(attackerName)) : null;

    private string told(string line, bool won, string name) =>
        text(line + (won ? "Won" : "Defeated")).Replace("[1]", won ? getGreenText(name) : getRedText(name));
}
