namespace Quorvel.Client;

/// <summary>Where a platform's own program calls the game. Computers have no such program: any call is noted.</summary>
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
