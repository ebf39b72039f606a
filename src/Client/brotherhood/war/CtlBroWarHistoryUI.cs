using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The brotherhood's past wars, the newest on top.</summary>
public class CtlBroWarHistoryUI : BrotherhoodView
{
    [Scene("warReportList")] public List<CtlBroWarReportItem> warReportItemList;
    [Scene] public SceneObject noWars, titles;

    public override void updateUI()
    {
        if (hasNews) fillReportList();
    }

    public virtual void fillReportList()
    {
        var count = i.getAllBroWarReports()?.Count ?? 0;
        (noWars.Active, titles.Active) = (count == 0, count > 0);
        for (var at = 0; at < warReportItemList.Count; at++)
        {
            var row = warReportItemList[at];
            row.index = count - 1 - at;
            row.Object.Active = row.index >= 0;
            if (row.Object.Active) row.manualUpdate();
        }
    }
}

/// <summary>A war that is over: who won, against whom, and what the player's brotherhood got for it.</summary>
public class CtlBroWarReportItem : GameBehaviour
{
    /// <summary>The war's place among the reports.</summary>
    public int index;

    /// <summary>A picture for each number of stars, from zero to three. A victory has three stars, a tie has one, and a defeat has none.</summary>
    [Scene] public SceneObject[] battleStarArray;

    [Scene("warResult")] public Text warResultText;
    [Scene("honorNr")] public Text honorNrText;
    [Scene("oppBroName")] public Text oppBroNameText;
    [Scene("reportTime")] public Text reportTimeText;
    [Scene] public Image oppNationIcon, oppBroIcon;
    [Scene] public ResourceCell rewardMoney, rewardMaterial, rewardCivRes;

    public virtual void manualUpdate()
    {
        if (i.getBroWarReportByIndex(index) is not { } report)
        {
            Object.Active = false;
            return;
        }
        var points = report.Long("proBro", "proPoints");
        if (report.Int("warResult") is >= 1 and <= 3 and var result)
        {
            activeStarIndex(result switch { 1 => 3, 2 => 0, _ => 1 });
            warResultText.Value = result == 2 ? u.getRedText(i.lng.getText("LOST")) : u.getGreenText(i.lng.getText(result == 1 ? "WIN" : "TIE"));
            honorNrText.Value = (points >= 0 ? "+" : "") + u.getNumberText(points);
        }
        oppNationIcon.Sprite = u.getCountryIcon(report.Text("oppBro", "brotherhoodNation"));
        oppBroIcon.Sprite = u.getSprite(report.Text("oppBro", "brotherhoodIcon"));
        oppBroNameText.Value = report.Text("oppBro", "brotherhoodName");
        rewardMoney.Show(true, u.getNumberText(report.Long("rewards", "moneyRewards")));
        rewardMaterial.Show(true, u.getNumberText(report.Long("rewards", "materialRewards")));
        rewardCivRes.Show(Math.Max(0, report.Long("rewards", "civResRewards")));
        u.showAge(reportTimeText, i.d.serverTime - report.Long("timeStamp"));
    }

    public virtual void activeStarIndex(int index)
    {
        for (var at = 0; at < battleStarArray.Length; at++) battleStarArray[at].Active = at == index;
    }
}
