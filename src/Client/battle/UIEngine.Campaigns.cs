namespace Quorvel.Client;

/// <summary>The historical battle on offer, and how many of these battles the player can still fight today.</summary>
public partial class UIEngine
{
    /// <summary>
    /// Says how many battles are left today. Players see this instead of <see cref="getCampaignTimesDesc"/>, because a text such as "2 / 5" would look like
    /// their progress through history.
    /// </summary>
    public string getCampaignsLeft() => text("ArenaLeft").Replace("[1]", Math.Max(0, i.getAICampaignChanceLeft()).ToString());

    public virtual string getCampaignTimesDesc() => i.d.db.Int("battles", "aiBattleCount") + " / " + i.campaignTimes;

    public virtual string getCampaignCountdown() => getCountdownText(i.getAICampaignCountdown());

    public virtual string getCampaignTitle() => text(i.aiOpp.Text("battleID") + "Name");
    public virtual string getCampaignDesc() => text(i.aiOpp.Text("battleID") + "Desc");
    public virtual string getCampaignTime() => i.aiOpp.Text("battleTime").Replace("AD", text("DateAD")).Replace("BC", text("DateBC"));
}
