/*
 * Lists the page's offers by kind, first the advantages, then the items, then experience, and
 * leaves the rows and the purchase itself to CtlPackagesUI.
 */
using System.Globalization;

namespace Quorvel.Client;

/// <summary>The page that sells temporary advantages, items for later use, and experience, all for gems.</summary>
public class CtlShopItemUI : CtlPackagesUI
{
    /// <summary>
    /// Depends on activeCategory, so tryBuy must set that before the question is built.
    /// </summary>
    protected override string question => activeCategory == "playerItem" ? "ShopBuyItemOnly" : "ShopActivateConfirm";
    protected override string deed => activeCategory == "playerItem" ? "BtnBuy" : "BtnUse";
    protected override string shortage => "GemNotEnough";

    public override void fillShopList()
    {
        var settings = i.d.db["gameSettings"];
        // Only the first number counts: "2.14.3" gives 2, which leaves out an advantage whose
        // minVersion is 3.
        var version = int.Parse(i.clientVersion.Split('.')[0], CultureInfo.InvariantCulture);
        fill([
            .. offered("itemControlV2", "playerItemV2").Where(offer => settings.Int("itemControlV2", offer.Package, "minVersion") <= version),
            .. offered("itemControl", "playerItem"),
            .. settings["shopControl"]["item"].keys.Select(package => ("item", package)),
        ]);

        // OrderBy is stable, so packages with the same shopOrder keep the order of the table's
        // keys.
        IEnumerable<(string Category, string Package)> offered(string table, string category) =>
            settings[table].keys.Where(package => settings.Flag(table, package, "inShop"))
                .OrderBy(package => settings.Int(table, package, "shopOrder")).Select(package => (category, package));
    }
}
