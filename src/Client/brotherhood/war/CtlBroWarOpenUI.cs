using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The tile that opens the brotherhood's war, for members only.</summary>
public class CtlBroWarOpenUI : LockedTile
{
    /// <summary>The screen that the tile opens.</summary>
    public SceneObject targetUI;

    [Scene] public SceneObject broWarStanding, broWarJoin, broWarScore;
    [Scene("broWarPoints")] public Text broWarPointsText;
    [Scene] public Text ownPoints, enemyPoints;

    protected override string neededLevel => "broWarUnlockPalaceLv";

    /// <summary>Shows the points of both sides, or what the brotherhood is doing if it isn't at war.</summary>
    public override void updateUI()
    {
        base.updateUI();
        var isMember = i.isPlayerInBrotherhood();
        broWarStanding.Active = unlocked;
        broWarJoin.Active = unlocked && !isMember;
        if (!unlocked) return;
        Object.Allow(isMember);
        // Each side's points are a text of their own. In one text, with a colon between them, they would look like a countdown.
        var isAtWar = isMember && i.isBrotherhoodInWar();
        (broWarScore.Active, broWarPointsText.Object.Active) = (isAtWar, !isAtWar);
        if (isAtWar) (ownPoints.Value, enemyPoints.Value) = (u.getBrotherhoodWarPoints(), u.getOppBrotherhoodWarPoints());
        else broWarPointsText.Value = isMember ? u.getBrotherhoodWarStatus() : i.lng.getText("BroWarMembersOnly");
    }

    /// <summary>
    /// Takes a player without a brotherhood to the list of brotherhoods. If he has no ministry yet, the shop shows him that he needs one.
    /// </summary>
    public virtual void join()
    {
        u.unsetPopupUI();
        if (i.bestBuilding("ForeignMinistry") is { } ministry && ministry.Int("lv") > 0) u.openBrotherhood();
        else u.offer("ForeignMinistry");
    }

    protected override void open() => u.setPopupUI(targetUI, "");
}
