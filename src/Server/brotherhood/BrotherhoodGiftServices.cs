using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Members give to the brotherhood's stores, and borrow its soldiers. Either changes two records at once, the brotherhood's and the member's; his only
/// while no upload of his holds it already, which names the order's key.
/// </summary>
internal sealed class BrotherhoodGiftServices(World world)
{
    private static readonly string[] funds = ["money", "material", "timeSand", "civilizationRes"];
    private static readonly (string Kind, string Counter)[] things = [("scroll", "lv1Count"), ("compoundScroll", "lv1Count"), ("item", "count")];

    /// <summary>In one gift, of one kind.</summary>
    private const int MostThings = 10_000;

    /// <summary>A scroll or an item takes as much time to come by as this part of a store.</summary>
    private const double OfAStore = 0.01;

    private static readonly BSONObject rules = Tables.Of("gameSettings")["broControl"];

    public void Enter(Services services) => services.ForPlayers("ServiceBrotherhoodDonation2", Donate);

    private void Donate(Request request, BSONObject reply)
    {
        var gift = request.Tree("donationInfo");
        if (world.Brotherhoods.Find(request.Player.Brotherhood) is null)
        {
            // What a thrown refusal ends changes nothing, and he would lose it.
            if (request.Player.IsNew(gift["syncKey"]?.str)) SendHome(request.Player, gift);
            reply.Set(("request", "failed"), ("failReason", "verificationFailed"));
            return;
        }
        var own = request.Brotherhood(world);
        Take(own, request.Player, gift);
        reply.AddField("brotherhood", own.Sent);
    }

    /// <summary>Soldiers of one type, for whose places a member's camps have room beside his own. None at all can be borrowed, too.</summary>
    public void Lend(Brotherhood own, Request request)
    {
        var (player, type, amount) = (request.Player, request.Text("unitType"), request.Number("amount"));
        if (!player.IsNew(request.Text("syncKey"))) return;
        var borrowed = player["units"]["broArmy"];
        // The device may have told of them already.
        var isTold = player["playerInfo"]["syncKeys"]?.HasField(request.Text("syncKey")) == true;
        var held = isTold ? 0 : borrowed?["own"]?.n ?? 0;
        if (own.Tree["units"][type] is not { } lender || amount < 0 || lender["own"].n < amount) throw new Refusal("verificationFailed");
        var places = GameTables.Population(type) * amount;
        if (places > Math.Round(rules["borrowRatio"].n / 100f * (player["playerInfo"]["maxPopulation"]?.n ?? 0)) || held > 0) throw new Refusal("verificationFailed");

        lender.SetField("own", lender["own"].n - amount);
        own.CountSoldiers();
        own.Note("borrowHistory", Row.Of(("username", player.Name), ("unitType", type), ("amount", amount), ("ts", world.Now)));
        own.Keep();
        player["interact"].SetField(Brotherhood.Lent, Row.Of(("unitType", type), ("amount", amount)));
        player.Keep("interact");
        if (isTold) return;
        player["units"].SetField("broArmy", lender.Copy().Set(("unitType", type), ("own", amount)));
        player.Keep("units");
    }

    /// <summary>An upload names gifts whose orders come only after it, from a game that was killed: they are looked at before it takes them off the record.</summary>
    public void TakeWaiting(Player player, BSONObject upload)
    {
        if (upload["broOrders"] is not { IsObject: true } orders || world.Brotherhoods.Find(player.Brotherhood) is not { } own) return;
        foreach (var order in orders.list)
            if (order["command"]?.str == nameof(RemoteDatabaseX.donateToBrotherhood) && order["request"] is { IsObject: true } gift) Take(own, player, gift);
    }

    /// <summary>No more counts than the member has. The device may be ahead of his record, so of a resource as much as his store holds.</summary>
    private void Take(Brotherhood own, Player player, BSONObject gift)
    {
        if (!player.IsNew(gift["syncKey"]?.str)) return;
        var info = player["playerInfo"];
        var resources = Row.Each(funds, fund => Math.Clamp(gift["resource"]?[fund]?.n ?? 0, 0, RoomFor(fund)));
        var pieces = things.Sum(thing => gift[thing.Kind]?.list.Sum(static amount => Math.Clamp(amount?.n ?? 0, 0, MostThings)) ?? 0);
        if (!player.HasTimeToGive(funds.Sum(fund => resources[fund].n / (double)Math.Max(1, RoomFor(fund))) + OfAStore * pieces))
        {
            Refusal.Tell(player, "more gifts than his city could bring");
            SendHome(player, gift);
            return;
        }
        world.Missions.Give(player, resources);
        var points = 0L;
        foreach (var fund in funds)
        {
            info[fund].SetField("curPoints", Math.Max(0, info[fund]["curPoints"].n - resources[fund].n));
            own.Add(fund, resources[fund].n);
            points += resources[fund].n * rules[fund == "civilizationRes" ? "civResMulti" : fund + "Multi"].n;
        }
        foreach (var (kind, counter) in things)
            foreach (var id in gift[kind]?.keys ?? BSONObject.obj.keys)
            {
                if (player[kind + "s"][id] is not { } held) continue;
                var given = Math.Clamp(gift[kind][id]?.n ?? 0, 0, Math.Clamp(held[counter]?.n ?? 0, 0, MostThings));
                if (given == 0) continue;
                held.SetField(counter, held[counter].n - given);
                var store = own.Tree[kind + "s"];
                if (!store.HasField(id)) store.AddField(id, kind == "item" ? Row.Of(("itemName", held["itemName"].str), ("count", 0), ("getCount", 0)) : Row.Of(("power", 0), (counter, 0)));
                store[id].SetField(counter, (store[id][counter]?.n ?? 0) + given);
                points += given * rules[kind == "item" ? "itemMulti" : "scrollMulti"].n;
            }
        // The device has booked them, but may end before it tells: the next one has only this record.
        var coins = GiftWorth.CoinsFor(points, rules["donationPerCoin"].n);
        var isGift = pieces > 0 || funds.Any(fund => resources[fund].n > 0);
        info.Set(("broCoin", (info["broCoin"]?.n ?? 0) + coins), ("broDonation", (info["broDonation"]?.n ?? 0) + (isGift ? 1 : 0)));
        if (info["dailyTask"]?["task9"] is { } task) task.SetField("current", task["current"].n + coins);
        foreach (var section in new[] { "playerInfo", "scrolls", "compoundScrolls", "items" }) player.Keep(section);
        own.Credit(player.Id, points);
        own.Keep();

        long RoomFor(string fund) => Math.Max(info[fund]["curPoints"].n, info[fund]["maxPoints"]?.n ?? 0);
    }

    /// <summary>His device has taken it off: he gets it back.</summary>
    private static void SendHome(Player player, BSONObject gift)
    {
        var back = BSONObject.obj;
        foreach (var kind in new[] { "resource", "scroll", "compoundScroll", "item" })
            if (gift[kind] is { IsObject: true } given) back.AddField(kind, Row.Each(given.keys, id => -Math.Max(0, given[id]?.n ?? 0)));
        player.Send(Row.Of(("hide", 1), ("syncKey", Guid.NewGuid().ToString()), ("reduceData", back)));
    }
}
