using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The hall of fame: who presided over the councils of the past, the latest one first.</summary>
public class CtlCouncilHistoryUI() : RecordView("councils")
{
    [Scene] public SceneObject noHistory;
    [Scene("councilHistoryList")] public List<CtlCouncilHistoryItem> councilHistoryItemList;

    /// <summary>The councils of the past, the oldest one first.</summary>
    public XSONObject councilHistoryArray;

    public override void updateUI()
    {
        if (hasNews) fillHistoryList();
    }

    public virtual void fillHistoryList()
    {
        councilHistoryArray = i.getCouncilHistory();
        noHistory.Active = councilHistoryArray.Count == 0;
        var place = councilHistoryArray.Count;
        foreach (var row in councilHistoryItemList)
        {
            row.Object.Active = --place >= 0;
            if (!row.Object.Active) continue;
            row.index = place;
            row.manualUpdate();
        }
    }
}

/// <summary>A council of the past. It is represented by the brotherhood that presided over it.</summary>
public class CtlCouncilHistoryItem : GameBehaviour
{
    [Scene] public Image rankIcon, broIcon, broNation;
    [Scene] public Text broName, creatorName, councilRound;

    /// <summary>The council's index in the history; 0 is the oldest.</summary>
    public int index;

    public virtual void manualUpdate()
    {
        var leading = i.getCouncilHistory()[index][0];
        var info = leading["brotherhoodInfo"];
        (rankIcon.SpriteName, broIcon.SpriteName) = ("SC" + leading.Int("rank"), info.Text("brotherhoodIcon"));
        broNation.Sprite = u.getCountryIcon(info.Text("brotherhoodNation"));
        (broName.Value, creatorName.Value) = (info.Text("brotherhoodName"), info.Text("president"));
        var (council, number) = (i.lng.getText("SupremeCouncil"), i.d.db.Long("councils", "forgotten") + index + 1);
        (councilRound.Value, councilRound.Instead) = ($"#{number} {council}", $"{council} #{number}");
    }
}
