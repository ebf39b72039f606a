using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What can be done with the chosen place of the real-time map.</summary>
public class RTSLocationMenus : GameBehaviour
{
    public virtual void setAttachObj(SceneObject obj, string locationID) { }
}
