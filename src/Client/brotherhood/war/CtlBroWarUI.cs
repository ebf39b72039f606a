using Quorvel.Engine;
using static Quorvel.Client.BroWarStatus;

namespace Quorvel.Client;

/// <summary>
/// The brotherhood's war. In peace, the president can look for an enemy here. During a war, the screen shows the points of both
/// sides, and a button for the next battle.
/// </summary>
public class CtlBroWarUI : BrotherhoodView
{
    /// <summary>If a war is still open this long after its end, the president's device asks the server to close it.</summary>
    private const long Unclosed = Minute;

    [Scene] public SceneObject preWar, inWar, peace, searching, startWarButton, battleButton, countdownSign;
    [Scene] public ReasonSign startReason, battleReason;
    [Scene] public Text preWarNotice, countdown, battleLeft;
    [Scene] public Text proBroName, proBroHonor, proBroPoints, oppBroName, oppBroHonor, oppBroPoints;
    [Scene] public Image proBroIcon, proBroNation, oppBroIcon, oppBroNation;
    [Scene("proMemberList")] public List<CtlBroWarMemberItem> proMemberItemList;
    [Scene("oppMemberList")] public List<CtlBroWarMemberItem> oppMemberItemList;

    /// <summary>The members of each side: first the president, then the others, sorted by the points that they have won in this war.</summary>
    public List<XSONObject> proMemberArray = [], oppMemberArray = [];

    public int warStatus;

    public override void OnEnabled()
    {
        warStatus = i.getBrotherhoodWarStatus();
        base.OnEnabled();
        if (i.isPresident() && warStatus == AtWar && i.d.serverTime - i.brotherhood.Long("warUntil") > Unclosed) i.r.brotherhoodWarStatusCheck(BSONObject.obj);
    }

    public override void updateUI()
    {
        warStatus = i.getBrotherhoodWarStatus();
        if (warStatus == AtWar) ShowBattle();
        if (!hasNews || warStatus is not (Peace or Searching or AtWar)) return;
        (preWar.Active, inWar.Active) = (warStatus != AtWar, warStatus == AtWar);
        if (warStatus == AtWar) ShowWar();
        else ShowPeace();
    }

    private void ShowPeace()
    {
        (peace.Active, searching.Active) = (warStatus == Peace, warStatus == Searching);
        preWarNotice.Value = i.lng.getText(warStatus == Peace ? "BroWarLeaderStart" : "BroWarMatching");
        startWarButton.Active = warStatus == Peace;
        startWarButton.AllowOrClear(i.isPresident(), "primaryLarge");
        startReason.Say(warStatus != Peace || i.isPresident() ? null : i.lng.getText("BroWarAskLeader").Replace("[1]", u.getTypedText(u.getBrotherhoodCreatorName())));
    }

    private void ShowWar()
    {
        (proBroIcon.Sprite, proBroNation.Sprite) = (u.getBrotherhoodIconImage(), u.getBrotherhoodNationImage());
        (proBroName.Value, proBroHonor.Value, proBroPoints.Value) = (u.getBrotherhoodName(), u.getBrotherhoodHonor(), u.getBrotherhoodWarPoints());
        (oppBroIcon.Sprite, oppBroNation.Sprite) = (u.getOppBrotherhoodIconImage(), u.getOppBrotherhoodNationImage());
        (oppBroName.Value, oppBroHonor.Value, oppBroPoints.Value) = (u.getOppBrotherhoodName(), u.getOppBrotherhoodHonor(), u.getOppBrotherhoodWarPoints());
        battleLeft.Value = u.getBroWarChanceLeftText();
        updateProMemberList();
        updateOppMemberList();
    }

    /// <summary>
    /// Updates the countdown and the battle button. This can't wait until the brotherhood's record changes, because the record
    /// stays the same when time runs out or the player's army comes home.
    /// </summary>
    private void ShowBattle()
    {
        var left = i.brotherhood.Long("warUntil") - i.d.serverTime;
        u.showCountdown(countdown, left - DataEngine.LastBattles);
        countdownSign.Active = i.isBrotherhoodWarCountdownAvaiable();
        var reason = i.isBroWarWatcher ? "BroWarNextOne" : !countdownSign.Active ? "BroWarEnding" : !i.checkBroWarChance() ? "BroWarFought" : u.isFighting ? "BattleNeedWait" : null;
        battleButton.AllowOrClear(reason is null, "primaryLarge");
        battleReason.Say(reason is null ? null : i.lng.getText(reason));
    }

    public virtual void updateProMemberList() => Fill(proMemberItemList, proMemberArray = i.getProBrotherhoodMemberList(), "pro");

    public virtual void updateOppMemberList() => Fill(oppMemberItemList, oppMemberArray = i.getOppBrotherhoodMemberList(), "opp");

    private void Fill(List<CtlBroWarMemberItem> rows, List<XSONObject> members, string side)
    {
        if (warStatus != AtWar) return;
        for (var at = 0; at < rows.Count; at++)
        {
            // Members who don't take part in this war aren't listed.
            rows[at].Object.Active = at < members.Count && !(side == "pro" && members[at].Flag("warBlock"));
            if (!rows[at].Object.Active) continue;
            (rows[at].side, rows[at].memberID) = (side, members[at].Text("memberID"));
            rows[at].manualUpdate();
        }
    }
}

/// <summary>A member of one of the two sides, and the points that he has won in this war.</summary>
public class CtlBroWarMemberItem : GameBehaviour
{
    public string memberID = "";

    /// <summary>"pro" for the player's own brotherhood, "opp" for the enemy.</summary>
    public string side = "pro";

    [Scene("memberTitle")] public Text memberTitleText;
    [Scene("memberName")] public Text memberNameText;
    [Scene("memberPoints")] public Text memberPointsText;

    public virtual void manualUpdate()
    {
        (memberTitleText.Value, memberNameText.Value, memberPointsText.Value) = side == "pro"
            ? (u.getBroMemberTitle(memberID), u.getBroMemberName(memberID), u.getBroMemberPoints(memberID))
            : (u.getOppBroMemberTitle(memberID), u.getOppBroMemberName(memberID), u.getOppBroMemberPoints(memberID));
        Get<Panel>().ShowReady(memberID == i.d.uuid);
    }
}
