namespace Quorvel.Client;

/// <summary>
/// What the player orders from the server, and what that takes: a gift, an army, a shield. Both stand in his record, and the command leaves once the
/// server's copy of it shows them, too. So wherever he goes on after a sudden end, the order is there to be finished, and counts once.
/// </summary>
public partial class DataEngine
{
    private const string Orders = "orders";

    /// <summary>Some forty minutes in which the server could do nothing.</summary>
    private const int MostAttempts = 12;

    /// <summary>The orders that this program has seen, by their keys, answered ones included: a second answer goes nowhere.</summary>
    private readonly Dictionary<string, OrderWay> orderWays = [];

    /// <summary>The key of the order that waits for its answer.</summary>
    private string orderUnderWay;

    private sealed class OrderWay
    {
        /// <summary>The server's copy of the record holds it.</summary>
        public bool IsTold { get; set; }

        /// <summary>The player waits: that the server can't answer is a no.</summary>
        public bool IsAwaited { get; init; }

        /// <summary>An earlier start may have sent it and missed the answer: only a real one ends it.</summary>
        public bool IsRenewed { get; init; }

        public int Attempts { get; set; }

        /// <summary>Heartbeats that it lets pass.</summary>
        public int Pause { get; set; }
    }

    /// <summary>
    /// Takes the price now, and has the link's operation of that name called when the server knows of both. Its callback hears of a yes or a no, once, with the
    /// request as "order", the price as "taken" and its time as "orderedAt": perhaps at the next start. After a no the price is back already.
    /// </summary>
    /// <param name="takes">In the words of a sync record. What is negative the player gets at once, and loses with a no. "honor" is taken with the yes.</param>
    /// <param name="isAwaited">The player waits: that the server couldn't is a no, too.</param>
    /// <param name="hurries">It leaves at once, else with the next heartbeat.</param>
    internal void order(string command, XSONObject request, XSONObject takes, bool isAwaited = false, bool hurries = true)
    {
        lock (Database.gate)
        {
            take(takes);
            enterOrder(Guid.NewGuid().ToString(), command, request, takes, d.serverTime, new OrderWay { IsAwaited = isAwaited });
        }
        syncLocalDB();
        if (hurries) sync.hurry();
    }

    private void enterOrder(string key, string command, XSONObject request, XSONObject taken, long at, OrderWay way)
    {
        request.SetField("syncKey", key);
        player[Orders].SetField(key, XSONObject.obj.With(("command", command), ("request", request), ("takes", taken), ("at", at)));
        orderWays[key] = way;
        if (hasRecord(taken)) ramSynckeys.SetField(key, d.serverTime);
    }

    /// <summary>The server hasn't answered an order of that kind yet.</summary>
    internal bool isOrdered(string command)
    {
        var orders = player.At(Orders);
        for (var at = 0; at < orders?.Count; at++)
            if (orders[at].Text("command") == command) return true;
        return false;
    }

    /// <summary>What orders have brought already, and a no would take back: it can't be spent yet.</summary>
    internal long promised(string name)
    {
        var (orders, sum) = (player.At(Orders), 0L);
        for (var at = 0; at < orders?.Count; at++) sum -= Math.Min(0, orders[at].Long("takes", name));
        return sum;
    }

    /// <summary>When the city opens: the first heartbeat has told of all that waits.</summary>
    private void renewOrders()
    {
        orderUnderWay = null;
        foreach (var key in player[Orders].keys) orderWays[key] = new OrderWay { IsTold = true, IsRenewed = true };
        sendNextOrder();
    }

    /// <summary>What the player has ordered since his machine woke bears the time at which it fell asleep. Returns the keys.</summary>
    internal string[] postdateOrders(long slept)
    {
        string[] orders = [.. player[Orders].keys.Where(key => orderWays.GetValueOrDefault(key) is { IsTold: false })];
        foreach (var key in orders) player[Orders][key].SetField("at", player.Long(Orders, key, "at") + slept);
        return orders;
    }

    /// <summary>To be noted with the content of a heartbeat, for <see cref="tellOrders"/>.</summary>
    internal string[] ordersInRecord => player.At(Orders) is { Count: > 0 } orders ? [.. orders.keys] : [];

    /// <summary>The server has stored a heartbeat that held these orders: they may leave.</summary>
    internal void tellOrders(string[] keys)
    {
        if (keys.Length == 0) return;
        foreach (var key in keys)
            if (orderWays.TryGetValue(key, out var way))
            {
                way.IsTold = true;
                way.Pause = Math.Max(0, way.Pause - 1);
            }
        sendNextOrder();
    }

    /// <summary>The server couldn't store a heartbeat. Whoever waits for an order in it hears that at once.</summary>
    internal void missOrders(string[] keys)
    {
        foreach (var key in keys)
            if (orderWays.TryGetValue(key, out var way) && way is { IsAwaited: true, IsTold: false } && player.At(Orders, key) is { } order)
                r.nonBlockingResults.Enqueue(Row.Of(
                    ("cmd", order.Text("command") + "Callback"), ("syncKey", key), ("request", "failed"), ("failReason", "serviceUnavailable")));
    }

    /// <summary>One after the other, in their order; one that pauses lets the others pass.</summary>
    private void sendNextOrder()
    {
        if (orderUnderWay is not null) return;
        foreach (var key in player[Orders].keys)
        {
            var order = player[Orders][key];
            if (orderWays.GetValueOrDefault(key) is not { IsTold: true, Pause: 0 } || r.isQueued(order.Text("command"))) continue;
            orderUnderWay = key;
            send(order, key);
            return;
        }
    }

    private void send(XSONObject order, string key)
    {
        var (command, request) = (order.Text("command"), order["request"]);
        if (hasRecord(order["takes"])) r.uploadSyncData(Row.Of(("syncKey", key), ("reduceData", order["takes"].ToBSONObject())));
        if (NamedOperation.Find<Action<XSONObject>>(r, command) is { } operation) operation(request);
        else NamedOperation.Find<Action<BSONObject>>(r, command)(request.ToBSONObject());
    }

    /// <summary>Before an army's order goes a record of who has left the camp, for servers that know of no orders. They see by its key that uploads hold them no more.</summary>
    private static bool hasRecord(XSONObject taken) => taken.HasField("units");

    /// <summary>The reply is to an order that was given before the game's last start: the player is somewhere else by now.</summary>
    private bool isRenewed(BSONObject reply) => orderWays.GetValueOrDefault(reply.Text("syncKey")) is { IsRenewed: true };

    /// <summary>Ends the order that a reply answers, in one step with the command's callback. False when that isn't to hear of it.</summary>
    private bool endOrder(BSONObject reply)
    {
        if (reply["syncKey"]?.str is not { } key || !orderWays.TryGetValue(key, out var way)) return true;
        if (key == orderUnderWay) orderUnderWay = null;
        try
        {
            if (player.At(Orders, key) is not { } order || !isAnswer(reply, way)) return false;
            player[Orders].RemoveField(key);
            if (!succeeded(reply)) take(order["takes"], times: -1);
            else if (order.Long("takes", "honor") is > 0 and var honor) decHonor(honor);
            reply.Set(("order", order["request"].ToBSONObject()), ("taken", order["takes"].ToBSONObject()), ("orderedAt", order.Long("at")));
            syncLocalDB();
            return true;
        }
        finally
        {
            sendNextOrder();
        }
    }

    private static bool isAnswer(BSONObject reply, OrderWay way)
    {
        if (succeeded(reply)) return true;
        if (reply["failReason"]?.str is { } reason and not "serviceUnavailable") return reason != "multiLogin";
        if (way.IsAwaited || !way.IsRenewed && way.Attempts + 1 >= MostAttempts) return true;
        // 1, 2, 4, then always 8.
        way.Pause = 1 << Math.Min(way.Attempts++, 3);
        return false;
    }

    /// <summary>Exactly so much, whatever the stores hold.</summary>
    private void take(XSONObject price, int times = 1)
    {
        foreach (var (path, amount) in reductionsOf(price))
            if (path[^1] != "gloryMedals") d.db.At(path)?.IncNumber(-amount * times);
        if (price.HasField("tsCost")) player["timeSand"]["curPoints"].IncNumber(-price.Long("tsCost") * times);
        if (!price.HasField("units")) return;
        updateCurrentPopulation();
        sync.setUnits();
    }
}
