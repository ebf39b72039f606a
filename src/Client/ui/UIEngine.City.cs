using System.Collections;

namespace Quorvel.Client;

/// <summary>The city's scene.</summary>
public partial class UIEngine
{
    /// <summary>All buildings stand in the city.</summary>
    public bool sceneLoaded;

    /// <summary>Puts the player's buildings into the city.</summary>
    public virtual IEnumerator initScene()
    {
        sceneLoaded = true;
        yield break;
    }
}
