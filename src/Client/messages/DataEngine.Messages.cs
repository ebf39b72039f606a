namespace Quorvel.Client;

/// <summary>The player's mailbox, in the order in which the messages arrived.</summary>
public partial class DataEngine
{
    /// <summary>What a message can bring, each with its name in the statistics.</summary>
    private static readonly (string Kind, string Category)[] rewardKinds =
    [
        ("money", "MsgRewardsMoney"), ("material", "MsgRewardsMaterial"), ("civilizationRes", "MsgRewardsCivRes"), ("timeSand", "MsgRewardsTimeSand"), ("gem", "MsgRewardsGem"),
        ("vipPoints", null), ("chest", "MsgRewardsChest"),
    ];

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
    /// Deletes messages that are too old and, if there are too many, those that the player needs least. A prize that has to go is paid out first. Returns false
    /// if a message has no time, or after an error.
    /// </summary>
    public virtual bool trimMessages()
    {
        try
        {
            var allHaveTimes = messages.list.All(static message => message.At("timeStamp") is not null);
            for (var at = messages.Count - 1; at >= 0; at--)
                if (messages[at].Outdated(d.serverTime) is { } reason)
                {
                    xDebug.LogError($"{reason}{messages[at].ToLogString()}");
                    messages.RemoveElement(at);
                }
            if (d.db.At("gameSettings", "messageTrim") is not { } most) return allHaveTimes;
            List<(string, long, long)> prizes = [];
            while (messages.Count > most.Int())
            {
                var at = MailboxRules.FirstToGo(messages.list, most.Int());
                if (messages[at].HasPrize()) prizes.AddRange(claimMessage(messages[at]));
                messages.RemoveElement(at);
            }
            u?.tellIncome("OldPrizes", prizes);
            return allHaveTimes;
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
            return false;
        }
    }

    /// <summary>
    /// Pays out a message's rewards, and returns what the player has really got. The message is marked as claimed before anything is paid out, so that nothing
    /// is paid twice.
    /// </summary>
    internal List<(string Resource, long Due, long Booked)> claimMessage(XSONObject message)
    {
        message.SetField("rewardClaimed", true);
        settleMessage(message.Text("umid"));
        return payRewards(message.At("rewards"));
    }

    /// <returns>How much of each resource was due, and how much the player really got. It is less if the stores didn't have enough space.</returns>
    internal List<(string Resource, long Due, long Booked)> payRewards(XSONObject rewards)
    {
        List<(string, long, long)> booked = [];
        foreach (var (kind, category) in rewardKinds)
        {
            var amount = rewards.Long(kind);
            if (amount == 0) continue;
            if (kind == "vipPoints") incVIPPoints((int)amount);
            else if (kind == "chest") incChest((int)amount);
            else booked.Add((kind, amount, earn(kind, amount)));
            if (category is not null) analysisEvent(category, "", "", amount);
        }
        return booked;
    }
}
