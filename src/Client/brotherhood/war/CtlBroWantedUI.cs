/*
 * Lists the entries of the brotherhood's "wantedList" in a fixed set of rows and lets the player
 * start a revenge from a row. updateUI refills the list when hasNews or needUpdate is set.
 * fillWantedList gives each row an index, and the row's manualUpdate fetches that entry and keeps
 * its ids, which broRevengeRequest later sends.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The raiders on whom the brotherhood seeks revenge, the newest on top.</summary>
public class CtlBroWantedUI : BrotherhoodView
{
    [Scene("wantedList")] public List<CtlBroWantedItem> wantedItemList;
    [Scene] public SceneObject noWanted, wantedTitles;

    /// <summary>Whether the list must be filled again.</summary>
    public volatile bool needUpdate;

    /// <summary>The entries that are shown.</summary>
    public XSONObject wantedData;

    public override void updateUI()
    {
        if (hasNews || needUpdate) fillWantedList();
        // Whether the player is fighting can change without any news, so the buttons are set on
        // every update, not just after a refill.
        foreach (var row in wantedItemList)
            if (row.Object.Active) row.revengeBtn.Allow(!u.isFighting);
    }

    public virtual void fillWantedList()
    {
        // Cleared before the data is read, so that a request made during the filling stays set and
        // causes another refill.
        needUpdate = false;
        wantedData = i.brotherhood.At("wantedList");
        var count = wantedData?.Count ?? 0;
        (noWanted.Active, wantedTitles.Active) = (count == 0, count > 0);
        for (var at = 0; at < wantedItemList.Count; at++)
        {
            var row = wantedItemList[at];
            // Counts down from the last entry: with 3 entries, rows 0, 1 and 2 get 2, 1 and 0, and
            // row 3 gets -1 and is hidden. If there are more entries than rows, those at the start
            // of the list are left out.
            row.index = count - 1 - at;
            row.Object.Active = row.index >= 0;
            if (row.Object.Active) row.manualUpdate();
        }
    }
}

/// <summary>A raider who has attacked a member. Each member may try once to take revenge on him, until one of them succeeds.</summary>
public class CtlBroWantedItem : GameBehaviour
{
    /// <summary>The ids of the raid's report and of the raider.</summary>
    public string urid = "", targetUUID = "";

    /// <summary>The entry's place in the brotherhood's list.</summary>
    public int index;

    [Scene("defenderName")] public Text defenderNameText;
    [Scene("oppName")] public Text oppNameText;
    [Scene("oppBroName")] public Text oppBroNameText;
    [Scene("revenged")] public Text revengedText;
    [Scene("timeTitle")] public Text timeTitleText;
    [Scene] public Image oppNation, oppBro;
    [Scene] public SceneObject revengeBtn;

    public virtual void manualUpdate()
    {
        // Without an entry at this index, the row hides itself again, although fillWantedList has
        // just shown it.
        if (i.getBroWantedByIndex(index) is not { } entry)
        {
            Object.Active = false;
            return;
        }
        var raider = entry.At("attackerPlayerInfo");
        (urid, targetUUID) = (entry.Text("urid"), raider.Text("uuid"));
        (defenderNameText.Value, oppNameText.Value) = (entry.Text("defenderName"), entry.Text("attackerName"));
        oppNation.Sprite = u.getCountryIcon(raider.Text("nation"));
        var (brotherhood, sign) = (raider.Text("brotherhoodName"), raider.Text("brotherhoodIcon"));
        // For a raider without a brotherhood, his country's name is shown instead, and without a
        // sign the emblem is hidden.
        oppBroNameText.Value = string.IsNullOrWhiteSpace(brotherhood) ? u.getCountryFullName(raider.Text("nation")) : brotherhood;
        oppBro.Object.Active = sign != "";
        if (sign != "") oppBro.SpriteName = sign;
        u.showAge(timeTitleText, i.d.serverTime - entry.Long("validTimestamp"));

        // Null means that the player may take revenge; otherwise this is the key of the text with
        // the reason. Either the button or the text is shown, never both.
        var refusal = i.avengingRefusalOf(entry);
        (revengeBtn.Active, revengedText.Object.Active) = (refusal is null, refusal is not null);
        if (refusal is null) return;
        revengedText.Value = entry.Text("revenger") + " " + u.getRedText(i.lng.getText("RevengedTitle"));
        revengedText.Instead = i.lng.getText(refusal).Replace("[1]", u.getTypedText(entry.Text("revenger")));
    }

    /// <summary>
    /// Sends the ids kept by manualUpdate rather than the index, so the request names the raid that
    /// the row shows.
    /// </summary>
    public virtual void broRevengeRequest()
    {
        i.r.getTargetMatch(Row.Of(("targetUUID", targetUUID), ("urid", urid), ("isBroRevenge", true), ("isRevenge", true)));
        u.waiting = true;
    }
}
