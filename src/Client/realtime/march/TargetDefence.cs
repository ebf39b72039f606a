using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Who holds the chosen place on the battle map, how well it is defended, and whether the chosen soldiers are enough to take it.</summary>
public class TargetDefence : GameBehaviour
{
    [Scene] public Image holderNation;
    [Scene] public Text holderName, odds;
    [Scene] public Image[] diffStars;

    /// <param name="worth">What the chosen soldiers are worth; 0 if none are chosen yet.</param>
    public void Show(long worth)
    {
        var place = u.rtsMap.getCity(u.rtsMap.activeLocationID);
        var (holder, grade) = (place.At("ownerInfo"), place.Int("deployTotal"));
        var isHeld = holder.Text("uuid") != "";
        holderNation.Sprite = u.getSprite(isHeld ? holder.Text("nation") : i.d.db.Text("gameSettings", "RTSLocations", u.rtsMap.activeLocationID, "co"));
        holderName.Value = isHeld ? holder.Text("username") : i.lng.getText("NotOccupied");
        diffStars.Light(Defence.StarsOf(grade, place.At("battleKeys")?.Count ?? 0));
        var key = u.rtsMap.getOdds(u.rtsMap.activeLocationID, worth);
        odds.Value = key == "" ? "" : i.lng.getText(key);
        odds.Style = key switch { "NobodyDefends" or "ClearlyStronger" => "good", "ClearlyWeaker" => "bad", _ => "label" };
    }
}
