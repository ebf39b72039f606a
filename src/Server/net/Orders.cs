using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// An order is a command that must be carried out exactly once, for instance because it costs something. The player's device writes it into his record,
/// deducts the price there, and uploads the record before it sends the command. So the server recognizes the order even if another device sends it again.
/// While the order's service runs, the price is back in the record, as if nothing had been paid yet. Only soldiers stay away.
/// </summary>
internal static class Orders
{
    public const string Section = "orders";

    public static BSONObject? Find(Player? player, string key) =>
        key is { Length: > 0 } && player?["playerInfo"]?[Section] is { IsObject: true } orders && orders[key] is { IsObject: true } order ? order : null;

    /// <summary>Whether an order of this kind has been carried out, but the player's device hasn't confirmed the answer yet.</summary>
    public static bool Has(Player player, string command) =>
        player["playerInfo"][Section] is { IsObject: true } orders && orders.keys.Any(key => orders[key].Text("command") == command && player.HasDone(key));

    /// <summary>Lets the service answer the request. If the request belongs to an order, this happens only once.</summary>
    /// <param name="again">Answers an order that has already been carried out; null if the game only needs to know that it succeeded.</param>
    public static void Answer(Request request, BSONObject reply, Service service, Service? again)
    {
        var (player, key) = (request.Asker, request.Text("syncKey"));
        request.Order = Find(player, key);
        if (request.Order is not { } order || player is null) service(request, reply);
        // Before an order that takes soldiers, the device also reports what it deducts. The server already knows that from the order itself.
        else if (request.Body.HasField("reduceData")) return;
        else if (!player.IsNew(key)) again?.Invoke(request, reply);
        else
        {
            var price = order["takes"] is { IsObject: true } taken ? taken.Copy() : BSONObject.obj;
            // The server can't know how many soldiers the device has really taken. If they came back, any number of them could fight.
            price.RemoveField("units");
            Reduction.Undo(player, price);
            service(request, reply);
            Reduction.Apply(player, price);
        }
    }
}
