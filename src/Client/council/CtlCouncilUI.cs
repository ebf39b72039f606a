using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The council's screen: who presides, what was donated, the brotherhoods that have seats, and the policies.</summary>
public class CtlCouncilUI() : RecordView("councils")
{
    private const string Visit = "task901";

    [Scene] public SceneObject vacancyCover, noCandidates, brotherhoodRankList, chamber, leadingSeat, respectButton;
    [Scene] public Text countdown, electionCountdown, leadingName, leadingPresident, totalResPoints, totalCivPoints, totalshopBuff, donateHint, donateButtonTitle;
    [Scene] public Image leadingIcon, leadingNation;
    [Scene("donateButton")] public Button donateButton;
    [Scene("memberList")] public List<CtlCouncilRankItem> memberItemList;
    [Scene("proclamationList")] public List<CtlCouncilProclamationItem> proclamationItemList;

    /// <summary>The rows that have been created so far for the brotherhoods that hold cities.</summary>
    public List<CtlWWRankBrotherhoodItem> brotherhoodRankItemList = [];

    /// <summary>The end of the term whose seats are shown.</summary>
    private long term;

    public override void OnStarted() => i?.getRandomRewards("checkCouncil");

    public override void OnEnabled()
    {
        u.ctlAudio?.councilOpen();
        if (i.d.db.Int("tasks", Visit, "assigned") == 1) i.finishTask(Visit);
        term = -1;
        base.OnEnabled();
    }

    /// <summary>Scrolls to the seat of the player's brotherhood, because the list doesn't show all seats at once.</summary>
    private void showOwnSeat()
    {
        if (memberItemList.Find(static seat => seat.isOwn) is { } own) own.Object.GetInParents<ScrollView>().ScrollTo(own.Object);
    }

    public override void updateUI()
    {
        checkVacancyList();
        electionCountdown.Value = u.getCouncilElectionCountdown();
        // A player who isn't allowed to donate sees the reason instead of the button. If he presses there, a message repeats the reason.
        var gives = i.isBrotherhoodInCouncil() && i.isPresident();
        (donateButton.Style, donateButtonTitle.Instead) = gives ? ("steel", null) : ("", "");
        donateHint.Value = i.lng.getText(gives ? "SCDonateHint" : i.isBrotherhoodInCouncil() ? "SCDonateLeaderOnly" : "SCDonateBroNotIn");
        if (i.getCouncilElectionCountdown() <= 0) i.awaitNews();
        if (!hasNews) return;
        totalResPoints.Value = u.getNumberText(i.getCouncilRespect());
        totalCivPoints.Value = u.getNumberText(i.getCouncilCivilization());
        totalshopBuff.Value = u.getCouncilTotalShopBuff();
        fillMemberContainer();
        fillProclamationContainer();
        if (i.d.db.Long("councils", "nextElection") is var next && next == term) return;
        term = next;
        // The list can't scroll until its rows have been placed.
        Stage.Post(showOwnSeat);
    }

    /// <summary>
    /// Until the first election, the screen shows only a countdown to it, and the brotherhoods that are ahead in the world war. They will get
    /// the first seats.
    /// </summary>
    public virtual void checkVacancyList()
    {
        vacancyCover.Active = i.getCouncilMembers().Count == 0 && i.getCouncilElectionCountdown() > 0;
        chamber.Active = !vacancyCover.Active;
        if (!vacancyCover.Active) return;
        countdown.Value = u.getCouncilElectionCountdown();
        brotherhoodRankItemList.Show(brotherhoodRankList, i.wwBrotherhoodRankArray);
        noCandidates.Active = i.wwBrotherhoodRankArray.Count == 0;
    }

    public virtual void fillMemberContainer()
    {
        var members = i.getCouncilMembers();
        for (var at = 0; at < memberItemList.Count; at++)
        {
            (memberItemList[at].index, memberItemList[at].real) = (at, at < members.Count ? 1 : 0);
            memberItemList[at].updateUI();
        }
        leadingSeat.Active = members.Count > 0;
        if (!leadingSeat.Active) return;
        var leading = members[0]["brotherhoodInfo"];
        leadingIcon.SpriteName = leading.Text("brotherhoodIcon");
        leadingNation.Sprite = u.getCountryIcon(leading.Text("brotherhoodNation"));
        (leadingName.Value, leadingPresident.Value) = (leading.Text("brotherhoodName"), leading.Text("president"));
    }

    public virtual void fillProclamationContainer()
    {
        for (var at = 0; at < proclamationItemList.Count; at++) proclamationItemList[at].show(at + 1);
    }
}
