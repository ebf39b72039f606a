/*
 * Shows the applicants from the brotherhood's record in a fixed set of rows, refilled by updateUI
 * when hasNews is set. A row's accept or decline first asks the list's takesPress, which all rows
 * share, then sends the request, changes the local record and has the list refill at once, without
 * waiting for a reply.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The players who want to join the brotherhood. Officers accept or decline them; other members can only read the list.</summary>
public class CtlBroApplicantsUI : BrotherhoodView
{
    [Scene("applicantsList")] public List<CtlBroApplicantItem> applicantsItemList;
    [Scene] public SceneObject noApplicants, applicantTitles;

    private OnePress press;

    public XSONObject applicantsData => i.brotherhood.At("applicants");

    public override void updateUI()
    {
        if (hasNews) fillApplicantsList();
    }

    public virtual void fillApplicantsList()
    {
        // A missing value, or one that isn't an object, counts as no applicants.
        var applicants = applicantsData is { IsObject: true } list ? list : XSONObject.obj;
        noApplicants.Active = applicants.Count == 0;
        applicantTitles.Active = !noApplicants.Active;
        for (var at = 0; at < applicantsItemList.Count; at++)
        {
            var row = applicantsItemList[at];
            // A press right after this change is probably meant for the applicant who was in this row before, so the list ignores it.
            if (row.Object.Active && at < applicants.Count && row.applicantID != applicants.keys[at]) press.Pause(i);
            // The comparison above needs the row's old state, so only now may Active change and
            // show store the new id. Applicants beyond the last row stay hidden until others leave
            // the list.
            row.Object.Active = at < applicants.Count;
            if (row.Object.Active) row.show(applicants.keys[at]);
        }
    }

    public bool takesPress() => press.Take(i);
}

/// <summary>An applicant, with buttons to accept or decline him.</summary>
public class CtlBroApplicantItem : GameBehaviour
{
    public string applicantID = "", applicantNation = "";

    [Scene] public Image nationIcon;
    [Scene] public Text nationName, playerName, playerLv, playerHonor;
    [Scene] public SceneObject acceptButton, declineButton;

    private CtlBroApplicantsUI list => field ??= Object.GetInParents<CtlBroApplicantsUI>();

    public void show(string id)
    {
        applicantID = id;
        var applicant = list.applicantsData[id];
        applicantNation = applicant.Text("applicantNation");
        nationIcon.Sprite = u.getCountryIcon(applicantNation);
        nationName.Value = applicantNation;
        playerName.Value = applicant.Text("applicantName");
        playerLv.Value = u.getPlayerLvByPrestige(applicant.Int("applicantPrestige"));
        playerHonor.Value = applicant.Long("applicantGloryMedals").ToString();
        acceptButton.AllowOrClear(i.isOfficer());
        declineButton.AllowOrClear(i.isOfficer());
    }

    public virtual void accept()
    {
        if (!list.takesPress()) return;
        if (i.brotherhood.Int("currentMember") >= i.brotherhood.Int("maxMember"))
        {
            u.toast(i.lng.getText("BroNoVacancy"), "red");
            return;
        }
        i.r.acceptMember(Row.Of(("applicantID", applicantID)));
        // Counted here at once, so that the next press is checked against the new number: with 29
        // of 30 members, this makes 30, and another accept is refused.
        i.brotherhood["currentMember"].IncNumber(1);
        leaveList();
    }

    public virtual void decline()
    {
        if (!list.takesPress()) return;
        i.r.declineMember(Row.Of(("applicantID", applicantID)));
        leaveList();
    }

    /// <summary>
    /// Later applicants move up: if A leaves A, B and C, the first row gets B, the second C, and
    /// the third is hidden. The changed ids make the refill pause presses.
    /// </summary>
    private void leaveList()
    {
        list.applicantsData.RemoveField(applicantID);
        list.fillApplicantsList();
    }
}
