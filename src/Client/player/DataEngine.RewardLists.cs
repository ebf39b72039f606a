namespace Quorvel.Client;

/// <summary>The rewards given last, by where they come from: the reward popup lists them.</summary>
public partial class DataEngine
{
    public XSONObject wwRewards, chestRewards, reviewRewards, arenaRewards, honorRewards, pvpRewards, boxRewards, expeditionRewards, dailyRewards, casinoRewards;
}
