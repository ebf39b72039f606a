using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// All buildings, grouped by purpose. Whenever the list opens, it is scrolled to the top, and the buildings that can be built now are moved
/// there. The order doesn't change while the player reads.
/// </summary>
public class CtlShopBuilding : GameBehaviour
{
    /// <summary>The original positions of sections and buildings. They decide the order of those that otherwise rank equally.</summary>
    private Dictionary<SceneObject, int> places;

    private IEnumerable<SceneObject> lists => Object.Children.Select(static section => section.Children[^1]);

    public override void OnEnabled()
    {
        if (i.d?.db.At("buildings") is null) return;
        places ??= Object.Children.Concat(lists.SelectMany(static list => list.Children)).Select(static (item, place) => (item, place)).ToDictionary();
        foreach (var list in lists) Sort(list, Missing);
        Sort(Object, section => section.Children[^1].Children.Min(Missing));
        Object.GetInParents<ScrollView>().VerticalPosition = 1;
    }

    private void Sort(SceneObject parent, Func<SceneObject, int> missing) =>
        parent.SortChildren((a, b) => (missing(a), places[a]).CompareTo((missing(b), places[b])));

    /// <summary>0 if the player can build the building now, 2 if the palace allows no more buildings of this type, otherwise 1.</summary>
    private int Missing(SceneObject item)
    {
        var terms = new BuildTerms(i, item.Get<CtlShopBuildingItem>().buildType);
        return terms.isFull ? 2 : terms.canPay && terms.hasPalace ? 0 : 1;
    }
}
