using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// When the player's stores are too small for a price or too full for a gain, this hint says how much they can hold. If a store can be enlarged,
/// a button leads to it. Any screen with prices or gains can have such a hint. It takes up no space until it has something to say.
/// </summary>
public class StoreHint : GameBehaviour
{
    [Scene] public Image icon;
    [Scene] public Text holds, enlargeTitle;
    [Scene] public SceneObject enlargeButton;

    private string resource = "";
    private (string Resource, long Size, bool IsFull) shown;

    public override void OnEnabled() => shown = default;

    /// <summary>
    /// Shows the hint for the first price that is more than the player's stores can hold. Returns false if they are large enough for all of
    /// the prices.
    /// </summary>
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

    /// <summary>
    /// Says how much of a resource the stores can hold and, if <paramref name="tellsFull"/> is set, whether they are full. If the resource is
    /// an empty text, the hint is hidden.
    /// </summary>
    public void Show(string newResource, bool tellsFull = false)
    {
        var room = new StoreRoom(i, resource = newResource);
        Object.Active = room.building is not null;
        if (!Object.Active) return;
        var isFull = tellsFull && room.free == 0;
        if (shown == (resource, room.size, isFull)) return;
        shown = (resource, room.size, isFull);
        icon.Sprite = u.getResourceIcon(resource);
        holds.Value = (isFull ? i.lng.getText("ResouceFull") + " " : "") + u.getHoldsText(room);
        enlargeButton.Active = room.canGrow;
        // Without the button, the text also has the button's place.
        holds.Object.PlaceBox(46, 0, Object.Width - (room.canGrow ? 194 : 58), Object.Height, Anchor.Fill);
        enlargeTitle.Value = i.lng.getText(new BuildTerms(i, room.building).count == 0 ? "BtnBuild" : "BtnEnlarge");
    }

    public virtual void enlarge() => u.enlargeStore(resource);
}
