/*
 * Fills a row whose entry describes the brotherhood itself, so the hooks of RankRow read name,
 * nation and emblem straight from rankInfo.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One of the most honored brotherhoods.</summary>
public class CtlRankBrotherhoodItem() : RankRow("brotherhoodRank")
{
    [Scene] public Text Honor;

    protected override bool isOwn => u.isPlayerInBrotherhood() && rankInfo["brotherhoodName"].str == u.getBrotherhoodName();

    protected override string nation => rankInfo["brotherhoodNation"].str;

    protected override BSONObject brotherhood => rankInfo;

    public override void updateUI()
    {
        base.updateUI();
        // The base call looks up rankInfo, which is null when the list has no entry at this index.
        if (rankInfo is not null) Honor.Value = rankInfo["gloryMedals"].n.ToString();
    }
}
