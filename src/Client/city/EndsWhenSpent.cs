using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An effect that leaves the scene when its last particle has gone.</summary>
public class EndsWhenSpent : GameBehaviour
{
    public override void OnFrame()
    {
        if (Object.Children.All(static item => item.Get<Particles>() is not { Spent: false })) Object.Destroy();
    }
}
