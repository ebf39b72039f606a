using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way to the brotherhood's war, for its members.</summary>
public class CtlBroWarOpenUI : LockedTile
{
    /// <summary>The screen that the tile opens.</summary>
    public SceneObject targetUI;

    [Scene] public SceneObject broWarStanding, broWarJoin, broWarScore;
    [Scene("broWarPoints")] public Text broWarPointsText;
    [Scene] public Text ownPoints, enemyPoints;

    protected override string neededLevel => "broWarUnlockPalaceLv";

    /// <summary>The points of both sides, or what else the brotherhood is doing.</summary>
    public override void updateUI()
    {
        base.updateUI();
        var isMember = i.isPlayerInBrotherhood();
        broWarStanding.Active = unlocked;
        broWarJoin.Active = unlocked && !isMember;
        if (!unlocked) return;
        Object.Allow(isMember);
        // With a colon, the points of both sides would look like a countdown.
        var isAtWar = isMember && i.isBrotherhoodInWar();
        (broWarScore.Active, broWarPointsText.Object.Active) = (isAtWar, !isAtWar);
        if (isAtWar) (ownPoints.Value, enemyPoints.Value) = (u.getBrotherhoodWarPoints(), u.getOppBrotherhoodWarPoints());
        else broWarPointsText.Value = isMember ? u.getBrotherhoodWarStatus() : i.lng.getText("BroWarMembersOnly");
    }

    /// <summary>A player without a brotherhood is led into one, or to the ministry, whose row in the shop says why he needs it.</summary>
    public virtual void join()
    {
        u.unsetPopupUI();
        if (i.bestBuilding("ForeignMinistry") is { } ministry && ministry.Int("lv") > 0) u.openBrotherhood();
        else u.offer("ForeignMinistry");
    }

    protected override void open() => u.setPopupUI(targetUI, "");
}
