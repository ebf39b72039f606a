using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The shop. It opens at the gifts, unless the player comes for another page.</summary>
public class CtlShopEntranceUI : GameBehaviour
{
    [Scene] public CtlMutexElement treasure;

    public override void OnCreated() => i?.getRandomRewards("checkShop");

    public override void OnDisabled() => treasure.OnPointerDown(null);
}
