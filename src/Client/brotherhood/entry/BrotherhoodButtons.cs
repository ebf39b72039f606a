using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens the player's brotherhood, or the screen where he can join or found one. He needs a foreign ministry for this.</summary>
public class BtnBroUIOpen : GameBehaviour, IPointerDown
{
    private bool isOpen => i.d.db.Int("buildings", "foreignMinistryLv") >= 1;

    public override void OnEnabled() => OnFrame();

    public override void OnFrame() => Object.Allow(isOpen);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!isOpen) return;
        u.openBrotherhood();
        u.unsetPopupButtons(false);
    }
}

/// <summary>Opens the brotherhood's barracks.</summary>
public class BtnBuildingBroBarrack : BtnBuildingPopupBtnOpen;

/// <summary>Opens the bonuses that the brotherhood gives its members.</summary>
public class BtnBuildingBroBuff : BtnBuildingPopupBtnOpen;

/// <summary>
/// Only says what the player still has to enter or choose. The brotherhood is founded by <see cref="CtlBroCreateUI.createBrotherhood"/>.
/// </summary>
public class BtnCreateBro : GameBehaviour, IPointerDown
{
    [Scene("broCreateUI")] public CtlBroCreateUI ctlBroCreateUI;

    public virtual void OnPointerDown(PointerEvent pointer) => doCreateBro();

    public virtual void doCreateBro()
    {
        var missing = ctlBroCreateUI switch
        {
            { broName: "" } => "BroNameInput",
            { broIcon: "" } => "BroIconNeed",
            { broDesc: "" } => "BroDescNeed",
            _ => null,
        };
        if (missing is not null) u.toast(i.lng.getText(missing), "red");
    }
}
