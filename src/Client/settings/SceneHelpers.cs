using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Prevents taps from hiding the tutorial's notices while the screen with this object is open. When the screen closes, it must call
/// <see cref="allowInputHook"/>.
/// </summary>
public class CtlSwitchInputHook : GameBehaviour
{
    public bool blockOnEnable;

    public override void OnEnabled()
    {
        if (blockOnEnable) disableInputHook();
    }

    public virtual void allowInputHook() => u.allowInputHook = true;

    public virtual void disableInputHook() => u.allowInputHook = false;
}

/// <summary>Copies the app-store ids of this program and of its successor, if there is one, from the game state.</summary>
public class CtlRootVars : GameBehaviour
{
    public string vantorRedirectID, activeGoogleID, activeGoogleInternalID;
    public bool vantorRedirect;

    public override void OnFrame() =>
        (vantorRedirectID, vantorRedirect, activeGoogleID, activeGoogleInternalID) = (i.vantorRedirectID, i.vantorRedirect, i.activeGoogleID, i.activeGoogleInternalID);
}

/// <summary>Fills the object that it is attached to with ten copies of a template.</summary>
public class CtlDynamicCreate : Behaviour
{
    private const int Copies = 10;

    /// <summary>The template's name.</summary>
    public string Item;

    public override void OnStarted() => fillContainer();

    public virtual void fillContainer()
    {
        for (var copy = 0; copy < Copies; copy++) Stage.Templates.Instantiate(Item, Object).Name = "Item" + DateTime.Now.Ticks;
    }
}
