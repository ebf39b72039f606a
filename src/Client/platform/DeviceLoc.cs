using System.Collections;

namespace Quorvel.Client;

/// <summary>The device's own position. Computers tell none, so nobody has allowed it; a player's place is the nation that he picks.</summary>
public class DeviceLoc : GameBehaviour
{
    public virtual IEnumerator getLocation()
    {
        yield break;
    }
}
