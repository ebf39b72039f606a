using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One of the council's policies: what it does, what it takes, and whether it is in force. The presiding president activates it.</summary>
public class CtlCouncilProclamationItem() : RecordView("councils")
{
    private const long Day = 86_400_000;

    [Scene] public Panel row;
    [Scene] public Text proclamationIndex, proclamationDesc, resNeeded, resPoints, countdownTime;
    [Scene] public Image activatedStar, checkSign;
    [Scene] public SceneObject issueBtn, switchBtn, needs;
    [Scene] public ReasonSign issueReason;

    /// <summary>The policy's number, from 1.</summary>
    public int index;

    /// <summary>Of missions, each run lasts a day and can be followed by another.</summary>
    private bool isMission => index is 4 or 8 or 14;

    private long left => isMission ? i.getCouncilPolicyEndTime(index) - i.d.serverTime : long.MaxValue;

    public virtual void show(int number)
    {
        index = number;
        updateUI();
    }

    public override void updateUI()
    {
        if (i.policy(index) is null) return;
        var isActive = i.getCouncilPolicyStatus(index) == 1;
        var (isInForce, allowed) = (isActive && left > 0, i.getCouncilPolicyRequireCheck(index));
        if (hasNews)
        {
            proclamationIndex.Value = index.ToString();
            proclamationDesc.Value = u.getCouncilPolicyDesc(index);
            resNeeded.Value = u.getCouncilPolicyRequireType(index);
            resPoints.Value = u.getCouncilPolicyRequireNr(index);
            checkSign.Sprite = u.getCouncilPolicyRequireCheckSign(index);
            activatedStar.Color = isActive ? Pressable.Available : Pressable.Unavailable;
            issueReason.Say(allowed ? null : missing());
        }
        needs.Active = issueBtn.Active = !isInForce;
        switchBtn.Active = isInForce && isMission;
        countdownTime.Object.Active = isInForce;
        if (isInForce && isMission) u.showCountdown(countdownTime, left);
        else if (isInForce) countdownTime.Value = i.lng.getText("PolicyActivatedHint");
        var isReady = !isInForce && allowed && i.isCouncilPresident();
        row.ShowReady(isReady);
        issueBtn.Get<Button>().Style = isReady ? "primary" : "steel";
        issueBtn.Allow(allowed);
    }

    public virtual void activePolicy()
    {
        // A second press comes while the first one is on its way.
        if (!i.getCouncilPolicyRequireCheck(index) || i.getCouncilPolicyStatus(index) == 1 && left > 0) return;
        if (!i.isCouncilPresident())
        {
            u.toast(i.lng.getText("PolicyLeaderHint"), "red");
            return;
        }
        i.activateCouncilPolicy(index, isMission ? Day : 7 * Day);
        updateUI();
    }

    public virtual void switchToMission() => u.switchToMission();

    /// <summary>The policies come in force in their order.</summary>
    private string missing()
    {
        if (index > 1 && i.getCouncilPolicyStatus(index - 1) != 1) return i.lng.getText("PolicyAfter").Replace("[1]", (index - 1).ToString());
        var given = i.getCouncilPolicyRequireType(index) == 1 ? i.getCouncilRespect() : i.getCouncilCivilization();
        return i.lng.getText("Lacking").Replace("[1]", u.getNumberText(i.getCouncilPolicyRequireNr(index) - given));
    }
}
