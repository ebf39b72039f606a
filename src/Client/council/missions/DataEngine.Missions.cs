namespace Quorvel.Client;

/// <summary>
/// The missions of players, brotherhoods and nations. Their numbers are those of the council's policies that start them: 4, 8 and 14.
/// Each run starts from zero points, and its rewards can be claimed until the next run begins.
/// </summary>
public partial class DataEngine
{
    private const int Stages = 3;

    private static readonly string[] missionKeys = ["policy4", "policy8", "policy14"], stageKeys = ["s1", "s2", "s3"], claimedKeys = ["s1Claimed", "s2Claimed", "s3Claimed"];

    /// <summary>What the stages give as a reward, by their "rewardType".</summary>
    private static readonly Dictionary<int, (string Resource, string Event)> missionRewards = new()
    {
        [1] = ("gem", "GemFromMission"), [2] = ("material", "MissionRewardMaterial"), [3] = ("money", "MissionRewardMoney"),
        [5] = ("civilizationRes", "MissionRewardCivRes"), [6] = ("timeSand", "MissionRewardTimeSand"),
    };

    /// <summary>Marks a mission's policy that the player has just enacted, but that the server hasn't confirmed yet.</summary>
    private const string Asked = "asked";

    private static readonly float[] missionRatios = [1, 1, 1.5f, 2, 2.5f, 3];

    /// <summary>The factor for the rewards of a run: later runs of a mission give more.</summary>
    public static float missionRatioOf(long run) => missionRatios[Math.Min(run, missionRatios.Length - 1)];

    /// <summary>Counts the points that the player earns for the running missions; null on the server.</summary>
    public Mission miss;

    public virtual bool isPlayerMissionActive() => isMissionActive(4);
    public virtual bool isBrotherhoodMissionActive() => isMissionActive(8);
    public virtual bool isNationMissionActive() => isMissionActive(14);

    internal bool isAnyMissionActive => isPlayerMissionActive() || isBrotherhoodMissionActive() || isNationMissionActive();

    /// <summary>Whether the council's policy with this number is a mission, which runs for a day and can be started again.</summary>
    internal static bool isMission(int policy) => policy is 4 or 8 or 14;

    /// <summary>
    /// Called in each frame. Resets the player's points in a mission when a new run of it has begun. Nothing changes until the council's
    /// record has arrived.
    /// </summary>
    public virtual void checkMissionFuncNum()
    {
        var policies = d.db.At("councils", "current", "policies");
        foreach (var key in missionKeys)
        {
            if (policies.At(key, "funcNum") is not { IsNumber: true } || runOf(policies[key]) is var run && run == d.db.Int("missions", key, "funcNum") || d.db["missions"] is null) continue;
            beginMission(key, run);
            sync.setMission();
        }
    }

    public virtual int getMissionPoints(int index) => mission(index).Int("curPoints");

    public virtual void uploadMissionPoints(string type, string subType, int times)
    {
        if (d.db.At("gameSettings", "missionControl", type, subType) is not { } each) return;
        var points = times * each.Int();
        if (isPlayerMissionActive()) addMissionPoints(4, points);
        if (isBrotherhoodMissionActive()) addMissionPoints(8, points);
        if (isNationMissionActive()) addMissionPoints(14, points);
    }

    public virtual void uploadMissionPointsCallback(BSONObject reply)
    {
        if (reply["order"]?["points"]?.n is not { } points) return;
        if (succeeded(reply)) u.toast(lng.getText("MissionPointsAdded").Replace("[1]", points.ToString()), "green");
        else u.toast(lng.getText("MissionPointsRefused"), "red");
    }

    /// <summary>How much of the progress bar is filled, from 0 to 1. Each stage is a third of it, however many points the stage needs.</summary>
    public virtual float getMissionProcess(int index)
    {
        var (points, from) = (getMissionPoints(index), 0);
        if (points < 0) return 1;
        for (var at = 0; at < Stages; at++)
        {
            var to = stage(index, at).Int("neededPoints");
            if (points <= to) return Math.Min(1, (to > from ? (points - from) / (float)(to - from) : 0) * 0.333f + at switch { 0 => 0, 1 => 0.333f, _ => 0.667f });
            from = to;
        }
        return 1;
    }

    public virtual float getMissionRewardRatio(int index) => mission(index).Int("funcNum") is >= 0 and var run ? missionRatioOf(run) : 0;

    public virtual int getMissionPhase1RewardNr(int index) => stageReward(index, 0);
    public virtual int getMissionPhase2RewardNr(int index) => stageReward(index, 1);
    public virtual int getMissionPhase3RewardNr(int index) => stageReward(index, 2);

    public virtual bool isMissionClaimable(int index)
    {
        for (var at = 0; at < Stages; at++)
            if (isStageClaimable(index, at)) return true;
        return false;
    }

    /// <summary>
    /// Gives the player the rewards of all stages that he has reached. Each stage is marked as claimed first, so that nothing is given
    /// twice.
    /// </summary>
    public virtual void claimMissionRewards(int index)
    {
        for (var at = 0; at < Stages; at++)
        {
            if (!isStageClaimable(index, at)) continue;
            mission(index).SetField(claimedKeys[at], true);
            getMissionRewardByType(stage(index, at).Int("rewardType"), stageReward(index, at));
        }
        u.toast(lng.getText("MissionRewardClaimed"), "green");
        sync.setMission();
    }

    public virtual void getMissionRewardByType(int rewardType, int rewardCount)
    {
        if (!missionRewards.TryGetValue(rewardType, out var reward))
        {
            xDebug.LogError("unknown case @getMissionRewardByType");
            return;
        }
        earn(reward.Resource, rewardCount);
        analysisEvent(reward.Event, "", "", rewardCount);
    }

    public virtual void addMissionPoints(int index, int points)
    {
        // A new run may have begun in this very frame, so that its record doesn't exist yet.
        var run = runOf(policy(index));
        if (mission(index) is not { } record || record.Int("funcNum") != run) beginMission(policyKeys[index], run);
        mission(index).SetField("curPoints", getMissionPoints(index) + points);
    }

    internal bool isStageClaimed(int index, int at) => mission(index).Flag(claimedKeys[at]);

    /// <summary>
    /// The number of the run whose points and rewards are kept. A run that the president has just started doesn't count until the server has
    /// agreed, because it may refuse.
    /// </summary>
    private static int runOf(XSONObject policy) => policy.Int("funcNum") - (policy.Flag(Asked) ? 1 : 0);

    /// <summary>Whether the mission's latest run was going on at the given time. It may be over by now.</summary>
    internal bool ranMission(int index, long at) => getCouncilPolicyStatus(index) == 1 && at >= getCouncilPolicyStartTime(index) && at <= getCouncilPolicyEndTime(index);

    private bool isMissionActive(int index) => getCouncilPolicyStatus(index) == 1 && d.serverTime <= getCouncilPolicyEndTime(index);

    internal bool isStageClaimable(int index, int at) =>
        mission(index) is { } record && stage(index, at) is { } goal && record.Int("curPoints") >= goal.Int("neededPoints") && !record.Flag(claimedKeys[at]);

    private XSONObject mission(int index) => d.db.At("missions", policyKeys[index]);

    /// <summary>The resource that a type of reward gives; null for an unknown type.</summary>
    internal static string missionResource(int rewardType) => missionRewards.GetValueOrDefault(rewardType).Resource;

    /// <summary>How much a stage pays. Some resources are paid in proportion to the amount that the city can store.</summary>
    internal int stageReward(int index, int at)
    {
        var goal = stage(index, at);
        var grown = goal.Long("share") is > 0 and var share ? share * player.Long(missionResource(goal.Int("rewardType")), "maxPoints") / 100 : 0;
        return Round.ToInt(Math.Max(goal.Int("rewardNumber"), grown) * getMissionRewardRatio(index));
    }

    private void beginMission(string key, int run) =>
        d.db["missions"].SetField(key, XSONObject.obj.With(("funcNum", run), ("curPoints", 0), ("s1Claimed", false), ("s2Claimed", false), ("s3Claimed", false), ("inc", 0)));

    /// <summary>The points that a stage needs, and its reward. Stages are counted from 0.</summary>
    internal XSONObject stage(int index, int at) => d.db.At("gameSettings", "missionControl", policyKeys[index], stageKeys[at]);
}
