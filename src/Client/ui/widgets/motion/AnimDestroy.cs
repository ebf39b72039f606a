namespace Quorvel.Client;

/// <summary>Removes its object when its motion ends.</summary>
public class AnimDestroy : GameBehaviour
{
    public virtual void OnAnimEnd() => Object.Destroy();
}
