using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The points of both brotherhoods. The battle screen shows them if the battle is part of a brotherhood war.</summary>
public class BroWarStake : LiveView
{
    [Scene] public SceneObject stake;
    [Scene] public Image ownIcon, enemyIcon;
    [Scene] public Text ownPoints, enemyPoints;

    public override void updateUI()
    {
        stake.Active = u.ctlBattleUI.mode == "broWar";
        if (!stake.Active) return;
        (ownIcon.Sprite, enemyIcon.Sprite) = (u.getBrotherhoodIconImage(), u.getOppBrotherhoodIconImage());
        (ownPoints.Value, enemyPoints.Value) = (u.getBrotherhoodWarPoints(), u.getOppBrotherhoodWarPoints());
    }
}
