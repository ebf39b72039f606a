using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A player's orders are in his record, from which their prices are already deducted: his device uploads it before it sends the command. So each order is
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

    /// <summary>Lets the service answer the request. If the request belongs to an order, this happens only once.</summary>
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
