using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Plays a motion whenever its object is shown, and hides the object at the end. Add it after the object's animator.</summary>
public class AnimOnce : GameBehaviour
{
    public string motion;

    public override void OnEnabled() => Get<Animator>().Play(motion);

    public override void OnDisplayFrame(float seconds)
    {
        if (Get<Animator>().State == "") Object.Active = false;
    }
}
