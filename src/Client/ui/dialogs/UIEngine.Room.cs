using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Asks the player to confirm a claim or a sale if his stores can't hold a considerable part of what he would get.</summary>
public partial class UIEngine
{
    [Scene("roomUI")] public CtlRoomUI ctlRoomUI;

    /// <summary>
    /// Carries out the deed that gives the player these goods: at once if the stores have space for all of them, otherwise after the player
    /// has agreed to lose the rest. Until another window opens, he isn't asked again about the same kind of deed and resource.
    /// </summary>
    /// <param name="yes">The key of the text on the button with which the player agrees, such as "SellAnyway".</param>
    public virtual void askRoom(IEnumerable<(string Resource, long Amount)> goods, string yes, Action deed)
    {
        var sums = goods.GroupBy(static good => good.Resource, static good => good.Amount).ToDictionary(static sum => sum.Key, static sum => sum.Sum());
        if (sums.All(sum => lost(sum.Key) == 0 || ctlRoomUI.isGiven(yes, sum.Key))) deed();
        else ctlRoomUI.ask(lost, yes, deed);

        long lost(string resource) => new StoreRoom(i, resource).Regretted(sums.GetValueOrDefault(resource));
    }

    /// <summary>A sentence that names the resources that don't fit into the stores; "" if there are none.</summary>
    /// <param name="told">The text key of the sentence that names them. The default sentence says that the resources are lost.</param>
    public string getNoRoomText(IEnumerable<string> resources, string told = "NoRoomFor") =>
        string.Join(", ", resources.Select(getResourceShowName)) is { Length: > 0 } names ? text(told).Replace("[1]", names) : "";
}
