namespace Quorvel.Client;

/// <summary>For objects that are gone when their motion ends.</summary>
public class AnimDestroy : GameBehaviour
{
    public virtual void OnAnimEnd() => Object.Destroy();
}
