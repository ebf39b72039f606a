using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Switches off the kind of help that is being shown, for good.</summary>
public class BtnDisableHelp : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer) => i.hpm.disableHelp();
}
