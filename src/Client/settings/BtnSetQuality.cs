/*
 * Sets the platform's quality directly; unlike CtlGuideUI's slider, it sets no preference itself.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

public class BtnSetQuality : GameBehaviour, IPointerDown
{
    public int qualityLevel;

    public virtual void OnPointerDown(PointerEvent pointer) => Stage.Platform.Quality = qualityLevel;
}
