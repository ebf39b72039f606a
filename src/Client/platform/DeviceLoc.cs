using System.Collections;

namespace Quorvel.Client;

/// <summary>Finds no position, because computers report none. The player's nation decides where his city is.</summary>
public class DeviceLoc : GameBehaviour
{
    public virtual IEnumerator getLocation()
    {
        yield break;
    }
}
