/*
 * Appends incoming messages to the list under "interact" and trims it at once, first by age and
 * then by number. Lookups and deletion work on that same list, so an index holds only until the
 * next removal.
 */
namespace Quorvel.Client;

/// <summary>The player's mailbox, in the order in which the messages came.</summary>
public partial class DataEngine
{
    private const long OldMessage = 48 * 3_600_000, ClaimedMessage = 3_600_000, CityReward = 12 * 3_600_000;

    private XSONObject messages => d.db["interact"]["messages"];

    public virtual void addNewMessages(XSONObject newMessages)
    {
        append(messages, newMessages);
        trimMessages();
    }

    public virtual XSONObject getMessageByUMID(string umid) => messages.list.FirstOrDefault(message => message.Text("umid") == umid);
    public virtual XSONObject getMessageByIndex(int index) => messages[index];
    public virtual XSONObject getAllMessages() => messages;

    public virtual bool deleteMessageByUMID(string umid)
    {
        if (getMessageByUMID(umid) is not { } message) return false;
        messages.Remove(message);
        return true;
    }

    /// <summary>Throws away what is too old or too much; false when an error stopped it.</summary>
    public virtual bool trimMessages()
    {
        try
        {
            // Runs backwards, because each removal shifts the messages behind it.
            for (var at = messages.Count - 1; at >= 0; at--)
                if (isOutdated(messages[at]))
                {
                    xDebug.LogError(" 清除过期的信息 " + messages[at].ToLogString());
                    messages.Remove(messages[at]);
                }
            // Drops from the front, where the oldest messages are; without the setting there is no
            // limit.
            if (d.db.At("gameSettings", "messageTrim") is { } most)
                while (messages.Count > most.Int()) messages.Remove(messages[0]);
            return true;
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
            return false;
        }
    }

    private bool isOutdated(XSONObject message)
    {
        // A message without a time stamp never expires, but it still counts towards the limit.
        if (message.At("timeStamp") is null) return false;
        var age = d.serverTime - message.Long("timeStamp");
        // Ages are in milliseconds. After two hours a message with a claimed reward goes, while an
        // unclaimed one stays for 48 hours, or 12 for "BroCityRewards".
        return age > OldMessage || message.At("rewardClaimed") is { } claimed
            && (claimed.b ? age > ClaimedMessage : message.Text("msgType") == "BroCityRewards" && age > CityReward);
    }
}
