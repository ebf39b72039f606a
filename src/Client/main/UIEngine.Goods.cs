using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>When the player receives goods, he sees them fly to their counters.</summary>
public partial class UIEngine
{
    [Scene] public FlyingGoods flyingGoods;

    /// <summary>
    /// Lets goods fly from an object to their counters, which count up when the goods arrive. Call this in the frame in which the player gets the goods.
    /// </summary>
    /// <param name="from">Where the goods come from: a button, a picture, or a building.</param>
    /// <param name="resources">"money", "material", "timeSand", "civilizationRes", "gem" or "honor". A resource without a counter doesn't fly.</param>
    public virtual void flyGoods(SceneObject from, params ReadOnlySpan<string> resources)
    {
        // The city's own income doesn't fly across an open window, where the player may be reading.
        if (activePopupUI is { ActiveInScene: true } && from?.Get<Building>() is not null) return;
        foreach (var resource in resources)
            if (ctlNormal?.getTally(resource) is { } tally && hasCome(resource, tally)) flyingGoods.Send(from, tally);
    }

    /// <summary>Whether the player could have received any of the resource. If its store was already full, nothing flies to its counter.</summary>
    private bool hasCome(string resource, Tally tally) => new StoreRoom(i, resource).free > 0 || !tally.Knows(i.held(resource));
}
