using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One of the most honored players, and the gems that his place earns.</summary>
public class CtlRankPlayerItem() : RankRow("playerRank")
{
    [Scene] public Text PlayerName, Honor, GemNr;

    public override void updateUI()
    {
        base.updateUI();
        if (rankInfo is null) return;
        (PlayerName.Value, Honor.Value) = (rankInfo["username"].str, rankInfo["gloryMedals"].n.ToString());
        GemNr.Value = u.getNumberText(i.getHonorRankGemNumber(rank));
    }
}
