using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Brotherhoods that the player may join: those of his nation, or those that he has searched for.</summary>
public class CtlBroJoinUI : GameBehaviour
{
    [Scene("brotherhoodList")] public List<CtlBroJoinItem> brotherhoodItemList;
    [Scene("searchInput")] public InputField searchInputField;
    [Scene] public SceneObject noDataUI, broJoinWaiting, joinTitles;

    /// <summary>The ids of the brotherhoods to which the player has applied, and which haven't declined yet.</summary>
    public BSONObject appliedBrotherhoods = BSONObject.obj;

    /// <summary>The brotherhoods on the list; null until the first answer.</summary>
    public XSONObject brotherhoodData;

    /// <summary>The search text, as it was when the player left the field.</summary>
    public string searchName = "";

    /// <summary>Asks for a new list. The old one stays until the answer comes.</summary>
    public override void OnEnabled()
    {
        broJoinWaiting.Active = brotherhoodData is null;
        joinTitles.Active = brotherhoodData is { Count: > 0 };
        refresh();
    }

    /// <summary>Clears the search, and asks the server for the brotherhoods of the player's nation.</summary>
    public virtual void refresh()
    {
        searchInputField.Value = searchName = "";
        i.brotherhoodGetList();
    }

    /// <summary>Forgets the last application, which was refused, so that the player can apply again.</summary>
    public void withdraw()
    {
        if (appliedBrotherhoods.keys is [.., var last]) appliedBrotherhoods.RemoveField(last);
        refresh();
    }

    /// <summary>Shows the brotherhoods from an answer. Null leaves the list as it is.</summary>
    public virtual void manualUpdate(BSONObject found)
    {
        broJoinWaiting.Active = false;
        if (found is null) return;
        brotherhoodData = found.ToXSONObject();
        // An application that is still on its way isn't known to the server yet.
        if (!i.r.isQueued(nameof(i.r.applyBrotherhood)))
            foreach (var brotherhood in brotherhoodData.list)
                if (brotherhood.Int("applied") == 1) appliedBrotherhoods.SetField(brotherhood.Text("ubid"), 1);
                else if (brotherhood.HasField("applied")) appliedBrotherhoods.RemoveField(brotherhood.Text("ubid"));
        noDataUI.Active = brotherhoodData.Count == 0;
        joinTitles.Active = !noDataUI.Active;
        for (var at = 0; at < brotherhoodItemList.Count; at++)
        {
            var row = brotherhoodItemList[at];
            row.Object.Active = at < brotherhoodData.Count;
            if (row.Object.Active) row.show(brotherhoodData[at]);
        }
    }

    public virtual void OnEndEdit() => searchName = TextFilter.newName(searchInputField.Value);

    public virtual void doSearch()
    {
        if (searchName == "") return;
        i.r.brotherhoodSearch(Row.Of(("brotherhoodName", u.censorInput(searchName))));
        u.waiting = true;
    }
}

/// <summary>A brotherhood on the list. The player can't apply if he already has, or if no place is free.</summary>
public class CtlBroJoinItem : GameBehaviour
{
    [Scene("Nation")] public Image NationImage;
    [Scene("BroIcon")] public Image BroIconImage;
    [Scene("BroName")] public Text BroNameText;
    [Scene("CreatorName")] public Text CreatorNameText;
    [Scene("Honor")] public Text HonorText;
    [Scene("MemberCount")] public Text MemberCountText;
    [Scene] public SceneObject joinButton;
    [Scene("joinButtonTitle")] public Text joinButtonTitleText;

    /// <summary>The brotherhood's id; empty until the row is filled.</summary>
    public string ubid = "";

    private bool full;

    public void show(XSONObject record)
    {
        ubid = record.Text("ubid");
        full = record.Int("currentMember") >= record.Int("maxMember");
        NationImage.Sprite = u.getCountryIcon(record.Text("brotherhoodNation"));
        BroIconImage.Sprite = u.getSprite(record.Text("brotherhoodIcon"));
        BroNameText.Value = record.Text("brotherhoodName");
        CreatorNameText.Value = record.Text("president");
        HonorText.Value = record.Long("gloryMedals").ToString();
        MemberCountText.Value = record.Int("currentMember") + "/" + record.Int("maxMember");
        OnFrame();
    }

    public override void OnFrame()
    {
        if (ubid == "") return;
        var applied = u.ctlBroJoinUI.appliedBrotherhoods.HasField(ubid);
        joinButton.Allow(!applied && !full);
        joinButtonTitleText.Value = i.lng.getText(applied ? "BroApplied" : full ? "BroFull" : "Join");
    }

    public virtual void apply()
    {
        if (u.mustWait(nameof(i.r.applyBrotherhood))) return;
        u.ctlBroJoinUI.appliedBrotherhoods.SetField(ubid, 1);
        i.r.applyBrotherhood(Row.Of(("ubid", ubid)));
    }
}
