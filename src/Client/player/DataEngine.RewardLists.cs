namespace Quorvel.Client;

/// <summary>The latest rewards from each source, for the reward popup.</summary>
public partial class DataEngine
{
    public XSONObject wwRewards, chestRewards, reviewRewards, arenaRewards, honorRewards, pvpRewards, boxRewards, expeditionRewards, dailyRewards, casinoRewards;
}
