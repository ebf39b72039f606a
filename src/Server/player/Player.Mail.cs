using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// What waits for the player's next heartbeat. Messages are sent again with each heartbeat until his device confirms them. Everything else is sent only once.
/// </summary>
public sealed partial class Player
{
    internal const string Mail = "mail";
    private const string NationPrize = "NationMission";
    private const long OldestLetter = Day;

    /// <summary>
    /// Sends a message. A message for the mailbox has "msgType", the fields of this type, and sometimes "rewards". A hidden message has "hide", and either
    /// "rewards" or a "syncKey" with "reduceData".
    /// </summary>
    /// <param name="at">The time of the event that the message is about. By default, it is the present.</param>
    public void Send(BSONObject message, long at = long.MaxValue)
    {
        var id = Guid.NewGuid().ToString();
        message.SetField("umid", id);
        message.SetField("timeStamp", Math.Min(at, world.Now));
        if (message["rewards"] && !message.HasField("hide")) message.SetField("rewardClaimed", false);
        Waiting("messages").SetField(id, message);
        Keep(Mail);
    }

    /// <summary>Takes back the messages that haven't reached the player yet and whose types begin like this.</summary>
    internal void Withdraw(string types)
    {
        var waiting = Waiting("messages");
        if (waiting.keys.Where(id => waiting.Must(id).Text("msgType").StartsWith(types, StringComparison.Ordinal)).ToList() is not { Count: > 0 } outdated) return;
        outdated.ForEach(waiting.RemoveField);
        Keep(Mail);
    }

    /// <summary>
    /// Deducts a price from the record at once. The device deducts the price from its own copy when it receives the message that is sent here, or the reply
    /// that confirms the purchase. The key keeps the device from paying twice. A device that logs in finds the key in the record, and doesn't pay again.
    /// </summary>
    internal void Charge(string key, BSONObject price)
    {
        Reduction.Apply(this, price);
        var info = this["playerInfo"];
        if (info["syncKeys"] is not { IsObject: true }) info.SetField("syncKeys", BSONObject.obj);
        info.Must("syncKeys").SetField(key, world.Now);
        Keep("playerInfo");
        Send(Row.Of(("hide", 1), ("syncKey", key), ("reduceData", price)));
    }

    /// <summary>
    /// Deducts the losses of an attack from the player's record, and reports the attack to his device, which deducts them from its own copy. If too many
    /// reports are waiting, two are merged.
    /// </summary>
    public void Report(BSONObject defence)
    {
        TryLoan();
        Lose(defence, static _ => true);
        if (Filed(Defences, static stage => stage < Stage.IsBooked).Count() >= DataEngine.MostDefenseReports) JoinOldest();
        File(Defences, defence, Stage.Waits);
    }

    /// <summary>
    /// Keeps the message about a prize that a device has found in the results of a nation's mission. It stays in the mailbox, so the prize can be claimed on
    /// any device. Such a mission takes a day, so nobody can have more of these prizes than his city has seen days.
    /// </summary>
    internal void FilePrize(BSONObject message)
    {
        var mailbox = this["interact"].Must("messages").list;
        if (message["umid"] is not { IsString: true, str: var id } || message["msgType"]?.str != NationPrize || mailbox.Any(known => known.Text("umid") == id)
            || mailbox.Count(static known => known["msgType"]?.str == NationPrize) > Age / Day) return;
        KeepMailbox(mailbox.Append(message));
    }

    /// <summary>
    /// Makes sure that nothing is done twice. Each key in an upload stands for something that the device has done: it has deducted the losses of a battle,
    /// taken a reward, paid a price or deleted a message. The upload already holds the results, so none of this may be sent again. Even this device
    /// would repeat the deed once it had forgotten the key, which happens after a day.
    /// </summary>
    internal void Settle(BSONObject keys)
    {
        foreach (var waiting in new[] { Waiting("messages"), Waiting("paid") })
            foreach (var id in waiting.keys.Where(id => keys.HasField(id) || keys.HasField(waiting.Must(id).Text("syncKey"))).ToList())
            {
                waiting.RemoveField(id);
                Keep(Mail);
            }
        var mailbox = this["interact"].Must("messages");
        if (mailbox.list.Any(isSettled)) KeepMailbox(mailbox.list.Where(message => !isSettled(message)));
        foreach (var kind in new[] { Attacks, Defences })
            foreach (var id in Filed(kind, static stage => stage < Stage.IsBooked).Where(keys.HasField).ToList()) Mark(kind, id, Stage.IsBooked);

        bool isSettled(BSONObject message) => keys.HasField(message.Text("umid"));
    }

    /// <summary>Adds a field to the "playerUpdate" of the next reply.</summary>
    public void Tell(string field, BSONObject? value)
    {
        Waiting("news").SetField(field, value);
        Keep(Mail);
    }

    /// <summary>Whether this version of the record still has to be sent to the player's device. From now on, it counts as sent.</summary>
    internal bool Sees(string record, long version)
    {
        if (VersionsSeen.TryGetValue(record, out var seen) && seen == version) return false;
        VersionsSeen[record] = version;
        return true;
    }

    /// <summary>Makes the server send a record again, because the device's copy may be out of date.</summary>
    internal void ForgetSeen(string record) => VersionsSeen.Remove(record);

    /// <summary>Makes the server send all records again, because the last ones may never have reached the device.</summary>
    internal void ForgetSeen() => VersionsSeen.Clear();

    private Dictionary<string, long> VersionsSeen => world.Players.VersionsSeen.TryGetValue(Id, out var seen) ? seen : world.Players.VersionsSeen[Id] = [];

    /// <summary>
    /// Notes that the device has confirmed a message, so that this device doesn't get it again. Other devices may still need the message. Visible messages
    /// therefore go to the mailbox, which a device gets at log-in, and hidden rewards are kept until an upload contains them. A confirmation from before the
    /// last log-in doesn't count: what it is about isn't in the tree that the device got then.
    /// </summary>
    internal void Confirm(string id)
    {
        var waiting = Waiting("messages");
        if (waiting[id] is not { } message || !Waiting("told").HasField(id)) return;
        waiting.RemoveField(id);
        Keep(Mail);
        if (!message.HasField("hide")) KeepMailbox(this["interact"].Must("messages").list.Append(message));
        else if (message.HasField("rewards")) KeepPaid(message);
    }

    /// <summary>Keeps hidden rewards that a device has just paid out. If it ends before it uploads them, the next device gets them.</summary>
    private void KeepPaid(BSONObject message)
    {
        Waiting("paid").SetField(message.Text("umid"), message);
        Keep(Mail);
    }

    /// <summary>Returns the attacks on the player that must be reported in the reply to this heartbeat.</summary>
    /// <param name="again">
    /// Whether the device has just started. If so, attacks whose losses aren't in any upload yet are reported again: the game may have ended, on this device or
    /// another one, before it could upload them.
    /// </param>
    /// <param name="isTrusted">
    /// True for a device whose heartbeats contain no "syncKeys", so that it can't confirm that it has deducted the losses. It is trusted to do so.
    /// </param>
    internal BSONObject TellReports(bool again, bool isTrusted)
    {
        var told = BSONObject.arr;
        foreach (var id in Filed(Defences, stage => stage == Stage.Waits || again && stage == Stage.IsTold).ToList())
        {
            told.Add(Attacked(id)?.Copy().Set(("handled", false)));
            Mark(Defences, id, isTrusted ? Stage.IsBooked : Stage.IsTold);
        }
        return told;
    }

    /// <summary>Must be called when a device logs in. It then gets the hidden rewards that the last one never uploaded.</summary>
    internal void Redeliver()
    {
        Take("told");
        var paid = Waiting("paid");
        foreach (var id in paid.keys.ToList())
        {
            Waiting("messages").SetField(id, paid[id]);
            paid.RemoveField(id);
            Keep(Mail);
        }
    }

    /// <summary>Stores the mailbox without those messages that the player's device no longer keeps, either. It has paid out the unclaimed prizes among them.</summary>
    private void KeepMailbox(IEnumerable<BSONObject> messages)
    {
        var (kept, most) = (messages.Where(message => message.Outdated(world.Now) is null).ToList(), (int)GameSettings.All.Must("messageTrim").n);
        while (kept.Count > most)
        {
            var at = MailboxRules.FirstToGo(kept, most);
            // Devices make the messages about a nation's prizes themselves. If they were kept, too, a device could make the record longer without end.
            if (kept[at].HasPrize() && kept[at].Text("msgType") != NationPrize)
                KeepPaid(Row.Of(("hide", 1), ("fromLetter", true), ("umid", kept[at].Text("umid")), ("timeStamp", world.Now), ("rewards", kept[at]["rewards"])));
            kept.RemoveAt(at);
        }
        Change("interact", ("messages", new BSONObject([.. kept])));
    }

    /// <summary>
    /// Adds the time and the waiting messages to the "playerUpdate" of a reply. If an old reply is sent again, this replaces what it contained: the player's
    /// machine may have slept for days meanwhile, and his device would delete messages with such an old date at once.
    /// </summary>
    internal void AddLatest(BSONObject update)
    {
        var messages = Messages();
        update.Set(("serverTime", world.Now), ("newMsg", messages.Count > 0), ("messages", messages));
    }

    private BSONObject Messages()
    {
        var (messages, waiting) = (BSONObject.arr, Waiting("messages"));
        foreach (var message in waiting.list.ToList())
        {
            // Devices delete most messages after two days. If a message has waited here for more than a day, it gets a later date, so that the player still has
            // a day to read it.
            if (message.Long("timeStamp") < world.Now - OldestLetter)
            {
                message.SetField("timeStamp", world.Now - OldestLetter);
                Keep(Mail);
            }
            // A brotherhood's spoils can still be too old. The player would see the mark for new mail, but no new mail.
            if (message.Outdated(world.Now) is null)
            {
                messages.Add(message.Copy());
                continue;
            }
            waiting.RemoveField(message.Text("umid"));
            Keep(Mail);
        }
        if (!waiting.keys.SequenceEqual(Waiting("told").keys))
        {
            this[Mail].SetField("told", Row.Each(waiting.keys, static _ => 1));
            Keep(Mail);
        }
        return messages;
    }

    /// <summary>Returns what is waiting under this name, and removes it, because it is sent only once.</summary>
    internal BSONObject Take(string kind)
    {
        var taken = Waiting(kind);
        if (taken.Count == 0) return taken;
        this[Mail].RemoveField(kind);
        Keep(Mail);
        return taken;
    }

    private BSONObject Waiting(string kind)
    {
        if (SectionOrNull(Mail) is not { } mail) Replace(Mail, mail = BSONObject.obj);
        if (!mail.HasField(kind)) mail.AddField(kind, BSONObject.obj);
        return mail.Must(kind);
    }
}
