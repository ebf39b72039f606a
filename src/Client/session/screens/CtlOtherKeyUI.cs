using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A known server shows a different key than before: the player goes on or ends the game. Until then, the server is sent no password.</summary>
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
