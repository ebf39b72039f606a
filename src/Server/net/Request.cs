using System.Net;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What a client asks for.</summary>
internal sealed record Request(Session Session, BSONObject Body)
{
    private const long Expected = 5 * 60_000;

    /// <summary>The id of the player whose password it has brought; null at services that anybody may call.</summary>
    public string? AskerId { get; set; }

    /// <summary>The player's account as it is in the world's present turn.</summary>
    public Player? Asker { get; set; }

    /// <summary>The same for services that only players may call.</summary>
    public Player Player => Asker ?? throw new Refusal("authenticationFailed");

    /// <summary>The address from which it comes.</summary>
    public required IPAddress From { get; init; }

    /// <summary>When its connection was opened, by the machine's own count.</summary>
    public long Opened { get; init; }

    /// <summary>The number that the client gave it, 0 for none.</summary>
    public uint CommandNumber { get; init; }

    /// <summary>The client numbers its commands: this one isn't a repetition.</summary>
    public bool IsNumbered => CommandNumber > 0;

    /// <summary>The hash of the "password" that the request may give to an account; "" at other services.</summary>
    public string PasswordHash { get; set; } = "";

    /// <summary>Where the soldiers are to go who have left the player's camp and wait for this request. When it is refused, they go home.</summary>
    public Front? Sends { get; private set; }

    /// <summary>The order in the player's record that it belongs to, or null: "at", when he gave it, and "takes", what it has taken.</summary>
    public BSONObject? Order { get; set; }

    /// <summary>When the player asked for it.</summary>
    public long OrderedAt(World world) => Math.Min(Order?["at"]?.n ?? world.Now, world.Now);

    /// <summary>The player gave the order so long ago, perhaps without a connection, that he may no longer have any use for it.</summary>
    public bool IsLate(World world) => OrderedAt(world) < world.Now - Expected;

    /// <summary>Refuses an order that has taken less than each of these prices.</summary>
    /// <param name="prices">By the server's own records and tables: see <see cref="Till.Prices"/>.</param>
    public void Expect(params IEnumerable<BSONObject> prices)
    {
        if (Order is { } order && !prices.Any(price => Till.Covers(order["takes"], price))) throw Refusal.To(Player, $"\"{order.Text("command")}\" below its price");
    }

    /// <summary>
    /// The request calls for soldiers of the player's camp, whom <see cref="Player.March"/> then finds: those of the order, or whoever waits for one. By the
    /// next day he may have other plans for them.
    /// </summary>
    public void Call(World world, Front front)
    {
        if (IsLate(world)) throw new Refusal("verificationFailed");
        if (Order is { } order) Player.MusterUploaded(front, order["takes"] ?? BSONObject.obj);
        else Sends = front;
    }

    /// <summary>Whether the change with that key comes for the first time. For an order, that is settled before its service is asked.</summary>
    public bool IsNew(string syncKey) => Order is not null || Player.IsNew(syncKey);

    /// <summary>The battle that it asks for, fought already.</summary>
    public FoughtBefore? Battle { get; set; }

    /// <summary>What the world does by itself has failed in this request's turn. The request gets another turn, without that.</summary>
    public bool TimeStands { get; set; }

    /// <summary>The field's text, "" when it's missing.</summary>
    public string Text(string field) => Body.Text(field);

    /// <summary>The field's number, 0 when it's missing.</summary>
    public long Number(string field) => Body.Long(field);

    /// <summary>The brotherhood that the player belongs to, and perhaps must preside over. He is sent its record again after each command that concerns it.</summary>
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
