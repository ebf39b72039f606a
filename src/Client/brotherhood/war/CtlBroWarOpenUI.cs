using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The tile that opens the screen of the brotherhood's war. Only members can press it.</summary>
public class CtlBroWarOpenUI : LockedTile
{
    /// <summary>The screen that the tile opens.</summary>
    public SceneObject targetUI;

    [Scene] public SceneObject broWarStanding, broWarJoin, broWarScore;
    [Scene("broWarPoints")] public Text broWarPointsText;
    [Scene] public Text ownPoints, enemyPoints;

    protected override string neededLevel => "broWarUnlockPalaceLv";

    /// <summary>
    /// Shows the points of both sides during a war. At other times, a text says what the brotherhood is doing, or that only members can take part.
    /// </summary>
    public override void updateUI()
    {
        base.updateUI();
        var isMember = i.isPlayerInBrotherhood();
        broWarStanding.Active = unlocked;
        broWarJoin.Active = unlocked && !isMember;
        if (!unlocked) return;
        Object.Allow(isMember);
        // The points are shown in two separate texts, because a single text such as "12:30" would look like a countdown.
        var isAtWar = isMember && i.isBrotherhoodInWar();
        (broWarScore.Active, broWarPointsText.Object.Active) = (isAtWar, !isAtWar);
        if (isAtWar) (ownPoints.Value, enemyPoints.Value) = (u.getBrotherhoodWarPoints(), u.getOppBrotherhoodWarPoints());
        else broWarPointsText.Value = isMember ? u.getBrotherhoodWarStatus() : i.lng.getText("BroWarMembersOnly");
    }

    /// <summary>
    /// Takes a player without a brotherhood to the list of brotherhoods. If he has no foreign ministry yet, he is taken to that building in the shop.
    /// </summary>
    public virtual void join()
    {
        u.unsetPopupUI();
        if (i.bestBuilding("ForeignMinistry") is { } ministry && ministry.Int("lv") > 0) u.openBrotherhood();
        else u.offer("ForeignMinistry");
    }

    protected override void open() => u.setPopupUI(targetUI, "");
}
