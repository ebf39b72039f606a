using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A row in one of the rankings of the war over the cities. It follows the server's newest list, but updates its texts only when its line
/// in that list has changed.
/// </summary>
public abstract class WarRankRow : GameBehaviour
{
    /// <summary>The row's place in the ranking, from 0.</summary>
    public int index;

    public bool allowUpdate;

    public string rank, nation, broIcon, broName, points;

    [Scene] public Panel row;
    [Scene] public Image medal;
    [Scene("Rank")] public Text RankText;
    [Scene("Nation")] public Image NationImage;
    [Scene("BroIcon")] public Image BroIconImage;
    [Scene("BroName")] public Text BroNameText;
    [Scene("Points")] public Text PointsText;

    private XSONObject shown;
    private int shownIndex;

    protected abstract XSONObject places { get; }

    /// <summary>The line of the list for this place, or null when the list has become too short.</summary>
    protected XSONObject entry => index < places.list.Count ? places[index] : null;

    public override void OnEnabled()
    {
        shown = null;
        updateUI();
    }

    public override void OnFrame()
    {
        if (allowUpdate) updateUI();
    }

    public virtual void updateUI()
    {
        if (entry is not { } line || ReferenceEquals(line, shown) && index == shownIndex) return;
        (shown, shownIndex) = (line, index);
        show(line);
        (rank, points) = ((index + 1).ToString(), line.Long("score").ToString());
        medal.ShowPlace(RankText, index + 1);
        (PointsText.Value, BroNameText.Value) = (points, broName);
        NationImage.Sprite = u.getSprite(nation);
        BroIconImage.Sprite = u.getSprite(broIcon);
        BroIconImage.Object.Active = BroNameText.Object.Active = broName != "";
    }

    /// <summary>Sets <see cref="nation"/>, <see cref="broIcon"/> and <see cref="broName"/> from the line, and shows what only this kind of row has.</summary>
    protected abstract void show(XSONObject line);
}

public class CtlWWRankPlayerItem : WarRankRow
{
    public string playerName;

    [Scene("PlayerName")] public Text PlayerNameText;

    protected override XSONObject places => i.wwPlayerRankArray;

    protected override void show(XSONObject line)
    {
        var brotherhood = line["brotherhood"];
        (nation, playerName) = (line.Text("nation"), line.Text("username"));
        (broIcon, broName) = brotherhood is null ? ("none", "") : (brotherhood.Text("brotherhoodIcon"), brotherhood.Text("brotherhoodName"));
        PlayerNameText.Value = playerName;
        BroNameText.Object.Parent.Active = brotherhood is not null;
        row.ShowReady(playerName == u.getPlayerName());
    }
}

public class CtlWWRankBrotherhoodItem : WarRankRow
{
    /// <summary>Whether the list has an entry for this row. The screen sets it.</summary>
    public bool allowShow;

    protected override XSONObject places => i.wwBrotherhoodRankArray;

    /// <summary>Lists the cities that the brotherhood holds.</summary>
    public virtual void showOccupied()
    {
        if (entry?["occupied"] is { } cities) u.ctlWorldWarUI.showOccupied(cities, broName);
        else xDebug.LogError("no cities of " + broName);
    }

    protected override void show(XSONObject line)
    {
        (nation, broName, broIcon) = (line.Text("brotherhoodNation"), line.Text("brotherhoodName"), line.Text("brotherhoodIcon"));
        row.ShowReady(u.isPlayerInBrotherhood() && broName == u.getBrotherhoodName());
    }
}
