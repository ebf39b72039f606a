using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Where soldiers are sent.</summary>
internal enum Front { Cities, Arenas }

/// <summary>
/// Soldiers away from home. A request that belongs to an order (<see cref="Request.Order"/>) sends off the soldiers whom the order has taken from the camp.
/// Without an order, the device first reports that soldiers have left the camp. They wait here until another request sends them on. If none does, they go
/// home. Soldiers who have done their duty go home, too.
/// </summary>
public sealed partial class Player
{
    private const string Away = "away", Left = "left";
    private const long Patience = 600_000;

    /// <summary>What the player's soldiers at home are worth.</summary>
    internal long ArmyWorth => SectionOrNull("units") is { } units ? Corps.Of(units).Worth(Troops.Prices(units)) : 0;

    /// <summary>
    /// Gets ready the soldiers that a price lists under "units", so that they can be sent on. The stored camp stays as it is, because only an upload takes
    /// soldiers out of it.
    /// </summary>
    internal void MusterUploaded(Front front, BSONObject price)
    {
        var soldiers = Corps.Of(price["units"]);
        if ((soldiers + SoldiersReady(front)).Places > Claims.Places(this) + Departed) throw Refusal.To(this, "armies that his camps never held");
        Muster(front, soldiers, price);
        Departed -= soldiers.Places;
    }

    /// <param name="soldiers">The soldiers who are leaving the camp.</param>
    /// <param name="price">What they have cost: time sand for the march to a city, and gems for any illusions.</param>
    internal void Muster(Front front, Corps soldiers, BSONObject price)
    {
        if (ConfirmsNothing || !HasTimeToTrain(soldiers.Places)) throw Refusal.To(this, "more armies than he could train");
        var (timeSand, gems) = (Math.Clamp(price.Long("tsCost"), 0, Claims.Sand(this)), Math.Max(0, price.Long("gem")));
        var ready = Ready(front);
        NoteAway(front.ToString(), Row.Of(
            ("units", (SoldiersReady(front) + soldiers).Tree()), ("timeSand", ready.Long("timeSand") + timeSand), ("gem", ready.Long("gem") + gems), ("until", world.Now + Patience)));
    }

    /// <summary>
    /// Soldiers who leave are mustered for their march, and an upload takes them out of the stored camp. Either may happen first. Until both have happened,
    /// this counts the soldiers' places in the camp. The number is positive if the upload came first, and negative if they were mustered first.
    /// </summary>
    internal long Departed
    {
        get => SectionOrNull(Away).Long(Left);
        set
        {
            if (value != Departed) NoteAway(Left, value);
        }
    }

    /// <summary>What was paid for the march and the illusions of the soldiers who are waiting to be sent on.</summary>
    internal BSONObject Paid(Front front) => Row.Of(("tsCost", Ready(front).Long("timeSand")), ("gem", Ready(front).Long("gem")));

    /// <summary>
    /// Sends the wanted soldiers on, but never more than are waiting. Returns those who go. Nobody may go while the army is fighting. Older versions of the game
    /// don't know this rule, and would also send those who have fallen.
    /// </summary>
    internal Corps March(Front front, Corps wanted)
    {
        if (IsFighting) throw new Refusal("verificationFailed");
        var ready = SoldiersReady(front);
        var marching = wanted.Within(ready);
        // As soon as any soldiers are sent on, the price of the march is used up, so that nothing is paid back for those who stay.
        if (!marching.IsEmpty) NoteAway(front.ToString(), Row.Of(("units", (ready - marching).Tree()), ("until", Ready(front).Long("until"))));
        return marching;
    }

    /// <summary>Sends home the soldiers who are still waiting, because the request to send them on was refused or never came.</summary>
    internal void CallOff(Front front)
    {
        if (Ready(front) is not { } ready) return;
        this[Away].RemoveField(front.ToString());
        Keep(Away);
        ComeHome(Corps.OfTree(ready["units"]), ready.Long("timeSand"), ready.Long("gem"));
    }

    internal void CallOffWhenDue()
    {
        foreach (var front in Enum.GetValues<Front>())
            if (Ready(front) is { } ready && ready.Long("until") <= world.Now) CallOff(front);
    }

    /// <summary>
    /// Brings home soldiers who reached a city after others had won it. What their march has cost comes back with them, even into a full store. The device
    /// tells the player as soon as he has the soldiers and the price back. In case he isn't looking then, there is also a letter.
    /// </summary>
    /// <param name="at">When they reached the city.</param>
    internal void ComeHomeFrom(string city, Corps soldiers, BSONObject? paid, long at)
    {
        BringHome(soldiers, Row.Of(("resource", Row.Of(("timeSand", -paid.Long("tsCost")))), ("gem", -paid.Long("gem"))), Row.Of(("ucid", city)));
        Send(Row.Of(("msgType", "CityTooLate"), ("ucid", city)), at);
    }

    internal void ComeHome(Corps soldiers, long timeSand = 0, long gems = 0)
    {
        var back = BSONObject.obj;
        if (timeSand > 0) back.AddField("tsCost", -timeSand);
        if (gems > 0) back.AddField("gem", -gems);
        BringHome(soldiers, back, BSONObject.obj);
    }

    /// <summary>Sends a message that makes the device add the soldiers to its camp, and then upload the camp.</summary>
    /// <param name="back">What comes back with the soldiers.</param>
    /// <param name="message">Any other fields of the message.</param>
    private void BringHome(Corps soldiers, BSONObject back, BSONObject message)
    {
        if (!soldiers.IsEmpty)
        {
            var units = soldiers.Tree();
            back.AddField("units", Row.Each(units.keys, type => Row.Of(("own", -units.Long(type)))));
            SaveTraining(soldiers.Places);
        }
        if (back.Count > 0) Send(message.With(("hide", 1), ("syncKey", Guid.NewGuid().ToString()), ("reduceData", back)));
    }

    /// <summary>
    /// What the messages with these keys have brought home, in negative numbers. Call this before <see cref="Settle"/>, which removes the messages.
    /// </summary>
    internal IEnumerable<BSONObject> BroughtHome(BSONObject? keys) =>
        Returning.Where(home => keys?.HasField(home.Key) == true).Select(static home => home.Back);

    /// <summary>How many places are needed for the soldiers whom the messages with these keys have brought home.</summary>
    internal long ComesHome(BSONObject? keys) => BroughtHome(keys).Sum(static back => SoldiersIn(back).Places);

    /// <summary>The soldiers who are waiting to be sent on or are on their way home. No upload shows them in the camp.</summary>
    internal Corps OnTheWay => Enum.GetValues<Front>().Select(SoldiersReady).Concat(Returning.Select(static home => SoldiersIn(home.Back))).Aggregate(static (sum, corps) => sum + corps);

    /// <summary>
    /// The changes that messages have asked for and the device hasn't uploaded yet, each with its message's key. What comes home has a negative number.
    /// </summary>
    private IEnumerable<(string Key, BSONObject Back)> Returning =>
        from message in Waiting("messages").list
        where message["syncKey"] is { IsString: true } && message["reduceData"] is { }
        select (message.Text("syncKey"), message.Must("reduceData"));

    /// <summary>
    /// Whether more changes wait than an honest player's device would ever leave unconfirmed. A changed game could ask for more and more, and each of its requests
    /// would take longer.
    /// </summary>
    internal bool ConfirmsNothing => Returning.Count() >= 500;

    /// <summary>The soldiers whom a message brings home. It lists them in negative numbers.</summary>
    private static Corps SoldiersIn(BSONObject back) => new(type => -back.Long("units", Names.Units[type], "own"));

    private BSONObject? Ready(Front front) => SectionOrNull(Away)?[front.ToString()];

    private Corps SoldiersReady(Front front) => Corps.OfTree(Ready(front)?["units"]);

    private void NoteAway(string field, Row.Cell value) => Replace(Away, (SectionOrNull(Away) ?? BSONObject.obj).Set((field, value)));
}
