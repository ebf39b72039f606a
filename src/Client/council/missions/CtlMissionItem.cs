/*
 * Shows one council mission and lets the player claim its rewards. Each updateUI refreshes the
 * countdown, the claim button and the claimed marks, while titles, points and rewards are refilled
 * only after slowUpdateUntil has passed. All values are read through index, so it must be set
 * before the first update. Claiming goes through askRoom, whose callback does the actual work.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A mission: the player's points in it, its three stages with their rewards, and the time left.</summary>
public class CtlMissionItem : LiveView
{
    private const long SlowTime = 1000;

    /// <summary>The mission's number among the council's policies: 4, 8 or 14.</summary>
    public int index;

    [Scene("missionTitle")] public Text missionTitleText;
    [Scene("missionContent")] public Text missionContentText;
    [Scene("missionProcess")] public Image missionProcessImage;
    [Scene("missionPoints")] public Text missionPointsText;
    [Scene("missionCountdown")] public Text missionCountdownText;
    [Scene("rewardPhase1Icon")] public Image rewardPhase1IconImage;
    [Scene("rewardPhase2Icon")] public Image rewardPhase2IconImage;
    [Scene("rewardPhase3Icon")] public Image rewardPhase3IconImage;
    [Scene("rewardPhase1Nr")] public Text rewardPhase1NrText;
    [Scene("rewardPhase2Nr")] public Text rewardPhase2NrText;
    [Scene("rewardPhase3Nr")] public Text rewardPhase3NrText;
    [Scene] public Text phase1Points, phase2Points, phase3Points;
    [Scene] public SceneObject phase1Claimed, phase2Claimed, phase3Claimed, claimButton;

    /// <summary>The time after which <see cref="slowUpdate"/> is called again.</summary>
    public long slowUpdateUntil;

    public override void OnEnabled()
    {
        // Zero lies before any server time, so the next updateUI refills the slow fields at once
        // instead of keeping those of the last opening.
        slowUpdateUntil = 0;
        base.OnEnabled();
    }

    public override void updateUI()
    {
        fastUpdate();
        // The comparison is strict: a refill at 5000 sets the limit to 6000, so the next one comes
        // at 6001 or later.
        if (i.d.serverTime > slowUpdateUntil) slowUpdate();
    }

    public virtual void slowUpdate()
    {
        slowUpdateUntil = i.d.serverTime + SlowTime;
        missionTitleText.Value = u.getMissionTitle(index);
        // The grade in the title is red. That color is removed here, because on the screens red stands for war and loss.
        missionTitleText.Instead = UIEngine.withoutColors(missionTitleText.Value);
        missionContentText.Value = u.getMissionDesc(index);
        // Only mission 8 can replace its description, when Mission.rewards turns this player down
        // for the mission's start time. With no member list there is nothing to judge by, so null
        // leaves the description in place.
        missionContentText.Instead = index == 8 && i.brotherhood.At("members") is { Count: > 0 } members
            && !Mission.rewards(i.d.uuid, members, i.getCouncilPolicyStartTime(index)) ? i.lng.getText("BroMissionLate") : null;
        missionPointsText.Value = u.getMissionPoints(index);
        missionProcessImage.Fill = i.getMissionProcess(index);
        rewardPhase1IconImage.Sprite = u.getMissionPhase1RewardIcon(index);
        rewardPhase2IconImage.Sprite = u.getMissionPhase2RewardIcon(index);
        rewardPhase3IconImage.Sprite = u.getMissionPhase3RewardIcon(index);
        rewardPhase1NrText.Value = u.getMissionPhase1RewardNr(index);
        rewardPhase2NrText.Value = u.getMissionPhase2RewardNr(index);
        rewardPhase3NrText.Value = u.getMissionPhase3RewardNr(index);
        // Stages count from 0 in the data but from 1 in the field names.
        phase1Points.Value = u.getNumberText(i.stage(index, 0).Int("neededPoints"));
        phase2Points.Value = u.getNumberText(i.stage(index, 1).Int("neededPoints"));
        phase3Points.Value = u.getNumberText(i.stage(index, 2).Int("neededPoints"));
    }

    public virtual void fastUpdate()
    {
        u.showMissionCountdown(missionCountdownText, index);
        claimButton.Active = i.isMissionClaimable(index);
        phase1Claimed.Active = i.isStageClaimed(index, 0);
        phase2Claimed.Active = i.isStageClaimed(index, 1);
        phase3Claimed.Active = i.isStageClaimed(index, 2);
    }

    public virtual void claimRewards()
    {
        // Checked again on the press, because the button's state dates from the last update.
        if (!i.isMissionClaimable(index)) return;
        // Collected before the claim, so the animation below shows the same goods that askRoom was
        // given, whatever the claim changes.
        var goods = u.missionGoods(index);
        // Nothing is claimed until askRoom runs this callback.
        u.askRoom(goods, "ClaimAnyway", () =>
        {
            i.claimMissionRewards(index);
            i.syncLocalDB();
            u.flyGoods(claimButton, [.. goods.Select(static good => good.Resource)]);
        });
    }
}
