/*
 * Fills a fixed set of rows from the brotherhood's loan record. The list gives each row an index
 * and then lets it draw itself, so the index must be set before the row's updateUI runs. If there
 * are more loans than rows, the oldest ones aren't shown.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The soldiers that members have borrowed from the brotherhood, the newest loan first.</summary>
public class CtlBroBorrowHistory : BrotherhoodView
{
    [Scene("historyList")] public List<CtlBroBorrowHistoryItem> historyItemList;
    [Scene] public SceneObject noLoans;

    public override void updateUI()
    {
        if (!hasNews) return;
        // The index of the newest loan, or -1 if the record is missing, empty or not an array.
        var last = i.brotherhood.At("borrowHistory") is { IsArray: true } history ? history.Count - 1 : -1;
        noLoans.Active = last < 0;
        foreach (var item in historyItemList)
        {
            item.Object.Active = last >= 0;
            if (last < 0) continue;
            // Counts down towards the oldest loan: with three loans, the rows get 2, 1 and 0, and
            // any further rows are hidden.
            item.index = last--;
            item.updateUI();
        }
    }
}

public class CtlBroBorrowHistoryItem : GameBehaviour
{
    /// <summary>The loan's place in the brotherhood's record, which begins with the oldest loan.</summary>
    public int index;

    public XSONObject pointer;

    [Scene] public Text username, unitName, borrowNr, borrowTS;
    [Scene] public Image unitIcon;

    public virtual void updateUI()
    {
        pointer = i.brotherhood["borrowHistory"][index];
        var type = pointer.Text("unitType");
        username.Value = pointer.Text("username");
        Object.Get<Panel>().ShowReady(username.Value == i.d.username);
        unitIcon.Sprite = u.getBroCurrentUnitImageByType(type);
        unitName.Value = u.getBroCurrentUnitShowNameByType(type);
        borrowNr.Value = "- " + u.getNumberText(pointer.Int("amount"));
        u.showAge(borrowTS, i.d.serverTime - pointer.Long("ts"));
    }
}
