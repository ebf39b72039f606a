namespace Quorvel.Client;

public partial class UIEngine
{
    public CtlBattleUI ctlBattleUI;
    public CtlNoticeUI ctlNoticeUI;

    /// <summary>Opens the list of rewards that the player has just got, by where they come from.</summary>
    public virtual void showRewards(string source)
    {
    }
}
