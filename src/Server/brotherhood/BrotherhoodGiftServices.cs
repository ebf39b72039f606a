using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Members' gifts to the brotherhood's stores, and loans of its soldiers. Each changes two records at once, the brotherhood's and the member's.
/// </summary>
internal sealed class BrotherhoodGiftServices(World world)
{
    private static readonly (string Kind, string Counter, BSONObject Known)[] things =
        [("scroll", "lv1Count", Tables.Of("Scrolls")), ("compoundScroll", "lv1Count", Tables.Of("CompoundScrolls")), ("item", "count", PlayerDatabase.Items())];

    /// <summary>The most copies of the same scroll or item that count in one gift.</summary>
    private const int MostThings = 10_000;

    /// <summary>How much a scroll or an item adds to the size of a gift, measured in full stores.</summary>
    private const double OfAStore = 0.01;

    /// <summary>If a gift of resources would fill more than this part of the giver's own store, a computer player says thanks in the chat.</summary>
    private const double Generous = 0.2;

    private static readonly BSONObject rules = Tables.Of("gameSettings").Must("broControl");

    public void Enter(Services services) => services.ForPlayers("ServiceBrotherhoodDonation2", Donate);

    private void Donate(Request request, BSONObject reply)
    {
        // If the request belongs to an order (see Orders), the gift is what the order has taken from the player.
        var (gift, own) = (request.Order?["takes"] ?? request.Tree("donationInfo"), world.Brotherhoods.Find(request.Player.Brotherhood));
        // The giver may have joined a different brotherhood since he chose the gift.
        if (request.Tree("donationInfo")["ubid"] is { } chosen && chosen.str != own?.Id) own = null;
        if (request.IsNew(gift.Text("syncKey")) && (own is null || !Take(own, request, gift))) SendHome(request, gift);
        if (own is null) reply.Set(("request", "failed"), ("failReason", "verificationFailed"));
        else reply.AddField("brotherhood", request.Brotherhood(world).Sent);
    }

    /// <summary>
    /// Lends soldiers of one type to a member. They may take up only a fixed share of the places in his camps, and all soldiers whom he borrowed before must
    /// have fallen. A request for no soldiers at all is allowed, too.
    /// </summary>
    public void Lend(Brotherhood own, Request request)
    {
        var (player, type, amount) = (request.Player, request.Text("unitType"), request.Number("amount"));
        if (!request.IsNew(request.Text("syncKey"))) return;
        var borrowed = player["units"]["broArmy"];
        var isTold = player.HasTold(request.Text("syncKey"));
        var held = isTold ? 0 : borrowed.Long("own");
        if (own.Tree.Must("units")[type] is not { } lender || amount < 0 || lender.Long("own") < amount) throw new Refusal("verificationFailed");
        var places = GameTables.Population(type) * amount;
        if (places > Math.Round(rules.Must("borrowRatio").n / 100f * player["playerInfo"].Long("maxPopulation")) || held > 0 || player.IsLoanWhole) throw new Refusal("verificationFailed");

        own.Lend(player, type, amount, world.Now);
        own.Keep();
        player.Borrow(type, amount, lender);
        // If the request belongs to an order, the device that receives the reply adds the soldiers, and its next upload brings them into the record.
        if (request.Order is null) player.Change("units", ("broArmy", lender.Copy().Set(("unitType", type), ("own", amount))));
    }

    /// <summary>
    /// Adds a member's gift to the brotherhood's stores, but no more than he has. His device may be ahead of his record, so for a resource the limit is what
    /// his store can hold.
    /// </summary>
    private bool Take(Brotherhood own, Request request, BSONObject gift)
    {
        var (player, info) = (request.Player, request.Player["playerInfo"]);
        // A client without orders deducts the gift before it sends the request, and may have uploaded the result already. If so, the gift is first put
        // back into the player's record, because the checks below need to know what he had. It is deducted again at the end.
        var isUploaded = request.Order is null && player.HasTold(gift.Text("syncKey"));
        if (isUploaded) Reduction.Undo(player, gift);
        var resources = Row.Each(Names.Resources, fund => Math.Clamp(gift.Long("resource", fund), 0, RoomFor(fund)));
        var pieces = things.Sum(thing => gift[thing.Kind]?.list.Sum(static amount => Math.Clamp(amount?.n ?? 0, 0, MostThings)) ?? 0);
        // The gift's size in full stores. It can be more than one for a single resource, because refunds are added even to a full store.
        var stores = Names.Resources.Sum(fund => resources.Long(fund) / (double)Math.Clamp(RoomFor(fund), 1, Claims.Store(player, fund)));
        if (!player.HasTimeToGive(stores + OfAStore * pieces))
        {
            Refusal.Tell(player, "more gifts than his city could bring");
            if (isUploaded) Reduction.Apply(player, gift);
            return false;
        }
        if (stores > Generous) world.SmallTalk.Thank(own);
        world.Missions.Give(player, resources, request.Order?["at"]?.n ?? world.Now);
        var (points, taken) = (0L, Row.Of(("resource", resources)));
        foreach (var fund in Names.Resources)
        {
            own.Add(fund, resources.Long(fund));
            points += resources.Long(fund) * rules.Long(GiftWorth.FactorOf(fund));
        }
        foreach (var (kind, counter, known) in things)
            foreach (var id in gift.Keys(kind))
            {
                // A device could invent things and long names for them. The brotherhood's record, which all members get, would grow without end.
                if (player[kind + "s"][id] is not { } held || !known.HasField(id)) continue;
                var given = Math.Clamp(gift.Long(kind, id), 0, Math.Clamp(held.Long(counter), 0, MostThings));
                if (given == 0) continue;
                if (!taken.HasField(kind)) taken.AddField(kind, BSONObject.obj);
                taken.Must(kind).SetField(id, given);
                var store = own.Tree.Must(kind + "s");
                var none = kind == "item" ? known.Must(id).Copy() : Row.Of(("power", 0), (counter, 0));
                if (!store.HasField(id)) store.AddField(id, none);
                store.Must(id).SetField(counter, store.Long(id, counter) + given);
                points += given * rules.Long(GiftWorth.FactorOf(kind));
            }
        if (request.Order is null) Reduction.Apply(player, isUploaded ? gift : taken);
        own.Credit(player.Id, points);
        own.Keep();
        return true;

        long RoomFor(string fund) => Math.Max(info.Long(fund, "curPoints"), info.Long(fund, "maxPoints"));
    }

    /// <summary>Returns a gift that the member's device has already deducted: by refusing his order or, if there is none, by a message.</summary>
    private static void SendHome(Request request, BSONObject gift)
    {
        if (request.Order is not null) throw new Refusal("verificationFailed");
        if (request.Player.ConfirmsNothing) throw Refusal.To(request.Player, "more gifts than his device takes back");
        var back = BSONObject.obj;
        foreach (var kind in new[] { "resource", "scroll", "compoundScroll", "item" })
            if (gift[kind] is { IsObject: true } given) back.AddField(kind, Row.Each(given.keys, id => -Math.Max(0, given.Long(id))));
        request.Player.Send(Row.Of(("hide", 1), ("syncKey", Guid.NewGuid().ToString()), ("reduceData", back)));
    }
}
