using System.Collections.Concurrent;

namespace Quorvel.Client;

/// <summary>
/// An army that is sent away leaves the camp here and fights on the server. Until that has answered, its order stands in the player's record,
/// with what it took: what a killed game has ordered goes again at the next start, on whichever device, and counts once.
/// </summary>
public partial class DataEngine
{
    private const string ArmyOrders = "armyOrders";

    /// <summary>The keys of orders that are stored, and leave behind the next heartbeat.</summary>
    private readonly ConcurrentQueue<string> readyArmies = new();

    /// <summary>
    /// To be called right after the army was taken off, in the same step. The order leaves when this device has stored that and the server's
    /// record holds it, too: wherever the player goes on after a sudden end, his soldiers are either at home or on their way.
    /// </summary>
    /// <param name="command">The name of the link's operation. Its reply ends with <see cref="endArmyOrder"/>.</param>
    /// <param name="taken">"units" with the "own" of each type; what their way cost as "tsCost" and "gem". The server sends it home if the order fails.</param>
    internal void orderArmy(string command, XSONObject request, XSONObject taken)
    {
        var key = Guid.NewGuid().ToString();
        request.SetField("syncKey", key);
        player[ArmyOrders].SetField(key, XSONObject.obj.With(("command", command), ("request", request), ("reduceData", taken)));
        ramSynckeys.SetField(key, d.serverTime);
        syncLocalDB();
        if (allowLocalSync) Nucleus.addGear(new Gear("method", () =>
        {
            d.writeChanges();
            release();
        }));
        else release();

        void release()
        {
            readyArmies.Enqueue(key);
            sync.hurry();
        }
    }

    /// <summary>The server hasn't answered an order of that kind yet.</summary>
    internal bool isArmyOrdered(string command) => player[ArmyOrders].list.Any(order => order.Text("command") == command);

    /// <summary>When the city opens: the first heartbeat has told the server what they took.</summary>
    private void renewArmyOrders()
    {
        readyArmies.Clear();
        foreach (var key in player[ArmyOrders].keys) sendArmyOrder(key);
    }

    /// <summary>A heartbeat that knows of them stands in the queue, from any thread.</summary>
    internal void sendReadyArmies()
    {
        while (readyArmies.TryDequeue(out var key)) sendArmyOrder(key);
    }

    private void sendArmyOrder(string key)
    {
        if (player.At(ArmyOrders, key) is not { } order) return;
        r.uploadSyncData(Row.Of(("syncKey", key), ("reduceData", order["reduceData"].ToBSONObject())));
        if (order.Text("command") == nameof(r.rtsDeploy)) r.rtsDeploy(order["request"].ToBSONObject());
        else r.uploadCityBattleDetails(order["request"]);
    }

    /// <summary>The order that this reply answers; null when it was answered before. Soldiers whose order was refused are sent home by the server.</summary>
    internal XSONObject endArmyOrder(BSONObject reply)
    {
        var key = reply["syncKey"]?.str ?? "";
        if (player.At(ArmyOrders, key) is not { } order) return null;
        player[ArmyOrders].RemoveField(key);
        syncLocalDB();
        return order["request"];
    }
}
