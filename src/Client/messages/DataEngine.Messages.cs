namespace Quorvel.Client;

/// <summary>The player's mailbox, in the order in which the messages arrived.</summary>
public partial class DataEngine
{
    private const long OldMessage = 2 * Day, ClaimedMessage = Hour, CityReward = 12 * Hour;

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
        settleMessage(umid);
        messages.Remove(message);
        syncLocalDB();
        return true;
    }

    /// <summary>
    /// Records that a message has been claimed or deleted, so that no device gets it again. The record is uploaded and
    /// stored together with the message's rewards.
    /// </summary>
    public void settleMessage(string umid) => player["syncKeys"].SetField(umid, d.serverTime);

    /// <summary>
    /// Deletes messages that are too old and, if there are too many, those that arrived first. Unclaimed rewards go last. A message without a time never counts as
    /// too old. Returns false if there is such a message, or after an error.
    /// </summary>
    public virtual bool trimMessages()
    {
        try
        {
            var isSound = true;
            for (var at = messages.Count - 1; at >= 0; at--)
                if (messages[at].At("timeStamp") is null) isSound = false;
                else if (outdated(messages[at]) is { } reason)
                {
                    xDebug.LogError($"{reason}{messages[at].ToLogString()}");
                    messages.RemoveElement(at);
                }
            if (d.db.At("gameSettings", "messageTrim") is { } most)
                while (messages.Count > most.Int()) messages.RemoveElement(messages.list.Index().FirstOrDefault(static message => message.Item.At("rewardClaimed") is not { b: false }).Index);
            return isSound;
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
            return false;
        }
    }

    /// <summary>Why a message must be deleted; null while it may stay. One with a reward that the player hasn't claimed yet never becomes too old.</summary>
    private string outdated(XSONObject message)
    {
        var age = d.serverTime - message.Long("timeStamp");
        if (message.At("rewardClaimed") is { } claimed)
        {
            if (claimed.b) return age > ClaimedMessage ? " 清除1小时之前 获得奖励的信息 " : null;
            return message.Text("msgType") == "BroCityRewards" && age > CityReward ? " 清除12小时之前 的联盟奖励信息 " : null;
        }
        return age > OldMessage ? " 清除2天之前的信息 " : null;
    }
}
