using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A player's order is noted in his record, and its price is already deducted there: an upload has brought both before the command arrives. So each order is
/// carried out only once, whichever device sends it again. While its service runs, the price is back in the record, as if nothing had been paid yet.
/// </summary>
internal static class Orders
{
    public const string Section = "orders";

    public static BSONObject? Find(Player? player, string key) =>
        key is { Length: > 0 } && player?["playerInfo"]?[Section] is { IsObject: true } orders && orders[key] is { IsObject: true } order ? order : null;

    /// <summary>Whether the player has given an order of this kind whose answer his device hasn't confirmed yet.</summary>
    public static bool Has(Player player, string command) =>
        player["playerInfo"][Section] is { IsObject: true } orders && orders.list.Any(order => order.Text("command") == command);

    /// <param name="request">What the player asks for. It may or may not belong to an order.</param>
    /// <param name="reply">The service fills it.</param>
    /// <param name="service">Does what the player asks for.</param>
    /// <param name="again">Answers an order that was done before; null where the game needs no more than a yes.</param>
    public static void Answer(Request request, BSONObject reply, Service service, Service? again)
    {
        var (player, key) = (request.Asker, request.Text("syncKey"));
        request.Order = Find(player, key);
        if (request.Order is not { } order || player is null) service(request, reply);
        // The request only announces what an army's order deducts. The server already knows this from the order, so there is nothing to do.
        else if (request.Body.HasField("reduceData")) return;
        else if (!player.IsNew(key)) again?.Invoke(request, reply);
        else
        {
            var price = order["takes"] is { IsObject: true } taken ? taken : BSONObject.obj;
            Reduction.Undo(player, price);
            service(request, reply);
            Reduction.Apply(player, price);
        }
    }
}
