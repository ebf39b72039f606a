using System.Collections;

namespace Quorvel.Client;

/// <summary>Would find out the device's own position, but computers report none. The nation that a player picks decides where his city is.</summary>
public class DeviceLoc : GameBehaviour
{
    public virtual IEnumerator getLocation()
    {
        yield break;
    }
}
