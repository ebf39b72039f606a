using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A ring on the battle map.</summary>
public class RTSCircleAnim : GameBehaviour
{
    public Image image;

    public override void OnEnabled() => image ??= Get<Image>();
}
