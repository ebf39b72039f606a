namespace Quorvel.Client;

/// <summary>
/// Handles messages from the server. Some are for the mailbox. The others are hidden: they bring rewards and corrections, or report what was
/// spent on the server or on another device.
/// </summary>
public partial class Sync
{
    /// <summary>Handles each message only once, even if it arrives again.</summary>
    /// <param name="confirmed">Receives the ids of the messages that the server needn't send again.</param>
    private void takeMessages(XSONObject[] messages, BSONObject confirmed)
    {
        var (anyNew, isNews) = (false, false);
        List<(string, long, long)> income = [], prizes = [];
        foreach (var message in messages)
        {
            var umid = message["umid"].str;
            if (!message.HasField("hide"))
            {
                var mailbox = db["interact"]["messages"];
                // A message that was claimed and deleted while this reply was on its way doesn't come back.
                if (!isSaved(umid) && !mailbox.list.Any(known => known["umid"]?.str == umid))
                {
                    mailbox.Add(message);
                    isNews |= !i.opensWindow(message);
                    i.u?.tellLetter(message);
                }
                confirmed.Add(umid);
                anyNew = true;
            }
            else if (message["syncKey"]?.str is not { } key || isSaved(key))
            {
                confirmed.Add(umid);
                var booked = takeRewards(message["rewards"], umid);
                if (message.HasField("fromPlaces")) income.AddRange(booked);
                else if (message.HasField("fromLetter")) prizes.AddRange(booked);
                takeCorrections(message["hotfix"]);
            }
            else if (!i.ramSynckeys.HasField(key)) i.handleSyncData(message);
        }
        if (isNews) i.u?.ctlNoticeSystem?.newMsgReceieved = true;
        if (anyNew) i.trimMessages();
        i.u?.tellIncome("MapIncome", income);
        i.u?.tellIncome("OldPrizes", prizes);
    }

    private bool isSaved(string key) => player["syncKeys"]?.HasField(key) == true;

    /// <summary>
    /// Pays a hidden message's rewards only once. For that, the message's id is added to <see cref="DataEngine.ramSynckeys"/>, which is saved
    /// together with the rewards. Returns how much of each resource was due, and how much the player really got.
    /// </summary>
    private List<(string Resource, long Due, long Booked)> takeRewards(XSONObject rewards, string umid)
    {
        if (rewards is null || isSaved(umid) || i.ramSynckeys.HasField(umid)) return [];
        i.ramSynckeys.SetField(umid, i.d.serverTime);
        // When the mailbox is full, the server pays out the oldest prizes in this way. Their letters may still be on this device.
        i.getMessageByUMID(umid)?.SetField("rewardClaimed", true);
        return i.payRewards(rewards);
    }

    private void takeCorrections(XSONObject corrections)
    {
        if (corrections is null) return;
        foreach (var correction in corrections.list) i.hotfix(correction);
        XSONObject.setAllWritable();
    }
}
