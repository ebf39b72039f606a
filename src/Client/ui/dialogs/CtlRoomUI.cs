using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Asks before the player gets something that doesn't fit into his stores. He reads what would be lost, and may wait, enlarge a store, or
/// take what fits. If he agrees, the game does what he wanted, after checking again whether it is still possible.
/// </summary>
public class CtlRoomUI : GameBehaviour
{
    [Scene] public ResourceCell lostMoney, lostMaterial, lostTimeSand, lostCivRes;
    [Scene] public Text okTitle;
    [Scene] public StoreHint storeHint;

    /// <summary>
    /// The resources that the player has agreed to lose, each with the text of the button that he pressed to agree. His agreement holds until
    /// another window opens, so a player who claims the contents of several letters is asked only once.
    /// </summary>
    private readonly HashSet<(string Yes, string Resource)> given = [];

    private string asked;
    private Action wanted;

    private ResourceCell[] cells => [lostCivRes, lostTimeSand, lostMaterial, lostMoney];

    public override void OnDisabled() => wanted = null;

    public bool isGiven(string yes, string resource) => given.Contains((yes, resource));

    /// <summary>Forgets what the player has agreed to lose, so that he is asked again.</summary>
    public void forget() => given.Clear();

    public void ask(Func<string, long> lost, string yes, Action deed)
    {
        Object.Active = true;
        (wanted, asked) = (deed, yes);
        okTitle.Value = i.lng.getText(yes);
        var fullest = "";
        foreach (var cell in cells)
        {
            cell.Show(lost(cell.resource));
            if (cell.Object.Active) fullest = cell.resource;
        }
        storeHint.Show(fullest);
    }

    public virtual void confirm()
    {
        var deed = wanted;
        foreach (var cell in cells)
            if (cell.Object.Active) given.Add((asked, cell.resource));
        Object.Active = false;
        deed?.Invoke();
    }
}
