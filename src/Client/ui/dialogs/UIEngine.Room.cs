using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Nothing that the player is promised gets lost behind his back: who claims or sells asks here first.</summary>
public partial class UIEngine
{
    [Scene("roomUI")] public CtlRoomUI ctlRoomUI;

    /// <summary>Does what brings these goods: at once when the stores have room for all of them, else when the player has read what would be lost. In one window he is asked once.</summary>
    /// <param name="yes">The text key of the deed, for the button that does it all the same.</param>
    public virtual void askRoom(IEnumerable<(string Resource, long Amount)> goods, string yes, Action deed)
    {
        var sums = goods.GroupBy(static good => good.Resource, static good => good.Amount).ToDictionary(static sum => sum.Key, static sum => sum.Sum());
        if (sums.All(sum => lost(sum.Key) == 0 || ctlRoomUI.isGiven(yes, sum.Key))) deed();
        else ctlRoomUI.ask(lost, yes, deed);

        long lost(string resource) => new StoreRoom(i, resource).Regretted(sums.GetValueOrDefault(resource));
    }

    /// <summary>Names what came and found no room; "" when all of it did.</summary>
    /// <param name="told">The text for it, where nothing is lost.</param>
    public string getNoRoomText(IEnumerable<string> resources, string told = "NoRoomFor") =>
        string.Join(", ", resources.Select(getResourceShowName)) is { Length: > 0 } names ? text(told).Replace("[1]", names) : "";
}
