using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shown when a known server has a different key than before. The player can continue
/// or end the game. Until he decides, no password is sent to the server.
/// </summary>
public class CtlOtherKeyUI : GameBehaviour
{
    [Scene("info")] public Text infoText;

    public override void OnEnabled()
    {
        u.waiting = false;
        infoText.Value = i.lng.getText("OtherKey").Replace("[1]", i.serverPlace);
    }

    public virtual void goOn()
    {
        Object.Active = false;
        i.acceptServer();
    }

    public virtual void quit() => Stage.Platform.Quit();
}
