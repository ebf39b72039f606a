using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How a session begins and ends.</summary>
public partial class DataEngine
{
    /// <summary>Asks the server for a guest account.</summary>
    public virtual void autoRegister() { }

    /// <summary>Ends the session, then the program.</summary>
    public virtual IEnumerator quitGame()
    {
        Stage.Platform.Quit();
        yield break;
    }
}
