using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>No screen has this button: it is kept as part of the public interface.</summary>
public class BtnCouncilDonate : GameBehaviour, IPointerDown
{
    public SceneObject promotePopup;
    public bool openPromote;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (openPromote) promotePopup.Active = true;
    }
}

/// <summary>
/// Opens the screen for donations to the council if the player is president of a brotherhood that has a seat there. Other players read why
/// they can't donate.
/// </summary>
public class BtnCouncilOpenDonate : GameBehaviour, IPointerDown
{
    public SceneObject targetUI;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!i.isBrotherhoodInCouncil()) u.toast(i.lng.getText("SCDonateBroNotIn"), "red");
        else if (!i.isPresident()) u.toast(i.lng.getText("SCDonateLeaderOnly"), "red");
        else targetUI.Active = true;
    }
}

/// <summary>Opens the screen where the player pays tribute to the council. Until he can pay again, the button shows how long he has to wait.</summary>
public class BtnCouncilOpenRespect : LiveView, IPointerDown
{
    public SceneObject targetUI;

    [Scene("respectButtonTitle")] public Text titleText;

    public override void updateUI()
    {
        var isDue = i.checkCouncilRespectTime();
        if (isDue) (titleText.Value, titleText.Instead) = (i.lng.getText("SCSalute"), null);
        else u.showTributeCountdown(titleText);
        Object.Allow(isDue);
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!i.checkCouncilRespectTime()) return;
        targetUI.Active = true;
        i.analysisEvent("CouncilOpenDonate", "", "", 1);
    }
}
