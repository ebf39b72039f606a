using System.Net;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What a client asks for.</summary>
internal sealed record Request(Session Session, BSONObject Body)
{
    private const long Expected = 5 * 60_000;

    /// <summary>The id of the player whose password the request contains; null for services that need no account.</summary>
    public string? AskerId { get; set; }

    /// <summary>
    /// The account of the player who is asking; null if there is none. It is looked up again in each of the world's turns: see <see cref="World.Do{T}"/>.
    /// </summary>
    public Player? Asker { get; set; }

    /// <summary>The account of the player who is asking. Without one, the request is refused.</summary>
    public Player Player => Asker ?? throw new Refusal("authenticationFailed");

    public required IPAddress From { get; init; }

    /// <summary>When the request's connection was opened, in <see cref="Environment.TickCount64"/>.</summary>
    public long Opened { get; init; }

    /// <summary>The number that the client gave the request, 0 for none.</summary>
    public uint CommandNumber { get; init; }

    /// <summary>Whether the client numbers its commands. A numbered command is never carried out twice.</summary>
    public bool IsNumbered => CommandNumber > 0;

    /// <summary>The hash of the password that the request sets for an account; "" if it sets none.</summary>
    public string PasswordHash { get; set; } = "";

    /// <summary>Where this request sends soldiers who have already left the player's camp. If the request is refused, they go home.</summary>
    public Front? Sends { get; private set; }

    /// <summary>
    /// The order to which this request belongs, or null: see <see cref="Orders"/>. Its field "at" says when the player gave the order. Its field
    /// "takes" says what the order has taken from him.
    /// </summary>
    public BSONObject? Order { get; set; }

    /// <summary>When the player gave the order. Without an order, this is the present time.</summary>
    public long OrderedAt(World world) => Math.Min(Order?["at"]?.n ?? world.Now, world.Now);

    /// <summary>Whether the player gave the order so long ago, perhaps without a connection, that he may no longer have any use for it.</summary>
    public bool IsLate(World world) => OrderedAt(world) < world.Now - Expected;

    /// <summary>Refuses an order unless it has paid at least one of the given prices in full.</summary>
    /// <param name="prices">The prices according to the server's own records and tables: see <see cref="Till.Prices"/>.</param>
    public void Expect(params IEnumerable<BSONObject> prices)
    {
        if (Order is { } order && !prices.Any(price => Till.Covers(order["takes"], price))) throw Refusal.To(Player, $"\"{order.Text("command")}\" below its price");
    }

    /// <summary>
    /// Gets soldiers ready, so that <see cref="Player.March"/> can send them off. If the request belongs to an order, these are the soldiers that the order
    /// has taken from the camp. Otherwise an earlier request has already gotten them ready. A late order is refused, because the player may have other plans
    /// for his soldiers by now.
    /// </summary>
    public void Call(World world, Front front)
    {
        if (IsLate(world)) throw new Refusal("verificationFailed");
        if (Order is { } order) Player.MusterUploaded(front, order["takes"] ?? BSONObject.obj);
        else Sends = front;
    }

    /// <summary>
    /// Whether the change with this key comes for the first time. For an order, this is always true, because <see cref="Orders"/> stops repeated ones earlier.
    /// </summary>
    public bool IsNew(string syncKey) => Order is not null || Player.IsNew(syncKey);

    /// <summary>The battle that the request asks for, if it was already fought outside the world's turns.</summary>
    public FoughtBefore? Battle { get; set; }

    /// <summary>
    /// Whether an error has stopped the world from catching up on what happens by itself, such as raids. The request then gets another turn, in which the
    /// world doesn't try to catch up again.
    /// </summary>
    public bool TimeStands { get; set; }

    /// <summary>The field's text, "" when it's missing.</summary>
    public string Text(string field) => Body.Text(field);

    /// <summary>The field's number, 0 when it's missing.</summary>
    public long Number(string field) => Body.Long(field);

    /// <summary>
    /// The player's brotherhood. Refuses the request if he has none, or if "president" is true and he isn't its president. Also makes the server send the
    /// brotherhood's record to the player again.
    /// </summary>
    public Brotherhood Brotherhood(World world, bool president = false)
    {
        if (world.Brotherhoods.Find(Player.Brotherhood) is not { } own || !own.Members.HasField(Player.Id) || president && !own.IsPresident(Player.Id))
            throw new Refusal("verificationFailed");
        Player.ForgetSeen(own.Id);
        return own;
    }

    /// <summary>The field's tree, an empty one when it's missing.</summary>
    public BSONObject Tree(string field) => Body[field] is { isContainer: true } tree ? tree : BSONObject.obj;
}
