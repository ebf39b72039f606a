using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A button for one of the start screen's choices. The screen acts on a press in its next step.</summary>
public abstract class StartButton : GameBehaviour, IPointerDown
{
    [Scene("startUI")] public CtlStartUI ctlStartUI;

    public abstract void OnPointerDown(PointerEvent pointer);
}

/// <summary>Opens the form for a new account, even if it was last used to name a guest's account.</summary>
public class BtnRegister : StartButton
{
    [Scene("registerUI")] public CtlRegisterUI ctlRegisterUI;

    public override void OnPointerDown(PointerEvent pointer)
    {
        ctlRegisterUI.isBind = false;
        ctlStartUI.activeRegister = true;
    }
}

public class BtnLogin : StartButton
{
    public override void OnPointerDown(PointerEvent pointer) => ctlStartUI.activeLogin = true;
}

public class BtnTrial : StartButton
{
    public override void OnPointerDown(PointerEvent pointer) => ctlStartUI.activeTrial = true;
}
