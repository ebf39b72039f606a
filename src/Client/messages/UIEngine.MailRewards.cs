using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The rewards that come with a message.</summary>
public partial class UIEngine
{
    /// <summary>
    /// Pays out a message's rewards, and shows them flying from the given object to their counters. If the rewards don't fit into the stores,
    /// the player is first asked whether he wants to claim them anyway. The message is marked as claimed before anything is paid out, so that
    /// nothing is paid twice.
    /// </summary>
    public void claimMail(string umid, SceneObject from, Action done)
    {
        // The message may have been deleted meanwhile, because it was too old.
        if (i.getMessageByUMID(umid) is not { } message || message.Flag("rewardClaimed")) return;
        var rewards = RewardsOf(message);
        askRoom(rewards.keys.Select(kind => (kind, rewards.Long(kind))), "ClaimAnyway", () =>
        {
            if (message.Flag("rewardClaimed")) return;
            message.SetField("rewardClaimed", true);
            i.settleMessage(umid);
            var booked = payRewards(rewards);
            i.syncLocalDB();
            tellClaimed([.. booked]);
            ctlAudio?.chestOpen();
            flyGoods(from, [.. rewards.keys.Where(kind => rewards.Long(kind) > 0)]);
            done?.Invoke();
        });
    }

    /// <summary>A message's rewards; an empty record if it has none.</summary>
    internal static XSONObject RewardsOf(XSONObject message) => message.At("rewards") ?? XSONObject.obj;

    /// <returns>How much the player really got of each resource. It is less than the reward if the stores didn't have enough space.</returns>
    private List<(string, long)> payRewards(XSONObject rewards)
    {
        var booked = new List<(string, long)>();
        foreach (var (resource, category) in new[] { ("money", "MsgRewardsMoney"), ("material", "MsgRewardsMaterial"), ("civilizationRes", "MsgRewardsCivRes"), ("timeSand", "MsgRewardsTimeSand") })
            Pay(resource, amount => booked.Add((resource, i.earn(resource, amount))), category);
        Pay("gem", amount =>
        {
            i.incGem(amount);
            booked.Add(("gem", amount));
        }, "MsgRewardsGem");
        Pay("vipPoints", points => i.incVIPPoints((int)points), null);
        Pay("chest", chests => i.incChest((int)chests), "MsgRewardsChest");
        return booked;

        void Pay(string kind, Action<long> give, string category)
        {
            var amount = rewards.Long(kind);
            if (amount <= 0) return;
            give(amount);
            if (category is not null) i.analysisEvent(category, "", "", amount);
        }
    }
}
