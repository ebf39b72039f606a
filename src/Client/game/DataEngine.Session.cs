using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How a session begins and ends.</summary>
public partial class DataEngine
{
    /// <summary>Asks the server for a guest account.</summary>
    public virtual void autoRegister() { }

    /// <summary>Asks the server for an account. The position is in hundredths of a degree.</summary>
    public virtual void register(string username, string password, string invitationCode, string nation, int longitude, int latitude) { }

    /// <summary>Gives the guest's account a name.</summary>
    public virtual void bindAccount(string username, string password, string invitationCode, string nation, int longitude, int latitude) { }

    public virtual void login(string username, string password) { }

    /// <summary>Ends the session, then the program.</summary>
    public virtual IEnumerator quitGame()
    {
        Stage.Platform.Quit();
        yield break;
    }
}
