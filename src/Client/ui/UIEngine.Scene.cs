using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Screens and widgets by their names in the scene. Those that only one part of the game uses are declared in that part's folder.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject startUI, registerUI, waitUI, cutOffUI, maintenanceUI, vantorRedirectUI;
    [Scene] public SceneObject infoPopup, fastToastUI, mainUI, chatUI, shareStartUI, reviewStartUI;

    [Scene("mainUI/uiButtons")] public SceneObject uiButtons;
    [Scene("mainUI/shopButton")] public SceneObject shopButton;
    [Scene("mainUI/battleButton")] public SceneObject battleButton;
    [Scene("mainUI/battleButtonInner")] public SceneObject battleButtonInner;
    [Scene("mainUI/UINormal")] public CtlNormal ctlNormal;
    [Scene("bgCam")] public CtlAudio ctlAudio;
    [Scene("confirmUI")] public CtlConfirmUI ctlConfirmUI;
}
