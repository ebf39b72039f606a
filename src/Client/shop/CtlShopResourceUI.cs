using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The page that sells resources for gems. Before each purchase, <see cref="CtlGemUsageUI"/> asks the player to confirm it.</summary>
public class CtlShopResourceUI : GameBehaviour
{
    [Scene] public SceneObject shopList;

    private readonly List<CtlShopGeneralItem> rows = [];

    public override void OnEnabled()
    {
        var packages = i.d.db.Keys("gameSettings", "shopControl", "resource");
        rows.Show(shopList, "ShopRow", packages.Count, (row, at) =>
        {
            row.Object.Name = packages[at];
            row.show("resource", packages[at]);
        });
    }
}
