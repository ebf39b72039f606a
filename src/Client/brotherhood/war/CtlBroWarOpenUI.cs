using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way to the brotherhood's war, for its members.</summary>
public class CtlBroWarOpenUI : LockedTile
{
    /// <summary>What it opens.</summary>
    public SceneObject targetUI;

    [Scene] public SceneObject broWarStanding;
    [Scene("broWarPoints")] public Text broWarPointsText;

    protected override string neededLevel => "broWarUnlockPalaceLv";

    /// <summary>The points of both sides, or what else the brotherhood does.</summary>
    public override void updateUI()
    {
        broWarStanding.Active = unlocked;
        if (!unlocked) return;
        var isMember = i.isPlayerInBrotherhood();
        Object.Allow(isMember);
        broWarPointsText.Value = !isMember ? i.lng.getText("BroWarMembersOnly")
            : i.isBrotherhoodInWar() ? u.getBrotherhoodWarPoints() + " : " + u.getOppBrotherhoodWarPoints()
            : u.getBrotherhoodWarStatus();
    }

    protected override void open() => u.setPopupUI(targetUI, "");
}
