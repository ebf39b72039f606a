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
        Dictionary<string, long> yields = [];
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
                takeRewards(message["rewards"], umid, message.HasField("fromPlaces") ? yields : []);
                takeCorrections(message["hotfix"]);
            }
            else if (!i.ramSynckeys.HasField(key)) i.handleSyncData(message);
        }
        if (isNews) i.u?.ctlNoticeSystem?.newMsgReceieved = true;
        if (anyNew) i.trimMessages();
        if (i.u?.getGainsText([.. yields.Select(static yield => (yield.Key, yield.Value))]) is { Length: > 0 } gains) i.u.toast(i.lng.getText("PlacesPaid") + "\n" + gains, "green");
    }

    private bool isSaved(string key) => player["syncKeys"]?.HasField(key) == true;

    /// <summary>
    /// Pays a hidden message's rewards only once. For that, the message's id is added to <see cref="DataEngine.ramSynckeys"/>, which is saved
    /// together with the rewards.
    /// </summary>
    /// <param name="yields">Receives how much of each resource has found room.</param>
    private void takeRewards(XSONObject rewards, string umid, Dictionary<string, long> yields)
    {
        if (rewards is null || isSaved(umid) || i.ramSynckeys.HasField(umid)) return;
        pay("money", amount => earn("money", amount), "MsgRewardsMoney");
        pay("material", amount => earn("material", amount), "MsgRewardsMaterial");
        pay("civilizationRes", amount => earn("civilizationRes", amount), "MsgRewardsCivRes");
        pay("timeSand", amount => earn("timeSand", amount), "MsgRewardsTimeSand");
        pay("gem", i.incGem, "MsgRewardsGem");
        pay("vipPoints", points => i.incVIPPoints((int)points), null);
        pay("chest", count => i.incChest((int)count), "MsgRewardsChest");
        i.ramSynckeys.SetField(umid, i.d.serverTime);

        void earn(string resource, long amount) => yields[resource] = yields.GetValueOrDefault(resource) + i.earn(resource, amount);

        void pay(string reward, Action<long> give, string category)
        {
            if (rewards[reward] is not { } value) return;
            long amount = value.GetNumber();
            give(amount);
            if (category != null) i.analysisEvent(category, "", "", amount);
        }
    }

    private void takeCorrections(XSONObject corrections)
    {
        if (corrections is null) return;
        foreach (var correction in corrections.list) i.hotfix(correction);
        XSONObject.setAllWritable();
    }
}
