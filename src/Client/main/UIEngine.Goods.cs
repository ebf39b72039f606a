using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows what the player wins on its way to him.</summary>
public partial class UIEngine
{
    [Scene] public FlyingGoods flyingGoods;

    /// <summary>What was won flies from an object to its counters, which count up when it arrives. Call this in the frame that books it.</summary>
    /// <param name="from">Where it lay: a button, a picture, a building.</param>
    /// <param name="resources">"money", "material", "timeSand", "civilizationRes", "gem", "honor". What has no counter doesn't fly.</param>
    public virtual void flyGoods(SceneObject from, params ReadOnlySpan<string> resources)
    {
        // What the city earns by itself doesn't fly across what the player is reading.
        if (activePopupUI is { ActiveInScene: true } && from?.Get<Building>() is not null) return;
        foreach (var resource in resources)
            if (ctlNormal?.getTally(resource) is { } tally && hasCome(resource, tally)) flyingGoods.Send(from, tally);
    }

    /// <summary>The resource has arrived. What found no room in a full store doesn't fly.</summary>
    private bool hasCome(string resource, Tally tally) => new StoreRoom(i, resource).free > 0 || !tally.Knows(i.held(resource));
}
