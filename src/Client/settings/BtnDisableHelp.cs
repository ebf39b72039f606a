using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Permanently switches off the kind of help that is being shown.</summary>
public class BtnDisableHelp : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer) => i.hpm.disableHelp();
}
