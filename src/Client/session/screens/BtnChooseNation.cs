/*
 * The sprite's name doubles as the nation's code: setNationIcon stores it in the image, and a
 * press passes it on to the registration form.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A button that chooses the nation it shows.</summary>
public class BtnChooseNation : GameBehaviour, IPointerDown
{
    [Scene("registerUI")] public CtlRegisterUI ctlRegisterUI;
    [Scene("Nation")] public Image nationIcon_Image;

    public virtual void OnPointerDown(PointerEvent pointer) => ctlRegisterUI.setChosenNationIcon(nationIcon_Image.SpriteName);

    public virtual void setNationIcon(string iconName) => nationIcon_Image.SpriteName = iconName;
}
