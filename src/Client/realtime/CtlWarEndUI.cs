using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's place in a war on the battle map that has just ended, and his prize.</summary>
public class CtlWarEndUI : GameBehaviour
{
    [Scene] public Image sign;
    [Scene] public Text place, gems;
    [Scene] public SceneObject rays, prize, claimButton, homeButton;

    public void show(XSONObject mail)
    {
        var won = mail.Long("rewards", "gem");
        sign.SpriteName = won > 0 ? "btnMissions" : "btnRank";
        place.Value = u.getWarEnd(mail);
        gems.Value = u.getNumberText(won);
        rays.Active = prize.Active = claimButton.Active = won > 0;
        homeButton.Active = won == 0;
        Object.Active = true;
        Stage.Sound.PlayOnce(won > 0 ? "victory" : "success");
    }

    public virtual void claim()
    {
        Object.Active = false;
        u.Run(u.fetchWarPrize());
    }

    public virtual void goHome()
    {
        Object.Active = false;
        u.exitRTSSignal = true;
    }
}
