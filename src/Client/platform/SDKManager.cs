namespace Quorvel.Client;

/// <summary>Receives calls from a phone's own code. Computers have no such code, so any call is logged as an error.</summary>
public class SDKManager : GameBehaviour
{
    public virtual void init()
    {
    }

    public virtual void fbLogin()
    {
    }

    public virtual void OnGameSdkCallback(string str) => xDebug.LogError("OnGameSdkCallback str is " + str);
}
