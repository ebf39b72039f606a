namespace Quorvel.Client;

/// <summary>The methods that a phone's native code calls. Computers have no such code, so a callback is logged as an error.</summary>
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
