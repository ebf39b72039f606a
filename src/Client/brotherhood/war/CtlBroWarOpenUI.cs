using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way to the brotherhood's war, for its members.</summary>
public class CtlBroWarOpenUI : LockedTile
{
    /// <summary>The screen that the tile opens.</summary>
    public SceneObject targetUI;

    [Scene] public SceneObject broWarStanding, broWarJoin;
    [Scene("broWarPoints")] public Text broWarPointsText;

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
        broWarPointsText.Value = !isMember ? i.lng.getText("BroWarMembersOnly")
            : i.isBrotherhoodInWar() ? u.getBrotherhoodWarPoints() + " : " + u.getOppBrotherhoodWarPoints()
            : u.getBrotherhoodWarStatus();
    }

    /// <summary>A player without a brotherhood is led into one: by the ministry, which has to be built.</summary>
    public virtual void join()
    {
        u.unsetPopupUI();
        if (i.bestBuilding("ForeignMinistry") is { } ministry && ministry.Int("lv") > 0) u.openBrotherhood();
        else u.leadToTask("foreignMinistryLv");
    }

    protected override void open() => u.setPopupUI(targetUI, "");
}
