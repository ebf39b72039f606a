using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The shop. It opens on the page with the gifts of gems, unless a button leads to another page.</summary>
public class CtlShopEntranceUI : GameBehaviour
{
    [Scene] public CtlMutexElement treasure;

    public override void OnCreated() => i?.getRandomRewards("checkShop");

    public override void OnDisabled() => treasure.OnPointerDown(null);
}
