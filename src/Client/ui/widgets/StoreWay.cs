using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The sign next to a price that is higher than the stores can hold. Its tip says so, and a press leads to where the stores are enlarged. If
/// they can't be enlarged, the sign is a cross. Rows that are too small for a <see cref="StoreHint"/> have this sign instead.
/// </summary>
public class StoreWay : GameBehaviour, IPointerDown
{
    private const string Sign = "button-enlarge";

    private string resource;
    private long size = -1;
    private bool leads;

    public virtual void OnPointerDown(PointerEvent pointer) => u.enlargeStore(resource);

    /// <summary>Shows whether a price can be paid now, later, or only with larger stores.</summary>
    public static void Show(Image sign, DataEngine i, string resource, long price)
    {
        var (room, way) = (new StoreRoom(i, resource), sign.Object.Get<StoreWay>());
        if (room.Holds(price))
        {
            sign.ShowMet(i.held(resource) >= price);
            if (way is not { Enabled: true }) return;
            way.Enabled = false;
            way.Get<Tip>().Value = "";
            return;
        }
        way ??= sign.Object.Add<StoreWay>();
        way.Enabled = true;
        way.Tell(resource, room);
        sign.SpriteName = way.leads ? Sign : CheckSign.Of(false);
    }

    private void Tell(string newResource, in StoreRoom room)
    {
        if (resource == newResource && size == room.size && Get<Tip>().Value != "") return;
        (resource, size, leads) = (newResource, room.size, room.canGrow);
        (Get<Tip>() ?? Object.Add<Tip>()).Value = u.getHoldsText(room) + (leads ? " " + i.lng.getText("StoreWay") : "");
    }
}
