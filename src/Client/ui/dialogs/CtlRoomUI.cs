using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Asks before something is given for which the stores have no room. The player reads what would be lost; he may wait, enlarge a store, or
/// take what fits. The deed is done when he says yes, and asks its own conditions again.
/// </summary>
public class CtlRoomUI : GameBehaviour
{
    [Scene] public ResourceCell lostMoney, lostMaterial, lostTimeSand, lostCivRes;
    [Scene] public Text okTitle;
    [Scene] public StoreHint storeHint;

    private Action wanted;

    public override void OnDisabled() => wanted = null;

    public void ask(Func<string, long> lost, string yes, Action deed)
    {
        Object.Active = true;
        wanted = deed;
        okTitle.Value = i.lng.getText(yes);
        var fullest = "";
        foreach (var cell in (ReadOnlySpan<ResourceCell>)[lostCivRes, lostTimeSand, lostMaterial, lostMoney])
        {
            cell.Show(lost(cell.resource));
            if (cell.Object.Active) fullest = cell.resource;
        }
        storeHint.Show(fullest);
    }

    public virtual void confirm()
    {
        var deed = wanted;
        Object.Active = false;
        deed?.Invoke();
    }
}
