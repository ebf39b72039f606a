using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>While its screen is shown, taps can't answer the tutorial's notices. Such a screen calls <see cref="allowInputHook"/> when it closes.</summary>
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

/// <summary>Copies what the game state knows about its store and about the program that replaces it.</summary>
public class CtlRootVars : GameBehaviour
{
    public string vantorRedirectID, activeGoogleID, activeGoogleInternalID;
    public bool vantorRedirect;

    public override void OnFrame() =>
        (vantorRedirectID, vantorRedirect, activeGoogleID, activeGoogleInternalID) = (i.vantorRedirectID, i.vantorRedirect, i.activeGoogleID, i.activeGoogleInternalID);
}

/// <summary>Fills its object with copies of a template.</summary>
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
