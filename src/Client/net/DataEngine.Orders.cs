namespace Quorvel.Client;

/// <summary>
/// What the player orders from the server, such as a gift, an army or a shield, and what it costs. Order and price are kept in
/// his record, and the command isn't sent until the server's copy of the record shows them, too. So if the game is killed, any
/// device on which the player continues finds the order and finishes it, and it is carried out only once.
/// </summary>
public partial class DataEngine
{
    private const string Orders = "orders";

    /// <summary>How many attempts an unanswered order gets before it counts as refused. They take about forty minutes.</summary>
    private const int MostAttempts = 12;

    /// <summary>All orders since the game was started, by their keys. Answered ones stay here, so that a second answer is ignored.</summary>
    private readonly Dictionary<string, OrderWay> orderWays = [];

    /// <summary>The key of the order that is waiting for its answer.</summary>
    private string orderUnderWay;

    private sealed class OrderWay
    {
        /// <summary>Whether the server's copy of the player's record contains the order.</summary>
        public bool IsTold { get; set; }

        /// <summary>Whether the player is waiting for the answer. If so, even "service unavailable" counts as a no.</summary>
        public bool IsAwaited { get; init; }

        /// <summary>
        /// Whether the player no longer waits for the answer: he has waited in vain, or the city was opened again. The server may have carried out
        /// the order already, so only a yes or a refusal with a reason ends it.
        /// </summary>
        public bool IsLate { get; init; }

        /// <summary>How far the machine's own clock was ahead of the game's when the order was given.</summary>
        public long Lead { get; set; }

        public int Attempts { get; set; }

        /// <summary>How many heartbeats to let pass before the next attempt.</summary>
        public int Pause { get; set; }
    }

    /// <summary>
    /// Takes the price now. As soon as the server knows the order and its price, the link's operation with the command's name is called.
    /// The command's callback gets a yes or a no exactly once, but perhaps not until the next start. The reply holds the request as
    /// "order", the price as "taken" and the order's time as "orderedAt". After a no, the price has already been given back.
    /// </summary>
    /// <param name="takes">The price, in the fields of a sync record. A negative amount is given to the player at once, and taken back after
    /// a no. "honor" isn't taken until after a yes.</param>
    /// <param name="isAwaited">Whether the player is waiting for the answer. If so, even "service unavailable" counts as a no.</param>
    internal void order(string command, XSONObject request, XSONObject takes, bool isAwaited = false)
    {
        lock (Database.gate)
        {
            take(takes);
            enterOrder(command, request, takes, new OrderWay { IsAwaited = isAwaited });
        }
        syncLocalDB();
        sync.hurry();
    }

    /// <summary>
    /// For orders that are frequent and not urgent. Adds the request to an earlier order that the server hasn't heard of yet, or makes a
    /// new order if there is none. If each request became an order of its own, hundreds of them could pile up in the player's record
    /// while the server can't store anything, and the server doesn't accept a record that is too large.
    /// </summary>
    /// <param name="sums">The fields of the request whose amounts are added to the earlier request.</param>
    /// <param name="joins">Whether the new request may be added to this earlier one.</param>
    internal void orderMore(string command, XSONObject request, XSONObject takes, string[] sums, Func<XSONObject, bool> joins)
    {
        lock (Database.gate)
        {
            take(takes);
            if (player[Orders].list.FirstOrDefault(isOpen) is not { } known) enterOrder(command, request, takes, new OrderWay());
            else
            {
                add(known["takes"], takes, takes.keys);
                add(known["request"], request, sums.Where(request.HasField));
            }
        }
        syncLocalDB();

        bool isOpen(XSONObject order) => order.Text("command") == command && orderWays.GetValueOrDefault(order.Text("request", "syncKey")) is { IsTold: false } && joins(order["request"]);

        static void add(XSONObject sum, XSONObject more, IEnumerable<string> names)
        {
            foreach (var name in names)
                if (more[name].IsNumber) sum.SetField(name, sum.Long(name) + more.Long(name));
                else add(sum[name], more[name], more[name].keys);
        }
    }

    private void enterOrder(string command, XSONObject request, XSONObject taken, OrderWay way)
    {
        var key = Guid.NewGuid().ToString();
        request.SetField("syncKey", key);
        player[Orders].SetField(key, XSONObject.obj.With(("command", command), ("request", request), ("takes", taken), ("at", d.serverTime)));
        way.Lead = machineLead;
        orderWays[key] = way;
        if (hasRecord(taken)) ramSynckeys.SetField(key, d.serverTime);
    }

    /// <summary>Whether an order with this command is still waiting for the server's answer.</summary>
    internal bool isOrdered(string command)
    {
        var orders = player.At(Orders);
        for (var at = 0; at < orders?.Count; at++)
            if (orders[at].Text("command") == command) return true;
        return false;
    }

    /// <summary>
    /// How much of a currency the player has received in advance for orders without an answer. A no would take it back, so it can't be spent yet.
    /// </summary>
    internal long promised(string name)
    {
        var (orders, sum) = (player.At(Orders), 0L);
        for (var at = 0; at < orders?.Count; at++) sum -= Math.Min(0, orders[at].Long("takes", name));
        return sum;
    }

    /// <summary>Called when the city opens. By then, the first heartbeat has reported all waiting orders to the server.</summary>
    private void renewOrders()
    {
        orderUnderWay = null;
        foreach (var key in player[Orders].keys) orderWays[key] = new OrderWay { IsTold = true, IsLate = true };
        sendNextOrder();
    }

    /// <summary>
    /// How far the machine's clock is ahead of the game's. It grows while the machine sleeps, because the game's clock stops then.
    /// </summary>
    internal long machineLead => clock.GetUtcNow().ToUnixTimeMilliseconds() - d.serverTime;

    /// <summary>
    /// Orders given right after the machine woke up carry the time at which it fell asleep. Call this as soon as the game's
    /// clock is right again: it corrects the times of these orders, and returns the orders' keys.
    /// </summary>
    internal string[] postdateOrders(long slept)
    {
        string[] orders = [.. player[Orders].keys.Where(key => orderWays.GetValueOrDefault(key) is { IsTold: false } way && way.Lead - machineLead > slept / 2)];
        foreach (var key in orders) player[Orders][key].SetField("at", player.Long(Orders, key, "at") + slept);
        return orders;
    }

    /// <summary>The keys of the orders that a heartbeat reports. Once the server has stored the heartbeat, <see cref="tellOrders"/> gets them.</summary>
    internal string[] ordersInRecord => player.At(Orders) is { Count: > 0 } orders ? [.. orders.keys] : [];

    /// <summary>Call this when the server has stored a heartbeat that contained these orders. From then on, they may be sent.</summary>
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

    /// <summary>Call this when the server couldn't store a heartbeat with these orders. Those that the player is waiting for fail at once.</summary>
    internal void missOrders(string[] keys)
    {
        foreach (var key in keys)
            if (orderWays.TryGetValue(key, out var way) && way is { IsAwaited: true, IsTold: false } && player.At(Orders, key) is { } order)
            {
                // Until the game has handled the refusal, the order mustn't be sent, even if the server still hears of it.
                way.Pause = int.MaxValue;
                r.nonBlockingResults.Enqueue(Row.Of(
                    ("cmd", order.Text("command") + "Callback"), ("syncKey", key), ("request", "failed"), ("failReason", "serviceUnavailable")));
            }
    }

    /// <summary>
    /// Call this when the player has waited for the server in vain. What he has asked for is refused, so that he gets its price back and isn't surprised by it
    /// later. The server may have carried out orders that it knows, so these go on, but he no longer waits for them. Attacks go on, too, because he never does.
    /// Returns false if he has to wait a little longer.
    /// </summary>
    internal bool refuseRequests()
    {
        if (!r.refuseQuestions()) return false;
        lock (Database.gate)
            foreach (var key in player[Orders].keys.Where(key => player.Text(Orders, key, "command") != nameof(r.normalBattle)))
                if (orderWays.GetValueOrDefault(key) is { IsAwaited: true, IsTold: true }) orderWays[key] = new OrderWay { IsTold = true, IsLate = true };
                else missOrders([key]);
        return true;
    }

    /// <summary>
    /// Sends the next order, unless an earlier one is still waiting for its answer. Skips orders that pause, and orders whose
    /// command only a newer version of the game knows: that version will finish them.
    /// </summary>
    private void sendNextOrder()
    {
        if (orderUnderWay is not null) return;
        foreach (var key in player[Orders].keys)
        {
            var order = player[Orders][key];
            if (orderWays.GetValueOrDefault(key) is not { IsTold: true, Pause: 0 } || r.isQueued(order.Text("command")) || commandOf(order) is not { } send) continue;
            orderUnderWay = key;
            if (hasRecord(order["takes"])) r.uploadSyncData(Row.Of(("syncKey", key), ("reduceData", order["takes"].ToBSONObject())));
            send();
            return;
        }
    }

    /// <summary>An action that sends the order's request to the server, or null if this version doesn't know the order's command.</summary>
    private Action commandOf(XSONObject order)
    {
        var (command, request) = (order.Text("command"), order["request"]);
        if (NamedOperation.Find<Action<XSONObject>>(r, command) is { } operation) return () => operation(request);
        return NamedOperation.Find<Action<BSONObject>>(r, command) is { } plain ? () => plain(request.ToBSONObject()) : null;
    }

    /// <summary>
    /// Whether the order takes soldiers from the camp. Before such an order, a record of these soldiers is sent, for servers that
    /// don't know orders. The record's key tells these servers that the player's uploads no longer contain the soldiers.
    /// </summary>
    private static bool hasRecord(XSONObject taken) => taken.HasField("units");

    /// <summary>Whether the reply answers an order for which the player no longer waits.</summary>
    private bool isLate(BSONObject reply) => orderWays.GetValueOrDefault(reply.Text("syncKey")) is { IsLate: true };

    /// <summary>
    /// Ends the order that a reply answers. Returns true if the command's callback must be called next, and false if it must not be called.
    /// </summary>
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
        if (way.IsAwaited || !way.IsLate && way.Attempts + 1 >= MostAttempts) return true;
        // Pauses of 1, 2 and 4 heartbeats, then always 8.
        way.Pause = 1 << Math.Min(way.Attempts++, 3);
        return false;
    }

    /// <summary>Takes exactly these amounts, even if the player has less.</summary>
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
