using System.Collections;

namespace Quorvel.Client;

/// <summary>The device's own position. Computers report none, so it counts as not allowed; a player's place is the nation that he picks.</summary>
public class DeviceLoc : GameBehaviour
{
    public virtual IEnumerator getLocation()
    {
        yield break;
    }
}
