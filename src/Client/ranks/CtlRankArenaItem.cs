using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A place on the arena's list, and what it brings.</summary>
public class CtlRankArenaItem : GameBehaviour
{
    /// <summary>The place, from 0.</summary>
    public int rankIndex;

    [Scene] public Panel row;
    [Scene] public Text Rank, NationName, PlayerName, BroName, CoinNr, GemNr;
    [Scene] public Image Nation, BroIcon;

    public virtual void updateUI()
    {
        if (i.rankData?["arenaRank"]?[rankIndex] is not { } place) return;
        row.ShowReady(u.isPlayer(place));
        var rank = (int)place["rank"].n;
        Rank.Value = rank.ToString();
        (Nation.SpriteName, NationName.Value) = (place["nation"].str, place["nation"].str);
        PlayerName.Value = place["username"].str;
        var brotherhood = place["brotherhood"];
        BroIcon.Object.Active = BroName.Object.Active = brotherhood is not null;
        if (brotherhood is not null) (BroIcon.SpriteName, BroName.Value) = (brotherhood["brotherhoodIcon"].str, brotherhood["brotherhoodName"].str);
        (CoinNr.Value, GemNr.Value) = (u.getNumberText(i.getArenaRankCoinNumber(rank)), u.getNumberText(i.getArenaRankGemNumber(rank)));
    }
}
