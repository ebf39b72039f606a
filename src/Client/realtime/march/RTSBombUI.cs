using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A strike on the chosen place. The weapon comes from a place that has one, and needs some time after each use.</summary>
public class RTSBombUI : LiveView
{
    [Scene] public Text targetCity, weaponCity;
    [Scene] public Button strikeBtn;
    [Scene] public ReasonSign strikeReason;

    public override void updateUI()
    {
        targetCity.Value = u.getPlaceName(u.rtsMap.activeLocationID);
        var (place, wait) = i.nextWeapon();
        weaponCity.Object.Active = place is not null;
        if (place is not null) weaponCity.Value = i.lng.getText("StrikeFrom").Replace("[1]", u.getPlaceName(place));
        strikeBtn.Interactable = wait == 0;
        strikeReason.Say(place is null ? i.lng.getText("NoWeapon") : wait > 0 ? i.lng.getText("WeaponReadyIn").Replace("[1]", u.getReadableCountdownText(wait)) : null);
    }

    public virtual void strike()
    {
        if (i.nextWeapon() is not (not null, 0)) return;
        i.r.rtsStrike(Row.Of(("uaid", i.activeUAID), ("targetCity", u.rtsMap.activeLocationID)));
        u.rtsMap.unsetPopupUI();
    }
}
