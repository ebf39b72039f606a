using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player wins is seen on its way to him.</summary>
public partial class UIEngine
{
    [Scene] public FlyingGoods flyingGoods;

    /// <summary>What was won flies from an object to its counters, which count up when it arrives. To be called in the frame that books it.</summary>
    /// <param name="from">Where it lay: a button, a picture, a building.</param>
    /// <param name="resources">"money", "material", "timeSand", "civilizationRes", "gem", "honor". What has no counter doesn't fly.</param>
    public virtual void flyGoods(SceneObject from, params ReadOnlySpan<string> resources)
    {
        // What the city earns by itself doesn't cross what the player reads.
        if (activePopupUI is { ActiveInScene: true } && from?.Get<Building>() is not null) return;
        foreach (var resource in resources)
            if (ctlNormal?.getTally(resource) is { } tally && hasCome(resource, tally)) flyingGoods.Send(from, tally);
    }

    /// <summary>What found no room in a full store flies nowhere.</summary>
    private bool hasCome(string resource, Tally tally) => new StoreRoom(i, resource).free > 0 || !tally.Knows(i.held(resource));
}
