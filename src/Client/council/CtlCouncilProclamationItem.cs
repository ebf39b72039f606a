using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One of the council's policies: what it does, what it needs, and whether it is in force. Only the council's president can activate it.</summary>
public class CtlCouncilProclamationItem() : RecordView("councils")
{
    [Scene] public Panel row;
    [Scene] public Text proclamationIndex, proclamationDesc, resNeeded, resPoints, countdownTime, issueBtnTitle;
    [Scene] public Image activatedStar, checkSign;
    [Scene] public SceneObject issueBtn, switchBtn, needs, isLasting;
    [Scene] public ReasonSign issueReason;

    /// <summary>The policy's number, from 1.</summary>
    public int index;

    /// <summary>Whether the player was the council's president at the last update.</summary>
    private bool presided;

    private bool isMission => DataEngine.isMission(index);

    public bool isInForce => i.getCouncilPolicyStatus(index) == 1 && left > 0;

    private long left => isMission ? i.getCouncilPolicyEndTime(index) - i.d.serverTime : long.MaxValue;

    public virtual void show(int number)
    {
        index = number;
        updateUI();
    }

    public override void updateUI()
    {
        if (i.policy(index) is null) return;
        var (isInForce, allowed, presides, isNews) = (this.isInForce, i.getCouncilPolicyRequireCheck(index), i.isCouncilPresident(), hasNews);
        if (isNews)
        {
            proclamationIndex.Value = index.ToString();
            proclamationDesc.Value = u.getCouncilPolicyDesc(index);
            resNeeded.Value = u.getCouncilPolicyRequireType(index);
            resPoints.Value = u.getCouncilPolicyRequireNr(index);
            checkSign.Sprite = u.getCouncilPolicyRequireCheckSign(index);
            // The sign is a check mark or a cross. A cross means that the council has too few points. A policy that only waits for the previous one
            // shows no sign.
            checkSign.Object.Active = allowed || !i.isCouncilPolicyPaid(index);
            (activatedStar.SpriteName, activatedStar.Color) = i.getCouncilPolicyStatus(index) == 1 ? ("Lv", Pressable.Available) : ("LvEmpty", Pressable.Unavailable);
        }
        if (isNews || presides != presided) issueReason.Say(!allowed ? missing() : presides ? null : i.lng.getText("PolicyLeaderOnly"));
        presided = presides;
        needs.Active = !isInForce;
        isLasting.Active = isInForce && !isMission;
        switchBtn.Active = countdownTime.Object.Active = isInForce && isMission;
        if (switchBtn.Active) u.showCountdown(countdownTime, left);
        issueBtn.Allow(allowed);
        var isReady = !isInForce && allowed && presides;
        row.ShowReady(isReady);
        issueBtn.Get<Button>().Style = issueBtnTitle.Style = isReady ? "primary" : "steel";
    }

    public virtual void activePolicy()
    {
        // This may be a second press that came before the server answered the first one.
        if (!i.getCouncilPolicyRequireCheck(index) || isInForce) return;
        if (!i.isCouncilPresident())
        {
            u.toast(i.lng.getText("PolicyLeaderHint"), "red");
            return;
        }
        i.activateCouncilPolicy(index, isMission ? Day : 7 * Day);
        updateUI();
    }

    public virtual void switchToMission() => u.switchToMission();

    /// <summary>Says why the policy can't be activated yet: the previous one isn't in force, or the council has too few points.</summary>
    private string missing()
    {
        if (index > 1 && i.getCouncilPolicyStatus(index - 1) != 1) return i.lng.getText("PolicyAfter").Replace("[1]", (index - 1).ToString());
        var given = i.getCouncilPolicyRequireType(index) == 1 ? i.getCouncilRespect() : i.getCouncilCivilization();
        return i.lng.getText("Lacking").Replace("[1]", u.getNumberText(i.getCouncilPolicyRequireNr(index) - given));
    }
}

/// <summary>When the list of policies opens, scrolls it to the first one that isn't in force.</summary>
public class CtlCouncilPolicies : GameBehaviour
{
    public override void OnEnabled()
    {
        if (Object.GetInParents<CtlCouncilUI>().proclamationItemList.Find(static row => !row.isInForce) is { } next) next.Object.GetInParents<ScrollView>().ScrollTo(next.Object);
    }
}
