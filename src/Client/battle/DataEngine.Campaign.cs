namespace Quorvel.Client;

/// <summary>Historical battles against the computer, a limited number each day.</summary>
public partial class DataEngine
{
    private const long CampaignRest = Day;

    /// <summary>The battle on offer, and the computer's army in it.</summary>
    public string campaignBattleID;
    public XSONObject aiOpp;

    /// <summary>How many historical battles the player can fight in a day.</summary>
    internal int campaignTimes => d.db.Int("gameSettings", "constControl", "AI_MAXTIMES_PERDAY") + getVIPExtraCampaign();

    public virtual int getAICampaignChanceLeft() => campaignTimes - d.db.Int("battles", "aiBattleCount");

    /// <summary>The share of the day's battles that has been fought, from 0 to 1.</summary>
    public float getAICampaignShare() => d.db.Int("battles", "aiBattleCount") / (float)Math.Max(1, campaignTimes);

    public virtual bool isAICampaignAvaiable() => getAICampaignCountdown() <= 0;

    public virtual long getAICampaignCountdown() => hasCampaignRecord() ? d.db.Long("battles", "aiNextAvaiable") - d.serverTime : -1;

    /// <summary>How many gems it costs to end the pause after the day's last battle: the usual price for twice the time that is left.</summary>
    public int getAICampaignPausePrice() => calcTimeToGem(2 * getAICampaignCountdown());

    /// <summary>Called each second: ends the pause after the day's last battle as soon as its time is up.</summary>
    public virtual void checkAICD()
    {
        if (!hasCampaignRecord() || d.db.Long("battles", "aiNextAvaiable") is var until && (until == 0 || until > d.serverTime)) return;
        d.db["battles"].Set(("aiNextAvaiable", 0), ("aiBattleCount", 0));
    }

    /// <summary>Counts a battle. The day's last one is followed by a pause.</summary>
    internal void countCampaign()
    {
        hasCampaignRecord();
        var battles = d.db["battles"];
        noteAttackPrice("campaign", battles.Long("aiBattleCount"), battles.Long("aiNextAvaiable"));
        battles["aiBattleCount"].IncNumber(1);
        if (getAICampaignChanceLeft() > 0) return;
        battles.Set(("aiBattleCount", 0), ("aiNextAvaiable", d.serverTime + CampaignRest));
    }

    public virtual void getCampaignMatch()
    {
        ctlBattleUI.mode = "campaign";
        ctlBattleUI.oppID = "ai";
        generateAIPlayer();
        ctlBattleUI.refreshOppInfo();
        u.setPopupUI(u.battleUI, "");
        analysisEvent("CampaignMatch", "Search", "Campaign", 1);
    }

    public virtual void generateAIPlayer()
    {
        analysisEvent("GenerateAIPlayer", "", "", 1);
        campaignBattleID = drawCampaign();
        var battle = d.db["Campaigns"][campaignBattleID];
        aiOpp = XSONObject.obj;
        aiOpp.AddField("battleID", campaignBattleID);
        foreach (var name in new[] { "battleName", "battleTime", "battleDes" }) aiOpp.AddField(name, battle.Text(name));
        aiOpp.AddField("battles", new XSONObject("""{"gloryMedals":0}"""));
        aiOpp.AddField("playerInfo", XSONObject.obj.With(("username", battle.Text("battleName")), ("battleID", campaignBattleID)));
        var units = XSONObject.obj;
        foreach (var type in Names.Units)
            units.AddField(type, computerSoldiers(battle.Long(type + "Phase"), battle.Long(type + "Own"), battle.Long(type + "Atk"), battle.Long(type + "Health"), battle.Long(type + "Armor")));
        aiOpp.AddField("units", units);
        aiOpp.AddField("aiArmyValue", calcArmyValue(aiOpp));
        xDebug.LogError(" ai 价值量 " + aiOpp.Int("aiArmyValue"));
    }

    /// <summary>Whether the player has won all battles that his barracks offer, and better barracks would offer new ones.</summary>
    public bool hasWonCampaigns => barrackCampaigns().TrueForAll(isWon) && d.db.Int("buildings", "barrackLv") < d.db["Campaigns"].list.Max(battle => battle.Int("unlockBarrackLv"));

    /// <summary>The most stars that the player has won in the battle on offer. Only this device knows them.</summary>
    public int getCampaignStars() => d.db.Int("campaigns", campaignBattleID);

    internal void noteCampaignStars(XSONObject report)
    {
        var (id, stars) = (report.Text("battleID"), report.Int("stars"));
        if (stars > d.db.Int("campaigns", id)) d.db["campaigns"].SetField(id, stars);
    }

    private bool isWon(string id) => d.db.Int("campaigns", id) > 0;

    /// <summary>
    /// Chooses the next battle at random. The battle that was just on offer is chosen again only if there is no other. Battles that the player
    /// hasn't won yet take precedence.
    /// </summary>
    private string drawCampaign()
    {
        var others = barrackCampaigns();
        if (others.Count > 1) others.Remove(campaignBattleID);
        var candidates = others.FindAll(id => !isWon(id)) is { Count: > 0 } open ? open : others;
        var drawn = random.Next(0, candidates.Count);
        if (allowDebug) xDebug.Log($"ai candidates.Count {candidates.Count} 选中的index {drawn}");
        return candidates[drawn];
    }

    /// <summary>
    /// The battles for the level of the barracks. If that level has none, returns the battles of the nearest lower level that has some. If no lower level
    /// has any, returns those of the nearest higher level.
    /// </summary>
    private List<string> barrackCampaigns()
    {
        var level = d.db.Int("buildings", "barrackLv");
        var battles = d.db.Keys("Campaigns").ToLookup(id => d.db.Int("Campaigns", id, "unlockBarrackLv"));
        var levels = battles.Select(group => group.Key).Order().ToArray();
        return [.. battles[levels.LastOrDefault(known => known <= level, levels[0])]];
    }

    /// <summary>Adds the record of the day's battles if it is missing. Returns whether it was there.</summary>
    private bool hasCampaignRecord()
    {
        var battles = d.db["battles"];
        if (battles.HasField("aiNextAvaiable")) return true;
        battles.Set(("aiNextAvaiable", 0), ("aiBattleCount", 0));
        return false;
    }
}
