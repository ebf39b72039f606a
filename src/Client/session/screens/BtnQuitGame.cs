using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Asks whether to quit the game.</summary>
public class BtnQuitGame : GameBehaviour, IPointerDown
{
    public SceneObject confirmUI;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        u.unsetPopupUI();
        confirmUI.Active = true;
    }
}
