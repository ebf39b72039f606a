using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// What helps where the stores are too small for a price, or too full for what comes: how much they hold, and the way to enlarge one.
/// Every screen with prices or gains may have one; it takes no room while nothing is missing.
/// </summary>
public class StoreHint : GameBehaviour
{
    [Scene] public Image icon;
    [Scene] public Text holds, enlargeTitle;

    private string resource = "";
    private (string Resource, long Size, bool IsFull) shown;

    public override void OnEnabled() => shown = default;

    /// <summary>Tells of the first price that the player couldn't save up. False when he can pay all of them, now or later.</summary>
    public bool ShowPrices(params ReadOnlySpan<(string Resource, long Price)> prices)
    {
        foreach (var (wanted, price) in prices)
            if (!new StoreRoom(i, wanted).Holds(price))
            {
                Show(wanted);
                return true;
            }
        Object.Active = false;
        return false;
    }

    /// <summary>Tells of a resource's stores, and whether they are full; an empty name tells nothing.</summary>
    public void Show(string newResource, bool tellsFull = false)
    {
        var room = new StoreRoom(i, resource = newResource);
        Object.Active = room.building is not null;
        if (!Object.Active) return;
        var isFull = tellsFull && room.free == 0;
        if (shown == (resource, room.size, isFull)) return;
        shown = (resource, room.size, isFull);
        icon.Sprite = u.getResourceIcon(resource);
        holds.Value = (isFull ? i.lng.getText("ResouceFull") + " " : "") + i.lng.getText(room.building + "Holds").Replace("[1]", u.getNumberText(room.size));
        enlargeTitle.Value = i.lng.getText(new BuildTerms(i, room.building).count == 0 ? "BtnBuild" : "BtnEnlarge");
    }

    public virtual void enlarge() => u.enlargeStore(resource);
}
