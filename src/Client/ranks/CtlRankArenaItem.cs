using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A place in the arena's ranking, and the coins and gems that it earns.</summary>
public class CtlRankArenaItem() : RankRow("arenaRank")
{
    [Scene] public Text PlayerName, CoinNr, GemNr;

    public override void updateUI()
    {
        base.updateUI();
        if (rankInfo is null) return;
        PlayerName.Value = rankInfo["username"].str;
        (CoinNr.Value, GemNr.Value) = (u.getNumberText(i.getArenaRankCoinNumber(rank)), u.getNumberText(i.getArenaRankGemNumber(rank)));
    }
}
