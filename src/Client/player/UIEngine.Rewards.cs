using Quorvel.Engine;

namespace Quorvel.Client;

public partial class UIEngine
{
    [Scene] public SceneObject rewardUI;
    [Scene("rewardUI")] public CtlRewardUI ctlRewardUI;

    /// <summary>Opens the list of rewards that the player has just got, by where they come from.</summary>
    public virtual void showRewards(string source)
    {
        ctlRewardUI?.rewardSourece = source;
        rewardUI?.Active = true;
    }
}
