using System.Collections;

namespace Quorvel.Client;

/// <summary>Does nothing, because computers don't know where they are. Instead, the player's nation decides where his city is.</summary>
public class DeviceLoc : GameBehaviour
{
    public virtual IEnumerator getLocation()
    {
        yield break;
    }
}
