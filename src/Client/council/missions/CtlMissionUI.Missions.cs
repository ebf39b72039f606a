/*
 * Shows which of the council's missions are open, and who leads in them. updateMissionUI sets the
 * panels and countdowns, while the three fillRank methods hand a mission's state, objects and
 * standings to Fill. getMissionRanksCallback stores the standings in the rank arrays before it
 * calls them, because the rows later look up their own entry there by index.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The council's missions, and the standings of each.</summary>
public partial class CtlMissionUI
{
    private const long MissionTime = 200;

    [Scene] public SceneObject missionNotStarted, missionStarted, playerMission, brotherhoodMission, nationMission;
    [Scene] public SceneObject playerMissionStarted, playerMissionNotStarted, brotherhoodMissionStarted, brotherhoodMissionNotStarted, nationMissionStarted, nationMissionNotStarted;

    /// <summary>Shown while a mission is running and nobody has points.</summary>
    [Scene] public SceneObject playerMissionNobody, brotherhoodMissionNobody, nationMissionNobody;

    [Scene("playerMissionCountdown")] public Text playerMissionCountdownText;
    [Scene("brotherhoodMissionCountdown")] public Text brotherhoodMissionCountdownText;
    [Scene("nationMissionCountdown")] public Text nationMissionCountdownText;
    [Scene("rankPlayerList")] public List<CtlMissionRankPlayerItem> rankPlayerItemList;
    [Scene("rankBrotherhoodList")] public List<CtlMissionRankBrotherhoodItem> rankBrotherhoodItemList;
    [Scene("rankNationList")] public List<CtlMissionRankNationItem> rankNationItemList;

    [Scene] public CtlMutexElement playerRankTab, brotherhoodRankTab, nationRankTab;

    /// <summary>The standings as the server sent them, first place first.</summary>
    public BSONObject rankPlayerArray = BSONObject.obj, rankBrotherhoodArray = BSONObject.obj, rankNationArray = BSONObject.obj;

    /// <summary>
    /// Each updateMissionUI moves this to 200 past the current server time.
    /// </summary>
    private long nextMissionLook;

    public virtual void updateMissionUI()
    {
        nextMissionLook = i.d.serverTime + MissionTime;
        playerMission.Active = IsShown(4);
        brotherhoodMission.Active = IsShown(8);
        nationMission.Active = IsShown(14);
        // Derived from the three panels, so these must be set first. One finished mission with an
        // unclaimed reward is enough to show missionStarted.
        missionStarted.Active = playerMission.Active || brotherhoodMission.Active || nationMission.Active;
        missionNotStarted.Active = !missionStarted.Active;
        u.showMissionCountdown(playerMissionCountdownText, 4);
        u.showMissionCountdown(brotherhoodMissionCountdownText, 8);
        u.showMissionCountdown(nationMissionCountdownText, 14);
    }

    /// <summary>
    /// Asks whether the mission is running, not IsShown: a finished mission with a claimable reward
    /// keeps its panel, but shows its "not started" part.
    /// </summary>
    public virtual void fillRankPlayerList() => Fill(i.isPlayerMissionActive(), playerMissionStarted, playerMissionNotStarted, playerMissionNobody, rankPlayerItemList, rankPlayerArray);
    public virtual void fillRankBrotherhoodList() => Fill(i.isBrotherhoodMissionActive(), brotherhoodMissionStarted, brotherhoodMissionNotStarted, brotherhoodMissionNobody, rankBrotherhoodItemList, rankBrotherhoodArray);
    public virtual void fillRankNationList() => Fill(i.isNationMissionActive(), nationMissionStarted, nationMissionNotStarted, nationMissionNobody, rankNationItemList, rankNationArray);

    private void showRunningRanks()
    {
        // The first running mission wins, in the order player, brotherhood, nation: if 8 and 14
        // both run, the brotherhood's tab is pressed. If none runs, no tab is.
        var tab = i.isPlayerMissionActive() ? playerRankTab : i.isBrotherhoodMissionActive() ? brotherhoodRankTab : i.isNationMissionActive() ? nationRankTab : null;
        tab?.OnPointerDown(null);
    }

    /// <summary>True if the mission is running, or is over but still has a reward for the player.</summary>
    private bool IsShown(int mission) => i.getCouncilMissionStatus(mission) || i.isMissionClaimable(mission);

    private static void Fill<T>(bool isActive, SceneObject started, SceneObject notStarted, SceneObject nobody, List<T> rows, BSONObject ranks) where T : MissionRankRow
    {
        started.Active = isActive;
        notStarted.Active = !isActive;
        // The rows and the "nobody" note keep their last state while the mission isn't running.
        if (!isActive) return;
        // The standings aren't a list until the server has answered.
        nobody.Active = ranks is { IsArray: true, Count: 0 };
        for (var at = 0; at < rows.Count; at++)
        {
            // The place is set before the row is activated, so that it doesn't appear with an old
            // index. With 3 standings, rows 0 to 2 are shown and the rest hidden; standings beyond
            // the last row are left out.
            rows[at].index = at;
            rows[at].Object.Active = at < ranks.Count;
        }
    }
}
