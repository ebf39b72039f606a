using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The newcomer's soldiers learn from scrolls. The soldiers who need more stars before he can upgrade the barracks come first.</summary>
public sealed partial class Newcomer
{
    /// <summary>All scrolls for soldiers whom he has unlocked.</summary>
    private IEnumerable<(string Type, string Id, XSONObject Row)> Scrolls =>
        from kind in new[] { (Type: "scroll", Table: "Scrolls"), (Type: "compoundScroll", Table: "CompoundScrolls") }
        from id in db[kind.Table].keys
        let row = db[kind.Table][id]
        where row.Text("unlockUnit") is not ("null" or "") and var unit && game.isUnitUnlocked(unit)
        select (kind.Type, id, row);

    /// <summary>
    /// Activates all scrolls for which he has the material, the weakest first. Scrolls for the <see cref="AwaitedSoldiers"/> come before all others.
    /// </summary>
    private string Activate()
    {
        var (awaited, begun) = (AwaitedSoldiers, 0);
        foreach (var (type, id, _) in Scrolls.OrderBy(scroll => scroll.Row.Text("unlockUnit") == awaited ? 0 : 1).ThenBy(scroll => game.getScrollPower(scroll.Type, scroll.Id)))
        {
            game.checkScrollActivate(type, id);
            if (game.isScrollActivating(type, id) || !new ActivationTerms(game, type, id).met) continue;
            if (type == "scroll") game.useScroll(id);
            else game.useCompoundScroll(id);
            if (game.isScrollActivating(type, id)) begun++;
        }
        return begun > 0 ? $"{begun} scrolls" : null;
    }

    /// <summary>How many of each scroll he has in his inventory, the largest number first.</summary>
    public IEnumerable<string> HeldScrolls =>
        from id in db["Scrolls"].keys
        let copies = db.Int("scrolls", id, "lv1Count")
        where copies > 0
        orderby copies descending
        select $"{copies} {game.lng.getText(id + "Name")}";

    /// <summary>The soldiers who need more stars before he can upgrade the barracks, or null.</summary>
    private string AwaitedSoldiers => new UpgradeTerms(game, "Barrack", Level("barrack") + 1) is { exists: true, hasStars: false } terms ? terms.soldiers : null;

    /// <summary>The weakest of the scrolls for the <see cref="AwaitedSoldiers"/> that aren't being activated yet. Null if there is none.</summary>
    private string AwaitedScroll() => AwaitedSoldiers is { } soldiers
        ? db["Scrolls"].keys.Where(id => db["Scrolls"][id].Text("unlockUnit") == soldiers && !game.isScrollActivating("scroll", id)).MinBy(id => game.getScrollPower("scroll", id)) : null;
}
