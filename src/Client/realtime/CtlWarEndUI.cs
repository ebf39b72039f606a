using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's place in a war on the battle map that has just ended, and what it has brought him.</summary>
public class CtlWarEndUI : GameBehaviour
{
    [Scene] public Image sign;
    [Scene] public Text place, gems, throne, note;
    [Scene] public SceneObject rays, prize, crown, claimButton, nextButton, yield;

    /// <summary>What the player's places have paid in that war.</summary>
    [Scene] public ResourceCell[] gains;

    public void show(XSONObject mail)
    {
        var (won, isCrowned) = (mail.Long("rewards", "gem"), mail.HasField("throne"));
        sign.SpriteName = won > 0 ? "btnMissions" : "btnRank";
        place.Value = u.getWarEnd(mail);
        gems.Value = u.getNumberText(won);
        throne.Value = u.getWarNote(mail);
        note.Value = throne.Value != "" || won > 0 ? throne.Value : missed();
        crown.Active = throne.Object.Active = isCrowned;
        note.Object.Active = !isCrowned;
        rays.Active = prize.Active = gems.Object.Active = claimButton.Active = won > 0;
        nextButton.Active = won == 0;
        var paid = mail.At("paid");
        yield.Active = paid is { Count: > 0 };
        for (var at = 0; at < gains.Length; at++)
        {
            gains[at].Object.Active = at < paid?.Count;
            if (!gains[at].Object.Active) continue;
            gains[at].Show(paid.Long(paid.keys[at]));
            gains[at].icon.Sprite = u.getResourceIcon(paid.keys[at]);
        }
        Object.Active = true;
        Stage.Sound.PlayOnce(won > 0 ? "victory" : "success");
    }

    public virtual void claim()
    {
        Object.Active = false;
        u.Run(u.fetchWarPrize());
    }

    public virtual void goOn()
    {
        Object.Active = false;
        u.Run(u.findNextWar());
    }

    /// <summary>How many points the last prize of a quick war took, and how many the player had.</summary>
    private string missed()
    {
        const int Prizes = 3;
        var all = Standing.Of(i.activeArena);
        return all.Count < Prizes || i.activeArena.Text("ctl", "arenaType") != "Match" ? "" : i.lng.getText("PrizeMissed")
            .Replace("[1]", u.getNumberText(all.Find(one => one.Holder.Text("uuid") == i.d.uuid).Points)).Replace("[2]", u.getNumberText(all[Prizes - 1].Points));
    }
}
