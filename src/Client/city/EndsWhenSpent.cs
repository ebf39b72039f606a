using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An effect that leaves the scene when its last particle has gone and everything else in it is hidden.</summary>
public class EndsWhenSpent : GameBehaviour
{
    public override void OnFrame()
    {
        if (Object.Children.All(static item => !item.Active || item.Get<Particles>() is { Spent: true })) Object.Destroy();
    }
}
