using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// What the screens say about the council's missions. A mission's index is the number of its policy: 4 for the players' mission, 8 for the
/// brotherhoods', and 14 for the nations'.
/// </summary>
public partial class UIEngine
{
    [Scene("missionUI/missionTab")] public SceneObject missionTab;
    [Scene("missionUI/missionTab")] public CtlMutexElement missionTabCtl;

    /// <summary>Opens the screen of missions and quests, and shows the missions.</summary>
    public virtual void switchToMission()
    {
        setPopupUI(missionUI, "");
        missionTabCtl.OnPointerDown(null);
    }

    public virtual string getMissionPoints(int index) => getNumberText(i.getMissionPoints(index));

    public virtual Sprite getMissionPhase1RewardIcon(int index) => stageIcon(index, 0);
    public virtual Sprite getMissionPhase2RewardIcon(int index) => stageIcon(index, 1);
    public virtual Sprite getMissionPhase3RewardIcon(int index) => stageIcon(index, 2);

    public virtual Sprite getMissionRewardIcon(int rewardType) => DataEngine.missionResource(rewardType) is { } resource ? getResourceIcon(resource) : getSprite("");

    public virtual string getMissionPhase1RewardNr(int index) => getNumberText(i.getMissionPhase1RewardNr(index));
    public virtual string getMissionPhase2RewardNr(int index) => getNumberText(i.getMissionPhase2RewardNr(index));
    public virtual string getMissionPhase3RewardNr(int index) => getNumberText(i.getMissionPhase3RewardNr(index));

    /// <summary>The mission's grade, which rises with each run, and its name.</summary>
    public virtual string getMissionTitle(int index)
    {
        var grade = (int)i.getCouncilPolicyFuncNum(index) switch { 0 => "", 1 => "MissionBronze", 2 => "MissionSilver", 3 => "MissionGold", 4 => "MissionDiamond", _ => "MissionLegend" };
        var name = index switch { 4 => "SoloMission", 8 => "BroMission", 14 => "NationMission", _ => "" };
        return (grade == "" ? "" : getRedText(text(grade))) + (name == "" ? "" : text(name));
    }

    public virtual string getMissionDesc(int index) => index switch { 4 => text("SoloMissionDesc"), 8 or 14 => text("BroMissionDesc"), _ => null };

    public virtual string getMissionCountdown(int index) => getCountdownText(missionLeft(index));

    internal void showMissionCountdown(Text label, int index) => showCountdown(label, missionLeft(index), getMissionCountdown(index));

    private long missionLeft(int index) => i.getCouncilPolicyEndTime(index) - i.d.serverTime;

    /// <summary>The rewards of all stages that can be claimed now.</summary>
    internal (string Resource, long Amount)[] missionGoods(int index) =>
    [
        .. from at in Enumerable.Range(0, 3)
           where i.isStageClaimable(index, at)
           let resource = DataEngine.missionResource(i.stage(index, at).Int("rewardType"))
           where resource is not null
           select (resource, (long)i.stageReward(index, at)),
    ];

    private Sprite stageIcon(int index, int at) => getMissionRewardIcon(i.stage(index, at).Int("rewardType"));
}
