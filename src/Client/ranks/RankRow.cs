using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A row of one of the rankings. The screen decides which place a row shows, and fills the row when a new list has arrived.</summary>
/// <param name="list">The name of the list in the server's reply.</param>
public abstract class RankRow(string list) : GameBehaviour
{
    /// <summary>The row's place in the ranking, counted from 0.</summary>
    public int rankIndex;

    /// <summary>The list's entry for this place.</summary>
    public BSONObject rankInfo;

    [Scene] public Panel row;
    [Scene] public Text Rank, NationName, BroName;
    [Scene] public Image medal, Nation, BroIcon;

    protected int rank => (int)rankInfo["rank"].n;

    /// <summary>Whether this is the row of the player himself or of his own brotherhood.</summary>
    protected virtual bool isOwn => u.isPlayer(rankInfo);

    /// <summary>The nation's code.</summary>
    protected virtual string nation => rankInfo["nation"].str;

    /// <summary>The name and emblem of the brotherhood; null for somebody who isn't in one.</summary>
    protected virtual BSONObject brotherhood => rankInfo["brotherhood"];

    public virtual void updateUI()
    {
        if (i.rankData is not { } ranks) return;
        rankInfo = ranks[list]?[rankIndex];
        Object.Active = rankInfo is not null;
        if (rankInfo is null) return;
        row.ShowReady(isOwn);
        medal.ShowPlace(Rank, rank);
        (Nation.SpriteName, NationName.Value) = (nation, nation);
        BroIcon.Object.Active = BroName.Object.Active = brotherhood is not null;
        if (brotherhood is { } badge) (BroIcon.SpriteName, BroName.Value) = (badge["brotherhoodIcon"].str, badge["brotherhoodName"].str);
    }
}
