using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An arrow that opens and closes a drawer of buttons over the battle map.</summary>
public class RTSDrawerButton : GameBehaviour
{
    [Scene("arrowIcon")] public Image arrowIconImage;
    [Scene] public SceneObject buttons;

    public override void OnEnabled() => show(false);

    /// <summary>Opens or closes the drawer. While a popup is open, the drawer can't be opened.</summary>
    public virtual void switchStatus()
    {
        if (!buttons.Active && u.rtsMap.activePopupUI is not null) return;
        if (!buttons.Active) u.rtsMap.cityMenusUI.Active = false;
        show(!buttons.Active);
    }

    private void show(bool open)
    {
        buttons.Active = open;
        arrowIconImage.Object.LocalEuler = arrowIconImage.Object.LocalEuler with { Z = open ? 180 : 0 };
    }
}
