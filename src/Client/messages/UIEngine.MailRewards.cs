using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The rewards that come with a message.</summary>
public partial class UIEngine
{
    /// <summary>
    /// Pays out a message's rewards, and shows them flying from the given object to their counters. If the rewards don't fit into the stores,
    /// the player is first asked whether he wants to claim them anyway.
    /// </summary>
    public void claimMail(string umid, SceneObject from, Action done)
    {
        // The message may have been deleted meanwhile, because it was too old.
        if (i.getMessageByUMID(umid) is not { } message || message.Flag("rewardClaimed")) return;
        var rewards = RewardsOf(message);
        askRoom(rewards.keys.Select(kind => (kind, rewards.Long(kind))), "ClaimAnyway", () =>
        {
            // If the game has logged in again while the player was asked, his mailbox now holds another copy of the letter.
            if (i.getMessageByUMID(umid) is not { } letter || letter.Flag("rewardClaimed")) return;
            var booked = i.claimMessage(letter);
            i.syncLocalDB();
            tellClaimed([.. booked.Select(static reward => (reward.Resource, reward.Booked))]);
            ctlAudio?.chestOpen();
            flyGoods(from, [.. rewards.keys.Where(kind => rewards.Long(kind) > 0)]);
            done?.Invoke();
        });
    }

    /// <summary>A message's rewards; an empty record if it has none.</summary>
    internal static XSONObject RewardsOf(XSONObject message) => message.At("rewards") ?? XSONObject.obj;
}
