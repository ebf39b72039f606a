using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What waits for the player's next heartbeat. Messages go with each one until he confirms them, all else goes once.</summary>
public sealed partial class Player
{
    private const string Mail = "mail";
    private const int MostReports = 30;

    /// <summary>
    /// Sends a message: "msgType" with its fields and perhaps "rewards" for the mailbox, or "hide" with "rewards", or with "syncKey" and "reduceData".
    /// </summary>
    public void Send(BSONObject message)
    {
        var id = Guid.NewGuid().ToString();
        message.SetField("umid", id);
        message.SetField("timeStamp", world.Now);
        if (message["rewards"] && !message.HasField("hide")) message.SetField("rewardClaimed", false);
        Waiting("messages", TreeNode.Type.OBJECT).SetField(id, message);
        Keep(Mail);
    }

    /// <summary>Tells of an attack on the player; his device takes the losses off.</summary>
    public void Report(BSONObject defence)
    {
        defence.SetField("handled", false);
        Waiting("reports", TreeNode.Type.ARRAY).Add(defence);
        Keep(Mail);
    }

    /// <summary>Keeps a report for other devices that log in, among the newest "attackReports" or "defenseReports".</summary>
    internal void File(string kind, BSONObject report)
    {
        var newest = BSONObject.arr;
        foreach (var known in this["battles"][kind].list.TakeLast(MostReports - 1)) newest.Add(known);
        newest.Add(report);
        this["battles"].SetField(kind, newest);
        Keep("battles");
    }

    /// <summary>The device has taken the losses and the loot of these battles: no other one is to do it again.</summary>
    internal void Settle(BSONObject keys)
    {
        foreach (var report in this["battles"]["attackReports"].list)
        {
            if (report["handled"].b || !keys.HasField(report["urid"].str)) continue;
            report.SetField("handled", true);
            Keep("battles");
        }
    }

    /// <summary>Battles were fought for the player whose losses and loot no device has taken.</summary>
    internal bool HasOpenBattles => this["battles"]["attackReports"].list.Any(report => !report["handled"].b);

    /// <summary>A field for the next reply's "playerUpdate".</summary>
    public void Tell(string field, BSONObject value)
    {
        Waiting("news", TreeNode.Type.OBJECT).SetField(field, value);
        Keep(Mail);
    }

    /// <summary>Whether the player's device has an older version of that record; from now on it has this one.</summary>
    internal bool Sees(string record, long version)
    {
        var seen = Waiting("seen", TreeNode.Type.OBJECT);
        if (seen[record]?.n == version) return false;
        seen.SetField(record, version);
        Keep(Mail);
        return true;
    }

    /// <summary>The device has started anew, perhaps without what it got last.</summary>
    internal void ForgetSeen()
    {
        this[Mail]?.RemoveField("seen");
        Keep(Mail);
    }

    internal void Confirm(string message)
    {
        Waiting("messages", TreeNode.Type.OBJECT).RemoveField(message);
        Keep(Mail);
    }

    internal BSONObject Messages()
    {
        var messages = BSONObject.arr;
        foreach (var message in Waiting("messages", TreeNode.Type.OBJECT).list) messages.Add(message);
        return messages;
    }

    /// <summary>Takes out what goes only once: "reports" or "news".</summary>
    internal BSONObject Take(string kind, TreeNode.Type type)
    {
        var taken = Waiting(kind, type);
        if (taken.Count == 0) return taken;
        this[Mail].RemoveField(kind);
        Keep(Mail);
        return taken;
    }

    private BSONObject Waiting(string kind, TreeNode.Type type)
    {
        if (this[Mail] is not { } mail) Replace(Mail, mail = BSONObject.obj);
        if (!mail.HasField(kind)) mail.AddField(kind, new BSONObject(type));
        return mail[kind];
    }
}
