namespace Quorvel.Client;

/// <summary>
/// Gifts to the brotherhood and loans from it change two records at once, the player's here and the brotherhood's on the server. Until the
/// server has answered, each stands in the player's record with a key: what a killed game has asked for goes again at the next start, on
/// whichever device, and counts once.
/// </summary>
public partial class DataEngine
{
    private const string BroOrders = "broOrders";

    /// <summary>
    /// The request holds its key already. It leaves only when what it stands for is stored: else a game that is killed in between would find its goods
    /// again, and the brotherhood would have them, too.
    /// </summary>
    private void orderFromBrotherhood(string command, BSONObject request)
    {
        var key = request["syncKey"].str;
        player[BroOrders].SetField(key, XSONObject.obj.With(("command", command), ("request", request.ToXSONObject())));
        ramSynckeys.SetField(key, d.serverTime);
        syncLocalDB();
        if (!allowLocalSync) sendBroOrder(command, request);
        else Nucleus.addGear(new Gear("method", () =>
        {
            d.writeChanges();
            sendBroOrder(command, request);
        }));
    }

    /// <summary>Something was given or borrowed that the server's record doesn't know yet.</summary>
    private bool isBroOrderWaiting => player.At(BroOrders) is { Count: > 0 };

    /// <summary>When the city opens.</summary>
    private void renewBroOrders()
    {
        foreach (var order in player[BroOrders].list) sendBroOrder(order.Text("command"), order["request"].ToBSONObject());
    }

    /// <summary>Gifts go one after the other: the link takes the next when the last was answered.</summary>
    private void sendNextGift()
    {
        if (player.At(BroOrders)?.list.FirstOrDefault(order => order.Text("command") == nameof(r.donateToBrotherhood)) is { } next)
            sendBroOrder(nameof(r.donateToBrotherhood), next["request"].ToBSONObject());
    }

    private void sendBroOrder(string command, BSONObject request)
    {
        if (command == nameof(r.donateToBrotherhood)) r.donateToBrotherhood(request);
        else r.brotherhoodBorrowUnits(request);
    }

    /// <summary>The order that this reply answers, which stands for nothing any more; null when it was answered before.</summary>
    private XSONObject endBroOrder(BSONObject reply)
    {
        var key = reply["syncKey"]?.str ?? "";
        if (player.At(BroOrders, key) is not { } order) return null;
        player[BroOrders].RemoveField(key);
        syncLocalDB();
        return order["request"];
    }
}
