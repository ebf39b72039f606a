using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Orders a strike on the chosen place. It is launched from one of the player's own places that have a weapon. After each
/// strike, it takes a while until that weapon is ready again.
/// </summary>
public class RTSBombUI : LiveView
{
    [Scene] public Text targetCity, weaponCity;
    [Scene] public Button strikeBtn;
    [Scene] public ReasonSign strikeReason;

    /// <summary>The text that says why no strike is possible; null if one is.</summary>
    private string obstacle => i.isArenaOver ? i.lng.getText("ArenaOver") : i.nextWeapon() switch
    {
        (null, _) => i.lng.getText("NoWeapon"),
        (_, > 0 and var wait) => i.lng.getText("WeaponReadyIn").Replace("[1]", u.getReadableCountdownText(wait)),
        _ when u.rtsMap.isOurs(u.rtsMap.activeLocationID) && u.rtsMap.getBroCity(u.rtsMap.activeLocationID).At("deployData")?.Count > 0 => i.lng.getText("StrikeFellows"),
        _ => u.rtsMap.getCity(u.rtsMap.activeLocationID).Int("deployTotal") == 0 ? i.lng.getText("StrikeNobody") : null,
    };

    public override void updateUI()
    {
        targetCity.Value = u.getPlaceName(u.rtsMap.activeLocationID);
        var place = i.nextWeapon().Place;
        weaponCity.Object.Active = place is not null;
        if (place is not null) weaponCity.Value = i.lng.getText("StrikeFrom").Replace("[1]", u.getPlaceName(place));
        strikeReason.Say(obstacle);
        strikeBtn.Interactable = !strikeReason.Object.Active;
    }

    public virtual void strike()
    {
        if (obstacle is not null) return;
        i.r.rtsStrike(Row.Of(("uaid", i.activeUAID), ("targetCity", u.rtsMap.activeLocationID)));
        u.rtsMap.unsetPopupUI();
    }
}
