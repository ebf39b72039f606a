using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's place in a war on the battle map that has just ended, and what it has brought him.</summary>
public class CtlWarEndUI : GameBehaviour
{
    [Scene] public Image sign;
    [Scene] public Text place, gems, throne, note;
    [Scene] public SceneObject rays, prize, crown, claimButton, homeButton;

    public void show(XSONObject mail)
    {
        var (won, isCrowned) = (mail.Long("rewards", "gem"), mail.HasField("throne"));
        sign.SpriteName = won > 0 ? "btnMissions" : "btnRank";
        place.Value = u.getWarEnd(mail);
        gems.Value = u.getNumberText(won);
        throne.Value = note.Value = u.getWarNote(mail);
        crown.Active = throne.Object.Active = isCrowned;
        note.Object.Active = !isCrowned;
        rays.Active = prize.Active = gems.Object.Active = claimButton.Active = won > 0;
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
