using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An effect that leaves the scene when its last particle has gone and all else in it has hidden.</summary>
public class EndsWhenSpent : GameBehaviour
{
    public override void OnFrame()
    {
        if (Object.Children.All(static item => !item.Active || item.Get<Particles>() is { Spent: true })) Object.Destroy();
    }
}
