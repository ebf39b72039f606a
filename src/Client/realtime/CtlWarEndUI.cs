using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's place in a war on the battle map that has just ended, and what it has brought him.</summary>
public class CtlWarEndUI : GameBehaviour
{
    [Scene] public Image sign;
    [Scene] public Text title, place, gems, throne, note;

    /// <summary>The first place is a victory, and looks like one.</summary>
    [Scene] public SceneObject stars, sparks;

    [Scene] public SceneObject rays, prize, crown, claimButton, nextButton, yield;

    /// <summary>What the player's places have paid in that war.</summary>
    [Scene] public ResourceCell[] gains;

    private string umid;

    public void show(XSONObject mail)
    {
        umid = mail.Text("umid");
        var (won, isCrowned, isFirst) = (mail.Long("rewards", "gem"), mail.HasField("throne"), mail.Text("rank") == "1");
        sign.SpriteName = won > 0 ? "btnMissions" : "btnRank";
        (sign.Object.Active, stars.Active, sparks.Active) = (!isFirst, isFirst, isFirst);
        title.Value = i.lng.getText(isFirst ? "WIN" : "MsgRoundEndedTitle");
        title.Style = isFirst ? "onGoldLarge" : "heading";
        place.Value = isFirst ? victory() : u.getWarEnd(mail);
        gems.Value = u.getNumberText(won);
        throne.Value = u.getWarNote(mail);
        note.Value = throne.Value != "" || won > 0 ? throne.Value : missed();
        crown.Active = throne.Object.Active = isCrowned;
        note.Object.Active = !isCrowned;
        rays.Active = isFirst || won > 0;
        prize.Active = gems.Object.Active = claimButton.Active = won > 0;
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
        Stage.Sound.PlayOnce(rays.Active ? "victory" : "success");
    }

    public virtual void claim()
    {
        Object.Active = false;
        u.Run(u.fetchWarPrize(umid));
    }

    public virtual void goOn()
    {
        Object.Active = false;
        u.Run(u.findNextWar());
    }

    private string victory()
    {
        var own = Standing.Of(i.activeArena).Find(one => one.Holder.Text("uuid") == i.d.uuid);
        return i.lng.getText("WarWon").Replace("[1]", u.getNumberText(own.Places)).Replace("[2]", u.getNumberText(own.Points));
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
