using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// All buildings, by purpose. The buildings that can be built now come first, and the list always opens at its top. While the
/// player reads it, its order doesn't change.
/// </summary>
public class CtlShopBuilding : GameBehaviour
{
    /// <summary>The original order of sections and buildings, which decides between equals.</summary>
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

    /// <summary>0 for a building that can be built now, 1 for one that can't be yet, 2 when the player has as many as he may.</summary>
    private int Missing(SceneObject item)
    {
        var terms = new BuildTerms(i, item.Get<CtlShopBuildingItem>().buildType);
        return terms.isFull ? 2 : terms.canPay && terms.hasPalace ? 0 : 1;
    }
}
